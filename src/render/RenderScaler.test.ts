/*
 * Feeds RenderScaler made-up frame times and checks when its level changes. The scaler's clock is
 * the sum of those times, so minutes of play pass at once and the results repeat exactly. The
 * limits come from clientConfig, so new values there can shift the expected numbers.
 */
import { expect, it } from 'vitest';
import { RenderScaler } from './RenderScaler';

interface Stretch {
  ms: number; // of each frame
  forMs: number;
  quiet?: boolean;
}

/** Draws frames and notes every change of level with the time it came at. */
function play(scaler: RenderScaler, ...stretches: Stretch[]): [atMs: number, level: number][] {
  const changes: [number, number][] = [];
  let clock = 0;
  for (const { ms, forMs, quiet = true } of stretches) {
    // The last frame may overshoot: 100 ms of 28 ms frames is four frames, ending at 112.
    for (const end = clock + forMs; clock < end; ) {
      clock += ms;
      if (scaler.frame(ms, quiet, false)) changes.push([clock, scaler.level]);
    }
  }
  return changes;
}

it('steps down only between rallies', () => {
  const scaler = new RenderScaler();
  expect(play(scaler, { ms: 25, forMs: 5000, quiet: false })).toEqual([]);
  // The wish to step down was stored during the rally, so the first quiet frame takes it, 25 ms
  // into this call's fresh clock.
  expect(play(scaler, { ms: 25, forMs: 100 })).toEqual([[25, 1]]);
  expect(scaler.factor).toBe(0.85);
});

it('goes down step by step while that helps, and stops at the coarsest', () => {
  const scaler = new RenderScaler();
  // Each speed is 17 to 18 percent faster than the one before, enough for every step to count as a
  // help.
  const slow = [60, 50, 41, 34, 28].map((ms) => ({ ms, forMs: 3000 }));
  play(scaler, ...slow, { ms: 28, forMs: 20_000 });
  expect(scaler.level).toBe(4);
  expect([scaler.downs, scaler.downsUndone]).toEqual([4, 0]);
});

it('takes a step back that did not help, and waits longer after each', () => {
  const changes = play(new RenderScaler(), { ms: 30, forMs: 900_000 });
  expect(changes.map(([, level]) => level)).toEqual([1, 0, 1, 0, 1, 0, 1, 0]);
  const at = changes.map(([time]) => time);
  // From each undone step to the next attempt; the hold doubles with every undoing.
  const waits = [at[2] - at[1], at[4] - at[3], at[6] - at[5]];
  expect(waits.map((ms) => Math.floor(ms / 60_000))).toEqual([2, 4, 8]);
});

it.each([
  { before: 15, during: 19, stays: true },
  { before: 15, during: 21, stays: false }, // clearly slower
  { before: 19, during: 21, stays: true }, // hardly slower
  { before: 20, during: 23, stays: false }, // slow in any case
])('tries a finer step after a smooth stretch: $before ms, then $during ms', ({ before, during, stays }) => {
  const scaler = new RenderScaler();
  while (scaler.level === 0) scaler.frame(40, true, false);
  expect(play(scaler, { ms: before, forMs: 19_900 })).toEqual([]);
  // Ends when the trial starts, which is itself a change to level 0.
  while (scaler.level === 1) scaler.frame(before, true, false);
  expect(scaler.trialing).toBe(true);

  const changes = play(scaler, { ms: during, forMs: 2100 });
  expect(scaler.trialing).toBe(false);
  // A trial that stays reports no change, because the level moved when it began.
  expect(changes.map(([, level]) => level)).toEqual(stays ? [] : [1]);
  expect([scaler.ups, scaler.upsUndone]).toEqual(stays ? [1, 0] : [0, 1]);
});

it('judges nothing while the room may still change, and keeps the full scale when told to', () => {
  const waiting = new RenderScaler();
  for (let i = 0; i < 500; i++) expect(waiting.frame(50, true, true)).toBe(false);
  expect(waiting.meanMs()).toBeNull();

  const fixed = new RenderScaler();
  fixed.restart(false);
  expect(play(fixed, { ms: 50, forMs: 30_000 })).toEqual([]);
  // The mean is still measured while steps are switched off.
  expect(fixed.lastMeanMs).toBe(50);
});

it('sums up the frames since the last reset', () => {
  const scaler = new RenderScaler();
  play(scaler, { ms: 90, forMs: 900 });
  scaler.reset();
  expect(scaler.frameStats()).toBeNull();
  for (const ms of [30, 10, 20]) scaler.frame(ms, true, false);
  // With three frames the 95th percentile is the longest, and just the 30 exceeds 25 ms.
  expect(scaler.frameStats()).toEqual({ frames: 3, avgMs: 20, p95Ms: 30, slow: 1 });
});
