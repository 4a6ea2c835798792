/**
 * From what happens to the ball to the score: hears the rally's events, ends the rally when the referee has
 * decided it, and announces points, games and the match.
 *
 * In an online match only the host scores. The guest's rally ends all the same, and its point waits for the
 * host's decision.
 */
import type { Side } from '#core/physics/physicsConfig';
import { rewardPoint } from './arcadeRules';
import { copyScore } from './copyState';
import { enterPhase } from './enterPhase';
import type { MatchRules } from './matchRules';
import type {
  MatchEvent,
  MatchState,
  PointDecision,
  PointEvent,
  PointReason,
  RallyEvent,
  RallyOutcome,
  SpinFaultKind,
} from './matchState';
import { refereeRally } from './referee';
import { awardPoint, withOneMore } from './scoring';

interface DecidedPoint {
  winner: Side;
  reason: PointReason;
}

export class Scorekeeper {
  constructor(
    private readonly rules: MatchRules,
    private readonly scoring: boolean, // false: points are announced, the score stays
    private readonly authority: boolean, // false: points are decided elsewhere
    private readonly emit: (event: MatchEvent) => void,
  ) {}

  hear(state: MatchState, event: RallyEvent): void {
    state.lastActivityTick = state.tick;
    state.rally = refereeRally(state.rally, event);
    const { outcome } = state.rally;
    if (!outcome) return;

    endRally(state, outcome);
    if (this.authority) this.score(state, outcome);
    else state.awaitingPoint = true;
  }

  /** Scores a point that a restored state still waits for. */
  settle(state: MatchState): void {
    const { outcome } = state.rally;
    if (!state.awaitingPoint || !this.authority || !outcome) return;
    state.awaitingPoint = false;
    this.score(state, outcome);
  }

  /** Takes over a point that was decided elsewhere. */
  apply(state: MatchState, decision: PointDecision): void {
    state.awaitingPoint = false;
    if (state.phase !== 'pointOver' && state.phase !== 'matchOver') {
      const { winner, reason } = decision;
      const outcome: RallyOutcome =
        decision.kind === 'let' ? { kind: 'let' } : { kind: 'point', winner, reason };
      state.rally = { ...state.rally, outcome };
      endRally(state, outcome);
    }
    if (decision.kind === 'let') {
      this.emit({ type: 'let' });
      return;
    }

    state.score = copyScore(decision.score);
    this.emit(pointEvent(state, decision, decision.shown));
    const { gameWon, matchWon } = decision;
    if (gameWon !== null) this.emit({ type: 'game', winner: gameWon, games: [...decision.score.games] });
    if (matchWon !== null) this.emit({ type: 'match', winner: matchWon });
  }

  private score(state: MatchState, outcome: RallyOutcome): void {
    if (outcome.kind === 'let') {
      this.emit({ type: 'let' });
      return;
    }
    if (!this.scoring) {
      this.emit(pointEvent(state, outcome, state.score.points));
      return;
    }

    const { winner } = outcome;
    const before = state.score.points;
    const { score, gameWon, matchWon } = awardPoint(state.score, winner, this.rules);
    state.score = score;
    // A point that wins a game is shown with that game, though the next one starts at 0-0.
    const shown = gameWon === null ? score.points : withOneMore(before, winner);
    this.emit(pointEvent(state, outcome, shown));
    if (gameWon !== null) this.emit({ type: 'game', winner: gameWon, games: [...score.games] });
    if (matchWon !== null) this.emit({ type: 'match', winner: matchWon });
  }
}

function endRally(state: MatchState, outcome: RallyOutcome): void {
  enterPhase(state, 'pointOver');
  if (outcome.kind === 'point' && state.arcade) rewardPoint(state.arcade, outcome.winner);
}

function pointEvent(
  state: MatchState,
  { winner, reason }: DecidedPoint,
  shown: readonly [number, number],
): PointEvent {
  const event: PointEvent = { type: 'point', winner, reason, score: [shown[0], shown[1]] };
  const fault = state.spinFault;
  if (fault && fault.side !== winner && explainsPoint(fault.kind, reason)) event.spinFault = fault.kind;
  return event;
}

function explainsPoint(fault: SpinFaultKind, reason: PointReason): boolean {
  return reason === 'missed-table' || (fault === 'net' && reason === 'own-side');
}
