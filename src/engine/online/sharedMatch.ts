/** The match as one device sends it to the other, in JSON. */
import { isMatchState } from '#core/match/isMatchState';
import type { MatchState } from '#core/match/matchState';
import { isRecord } from '#core/maths/canonicalJson';
import type { MatchPhysics } from '#core/physics/physicsStamp';
import { isPlausibleBall } from './packets';

export interface SharedMatch {
  sim: MatchState;
  points: number; // committed so far
}

/** Null for a text that is no match of this kind. */
export function parseSharedMatch(text: string, { arcade }: MatchPhysics): SharedMatch | null {
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch {
    return null;
  }
  if (!isRecord(value)) return null;
  const { sim, points } = value;
  if (!isMatchState(sim) || !isPlausibleBall(sim.ball)) return null;
  if (typeof points !== 'number' || !Number.isInteger(points) || points < 0) return null;
  return (sim.arcade === null) === (arcade === null) ? { sim, points } : null;
}
