/*
 * Plays a true time, `real`, against a device clock set 4 hours behind it, and expects `serverNow`
 * to give the true time at each step.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { hearServerTime, serverNow } from './serverClock';

afterEach(() => void vi.useRealTimers());

const hour = 3_600_000;

it('a device that is 4 hours behind knows the time, through slow answers and after sleep', () => {
  let real = Date.UTC(2027, 9, 16, 20);
  const pass = (ms: number): void => {
    real += ms;
    vi.setSystemTime(real - 4 * hour);
  };
  vi.useFakeTimers();
  pass(0);
  hearServerTime(real, Date.now());
  expect(serverNow()).toBe(real);

  // Both ways the estimate of 4 h lies on a bound and stays: a slow way back allows 4 h - 3.9 s to
  // 4 h, a slow way there 4 h to 4 h + 3.9 s.
  for (const [there, back] of [
    [0, 3900],
    [3900, 0],
  ]) {
    const askedAt = Date.now();
    pass(there);
    const told = real;
    pass(back);
    hearServerTime(told, askedAt);
    expect(serverNow()).toBe(real);
  }

  pass(9 * hour); // while the page's own clock stands still
  expect(serverNow()).toBe(real);

  vi.setSystemTime(real); // the player has set the device's clock right
  // Asked and told at the same instant, both bounds are 0 and pull the estimate down from 4 h.
  hearServerTime(real, Date.now());
  expect(serverNow()).toBe(real);
});
