import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { PointerInput } from './PointerInput';
import { ZoomGestures } from './ZoomGestures';
import { ZoomSaver } from './ZoomSaver';

const save = vi.fn();
const report = vi.fn();
let saver: ZoomSaver;

beforeEach(() => {
  vi.useFakeTimers();
  saver = new ZoomSaver({ save, report, settleMs: 500, quietMs: 2000 }, 1);
});

afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

it('saves once the zoom has settled, and reports once a match', () => {
  saver.zoomed('wheel', 0.94);
  vi.advanceTimersByTime(400);
  saver.zoomed('wheel', 0.886);
  vi.advanceTimersByTime(499);
  expect(save).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(save.mock.calls).toEqual([[0.886]]);
  vi.advanceTimersByTime(1500);
  expect(report.mock.calls).toEqual([['wheel', 0.89]]);

  saver.zoomed('pinch', 1.1);
  saver.matchEnded();
  expect(save).toHaveBeenLastCalledWith(1.1);
  expect(report).toHaveBeenCalledOnce();
});

it('reports nothing when the match goes on as it began', () => {
  saver.matchStarted(1.1);
  saver.zoomed('wheel', 1.2);
  saver.zoomed('wheel', 1.102);
  saver.matchEnded();
  expect(save.mock.calls).toEqual([[1.102]]);
  expect(report).not.toHaveBeenCalled();
});

it('a wheel or a pinch zooms only while a match is played, and tells of real changes', () => {
  const view = new EventTarget();
  const input: Pick<PointerInput, 'onPinch'> = { onPinch: null };
  const gestures = new ZoomGestures(view as HTMLElement, input, 0.75);
  const zoomed: unknown[] = [];
  gestures.onZoom = (method, zoom) => zoomed.push([method, zoom]);
  const wheel = (deltaY: number): boolean => {
    const event = Object.assign(new Event('wheel', { cancelable: true }), { deltaY, deltaMode: 0 });
    view.dispatchEvent(event);
    return event.defaultPrevented;
  };
  expect(wheel(-100)).toBe(false);
  gestures.enabled = true;
  expect(wheel(100)).toBe(true);
  expect(zoomed).toEqual([]);

  const pinch = (px: number): void => {
    input.onPinch?.('start', 100);
    input.onPinch?.('move', px);
    input.onPinch?.('end', 0);
  };
  pinch(100.2);
  expect(zoomed).toEqual([]);
  pinch(200);
  expect(zoomed).toEqual([['pinch', 1.25]]);
});
