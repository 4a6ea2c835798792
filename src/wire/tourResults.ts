/** The World Tour as the server keeps it. */

import { isRecord } from '#core/maths/canonicalJson';
import { isNumber, isText, recordOf } from './readFields';

/** What the server made of a World Tour result. */
export interface TourReward {
  opponent: string; // the stage's id
  stars: number; // of this match
  best: number;
  note?: 'invalid' | 'locked';
  reward?: { looks: string[]; granted: string[] };
}

export function parseTourReward(value: unknown): TourReward | null {
  if (!isRecord(value)) return null;
  const { opponent, stars, best, note, reward } = value;
  if (!isText(opponent) || !isNumber(stars) || !isNumber(best)) return null;
  const looks = isRecord(reward) ? stringListOrNull(reward.looks) : null;
  const granted = isRecord(reward) ? stringListOrNull(reward.granted) : null;
  return {
    opponent,
    stars,
    best,
    ...((note === 'invalid' || note === 'locked') && { note }),
    ...(looks && granted && { reward: { looks, granted } }),
  };
}

function stringListOrNull(value: unknown): string[] | null {
  return Array.isArray(value) && value.every(isText) ? value : null;
}

/** By stage id. */
export type TourResults = Record<string, { best: number; wins: number }>;

export function parseTourResults(value: unknown): TourResults {
  const results: TourResults = {};
  for (const [opponent, entry] of Object.entries(recordOf(value))) {
    if (!isRecord(entry) || !isNumber(entry.best) || !isNumber(entry.wins)) continue;
    results[opponent] = { best: entry.best, wins: entry.wins };
  }
  return results;
}
