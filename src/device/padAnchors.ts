/**
 * The largest safe-area insets seen at each screen size. Phones report smaller ones while their bars hide, and the
 * touch pad must not jump under a thumb when they do.
 */

import { readJson, writeStore } from './store';

export interface Insets {
  top: number; // CSS pixels
  right: number;
  bottom: number;
  left: number;
}

/** By screen size, as "390x844". */
export type PadAnchors = Map<string, Insets>;

const anchorsKey = 'brimvale.padAnchors.v1';
const mostSizes = 6;

const isInset = (value: unknown): boolean =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0;

function isInsets(value: unknown): value is Insets {
  if (typeof value !== 'object' || value === null) return false;
  return ['top', 'right', 'bottom', 'left'].every((edge) => isInset(Reflect.get(value, edge)));
}

function parsePadAnchors(value: unknown): PadAnchors {
  const anchors: PadAnchors = new Map();
  const entries: unknown[] = Array.isArray(value) ? value.slice(0, mostSizes) : [];
  for (const entry of entries) {
    if (!Array.isArray(entry)) continue;
    const [size, insets]: unknown[] = entry;
    if (typeof size === 'string' && isInsets(insets)) anchors.set(size, insets);
  }
  return anchors;
}

export function loadPadAnchors(): PadAnchors {
  return parsePadAnchors(readJson(anchorsKey));
}

/** The current size comes first, so that it is the last to be forgotten. */
export function savePadAnchors(anchors: Readonly<PadAnchors>, currentSize: string): void {
  const current = [...anchors].filter(([size]) => size === currentSize);
  const others = [...anchors].filter(([size]) => size !== currentSize);
  writeStore(anchorsKey, [...current, ...others].slice(0, mostSizes));
}
