/**
 * The records of a match: what the simulation keeps, what goes in on each tick and what comes out.
 *
 * All of it is plain data. The state travels between devices as JSON, so "none" is null there and never a
 * missing member; options and events leave out what doesn't apply.
 *
 * Metres, seconds and radians. A tick is 1/120 s.
 */

import type { Vec3 } from '#core/maths/vec3';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import type { BallState, RacketPose, Side } from '#core/physics/physicsConfig';
import type { AssistLevel } from '#core/strokes/measuredAssist';
import type { ShotIntent, ShotShape } from '#core/strokes/shotShapes';
import type { ArcadeFlags, RubberKind } from './matchRules';

export type EngineName = 'classic' | 'measured' | 'lab';

export type MatchPhase = 'serveReady' | 'toss' | 'rally' | 'pointOver' | 'matchOver';

export type PointReason =
  | 'serve-missed'
  | 'serve-fault'
  | 'double-bounce'
  | 'missed-table'
  | 'own-side'
  | 'double-hit'
  | 'volley'
  | 'not-returned'
  | 'stall';

export type RallyOutcome = { kind: 'point'; winner: Side; reason: PointReason } | { kind: 'let' };

/** The referee's record of one rally. */
export interface RallyState {
  server: Side;
  lastHitter: Side | null; // of the last legal stroke; null until the server strikes
  serving: boolean; // until the receiver's first legal return
  bounces: [number, number]; // on each half since the last legal stroke
  bounceOrder: Side[]; // the halves of those bounces, in order
  serveTouchedNet: boolean; // the served ball touched the net or a post
  outcome: RallyOutcome | null; // null while the rally lasts
}

/** What the referee hears of. */
export type RallyEvent =
  | { type: 'hit'; side: Side; overTable: boolean } // overTable: the contact lay above the table's top
  | { type: 'net' } // net, cord or post
  | { type: 'table'; side: Side }
  | { type: 'floor' }
  | { type: 'tableSide' }
  | { type: 'stall' };

export interface MatchScore {
  points: [number, number]; // in the current game
  games: [number, number];
  firstServer: Side; // of the current game
  winner: Side | null; // of the match
}

/** The way in which misjudged spin spoils a stroke. */
export type SpinFaultKind = 'net' | 'long' | 'wide';

interface SpinFault {
  side: Side;
  kind: SpinFaultKind;
}

/** A stroke the display names: a chop stopped at contact, or a corkscrew. */
export type ShotLabel = 'float' | 'cork';

export interface ArcadeState {
  meter: [number, number]; // 0 empty to 1 full
  armed: [boolean, boolean]; // the side's next hit is its power shot
  rallyHits: number; // returns counted for the meter in this rally
  tornado: Side | null; // whose power shot is in flight
  tornados: [number, number]; // power shots played
  pointNo: number; // points started; the wind's index
  game: number; // games finished when the meters were last emptied
  wind: Vec3; // m/s, y always 0
  slow: boolean; // slow motion for this point
  seed: number; // unsigned 32-bit
}

/** The whole simulated state: a deep copy is a complete snapshot. */
export interface MatchState {
  tick: number; // ticks stepped since the match was made
  phase: MatchPhase;
  phaseTick: number; // ticks since the phase began
  ball: BallState;
  rackets: [RacketPose, RacketPose]; // as used in this tick
  rally: RallyState;
  score: MatchScore;
  lastActivityTick: number; // of the last rally event or new serve; drives the stall rule
  awaitingPoint: boolean; // decided, but the point comes from outside
  spinFault: SpinFault | null; // of the last stroke
  chop: [number[], number[]]; // recent downward racket speeds, m/s, newest last
  hitChop: number; // the striker's greatest chop speed at the last hit, m/s
  arcade: ArcadeState | null; // null without arcade rules
}

