/**
 * How close the camera is to the play, as a factor: 1 is the usual view, more is closer. Zooming out moves the
 * camera back, zooming in narrows its lens, so that the camera never gets ahead of the player's own paddle.
 */

import { clientConfig } from '#clientConfig';

type ZoomSettings = Readonly<typeof clientConfig.camera.zoom>;

const defaults: ZoomSettings = clientConfig.camera.zoom;

export function clampZoom(zoom: number, settings: ZoomSettings = defaults): number {
  if (!Number.isFinite(zoom)) return settings.default;
  return Math.min(settings.max, Math.max(settings.min, zoom));
}

/** `mode` is the wheel event's `deltaMode`: 0 pixels, 1 lines, 2 pages. */
function wheelNotches(delta: number, mode: number, settings: ZoomSettings = defaults): number {
  if (!Number.isFinite(delta) || delta === 0) return 0;
  const notches = mode === 1 ? delta / 3 : mode === 2 ? Math.sign(delta) : delta / 100;
  return Math.min(settings.wheelMaxNotches, Math.max(-settings.wheelMaxNotches, notches));
}

export function wheelZoom(
  zoom: number,
  delta: number,
  mode: number,
  settings: ZoomSettings = defaults,
): number {
  const notches = wheelNotches(delta, mode, settings);
  return clampZoom(zoom * Math.exp(-notches * settings.wheelStep), settings);
}

/** Distances between the fingers in px, at the pinch's start and now. */
export function zoomFromPinch(
  startZoom: number,
  startPx: number,
  px: number,
  settings: ZoomSettings = defaults,
): number {
  const isPinch = startPx >= settings.minPinchPx && px > 0;
  return clampZoom(isPinch ? startZoom * (px / startPx) ** settings.pinchGain : startZoom, settings);
}

/** The drawn zoom, one frame further on its way to the chosen one. */
export function smoothZoom(
  current: number,
  target: number,
  dtS: number,
  settings: ZoomSettings = defaults,
): number {
  return dtS > 0 ? current + (target - current) * (1 - Math.exp(-settings.smoothing * dtS)) : target;
}

/** How far the camera moves back, as a share of its distance to what it looks at. */
export function zoomDolly(zoom: number): number {
  return zoom < 1 ? 1 / zoom - 1 : 0;
}

/** The lens, in degrees. */
export function zoomFov(fovDeg: number, zoom: number): number {
  if (!(zoom > 1)) return fovDeg;
  const halfAngle = (fovDeg * Math.PI) / 360;
  return (Math.atan(Math.tan(halfAngle) / zoom) * 360) / Math.PI;
}

/** From storage, where anything may stand. */
export function settingsZoomValue(value: unknown, settings: ZoomSettings = defaults): number {
  return typeof value === 'number' ? clampZoom(value, settings) : settings.default;
}

export function zoomLabel(zoom: number): string {
  return `${Math.round(zoom * 100)}%`;
}

export function sameZoom(a: number, b: number): boolean {
  return Math.abs(a - b) < 0.005;
}
