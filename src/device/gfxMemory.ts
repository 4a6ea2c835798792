import { isRecord } from '#core/maths/canonicalJson';
import { readJson, writeStore } from './store';

/** What the graphics remember about this device from one visit to the next. */
interface GfxMemory {
  slowAt: number | null; // when the detailed room last ran too slowly, ms since the epoch
}

const gfxKey = 'brimvale.gfx.v1';

export function loadGfxMemory(): GfxMemory {
  const stored = readJson(gfxKey);
  const slowAt = isRecord(stored) ? stored.slowAt : null;
  return { slowAt: typeof slowAt === 'number' && Number.isFinite(slowAt) ? slowAt : null };
}

export function saveGfxMemory(memory: GfxMemory): void {
  writeStore(gfxKey, memory);
}
