/**
 * What the page and the engine worker say to each other.
 *
 * Records tagged by `k`, copied when posted; only the buffers of `poses`, `net` and `send` are handed over.
 * Nothing is acknowledged, and what the running loop doesn't know it ignores. Every time is wall clock in ms,
 * which both threads derive from their own time origin, so theirs compare.
 */

import type { ArcadeFlags, RubberKind } from '#core/match/matchRules';
import type { EngineName, MatchEvent, MatchState } from '#core/match/matchState';
import type { Vec3 } from '#core/maths/vec3';
import type { AiProfile } from '#core/opponent/aiProfile';
import type { BallState, RacketPose, Side } from '#core/physics/physicsConfig';
import type { MatchPhysicsDescriptor } from '#core/physics/physicsStamp';
import type { NetStats } from './netStats';

export interface InitSingle {
  k: 'init-single';
  practice: boolean;
  servePractice: boolean;
  ai: Readonly<AiProfile>;
  firstServer: Side;
  seed: number;
  spinResponse: number; // 0.5 gentle, 0.8 full
  arcade?: ArcadeFlags;
  rubbers?: readonly [RubberKind, RubberKind];
  physics?: Exclude<EngineName, 'classic'>; // absent: classic
}

export interface InitLab {
  k: 'init-lab';
  drill: string;
  seed: number;
  bot?: number; // error rate, 0 to 1, of the automatic player on side 0
  physics?: Exclude<EngineName, 'classic'>;
}

export interface InitOnline {
  k: 'init-online';
  side: Side; // 0 hosts the match: its clock counts, and it decides points
  needsSync: boolean; // back after a reload: the peer has the match
  physics: MatchPhysicsDescriptor; // verified
  physicsHash: string;
  points?: readonly [number, number]; // where it goes on when the peer has lost it too
}

export interface DebugFeed {
  k: 'debugFeed';
  side: Side;
  ball: BallState;
  tornado?: true;
  serve?: true;
}

export type ToWorker =
  | InitSingle
  | InitLab
  | InitOnline
  | { k: 'poses'; n: number; data: Float64Array<ArrayBuffer> }
  | { k: 'serve'; toss: number } // 0 plain toss to 1 highest
  | { k: 'swipe'; on: boolean } // the pointer is held: a forward swipe may strike the tossed ball
  | { k: 'arm' }
  | { k: 'pause'; paused: boolean }
  | { k: 'debugScore'; points: [number, number] }
  | { k: 'debugMeter'; side: Side; value: number }
  | DebugFeed
  | { k: 'net'; buf: ArrayBuffer } // a packet from the peer
  | { k: 'link'; up: boolean } // to the peer
  | { k: 'freeze'; tick: number; side: Side; until: number } // a pause; who asked for it, and its end
  | { k: 'thaw' }
  | { k: 'dispose' };

export interface ArcadeView {
  meter: [number, number]; // 0 to 1
  armed: [boolean, boolean];
  tornado: Side | null; // whose power shot is in flight
  wind: Vec3; // m/s
  slow: boolean;
  tornados: [number, number];
}

/** A copy of what the page may know of the match after one tick. */
export interface FrameView {
  tick: number;
  time: number; // ms, of that tick
  corrections: number; // rollbacks so far
  phase: MatchState['phase'];
  phaseTick: number;
  ball: BallState;
  rackets: [RacketPose, RacketPose];
  rally: Pick<MatchState['rally'], 'server' | 'lastHitter' | 'bounces'>;
  score: MatchState['score'];
  arcade?: ArcadeView;
}

export interface EngineStats {
  stepMs: number; // spent on the ticks of this frame
  ticksPerSecond: number;
  rttMs: number | null;
  jitterMs: number | null;
  rollbacks: number;
  lastRollbackDepth: number; // ticks
  mispredictions: number;
  predictedHits: number;
  lagTicks: number;
  net?: NetStats;
}

export interface EngineFrame {
  view: FrameView;
  events: MatchEvent[]; // since the last frame, in order
  stats: EngineStats;
}

/** Where an online match stands. Times named `at` and `until` are of this device, the others of the host. */
export type OnlineStatus =
  | { s: 'countdown'; startAt: number; at: number }
  | { s: 'resuming'; resumeAt: number; at: number; points: [number, number]; server: Side }
  | { s: 'playing' }
  | { s: 'paused'; side: Side; tick: number; until: number }
  | { s: 'paused-link' } // the peer can't be reached
  | { s: 'physics-mismatch'; reason: 'peer' }; // for good

export type FromWorker =
  | ({ k: 'frame' } & EngineFrame)
  | { k: 'send'; buf: ArrayBuffer; reliable: boolean } // a packet for the peer
  | { k: 'online'; status: OnlineStatus };

const poseNumbers = 11; // time, position, velocity, normal, curl
export const maxPoseBatch = 64;

export const newPoseBatch = (): Float64Array<ArrayBuffer> => new Float64Array(maxPoseBatch * poseNumbers);

export function packPose(data: Float64Array, index: number, time: number, pose: Readonly<RacketPose>): void {
  const at = index * poseNumbers;
  data[at] = time;
  packVector(data, at + 1, pose.pos);
  packVector(data, at + 4, pose.vel);
  packVector(data, at + 7, pose.normal);
  data[at + 10] = pose.curl ?? Number.NaN;
}

function packVector(data: Float64Array, at: number, { x, y, z }: Readonly<Vec3>): void {
  data[at] = x;
  data[at + 1] = y;
  data[at + 2] = z;
}

export function decodePoses(
  count: number,
  data: Float64Array,
  sink: (time: number, pose: RacketPose) => void,
): void {
  const vector = (at: number): Vec3 => ({ x: data[at], y: data[at + 1], z: data[at + 2] });
  for (let index = 0; index < count; index++) {
    const at = index * poseNumbers;
    const pose: RacketPose = { pos: vector(at + 1), vel: vector(at + 4), normal: vector(at + 7) };
    const curl = data[at + 10];
    if (!Number.isNaN(curl)) pose.curl = curl;
    sink(data[at], pose);
  }
}
