/*
 * Checks the zoom's arithmetic and its limits against the configured defaults, from wheel, pinch
 * and storage to lens and camera.
 */
import { expect, it } from 'vitest';
import { settingsZoomValue, smoothZoom, wheelZoom, zoomDolly, zoomFov, zoomFromPinch } from './zoom';

// The calls in this table run while the file loads, before the first test. One notch multiplies
// the zoom by about exp(-0.06), and three by exp(-0.18), or 0.8353.
it.each([
  ['a notch down', wheelZoom(1, 100, 0), 0.9418],
  ['three lines down', wheelZoom(1, 3, 1), 0.9418],
  ['a fling counts as three notches', wheelZoom(1, 1000, 0), 0.8353],
  ['no further than the widest view', wheelZoom(0.75, 100, 0), 0.75],
  ['a broken wheel', wheelZoom(1.1, Number.NaN, 0), 1.1],
  ['a wide pinch', zoomFromPinch(1, 100, 200), 1.25],
  ['a small pinch', zoomFromPinch(1, 100, 110), 1.0792],
  ['fingers that started too close', zoomFromPinch(1.1, 20, 60), 1.1],
  ['stored text', settingsZoomValue('1.1'), 1],
  ['a stored value beyond the range', settingsZoomValue(3), 1.25],
  ['the lens, closer', zoomFov(60, 1.25), 49.58],
  ['the lens, wider', zoomFov(60, 0.8), 60],
  ['the camera moves back', zoomDolly(0.8), 0.25],
  ['the camera never moves ahead', zoomDolly(1.25), 0],
  ['no time has passed: there at once', smoothZoom(1, 1.2, 0), 1.2],
])('%s', (_, zoom, expected) => {
  // Two digits allow an error of less than 0.005, the same step below which sameZoom sees no
  // difference.
  expect(zoom).toBeCloseTo(expected, 2);
});
