/** How a rally was decided: as events for the page, and as the record that the host sends to the guest. */
import { copyScore } from '#core/match/copyState';
import type { MatchEvent, MatchScore, PointDecision, RallyOutcome } from '#core/match/matchState';

export function isVerdict({ type }: MatchEvent): boolean {
  return type === 'point' || type === 'let' || type === 'game' || type === 'match';
}

export function isSameVerdict(
  outcome: RallyOutcome | null,
  { kind, winner, reason }: PointDecision,
): boolean {
  if (outcome?.kind === 'point')
    return kind === 'point' && outcome.winner === winner && outcome.reason === reason;
  return outcome?.kind === kind;
}

/** The verdict that these events tell of, as the other device takes it over. */
export function decisionOf(events: readonly MatchEvent[], score: MatchScore): PointDecision {
  const decision: PointDecision = {
    kind: 'let',
    winner: 0,
    reason: 'stall',
    score: copyScore(score),
    shown: [score.points[0], score.points[1]],
    gameWon: null,
    matchWon: null,
  };
  for (const event of events) {
    if (event.type === 'point') {
      decision.kind = 'point';
      decision.winner = event.winner;
      decision.reason = event.reason;
      decision.shown = event.score;
    } else if (event.type === 'game') {
      decision.gameWon = event.winner;
    } else if (event.type === 'match') {
      decision.matchWon = event.winner;
    }
  }
  return decision;
}
