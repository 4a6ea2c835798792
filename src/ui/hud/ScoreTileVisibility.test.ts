import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isLandscapePhone, ScoreTileVisibility } from './ScoreTileVisibility';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('window', globalThis);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function phoneTile(): { tile: ScoreTileVisibility; changes: boolean[] } {
  const changes: boolean[] = [];
  const tile = new ScoreTileVisibility((visible) => changes.push(visible), 2000);
  tile.setLandscapePhone(true);
  return { tile, changes };
}

it('shows for a moment after a point, counted from the last one', () => {
  const { tile, changes } = phoneTile();
  tile.reveal();
  vi.advanceTimersByTime(1500);
  tile.reveal();
  vi.advanceTimersByTime(1999);
  expect(changes).toEqual([false, true]);
  vi.advanceTimersByTime(1);
  expect(changes).toEqual([false, true, false]);
});

it('stays while anything holds it, and a moment longer', () => {
  const { tile, changes } = phoneTile();
  tile.hold('pause', true);
  tile.hold('result', true);
  tile.hold('pause', false);
  vi.advanceTimersByTime(5000);
  expect(tile.visible).toBe(true);
  tile.hold('result', false);
  tile.hold('result', false);
  vi.advanceTimersByTime(1999);
  expect(tile.visible).toBe(true);
  vi.advanceTimersByTime(1);
  expect(changes).toEqual([false, true, false]);
});

it('never hides on a bigger screen, and forgets its holds with the match', () => {
  const { tile, changes } = phoneTile();
  tile.hold('result', true);
  tile.reset();
  expect(tile.visible).toBe(false);
  tile.setLandscapePhone(false);
  expect(changes).toEqual([false, true, false, true]);
});

it.each([
  [true, 800, 400, true],
  [true, 900, 500, true],
  [true, 900, 600, false],
  [true, 400, 800, false],
  [false, 800, 400, false],
])('touch %s, %i by %i: a phone held sideways is %s', (touch, width, height, expected) => {
  expect(isLandscapePhone(touch, width, height, 500)).toBe(expected);
});
