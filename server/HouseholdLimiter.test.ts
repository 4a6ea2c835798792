import { expect, test } from 'vitest';
import { HouseholdLimiter, householdOf } from './HouseholdLimiter';

test('the addresses of one household count as one', () => {
  const cases: [string | undefined, string][] = [
    ['10.1.2.3', '10.1.2.3'],
    ['10.1.2.3:50123', '10.1.2.3'],
    ['::ffff:10.1.2.3', '10.1.2.3'],
    ['2001:db8:1:2::1', '2001:db8:1:0'],
    ['[2001:db8:1:2::1]:50123', '2001:db8:1:0'],
    ['2001:0db8:1:02ff:a:b:c:d', '2001:db8:1:200'],
    ['2001:db8::1', '2001:db8:0:0'],
    ['::1', '0:0:0:0'],
    ['fe80::1%eth0', 'fe80:0:0:0'],
    [undefined, ''], // of a request whose sender has hung up
  ];
  for (const [address, expected] of cases) {
    expect(householdOf(address), address).toBe(expected);
    expect(householdOf(expected), expected).toBe(expected);
  }
});

test('a household has as much as another, and a large one five times as much', () => {
  const limiter = new HouseholdLimiter(10, 60_000, { now: () => 1e12 });
  const taken = (address: (index: number) => string) =>
    Array.from({ length: 256 }, (_, index) => limiter.take(address(index))).filter(Boolean).length;
  expect(taken((index) => `2001:db8:1:1::${index.toString(16)}`)).toBe(10);
  expect(taken((index) => `2001:db8:1:${index.toString(16)}::1`)).toBe(0);
  expect(taken((index) => `2001:db8:1:1${index.toString(16).padStart(2, '0')}::1`)).toBe(10);
  expect(taken((index) => `2001:db8:1:${index.toString(16)}00::1`)).toBe(30); // 256 households, or a large one
  expect(taken((index) => `10.0.0.${index}`)).toBe(256);
});
