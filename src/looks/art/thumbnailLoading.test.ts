/*
 * Tests the helpers that put off the work of thumbnails: loading on sight, retrying failed
 * pictures and painting by turns. The browser is replaced by stubs, so sight is reported by hand,
 * time is advanced by hand and frames run when a test takes them from a list. Elements are bare
 * objects with only the connected flag, which is what the retry list reads.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { flushImageRetries, retryImageLater } from './imageRetries';
import { paintInTurn } from './paintInTurn';
import { whenVisible } from './whenVisible';

const element = (isConnected = true) => ({ isConnected }) as Element;

/** Reports what a test says that the player sees. */
class Eyes {
  static see: (target: Element, isIntersecting: boolean) => void;
  watched = new Set<Element>();

  constructor(report: (entries: object[], observer: Eyes) => void) {
    // Static, so that tests can reach an observer which the helpers create for themselves; the one
    // constructed last answers.
    Eyes.see = (target, isIntersecting) => {
      // As with a real observer, a target that is no longer watched gets no report. The load-once
      // check leans on this.
      if (this.watched.has(target)) report([{ target, isIntersecting }], this);
    };
  }
  observe(target: Element): void {
    this.watched.add(target);
  }
  unobserve(target: Element): void {
    this.watched.delete(target);
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('IntersectionObserver', Eyes);
  vi.stubGlobal('navigator', { onLine: true });
  // Does nothing, so no online event ever arrives here: retries come from the timer or a direct
  // call.
  vi.stubGlobal('addEventListener', () => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('a thumbnail loads when it is first seen, once, and never when it left the page unseen', () => {
  const [seen, gone] = [element(), element(false)];
  const load = vi.fn();
  const loadGone = vi.fn();
  whenVisible(seen, load);
  whenVisible(gone, loadGone);
  Eyes.see(seen, false);
  expect(load).not.toHaveBeenCalled();
  Eyes.see(seen, true);
  Eyes.see(seen, true);
  expect(load).toHaveBeenCalledOnce();
  Eyes.see(gone, false);
  Eyes.see(gone, true);
  expect(loadGone).not.toHaveBeenCalled();
});

it('a picture that failed is asked for again once the device is online, if it is still on the page', () => {
  const retries = [vi.fn(), vi.fn(), vi.fn()];
  const picture = element();
  retryImageLater(picture, retries[0]);
  retryImageLater(picture, retries[1]); // in place of the first
  retryImageLater(element(false), retries[2]);
  vi.stubGlobal('navigator', { onLine: false });
  flushImageRetries();
  // Two ticks of the 30-second timer pass. Offline, each returns before it clears anything, so the
  // retries still wait and the timer still runs.
  vi.advanceTimersByTime(60_000);
  expect(retries[1]).not.toHaveBeenCalled();
  vi.stubGlobal('navigator', { onLine: true });
  // The first tick online empties the list and stops the timer, which is why one call is counted
  // and not two.
  vi.advanceTimersByTime(60_000);
  expect(retries.map((retry) => retry.mock.calls.length)).toEqual([0, 1, 0]);
});

it('thumbnails are painted one a frame, the newest first, and none that is out of sight', () => {
  const frames: (() => void)[] = [];
  vi.stubGlobal('requestAnimationFrame', (paint: () => void) => frames.push(paint));
  const painted: string[] = [];
  const ask = (name: string, shown = element()) => {
    paintInTurn(shown, () => painted.push(name));
    Eyes.see(shown, true);
    return shown;
  };
  ask('old');
  const scrolledOff = ask('scrolled off');
  ask('new');
  Eyes.see(scrolledOff, false);
  // Frame 1 paints the newest and asks for frame 2, which paints the old one. With nothing left in
  // sight no third is asked for, and the loop ends.
  for (let frame = 1; frames.length > 0; frame++) {
    frames.shift()?.();
    expect(painted).toHaveLength(frame);
  }
  expect(painted).toEqual(['new', 'old']);
  // It was never painted, so it is still observed and its job is still kept.
  Eyes.see(scrolledOff, true);
  frames.shift()?.();
  expect(painted).toEqual(['new', 'old', 'scrolled off']);
});
