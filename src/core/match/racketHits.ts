/**
 * Racket meets ball in a rally: which side hits within this tick, and the ball that comes of it.
 *
 * A player's racket is read for what it does; a computer's stroke is the shot it intends, played from the place
 * where its racket really met the ball.
 */
import { copy, length, lerp, type Vec3 } from '#core/maths/vec3';
import { measuredTuning } from '#core/physics/measuredTuning';
import {
  type BallState,
  isOverTable,
  otherSide,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { landingPoint } from '#core/physics/prediction';
import { rimFactor } from '#core/physics/racketContact';
import { type RacketSweepHit, racketSweep, sweepNearest, sweptCatch } from '#core/physics/racketSweep';
import { intentToBall } from '#core/strokes/computerStroke';
import { humanHitClassic } from '#core/strokes/humanStroke';
import { tornadoShot } from '#core/strokes/powerShot';
import { applyRubberToIntent, type ShotIntent } from '#core/strokes/shotShapes';
import { fastestChop, plainStroke, type StrokeFacts } from './countHit';
import type { MatchRules, RubberKind } from './matchRules';
import type { EngineName, ForcedHit, ForcedToss, MatchState, PlayerInput, ShotLabel } from './matchState';
import type { PhysicsVariant } from './PointPhysics';
import { mayStrike } from './referee';

/** What one tick is played with. */
export interface Turn {
  inputs: readonly [PlayerInput, PlayerInput];
  mayHit: readonly [boolean, boolean];
  toss: ForcedToss | null;
  hit: ForcedHit | null;
  racketsBefore: readonly [RacketPose, RacketPose]; // at the end of the last tick
  physics: PhysicsVariant;
}

export interface Stroke extends StrokeFacts {
  ball: BallState; // as it leaves the racket
  at: number; // fraction of the tick
}

/** A chop that was stopped at contact: the racket has slowed to a share of its recent downward speed. */
export function isFloatChop(chop: readonly number[], racket: RacketPose, config: PhysicsConfig): boolean {
  const { floatMinChop, floatStop } = config.racket;
  const fastest = fastestChop(chop);
  return fastest >= floatMinChop && length(racket.vel) <= floatStop * fastest;
}

export function shotLabel(float: boolean, racket: RacketPose): ShotLabel | null {
  if (float) return 'float';
  return racket.curl ? 'cork' : null;
}

/** Whether a contact with this side's racket would count now. */
export function mayMeetBall(
  state: MatchState,
  ball: BallState,
  side: Side,
  { mayHit }: Turn,
  rules: MatchRules,
): boolean {
  if (!mayHit[side]) return false;
  const { rally } = state;
  const legal = mayStrike(rally, side);
  const volley = rules.allowVolleys && rally.lastHitter === otherSide(side);
  if (!legal && !volley) return false;
  const leaving = ball.vel.z * sideSign(side) > 0;
  return !leaving || (legal && rally.bounces[side] > 0);
}

/** The ways of ball and racket over the tick, brought to a contact; null when they miss each other. */
export function findContact(
  state: MatchState,
  ahead: BallState,
  side: Side,
  { inputs, racketsBefore, physics }: Turn,
  engine: EngineName,
): RacketSweepHit | null {
  const before = racketsBefore[side];
  const racket = state.rackets[side];
  if (inputs[side].intent) return sweepNearest(state.ball, ahead, before, racket, physics.computer);
  const { config } = physics;
  const hit = racketSweep(state.ball, ahead, before, racket, config);
  if (hit || engine !== 'measured') return hit;
  return sweptCatch(state.ball, ahead, before, racket, side, measuredTuning.swept, config);
}

/** The stroke that follows from a contact. */
export function playContact(
  state: MatchState,
  ahead: BallState,
  side: Side,
  contact: RacketSweepHit,
  { inputs, physics }: Turn,
  rubber: RubberKind,
): Stroke {
  const { ball } = state;
  const incoming: BallState = {
    pos: copy(contact.ballPos),
    vel: lerp(ball.vel, ahead.vel, contact.t),
    spin: copy(ball.spin),
  };
  const facts = {
    ...plainStroke(side),
    at: contact.t,
    overTable: isOverTable(incoming.pos.x, incoming.pos.z),
    incoming: mayStrike(state.rally, side) ? incoming : null,
  };
  const { intent } = inputs[side];
  const { racket, offset } = contact;
  const config = physics.bySide[side];

  if (state.arcade?.armed[side]) {
    const ball = powerShot(incoming, racket, side, intent, physics.config, config);
    return { ...facts, ball, tornado: true };
  }
  if (intent) {
    const { computer } = physics;
    const played = applyRubberToIntent(intent, incoming.spin, rubber, computer);
    const ball = intentToBall(incoming.pos, played, side, computer, offset);
    return { ...facts, ball, shape: intent.shape ?? null, rim: rimFactor(offset, computer) };
  }
  const float = isFloatChop(state.chop[side], racket, config);
  const spinKeep = float ? config.racket.floatSpinKeep : 1;
  const hit = humanHitClassic(incoming, racket, side, config, spinKeep, offset);
  return {
    ...facts,
    ball: hit.ball,
    spinFault: hit.spinPush,
    shot: shotLabel(float, racket),
    shape: hit.shape,
    rim: hit.rim,
  };
}

/** Aimed where the computer wants to go, or where the player's own stroke would have landed. */
export function powerShot(
  incoming: BallState,
  racket: RacketPose,
  side: Side,
  intent: ShotIntent | undefined,
  config: PhysicsConfig,
  withRubber: PhysicsConfig,
): BallState {
  const aimX = intent ? intent.target.x : humanAim(incoming, racket, side, config, withRubber);
  return tornadoShot(incoming.pos, aimX, racket.vel.x, side, config);
}

function humanAim(
  incoming: BallState,
  racket: RacketPose,
  side: Side,
  config: PhysicsConfig,
  withRubber: PhysicsConfig,
): number {
  const { ball } = humanHitClassic(incoming, racket, side, withRubber);
  const landing: Vec3 = landingPoint(ball, config) ?? incoming.pos;
  return landing.x;
}
