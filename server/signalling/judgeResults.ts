/**
 * How a match ended, by what its two players tell.
 *
 * Neither is believed alone: results that differ settle nothing, and a single one has to fit what the other side last
 * reported.
 */

import { defaultMatchRules } from '#core/match/matchRules';
import { gameWinner } from '#core/match/scoring';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { MatchResult, PointsBySide } from '#wire/signalling';

export interface MatchEnd {
  winner: Side;
  score: PointsBySide;
  hits: number;
  durationMs: number;
  forfeit: 'left' | 'gone' | null; // the loser left, or lost the connection and didn't come back
  notCounted: 'disputed' | null; // the players told different ends
}

/** What a side last told, and how long before the result: below 0 for what it still told afterwards. */
export interface LastReport {
  score: PointsBySide;
  hits: number | null;
  agoMs: number;
  isExcused?: boolean; // it would lose nothing by leaving
}

const shortestPointMs = 2000;
const mostDoubted = 3; // a line that loses a tenth of the packets brings 2 at most; one that loses a third, up to 6

/**
 * By the guest's word, the host gave itself points. A line that swallows strokes does the same, and then too the match
 * is nobody's.
 */
export const isCheated = (doubted = 0): boolean => doubted > mostDoubted;

/** Of the two results, one may be missing. */
export function judgeResults(
  [near, far]: readonly [MatchResult | null, MatchResult | null],
  reports: readonly [LastReport, LastReport],
  durationMs: number,
): MatchEnd | null {
  const told = near ?? far;
  if (!told) return null;
  const { winner, score } = told;
  // The loser's count, or a host could claim its points without a stroke.
  const [lost, won] = winner === 0 ? [far, near] : [near, far];
  const hits = lost?.hits ?? reports[otherSide(winner)].hits ?? won?.hits ?? 0;
  const end: MatchEnd = { winner, score, hits, durationMs, forfeit: null, notCounted: null };

  const isGame = gameWinner(score, defaultMatchRules) === winner;
  if (near && far) {
    const isClaimed = winner === 0 && isCheated(far.doubted);
    if (!isGame || isClaimed || !isSameEnd(near, far)) return { ...end, notCounted: 'disputed' };
  } else {
    const silent: Side = near ? 1 : 0;
    if (!isGame || reports[silent].isExcused || !canFollow(reports[silent], score))
      return { ...end, winner: silent, notCounted: 'disputed' };
  }
  return end;
}

function isSameEnd(a: MatchResult, b: MatchResult): boolean {
  return a.winner === b.winner && a.score[0] === b.score[0] && a.score[1] === b.score[1];
}

/** Whoever reports after the end that the other tells of must have seen it. */
function canFollow({ score: before, agoMs }: LastReport, after: PointsBySide): boolean {
  const won = [after[0] - before[0], after[1] - before[1]];
  const mostWon = agoMs < 0 ? 0 : 1 + agoMs / shortestPointMs;
  return Math.min(...won) >= 0 && won[0] + won[1] <= mostWon;
}
