/*
 * Checks that halo stops rise in order and stay within 1, even for halos smaller than their ball.
 */
import { expect, it } from 'vitest';
import { haloStops } from './lookSprites';

it.each([0.5, 1, 1.05, 2.3, 5])('the halo of a ball, %s balls wide, is a valid gradient', (size) => {
  const places = haloStops(1 / size).map(([at]) => at);
  expect(places).toEqual(places.toSorted((a, b) => a - b));
  expect(Math.max(...places)).toBeLessThanOrEqual(1);
});
