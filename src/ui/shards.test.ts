import { expect, it } from 'vitest';
import { Rng } from '#core/maths/Rng';
import { makeShards } from './shards';

it('throws at most 60 shards, the same from the same numbers, none longer than the burst', () => {
  const burst = (count: number) => {
    const rng = new Rng(7);
    return makeShards({ count, width: 300, maxMs: 1000 }, () => rng.next());
  };
  const shards = burst(70);
  expect(shards).toHaveLength(60);
  expect(shards).toEqual(burst(60));
  expect(burst(0)).toEqual([]);
  for (const { delay, duration, dy, x } of shards) {
    expect(delay + duration).toBeLessThanOrEqual(1000);
    expect(dy).toBeLessThan(0); // upwards
    expect(Math.abs(x)).toBeLessThanOrEqual(150);
  }
});
