/*
 * Counts finished matches in the store. A stored count that is negative or no integer reads as 0,
 * so the next match writes 1.
 */
import { readStore, writeStore } from './store';

const playedKey = 'brimvale.played.v1';

/** Matches finished on this device. */
export function playedMatches(): number {
  const { matches } = readStore(playedKey, { matches: 0 });
  return Number.isInteger(matches) && matches >= 0 ? matches : 0;
}

export function countPlayedMatch(): void {
  writeStore(playedKey, { matches: playedMatches() + 1 });
}
