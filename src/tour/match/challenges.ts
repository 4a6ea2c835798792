/** The one small goal that each opponent of the World Tour sets for a match, followed from point to point. */

import type { ChallengeId } from '#core/tour/tourTypes';

export interface PointLogEntry {
  readonly won: boolean; // by the player, as all of these
  readonly served: boolean;
  readonly hits: number; // of the rally, by both, with the serve
  readonly t: number; // s of the simulation, at the point's end
}

export interface ChallengeStatus {
  readonly status: 'progress' | 'met' | 'failed';
  readonly detail: string;
}

const longRally = 8; // hits
const firstServes = 3;

interface Tally {
  you: number;
  them: number;
  maxDeficit: number;
  streak: number; // points won in a row by now
  bestStreak: number;
  servedPlayed: number; // of the player's first three serves
  servedWon: number;
  received: number; // points won on the opponent's serve
  longRallyWon: boolean;
  lastT: number; // s
}

function tallyPoints(log: readonly PointLogEntry[]): Tally {
  const tally: Tally = {
    you: 0,
    them: 0,
    maxDeficit: 0,
    streak: 0,
    bestStreak: 0,
    servedPlayed: 0,
    servedWon: 0,
    received: 0,
    longRallyWon: false,
    lastT: 0,
  };
  for (const { won, served, hits, t } of log) {
    if (won) {
      tally.you++;
      tally.streak++;
      if (!served) tally.received++;
      if (hits >= longRally) tally.longRallyWon = true;
    } else {
      tally.them++;
      tally.streak = 0;
    }
    if (served && tally.servedPlayed < firstServes) {
      tally.servedPlayed++;
      if (won) tally.servedWon++;
    }
    tally.bestStreak = Math.max(tally.bestStreak, tally.streak);
    tally.maxDeficit = Math.max(tally.maxDeficit, tally.them - tally.you);
    tally.lastT = t;
  }
  return tally;
}

interface Challenge {
  /** The goal is reached, and stays so. Without it there is only something to avoid until the end. */
  reached?(tally: Tally): boolean;
  broken?(tally: Tally, seconds: number): boolean;
  detail?(tally: Tally): string;
}

const count = (reached: number, goal: number): string => `${Math.min(reached, goal)}/${goal}`;

const challenges: Readonly<Record<ChallengeId, Challenge>> = {
  margin5: { broken: ({ them }) => them > 5, detail: ({ them }) => `${them}/5` },
  noTrail3: { broken: ({ maxDeficit }) => maxDeficit >= 3 },
  comeback3: { reached: ({ maxDeficit }) => maxDeficit >= 3 },
  streak4: { reached: ({ bestStreak }) => bestStreak >= 4, detail: ({ bestStreak }) => count(bestStreak, 4) },
  serveFirst3: {
    reached: ({ servedWon }) => servedWon >= firstServes,
    broken: ({ servedPlayed, servedWon }) => servedWon < servedPlayed,
    detail: ({ servedWon }) => count(servedWon, firstServes),
  },
  longRally8: { reached: ({ longRallyWon }) => longRallyWon },
  neverBehind: { broken: ({ maxDeficit }) => maxDeficit > 0 },
  receive5: { reached: ({ received }) => received >= 5, detail: ({ received }) => count(received, 5) },
  fast4: { broken: (_, seconds) => seconds >= 240 },
};

/** With `end` it is the verdict, without it the state of play. */
export function challengeStatus(
  id: ChallengeId,
  log: readonly PointLogEntry[],
  end?: { readonly won: boolean; readonly seconds: number },
): ChallengeStatus {
  const { reached, broken, detail } = challenges[id];
  const tally = tallyPoints(log);
  const isReached = reached?.(tally) ?? false;
  const isBroken = broken?.(tally, end?.seconds ?? tally.lastT) ?? false;
  const text = detail?.(tally) ?? '';
  if (end)
    return { status: end.won && !isBroken && (isReached || !reached) ? 'met' : 'failed', detail: text };
  if (id === 'comeback3') return { status: 'progress', detail: isReached ? 'Come back!' : text }; // half of it
  return { status: isBroken ? 'failed' : isReached ? 'met' : 'progress', detail: text };
}