export interface MatchOptions {
  scoring?: boolean; // default true; false: points are announced, the score stays
  firstServer?: Side; // default 0
  fixedServer?: Side | null; // default null; serves every point
  pointDelay?: number; // s between a point and the next serve, default 1.3
  minHold?: number; // s the ball is held before a toss, default 0.35
  scoreAuthority?: boolean; // default true; false: points come through `applyRemotePoint`
  rubbers?: readonly [RubberKind, RubberKind]; // default inverted on both
  physics?: EngineName; // default classic
  profile?: MeasuredProfile; // of the measured engines, default `measuredModel`
  arcade?: ArcadeFlags | null; // default null; a record switches the arcade rules on
  seed?: number; // of the wind, unsigned 32-bit, default 0
  assist?: AssistLevel; // human hit assist of the lab engine, default full
}

/** One side's doing in one tick. */
export interface PlayerInput {
  racket: RacketPose;
  serve?: boolean; // toss now; heard only from the server while the serve is ready
  toss?: number; // toss height, 0 plain to 1 highest
  serveStrike?: boolean; // strike the held ball straight from the hand
  arm?: boolean; // arm the power shot
  intent?: ShotIntent; // the computer's stroke, played in place of the racket's motion
}

/** Something that has to happen in a tick, whatever the simulation would find by itself. */
export type ForcedEvent = ForcedToss | ForcedArm | ForcedHit;

export interface ForcedToss {
  type: 'toss';
  side: Side;
  height?: number; // 0 to 1
}

export interface ForcedArm {
  type: 'arm';
  side: Side;
}

export interface ForcedHit {
  type: 'hit';
  side: Side;
  ball: BallState; // right after the hit
  overTable: boolean;
  subtick?: number; // place in the tick, 0 to 65535; default 65535, its end
  contactOrdinal?: number; // which contact of the tick, default 0
  shape?: ShotShape;
  rim?: number; // 0 clean to 1 on the rim
  spinFault?: SpinFaultKind;
  shot?: ShotLabel;
  arcade?: { meter: number; tornado: boolean }; // the hitter's meter after the hit
}

export interface StepOptions {
  allowHit?: readonly [boolean, boolean]; // default both; without it a side acts through forced events only
  forced?: readonly ForcedEvent[];
}

/** The racket hit or serve strike of the last step, as the other device needs it. */
export interface LastHit {
  side: Side;
  ball: BallState; // right after the hit
  subtick: number; // 0 to 65535, the end of the tick
  contactOrdinal: number;
  overTable: boolean;
}

/** A point or let decided elsewhere. Of a let, only `kind` is read. */
export interface PointDecision {
  kind: 'point' | 'let';
  winner: Side;
  reason: PointReason;
  score: MatchScore; // after the point
  shown: [number, number]; // the points to display
  gameWon: Side | null;
  matchWon: Side | null;
}

export type MatchEvent =
  | { type: 'serveReady'; server: Side }
  | { type: 'toss'; side: Side; height?: number } // height only above 0
  | HitEvent
  | { type: 'bounce'; side: Side; pos: Vec3; vIn: Vec3; vOut: Vec3; edge?: true }
  | { type: 'net'; pos: Vec3; cord: boolean; post?: true }
  | { type: 'tableSide'; pos: Vec3 }
  | { type: 'floor'; pos: Vec3 }
  | PointEvent
  | { type: 'let' }
  | { type: 'game'; winner: Side; games: [number, number] }
  | { type: 'match'; winner: Side }
  | { type: 'armed'; side: Side };

export interface HitEvent {
  type: 'hit';
  side: Side;
  speed: number; // of the ball right after the hit, m/s
  spin: number; // rad/s
  pos: Vec3;
  shot?: ShotLabel;
  tornado?: true;
  shape?: ShotShape;
  rim?: number; // above 0, to 1 on the rim
}

export interface PointEvent {
  type: 'point';
  winner: Side;
  reason: PointReason;
  score: [number, number]; // the points to display
  spinFault?: SpinFaultKind; // misjudged spin lost the point
}
