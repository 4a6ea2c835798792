import { expect, test } from 'vitest';
import { Limiter } from './Limiter';

test('a key has so much at once, and gets it back steadily', () => {
  const clock = { now: 1e12 };
  const limiter = new Limiter(10, 60_000, { now: () => clock.now });
  const taken = (key: string) => Array.from({ length: 30 }, () => limiter.take(key)).filter(Boolean).length;
  expect([taken('a'), taken('b')]).toEqual([10, 10]);
  clock.now += 12_000;
  expect([limiter.has('a', 2), limiter.has('a', 3), taken('a')]).toEqual([true, false, 2]);
  clock.now -= 3_600_000; // set back: nobody waits until it has caught up
  expect(taken('a')).toBe(10);
});
