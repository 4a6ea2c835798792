import type { RacketPose } from '#core/physics/physicsConfig';
import type {
  EngineFrame,
  FromWorker,
  InitLab,
  InitOnline,
  InitSingle,
  ToWorker,
} from '#wire/engineProtocol';

/** What the page tells a running match. */
export type EngineControl = Exclude<
  ToWorker,
  InitSingle | InitLab | InitOnline | { k: 'poses' } | { k: 'dispose' }
>;

/** A running match in the worker. Times are wall clock ms. */
export interface EngineLoop {
  pose(time: number, pose: RacketPose): void;
  /** What this kind of match doesn't know, it ignores. */
  control(message: EngineControl, now: number): void;
  /** Plays the ticks that are due. Null when there is nothing new to tell. */
  pump(now: number): EngineFrame | null;
}

/** What a match may use of its thread. */
export interface LoopThread {
  readonly now: () => number; // wall clock ms
  readonly random: () => number; // 0 to 1
  readonly post: (message: FromWorker) => void;
}
