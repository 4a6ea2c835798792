import { expect, test } from 'vitest';
import { household, Limiter } from './Limiter';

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

test('the addresses of one household count as one', () => {
  const cases: [string | undefined, string][] = [
    ['10.1.2.3', '10.1.2.3'],
    ['::ffff:10.1.2.3', '10.1.2.3'],
    ['2001:db8:1:2::1', '2001:db8:1:2'],
    ['2001:0db8:1:2:a:b:c:d', '2001:db8:1:2'],
    ['2001:db8::1', '2001:db8:0:0'],
    ['::1', '0:0:0:0'],
    ['fe80::1%eth0', 'fe80:0:0:0'],
    [undefined, ''], // of a request whose sender has hung up
  ];
  for (const [address, expected] of cases) expect(household(address), address).toBe(expected);
});
