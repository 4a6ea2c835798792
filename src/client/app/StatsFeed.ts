import type { PointerInput } from '#client/input/PointerInput';
import type { Arena } from '#render/Arena';
import type { StatsFrame, StatsPanel } from '#ui/StatsPanel';
import type { Court } from './Court';

type Writable<Record> = { -readonly [Field in keyof Record]: Record[Field] };

interface Parts {
  readonly arena: Arena;
  readonly court: Court;
  readonly input: PointerInput;
  readonly stats: StatsPanel;
}

/** Tells the statistics panel of every frame, always in the same record. */
export class StatsFeed {
  private readonly report: Writable<StatsFrame>;

  constructor(private readonly parts: Parts) {
    const { arena, input } = parts;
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
    const { arena, court, stats } = this.parts;
    const { presenter, session } = court;
    const { domElement } = arena.renderer;
    report.frameMs = frameMs;
    report.inputLatencyMs = inputLatencyMs;
    report.stats = presenter?.stats ?? null;
    report.render.width = domElement.width;
    report.render.height = domElement.height;
    report.render.pixelRatio = arena.renderer.getPixelRatio();
    report.mode = session?.kind ?? 'menu';
    report.physics = session?.s.physics ?? null;
    report.tick = presenter?.view?.tick ?? null;
    report.phase = presenter?.view?.phase ?? null;
    stats.update(report);
  }
}
