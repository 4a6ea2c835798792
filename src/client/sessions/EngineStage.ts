import { EngineWorkerClient } from '#client/EngineWorkerClient';
import { MatchPresenter } from '#client/MatchPresenter';
import type { MatchPlace } from '#client/presenter/matchPlace';
import type { PresenterOptions } from '#client/presenter/presenterOptions';
import type { MatchEvent } from '#core/match/matchState';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { FrameView, InitLab, InitSingle } from '#wire/engineProtocol';

/** Runs after the presenter has shown the frame. */
type FrameHandler = (view: FrameView, events: readonly MatchEvent[]) => void;

/** An engine worker and the presenter that shows it: what every session on this device plays on. */
export class EngineStage {
  readonly presenter: MatchPresenter;
  readonly engine: EngineWorkerClient;

  constructor(
    init: InitSingle | InitLab,
    options: Omit<PresenterOptions, 'localSide' | 'measured' | 'measuredArcade'>,
    { engine, measured }: PhysicsInfo,
    place: MatchPlace,
    onFrame?: FrameHandler,
  ) {
    const presenter = new MatchPresenter(
      { ...options, localSide: 0, measured, measuredArcade: engine === 'measured' },
      ...place,
    );
    this.presenter = presenter;
    this.engine = new EngineWorkerClient(init, {
      frame(view, events, stats) {
        presenter.onFrame(view, events, stats);
        onFrame?.(view, events);
      },
    });
    presenter.attach(this.engine);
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
