/**
 * The map of the tour: the part of the world that it visits, degrees drawn as they are (equirectangular).
 *
 * Map coordinates run from 0 to 1 across and down; distances count in map widths.
 */

import type { CityState } from '#tour/progress/tourStates';
import { coastlines, type Outline } from './coastlines';

const bounds = { west: -128, east: 168, north: 68, south: -46 }; // degrees
const aspect = (bounds.east - bounds.west) / (bounds.north - bounds.south);
const maxPixelRatio = 3;
const dash = [4, 4]; // px

export interface MapDot {
  readonly id: string; // of the city
  readonly lon: number;
  readonly lat: number;
  readonly color: string;
  readonly state: CityState;
}

interface MapPoint {
  readonly x: number;
  readonly y: number;
}

export function projectMap(lon: number, lat: number): MapPoint {
  return {
    x: (lon - bounds.west) / (bounds.east - bounds.west),
    y: (bounds.north - lat) / (bounds.north - bounds.south),
  };
}

/** The nearest dot within the radius. */
export function pickMapCity(dots: readonly MapDot[], { x, y }: MapPoint, radius: number): MapDot | null {
  let nearest: MapDot | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const dot of dots) {
    const at = projectMap(dot.lon, dot.lat);
    const distance = Math.hypot(at.x - x, (at.y - y) / aspect);
    if (distance > radius || distance >= least) continue;
    nearest = dot;
    least = distance;
  }
  return nearest;
}

/** From a dot to the middle of its label and half the label's size, in map widths as a phone shows it. */
const labelSides = {
  right: { x: 0.14, y: 0 },
  below: { x: 0, y: 0.068 },
  above: { x: 0, y: -0.068 },
  left: { x: -0.14, y: 0 },
} as const;
const halfLabel = { x: 0.1, y: 0.026 };

/** The side of a dot on which its label hides no other. */
export function labelSide(dot: MapDot, dots: readonly MapDot[]): keyof typeof labelSides {
  const place = ({ lon, lat }: MapDot): MapPoint => {
    const { x, y } = projectMap(lon, lat);
    return { x, y: y / aspect };
  };
  const from = place(dot);
  const others = dots.filter(({ id }) => id !== dot.id).map(place);
  const room = (side: keyof typeof labelSides): number => {
    const x = from.x + labelSides[side].x;
    const y = from.y + labelSides[side].y;
    const isOnMap = Math.min(x, 1 - x) >= halfLabel.x && Math.min(y, 1 / aspect - y) >= halfLabel.y;
    if (!isOnMap) return -1;
    const gaps = others.map((other) =>
      Math.max(Math.abs(other.x - x) - halfLabel.x, Math.abs(other.y - y) - halfLabel.y),
    );
    return Math.max(0, Math.min(...gaps));
  };
  const sides = ['right', 'below', 'above', 'left'] as const;
  return sides.reduce((best, side) => (room(side) > room(best) ? side : best));
}

/** `dots` in the order of the route. */
export function paintTourMap(canvas: HTMLCanvasElement, dots: readonly MapDot[]): void {
  const width = canvas.clientWidth || 600;
  const height = width / aspect;
  const ratio = Math.min(maxPixelRatio, window.devicePixelRatio || 1);
  const pixels = { width: Math.round(width * ratio), height: Math.round(height * ratio) };
  if (canvas.width !== pixels.width) canvas.width = pixels.width;
  if (canvas.height !== pixels.height) canvas.height = pixels.height;
  const pen = canvas.getContext('2d');
  if (!pen) return;
  pen.setTransform(ratio, 0, 0, ratio, 0, 0);

  const tokens = getComputedStyle(canvas);
  const token = (name: string): string => tokens.getPropertyValue(name);
  const at = (lon: number, lat: number): [number, number] => {
    const { x, y } = projectMap(lon, lat);
    return [x * width, y * height];
  };
  const trace = (points: Outline): void => {
    pen.beginPath();
    for (const [lon, lat] of points) pen.lineTo(...at(lon, lat));
  };

  const sea = pen.createLinearGradient(0, 0, 0, height);
  sea.addColorStop(0, token('--surface-2'));
  sea.addColorStop(1, token('--page'));
  pen.fillStyle = sea;
  pen.fillRect(0, 0, width, height);

  pen.strokeStyle = token('--steel');
  pen.lineWidth = 1;
  pen.globalAlpha = 0.07;
  pen.beginPath();
  for (let lon = -120; lon <= 150; lon += 30) {
    pen.moveTo(at(lon, 0)[0], 0);
    pen.lineTo(at(lon, 0)[0], height);
  }
  for (let lat = -30; lat <= 60; lat += 30) {
    pen.moveTo(0, at(0, lat)[1]);
    pen.lineTo(width, at(0, lat)[1]);
  }
  pen.stroke();

  // All coasts before all land: where two pieces of a continent meet, no line shows.
  pen.globalAlpha = 0.35;
  pen.lineWidth = 2;
  for (const land of Object.values(coastlines)) {
    trace(land);
    pen.closePath();
    pen.stroke();
  }
  pen.globalAlpha = 1;
  pen.fillStyle = token('--surface-3');
  for (const land of Object.values(coastlines)) {
    trace(land);
    pen.fill();
  }

  pen.globalAlpha = 0.45;
  pen.strokeStyle = token('--text');
  pen.lineWidth = 1.25;
  pen.setLineDash(dash);
  trace(dots.map(({ lon, lat }) => [lon, lat]));
  pen.stroke();
  pen.setLineDash([]);
  pen.globalAlpha = 1;

  const radius = Math.min(7, Math.max(3.5, width / 120));
  for (const { lon, lat, color, state } of dots) {
    pen.beginPath();
    pen.arc(...at(lon, lat), radius, 0, 2 * Math.PI);
    pen.fillStyle = { locked: token('--surface-1'), open: color, won: color, starred: token('--gold') }[
      state
    ];
    pen.fill();
    pen.strokeStyle = {
      locked: color,
      open: token('--text'),
      won: token('--gold'),
      starred: token('--gold'),
    }[state];
    pen.lineWidth = state === 'locked' || state === 'open' ? 1.5 : 2;
    pen.stroke();
  }
}
