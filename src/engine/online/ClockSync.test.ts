import { expect, it } from 'vitest';
import { ClockSync } from './ClockSync';

it('trusts the quickest probes', () => {
  const clock = new ClockSync();
  const probes = [
    [40, 1],
    [10, 2],
    [10, 3],
    [30, 4],
    [20, 5],
    [50, 6],
  ];
  for (const [rtt, offset] of probes) clock.addSample(1000, 1000 + rtt / 2 + offset, 1000 + rtt);
  expect(clock.offset).toBe(3);
  expect(clock.ready).toBe(true);
});

it('forgets what a clock that stood still contradicts', () => {
  const clock = new ClockSync();
  for (let probe = 0; probe < 10; probe++) clock.addSample(1000, 1010, 1020);
  clock.addSample(1000, 14_030, 1060); // slower, but from after the sleep
  expect(clock.offset).toBe(13_000);
});

it('follows a link that grows slower, but slowly', () => {
  const clock = new ClockSync();
  clock.addSample(0, 0, 40);
  expect(clock).toMatchObject({ rtt: 40, jitter: 0, ready: false });
  clock.addSample(0, 0, 140);
  expect(clock).toMatchObject({ rtt: 55, jitter: 15 });
  clock.addSample(500, 0, 400);
  expect(clock.rtt).toBeCloseTo(55 * 0.85); // an echo from the future took no time
});
