/**
 * Where each picture stands in the props' atlas: 1024 units square, from the top left. The gaps keep
 * the edge of one picture out of the next, also where both are drawn small.
 */
import type { UvRect } from './PropMeshBuilder';

export type AtlasCell = readonly [x: number, y: number, width: number, height: number];

export const atlasUnits = 1024;

export const atlasCells = {
  crowd: [
    [0, 0, 1024, 304],
    [0, 320, 1024, 304],
  ],
  banners: [
    [0, 640, 128, 384],
    [128, 640, 128, 384],
  ],
  plants: [
    [512, 640, 256, 384],
    [768, 640, 256, 384],
  ],
  white: [320, 640, 128, 128],
} as const satisfies Record<string, AtlasCell | readonly AtlasCell[]>;

export function atlasUv([x, y, width, height]: AtlasCell, isMirrored = false): UvRect {
  const [left, right] = [x / atlasUnits, (x + width) / atlasUnits];
  const [bottom, top] = [1 - (y + height) / atlasUnits, 1 - y / atlasUnits];
  return isMirrored ? [right, bottom, left, top] : [left, bottom, right, top];
}

const [whiteX, whiteY, whiteWidth, whiteHeight] = atlasCells.white;

/** The middle of the white cell: what touches only this shows its own colours. */
export const whiteUv = atlasUv([whiteX + whiteWidth / 2, whiteY + whiteHeight / 2, 0, 0]);
