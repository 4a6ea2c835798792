/*
 * Checks how a graphics start is retried, how long the wait for a frame may last, and when a
 * failure can be forced. The attempts helper plays a script with one ending for each try and logs
 * the discards and waits, so a test can compare both the result and the order of the steps.
 */
import { expect, it, vi } from 'vitest';
import { forcedGraphicsFailure, retryGraphicsStart, waitFrameThen } from './graphicsStart';

/** Attempts that end as told, and what was done about them. */
function attempts(...ends: ('works' | 'throws' | 'lost' | 'breaks')[]) {
  const log: string[] = [];
  const result = retryGraphicsStart({
    make(attempt) {
      // Attempts count from 1, the script from 0. A throw here means nothing was made, so there is
      // nothing to discard.
      if (ends[attempt - 1] === 'throws') throw new Error(`attempt ${attempt}`);
      return attempt;
    },
    usable(attempt) {
      if (ends[attempt - 1] === 'breaks') throw new Error(`use ${attempt}`);
      return ends[attempt - 1] === 'works';
    },
    discard(attempt) {
      log.push(`discard ${attempt}`);
      // Throws after logging, so every script with a discard also proves that a failing clean-up
      // doesn't end the retries.
      throw new Error('already gone');
    },
    async wait(attempt) {
      log.push(`wait ${attempt}`);
    },
  });
  return { result, log };
}

it('tries again after a failure that passes', async () => {
  const { result, log } = attempts('lost', 'works');
  expect(await result).toEqual({ value: 2, attempts: 2, error: null });
  // The wait is told the number of the attempt to come, not of the one that failed.
  expect(log).toEqual(['discard 1', 'wait 2']);
});

it('gives up after the last attempt, with the reason of that one', async () => {
  const thrown = attempts('lost', 'throws', 'throws', 'throws');
  expect(await thrown.result).toEqual({ value: null, attempts: 4, error: new Error('attempt 4') });
  const lost = attempts('throws', 'throws', 'breaks', 'lost');
  expect(await lost.result).toEqual({ value: null, attempts: 4, error: 'context-lost' });
  // The last failure is still discarded, and no wait follows it.
  expect(lost.log.at(-1)).toBe('discard 4');
});

it('waits no longer for a frame than a hidden page takes', async () => {
  vi.useFakeTimers();
  // This stub never calls back, so only the timer can end the wait: at 370 ms, which is 250 more
  // than the 120 asked for.
  vi.stubGlobal('requestAnimationFrame', () => 0);
  const done = vi.fn();
  void waitFrameThen(120).then(done);
  await vi.advanceTimersByTimeAsync(369);
  expect(done).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(done).toHaveBeenCalled();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('shows the failure on demand only while debugging', () => {
  expect(forcedGraphicsFailure(new URLSearchParams('debug&gfx=fail'))).toBe(true);
  expect(forcedGraphicsFailure(new URLSearchParams('gfx=fail'))).toBe(false);
});
