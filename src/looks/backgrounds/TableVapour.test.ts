/*
 * A puff holds its full 0.28 until 0.12 s, then fades evenly; infinity stands for no bounce yet.
 */
import { expect, test } from 'vitest';
import { puffAfter } from './TableVapour';

test.each([
  ['before any bounce', Number.POSITIVE_INFINITY, 0],
  ['at a bounce', 0, 0.28],
  ['still', 0.12, 0.28],
  ['half gone', 0.33, 0.14],
  ['gone', 0.54, 0],
])('a bounce thickens the vapour for a moment: %s', (_, sinceBounceS, puff) => {
  expect(puffAfter(sinceBounceS)).toBeCloseTo(puff);
});
