/*
 * Checks that the parsers for arcade options and rubbers give back valid input and turn everything
 * else into null.
 */
import { expect, it } from 'vitest';
import { parseArcadeFlags, parseRubber } from './matchRules';

it.each([
  [{ wind: true, bigBall: false, slowMo: false }, true],
  [{ wind: true, bigBall: false, slowMo: false, extra: true }, false],
  [{ wind: true, bigBall: false }, false],
  [{ wind: 1, bigBall: false, slowMo: false }, false],
  [[true, false, false], false],
  [null, false],
])('arcade options %j: valid %s', (value, valid) => {
  // toEqual compares contents, so the fresh record that the parser builds still matches.
  expect(parseArcadeFlags(value)).toEqual(valid ? value : null);
});

it('knows only its own rubbers', () => {
  expect(parseRubber('longPips')).toBe('longPips');
  // 'constructor' would be found by a lookup in a plain object, but not by a search through the
  // list.
  for (const value of ['Inverted', 'constructor', '', null, 0]) expect(parseRubber(value)).toBeNull();
});
