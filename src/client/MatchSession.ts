import type { PhysicsInfo } from '#view/physicsInfo';
import type { MatchPresenter } from './MatchPresenter';

/** What every running match, drill or lesson offers the game. */
export interface MatchSession {
  readonly presenter: MatchPresenter | null; // null while no engine runs
  readonly physics: PhysicsInfo;
  readonly isPaused: boolean;
  setPaused(paused: boolean): void;
  frame(dtS: number): void; // once per animation frame
  dispose(): void; // the session is dead afterwards
}
