/*
 * Pins the generator's exact output for a seed, its handling of odd seeds and the spread of its
 * bell-like draw.
 */
import { expect, it } from 'vitest';
import { Rng } from './Rng';

// Exact values, because a changed sequence would make recorded seeds replay differently.
it('draws the known sequence of its seed', () => {
  const rng = new Rng(1);
  expect([rng.next(), rng.next(), rng.next()]).toEqual([
    0.6270739405881613, 0.002735721180215478, 0.5274470399599522,
  ]);
});

it('takes a seed as an unsigned 32-bit number', () => {
  const first = (seed: number) => new Rng(seed).next();
  expect(first(2 ** 32)).toBe(first(0));
  expect(first(-1)).toBe(first(2 ** 32 - 1));
});

it('draws a bell around 0', () => {
  // The fixed seed gives the same draws on each run, so this statistical check can't fail by
  // chance.
  const rng = new Rng(7);
  const draws = Array.from({ length: 20000 }, () => rng.gauss());
  const mean = draws.reduce((sum, x) => sum + x, 0) / draws.length;
  const variance = draws.reduce((sum, x) => sum + x * x, 0) / draws.length;
  expect(mean).toBeCloseTo(0, 1);
  expect(variance).toBeCloseTo(1 / 3, 1);
});
