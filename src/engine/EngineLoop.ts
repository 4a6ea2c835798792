import type { RacketPose } from '#core/physics/physicsConfig';
import type { EngineFrame, InitLab, InitSingle, ToWorker } from '#wire/engineProtocol';

/** What the page tells a running match. */
export type EngineControl = Exclude<ToWorker, InitSingle | InitLab | { k: 'poses' | 'dispose' }>;

/** A running match in the worker. Times are wall clock ms. */
export interface EngineLoop {
  pose(time: number, pose: RacketPose): void;
  /** What this kind of match doesn't know, it ignores. */
  control(message: EngineControl, now: number): void;
  /** Plays the ticks that are due. Null when there is nothing new to tell. */
  pump(now: number): EngineFrame | null;
}
