import type { LookRoll, SharedLookSlot } from './lookTypes';

export const sharedLookSlots: readonly SharedLookSlot[] = ['table', 'net', 'background', 'ball', 'trail'];

/** Reads the lot that the server drew for a match. A slot that isn't clearly side 1's is side 0's. */
export function normalizeLookRoll(value: unknown): LookRoll {
  const drawn = new Map<string, unknown>(
    typeof value === 'object' && value !== null && !Array.isArray(value) ? Object.entries(value) : [],
  );
  const side = (slot: SharedLookSlot) => (drawn.get(slot) === 1 ? 1 : 0);
  return {
    table: side('table'),
    net: side('net'),
    background: side('background'),
    ball: side('ball'),
    trail: side('trail'),
  };
}
