import type { RubberKind } from '#core/match/matchRules';
import { length2 } from '#core/maths/detMath';
import type { Rng } from '#core/maths/Rng';
import { distance, type Vec3 } from '#core/maths/vec3';
import {
  type BallState,
  basePhysicsConfig,
  type PhysicsConfig,
  type RacketPose,
  type Side,
} from '#core/physics/physicsConfig';
import type { ShotIntent } from '#core/strokes/shotShapes';
import type { AiProfile } from './aiProfile';
import type { Motion } from './swing';

/** What an opponent decides with. Each stream of chance has its own kind of draws, in a fixed order. */
export interface OpponentMind {
  readonly side: Side;
  readonly profile: Readonly<AiProfile>;
  readonly cfg: PhysicsConfig; // in force, with the point's wind and slow motion
  readonly rubber: RubberKind;
  readonly oppRubber: RubberKind;
  readonly rng: Rng; // decisions
  readonly shapeRng: Rng; // shapes and toss
  readonly noiseRng: Rng; // errors of hand and eye
}

export interface ChosenShot {
  intent: ShotIntent;
  motion: Motion;
}

/** The stroke an opponent is on its way to. */
export interface ShotPlan extends ChosenShot {
  target: Vec3; // where it means to meet the ball
  contactTick: number;
}

/** What an opponent's footwork goes by. */
export interface OpponentBody {
  readonly side: Side;
  readonly profile: Readonly<AiProfile>;
  readonly cfg: PhysicsConfig;
  readonly spine: Readonly<Vec3>;
  readonly serveSpot: Readonly<Vec3>;
  readonly racket: RacketPose;
  readonly plan: ShotPlan | null;
  readonly incomingBounce: number | null; // m from the net, of the coming ball's first bounce on this half
}

/** How the pattern of an opponent's aim spreads its shots. */
export const placementTuning = {
  safeWide: 0.3, // chance of a wide ball
  safeForehand: 0.5, // share of the width that the others use, toward the other side's forehand
  shortShare: 0.35,
  short: [0.15, 0.4], // shares of the half's depth
  deep: [0.75, 0.95],
  moving: 0.8, // m/s; a player faster than this is sent the wrong way
  serveShort: 0.4, // chance of a short serve, unless the profile has its own
  safeServe: 0.4, // share of the width
} as const;

const floatSpinShare = 0.06; // what is left of a chop's spin when the racket stops at contact
const shortBallDepth = 0.6; // m from the net
const atServeSpot = 0.03; // m
const fastBallSpeed = 6; // m/s along the floor, before the time scale

/** Whether a server stands where it serves from. */
export function isAtServeSpot({ serveSpot, spine }: OpponentBody): boolean {
  return distance(spine, serveSpot) <= atServeSpot;
}

export function floatSpin(spin: number): number {
  return spin * floatSpinShare;
}

/** `bounce` is the ball's first bounce on this half, in metres from the net, if it is known. */
export function isShortBall(bounce: number | null): boolean {
  return bounce !== null && bounce <= shortBallDepth;
}

export function isKnownForShortGame({ signature }: Readonly<AiProfile>): boolean {
  return signature === 'flick' || signature === 'push' || signature === 'shortPush';
}

export function isFastBall({ vel }: BallState, config: PhysicsConfig, share = 1): boolean {
  const speedUnit = config.assist.maxShotSpeed / basePhysicsConfig.assist.maxShotSpeed;
  return length2(vel.x, vel.z) >= fastBallSpeed * share * speedUnit;
}
