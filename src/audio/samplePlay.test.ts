/*
 * Checks the pure arithmetic behind one play of a recorded sound with fixed numbers in place of
 * chance: the choice of a take, the silence skipped at the front and the limit on gain.
 */
import { expect, it } from 'vitest';
import { clipSafeGain, findOnset, pickVariant } from './samplePlay';

it('never plays the same take twice in a row, and plays them all', () => {
  for (const count of [2, 3, 4]) {
    const heard = new Set<number>();
    let last = -1;
    for (let i = 0; i < 200; i++) {
      // Steps of 0.618, wrapped at 1, spread over the whole range, so every take gets its turn.
      const take = pickVariant(count, last, (i * 0.618) % 1);
      expect(take).not.toBe(last);
      heard.add(take);
      last = take;
    }
    expect([...heard].sort()).toEqual(Array.from({ length: count }, (_, i) => i));
  }
  expect(pickVariant(1, 0, 0.99)).toBe(0);
  expect(pickVariant(2, 3, 0.99)).toBe(1); // takes can be fewer than before
});

it.each([
  ['a sound after 20 ms of encoder silence', (i: number) => (i < 960 ? 0.02 : 1), 0.0195],
  ['a sound at once', () => 1, 0],
  ['silence', () => 0, 0],
  ['a sound that comes too late to be waited for', (i: number) => (i < 4000 ? 0 : 1), 0.06],
])('finds the onset of %s', (_, sampleAt, onset) => {
  const samples = Float32Array.from({ length: 4800 }, (_, i) => sampleAt(i));
  expect(findOnset(samples, 48_000)).toBeCloseTo(onset, 6);
});

it('keeps a sample below full scale at full volume', () => {
  // 0.97 / (1 * 0.8) = 1.2125, below the 2 asked for; a silent sample keeps its gain.
  expect(clipSafeGain(2, 1)).toBeCloseTo(1.2125);
  expect(clipSafeGain(1, 0.58)).toBe(1);
  expect(clipSafeGain(2, 0)).toBe(2);
});
