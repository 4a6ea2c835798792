/** Quick matches that the server hasn't heard of yet, by the account that played them. Those of the World Tour wait in its progress. */

import { isRecord } from '#core/maths/canonicalJson';
import { type AiLevel, aiLevels } from '#core/opponent/aiProfile';
import { isText, isWhole, listOf } from '#wire/readFields';
import { loadRecord, saveRecord } from './keptRecords';

/** A finished match against the computer. */
export interface UnsentMatch {
  readonly id: string; // by which the server knows a match that it is told of again
  readonly difficulty: AiLevel;
  readonly won: boolean;
  readonly scoreFor: number;
  readonly scoreAgainst: number;
  readonly durationS: number; // on the wall clock
}

const keyOf = (userId: string): string => `brimvale.results.v1:${userId}`;

/** Oldest first. */
export const loadUnsentMatches = (userId: string): readonly UnsentMatch[] =>
  listOf(loadRecord(keyOf(userId))).flatMap((stored) => parseUnsentMatch(stored) ?? []);

export function saveUnsentMatches(userId: string, matches: readonly UnsentMatch[]): void {
  saveRecord(keyOf(userId), matches.length > 0 ? matches : null);
}

export function parseUnsentMatch(value: unknown): UnsentMatch | null {
  if (!isRecord(value)) return null;
  const { id, won, scoreFor, scoreAgainst, durationS } = value;
  const difficulty = aiLevels.find((level) => level === value.difficulty);
  if (!isText(id) || !/^[\w-]{1,64}$/.test(id) || !difficulty || typeof won !== 'boolean') return null;
  if (!isWhole(scoreFor, 0, 99) || !isWhole(scoreAgainst, 0, 99) || !isWhole(durationS)) return null;
  return { id, difficulty, won, scoreFor, scoreAgainst, durationS };
}
