import { type EngineListener, EngineWorkerClient } from '#client/EngineWorkerClient';
import { MatchPresenter } from '#client/MatchPresenter';
import type { MatchPlace } from '#client/presenter/matchPlace';
import type { PresenterOptions } from '#client/presenter/presenterOptions';
import type { MatchEvent } from '#core/match/matchState';
import type { Side } from '#core/physics/physicsConfig';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { InitLab, InitOnline, InitSingle } from '#wire/engineProtocol';

interface StageOptions extends Omit<PresenterOptions, 'localSide' | 'measured' | 'measuredArcade'> {
  localSide?: Side; // 0 but in online matches
}

/** An engine worker and the presenter that shows it. Whoever listens hears of a frame once it is shown. */
export class EngineStage {
  /** While nobody can see the play, its news wait: who serves is told to a player who is there. */
  isHushed = false;
  private untold: MatchEvent[] = [];

  readonly presenter: MatchPresenter;
  readonly engine: EngineWorkerClient;

  constructor(
    init: InitSingle | InitLab | InitOnline,
    { localSide = 0, ...options }: StageOptions,
    { engine, measured }: PhysicsInfo,
    place: MatchPlace,
    listener: Partial<EngineListener> = {},
  ) {
    const presenter = new MatchPresenter(
      { ...options, localSide, measured, measuredArcade: engine === 'measured' },
      ...place,
    );
    this.presenter = presenter;
    this.engine = new EngineWorkerClient(init, {
      ...listener,
      frame: (view, events, stats) => {
        const news = this.newsWith(events);
        presenter.onFrame(view, news, stats);
        listener.frame?.(view, news, stats);
      },
    });
    presenter.attach(this.engine);
  }

  private newsWith(events: MatchEvent[]): MatchEvent[] {
    if (!this.isHushed && this.untold.length === 0) return events;
    const news = [...this.untold, ...events];
    this.untold = this.isHushed ? news : [];
    return this.isHushed ? [] : news;
  }

  dispose(): void {
    this.presenter.detach();
    this.engine.dispose();
  }
}

/** A new seed for every match, within what the worker takes. */
export function clockSeed(): number {
  return Date.now() % 0x10000;
}
