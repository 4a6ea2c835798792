/**
 * A tick of a rally in the lab engine, where the rackets take part in the ball's timeline: several contacts may
 * follow each other within one tick, and a stroke is what the rubber makes of the paddle's real motion.
 */
import { length, vec } from '#core/maths/vec3';
import { copyBallInto } from '#core/physics/ballState';
import {
  type ContactHooks,
  type ContactRecord,
  measuredStep,
  newContactBuffer,
} from '#core/physics/contactTimeline';
import type { MeasuredProfile, MeasuredSetup } from '#core/physics/measuredFlight';
import { paddleContactTuning } from '#core/physics/measuredTuning';
import { newPaddleSweep, type PaddleSweep, paddleAt, sweepPaddle } from '#core/physics/paddleSweep';
import { type BallState, isOverTable, type RacketPose, type Side } from '#core/physics/physicsConfig';
import { rimFactor } from '#core/physics/racketContact';
import { type AssistLevel, assistMeasuredHit } from '#core/strokes/measuredAssist';
import { solveIntentStroke } from '#core/strokes/racketAction';
import { copyBall } from './copyState';
import { plainStroke, type StrokeFacts } from './countHit';
import type { FreeBall } from './FreeBall';
import type { MatchRules, RubberKind } from './matchRules';
import type { MatchState } from './matchState';
import { isFloatChop, mayMeetBall, powerShot, shotLabel, type Turn } from './racketHits';
import { mayStrike } from './referee';

/** Books a stroke: the facts, its place in the tick (0 to 1) and which contact of the tick it was. */
type BookStroke = (
  state: MatchState,
  stroke: StrokeFacts,
  turn: Turn,
  at: number,
  contactOrdinal: number,
) => void;

/** The tick being played. */
interface Now {
  state: MatchState;
  turn: Turn;
  setup: MeasuredSetup;
}

/**
 * Lays out both paddles' motion, then lets `measuredStep` run the tick and call back: `mayHit`
 * asks whether a paddle may meet the ball, `contact` settles what was met. The callbacks get only
 * the side or the record and the ball, so `now` carries the rest of the tick to them.
 */
export class LabRally implements ContactHooks {
  private readonly buffer;
  private readonly paddles: readonly [PaddleSweep, PaddleSweep];
  /**
   * Set only while `measuredStep` runs; outside it the callbacks do nothing.
   */
  private now: Now | null = null;

  constructor(
    private readonly profile: MeasuredProfile,
    private readonly rubbers: readonly [RubberKind, RubberKind],
    private readonly assist: AssistLevel,
    private readonly rules: MatchRules,
    private readonly freeBall: FreeBall,
    private readonly book: BookStroke,
  ) {
    const { timeline, rubbers: responses } = profile;
    this.buffer = newContactBuffer(timeline.contactBudget);
    // Index and side must agree, as `racketAt` looks a paddle up by side. The inverted response is
    // only a start: `play` hands over each player's own rubber before every step.
    this.paddles = [newPaddleSweep(0, responses.inverted), newPaddleSweep(1, responses.inverted)];
  }

  play(state: MatchState, turn: Turn, setup: MeasuredSetup): void {
    const { dt } = turn.physics;
    // Both sweeps must be ready before the ball moves, as either paddle may be met during the
    // step. Each runs from the racket's pose before the tick to its present one.
    for (const sweep of this.paddles) {
      const { side } = sweep;
      const response = this.profile.rubbers[this.rubbers[side]];
      const { reach } = paddleContactTuning;
      const racket = state.rackets[side];
      sweepPaddle(sweep, turn.racketsBefore[side], racket, dt, response, turn.mayHit[side], reach);
    }
    this.now = { state, turn, setup };
    measuredStep(state.ball, dt, setup, this.paddles, this.buffer, this);
    this.now = null;
  }

  /**
   * Reads the state afresh at each call. An earlier contact in the same tick may have ended the
   * rally or changed whose stroke it is, and then the answer changes too.
   */
  mayHit(side: Side, ball: BallState): boolean {
    if (!this.now) return false;
    const { state, turn } = this.now;
    return state.phase === 'rally' && mayMeetBall(state, ball, side, turn, this.rules);
  }

  contact(record: ContactRecord, ball: BallState): void {
    if (!this.now) return;
    if (record.kind === 'paddle') this.strike(this.now, record, ball);
    else this.freeBall.report(this.now.state, record);
  }

  /**
   * Gathers the facts of the stroke, replaces the ball with what the stroke makes of it, and books
   * it last, when both are complete.
   */
  private strike({ state, turn, setup }: Now, record: ContactRecord, ball: BallState): void {
    const { side, pos, normal, surfaceVel } = record;
    const { dt, config, bySide } = turn.physics;
    // The contact's time as a share of the tick: with a tick of 1/120 s, a contact 1/480 s into it
    // gives 0.25.
    const at = record.time / dt;
    const racket = this.racketAt(state, side, at);
    // Built from the record's values before the contact, because `ball` is overwritten below.
    const incoming = copyBall({ pos, vel: record.velIn, spin: record.spinIn });
    const { intent } = turn.inputs[side];
    const rubber = this.profile.rubbers[this.rubbers[side]];
    // The facts hold the incoming ball only if the rally lets this side strike now; otherwise it
    // is null.
    const stroke: StrokeFacts = {
      ...plainStroke(side),
      overTable: isOverTable(pos.x, pos.z),
      incoming: mayStrike(state.rally, side) ? incoming : null,
      tornado: state.arcade?.armed[side] === true,
    };

    // An armed power shot comes first: it takes the intent along, but skips the rim and the
    // assist.
    if (stroke.tornado) {
      copyBallInto(ball, powerShot(incoming, racket, side, intent, config, bySide[side]));
    } else {
      // The distance from the blade's centre and the record's `assist` are added and passed as one
      // offset: 0.05 and 0.02 count as 0.07.
      stroke.rim = rimFactor(vec(length(record.offset) + record.assist), config);
      // With an intent the solver alone decides the ball. Without one the paddle's real motion
      // does, helped by the assist level, and the shot is named from that motion.
      if (intent) {
        copyBallInto(ball, solveIntentStroke(incoming, intent, side, rubber, setup).ball);
        stroke.shape = intent.shape ?? null;
      } else {
        const hit = assistMeasuredHit(
          { ball: incoming, normal, surfaceVel, side, rubber },
          setup,
          this.assist,
        );
        copyBallInto(ball, hit.ball);
        // What the assist added is noted in the record, next to the contact it belongs to.
        record.assistPitch = hit.pitch;
        record.assistBrush = hit.brush;
        record.assistPush = hit.push;
        stroke.shot = shotLabel(isFloatChop(state.chop[side], racket, config), racket);
      }
    }
    // The record is already counted at this point, so the third contact of the tick has ordinal 2.
    this.book(state, stroke, turn, at, this.buffer.count - 1);
  }

  /**
   * The pose part way through the tick, where the ball was met, rather than at its end. The sweep
   * doesn't hold `curl`, so that comes from the racket's present state.
   */
  private racketAt(state: MatchState, side: Side, share: number): RacketPose {
    const racket: RacketPose = { pos: vec(), vel: vec(), normal: vec() };
    paddleAt(this.paddles[side], share, racket.pos, racket.normal, racket.vel);
    const { curl } = state.rackets[side];
    if (curl) racket.curl = curl;
    return racket;
  }
}
