/**
 * What a stroke can be: the five named shapes, the wish of a computer player or a drill, and the small
 * pieces that every stroke is bent with.
 *
 * A side's direction sign points along its shots in z; the depth of a point is its z times that sign, so the
 * opponent's half has positive depth. Topspin is positive for a ball that flies along that direction.
 */
import type { RubberKind } from '#core/match/matchRules';
import { length2 } from '#core/maths/detMath';
import { addScaled, clampLength, length, scale, type Vec3 } from '#core/maths/vec3';
import {
  type BallState,
  derivedConstants,
  type PhysicsConfig,
  type RacketPose,
  rubberTable,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { rimFactor } from '#core/physics/racketContact';

export type ShotShape = 'smash' | 'lob' | 'flick' | 'drop' | 'push';

export type ShotMiss = 'long' | 'wide' | 'net';

/** How a computer player misreads the ball and misplaces the racket; read by the racket-action solver. */
export interface ShotNoise {
  vel: Vec3; // m/s, misread ball velocity
  spin: Vec3; // rad/s, misread ball spin
  lateral: number; // face angle
  lift: number; // face angle
  push: number; // share of the push speed
  brush: number; // m/s
  sweep: number; // m/s
  spinWeight?: number; // how much the wished spin counts
  spinShare?: number; // share of the wished spin that is tried
}

/** What a computer player, a drill or the ball machine wants a stroke to do. */
export interface ShotIntent {
  target: Vec3; // landing point on the opponent's half, y 0
  speed: number; // m/s, horizontal; 0 for serves, whose solver chooses
  spin: Vec3; // rad/s after the contact
  apex?: number; // m above the table; a lob
  shape?: ShotShape; // reported with the hit
  miss?: ShotMiss; // the stroke is to miss this way
  wideSide?: -1 | 1; // side of x that a wide miss goes to; by default the target's
  noise?: ShotNoise;
}

/** What an off-centre contact takes from a stroke. */
export interface RimEffect {
  rim: number; // 0 clean to 1 at the edge of the blade
  pace: number; // factor on the speed
  spinKeep: number; // factor on the spin
  up: number; // lift, as a share of the horizontal speed
  across: number; // turn toward +x, as a share of the horizontal speed
}

/** The spin of a ball that flies along a horizontal unit direction. */
export function composeSpin(direction: Vec3, topspin: number, sidespin: number, corkscrew = 0): Vec3 {
  const size = length2(direction.x, direction.z);
  const unit = size > 1e-12 ? 1 / size : 0;
  const spin = {
    x: direction.z * unit * topspin,
    y: sidespin,
    z: -direction.x * unit * topspin,
  };
  if (corkscrew !== 0) {
    spin.x += direction.x * corkscrew;
    spin.z += direction.z * corkscrew;
  }
  return spin;
}

/** What the rubber makes of a wish: less spin or pace, and some of the incoming spin from a passive one. */
export function applyRubberToIntent(
  intent: ShotIntent,
  incomingSpin: Vec3,
  kind: RubberKind,
  config: PhysicsConfig,
): ShotIntent {
  if (kind === 'inverted') return intent;
  const rubber = rubberTable[kind];
  const made = scale(intent.spin, rubber.spinMade);
  const spin = rubber.passive ? addScaled(made, incomingSpin, rubber.spinRetain) : made;
  return { ...intent, spin: clampLength(spin, config.ball.maxSpin), speed: intent.speed * rubber.pace };
}

export function applyRubberToServeSpin(spin: Vec3, kind: RubberKind): Vec3 {
  return kind === 'inverted' ? spin : scale(spin, rubberTable[kind].spinMade);
}

/** The shape that a racket's motion asks for at this contact, or null for an ordinary stroke. */
export function shotShape(
  ball: BallState,
  racket: RacketPose,
  side: Side,
  config: PhysicsConfig,
): ShotShape | null {
  const { shapes } = config;
  const sign = sideSign(side);
  const height = ball.pos.y - config.table.height;
  const netDistance = -ball.pos.z * sign;
  const swing = racket.vel.z * sign;
  const chop = -racket.vel.y;

  if (height >= shapes.smashHeight && swing >= shapes.smashSwing) return 'smash';
  if (
    netDistance >= shapes.lobDepth &&
    swing >= shapes.lobMinSwing &&
    swing <= shapes.lobSwing &&
    racket.vel.y >= 0
  ) {
    return 'lob';
  }

  const overNearTable =
    netDistance > 0 &&
    netDistance <= shapes.touchDepth &&
    Math.abs(ball.pos.x) <= derivedConstants(config).halfWidth;
  if (!overNearTable) return null;
  if (swing >= shapes.flickSwing && height <= shapes.flickHeight) return 'flick';
  if (swing >= shapes.dropMinSwing && swing <= shapes.dropSwing) return 'drop';
  if (swing < shapes.dropMinSwing && chop >= shapes.dropMinSwing && chop <= shapes.pushChop) return 'push';
  return null;
}

/** What the contact's offset from the blade centre costs; nothing inside the sweet spot or without an offset. */
export function rimEffect(offset: Vec3 | null, config: PhysicsConfig): RimEffect {
  const { racket } = config;
  const rim = offset ? rimFactor(offset, config) : 0;
  const strength = rim * racket.rimPenalty;
  if (!offset || strength <= 0) return { rim, pace: 1, spinKeep: 1, up: 0, across: 0 };

  const wobble = racket.rimWobble * strength;
  const distance = length(offset);
  return {
    rim,
    pace: 1 - racket.rimPace * strength,
    spinKeep: 1 - racket.rimSpin * strength,
    up: (wobble * offset.y) / distance,
    across: (wobble * offset.x) / distance,
  };
}

/**
 * Lifts a velocity by `up` and turns it by `across`, both shares of its horizontal speed, which stays the same.
 */
export function liftAndTurn(vel: Vec3, up: number, across: number): Vec3 {
  const speed = length2(vel.x, vel.z);
  const x = vel.x + across * speed;
  const turned = length2(x, vel.z);
  const keep = turned > 0 ? speed / turned : 0;
  return { x: x * keep, y: vel.y + up * speed, z: vel.z * keep };
}
