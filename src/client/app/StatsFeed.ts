import type { App } from '#client/App';
import type { StatsFrame } from '#ui/StatsPanel';

type Writable<Record> = { -readonly [Field in keyof Record]: Record[Field] };

/** Tells the statistics panel of every frame, always in the same record. */
export class StatsFeed {
  private readonly report: Writable<StatsFrame>;

  constructor(private readonly app: App) {
    const { arena, input } = app;
    this.report = {
      frameMs: 0,
      inputLatencyMs: null,
      stats: null,
      rawInput: input.raw,
      lowLatencyCanvas: arena.lowLatency,
      graphics: () => arena.graphicsDiagnostics(),
      render: { width: 0, height: 0, pixelRatio: 1 },
      mode: 'menu',
      physics: null,
      tick: null,
      phase: null,
      online: null,
    };
  }

  frame(frameMs: number, inputLatencyMs: number | null): void {
    const { report } = this;
    const { active, presenter, arena, stats } = this.app;
    const { domElement } = arena.renderer;
    report.frameMs = frameMs;
    report.inputLatencyMs = inputLatencyMs;
    report.stats = presenter?.stats ?? null;
    report.render.width = domElement.width;
    report.render.height = domElement.height;
    report.render.pixelRatio = arena.renderer.getPixelRatio();
    report.mode = active?.kind ?? 'menu';
    report.physics = active?.s.physics ?? null;
    report.tick = presenter?.view?.tick ?? null;
    report.phase = presenter?.view?.phase ?? null;
    stats.update(report);
  }
}
