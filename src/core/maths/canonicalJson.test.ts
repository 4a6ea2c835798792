/*
 * Checks the exact text for values that JSON can hold, and the errors for those it can't.
 */
import { expect, it } from 'vitest';
import { canonicalJson } from './canonicalJson';

// Names sort by UTF-16 code unit, so Z comes before a, and é comes last. Negative zero loses its
// sign.
it.each([
  [{ b: 1, a: [true, null, 'x'], none: undefined }, '{"a":[true,null,"x"],"b":1}'],
  [{ é: 1, Z: 2, a: 3 }, '{"Z":2,"a":3,"é":1}'],
  [[-0, 1e21, 1e-7, 0.000001, 20000], '[0,1e+21,1e-7,0.000001,20000]'],
  ['é\n\u0001\ud800"', '"é\\n\\u0001\\ud800\\""'],
])('%j has one text', (value, text) => {
  expect(canonicalJson(value)).toBe(text);
});

// The hole in new Array(1) must be refused just like an explicit undefined.
it.each([
  [{ x: Number.NaN }, 'canonicalJson: non-finite number'],
  [[undefined], 'canonicalJson: unsupported undefined'],
  [new Array(1), 'canonicalJson: unsupported undefined'],
])('refuses what JSON would quietly turn into null', (value, message) => {
  expect(() => canonicalJson(value)).toThrow(message);
});
