import { type EngineListener, EngineWorkerClient } from '#client/EngineWorkerClient';
import { MatchPresenter } from '#client/MatchPresenter';
import type { MatchPlace } from '#client/presenter/matchPlace';
import type { PresenterOptions } from '#client/presenter/presenterOptions';
import type { Side } from '#core/physics/physicsConfig';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { InitLab, InitOnline, InitSingle } from '#wire/engineProtocol';

interface StageOptions extends Omit<PresenterOptions, 'localSide' | 'measured' | 'measuredArcade'> {
  localSide?: Side; // 0 but in online matches
}

/** An engine worker and the presenter that shows it. Whoever listens hears of a frame once it is shown. */
export class EngineStage {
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
      frame(view, events, stats) {
        presenter.onFrame(view, events, stats);
        listener.frame?.(view, events, stats);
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
