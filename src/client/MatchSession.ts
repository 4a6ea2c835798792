import type { PhysicsInfo } from '#view/physicsInfo';
import type { MatchPresenter } from './MatchPresenter';

/** What every running match, drill or lesson offers the game. */
export interface MatchSession {
  readonly presenter: MatchPresenter | null; // null while no engine runs
  readonly physics: PhysicsInfo | null; // null until two devices have agreed on it
  readonly isPaused: boolean;
  frame(dtS: number, menuOpen: boolean): void; // once per animation frame
  dispose(): void; // the session is dead afterwards
}

/** One that runs on this device alone, and so can stand still. */
export interface LocalSession extends MatchSession {
  readonly physics: PhysicsInfo;
  setPaused(paused: boolean): void;
}
