/** Tells the statistics panel of every frame, always in the same record. The panel loads for those who may see it. */

import { buildSettings } from '#buildSettings';
import type { PointerInput } from '#client/input/PointerInput';
import type { Arena } from '#render/Arena';
import type { OnlineLink, StatsFrame, StatsPanel } from '#ui/StatsPanel';
import type { ActiveSession } from './activeSession';
import type { Court } from './Court';

type Writable<Record> = { -readonly [Field in keyof Record]: Record[Field] };

interface Parts {
  readonly ui: HTMLElement;
  readonly arena: Arena;
  readonly court: Court;
  readonly input: PointerInput;
}

export class StatsFeed {
  private panel: StatsPanel | null = null;
  private isAllowed = false;
  private serverVersion = '…';
  private readonly report: Writable<StatsFrame>;
  private readonly link: Writable<OnlineLink> = {
    signalingUp: false,
    linkUp: false,
    route: null,
    iceRttMs: null,
    drawnJump: { last: 0, max: 0 },
  };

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

  setServerVersion(version: string): void {
    this.serverVersion = version;
    this.panel?.setVersions(buildSettings.appVersion, version);
  }

  async allow(isAllowed: boolean): Promise<void> {
    this.isAllowed = isAllowed;
    if (isAllowed && !this.panel) {
      const loaded = await import('#ui/StatsPanel').catch(() => null); // asked for again with the next settings
      if (loaded) this.panel ??= new loaded.StatsPanel(this.parts.ui);
      this.setServerVersion(this.serverVersion);
    }
    this.panel?.setAllowed(this.isAllowed);
  }

  frame(frameMs: number, inputLatencyMs: number | null): void {
    const { panel, report } = this;
    if (!panel) return;
    const { arena, court } = this.parts;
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
    report.online = this.linkOf(session);
    panel.update(report);
  }

  private linkOf(session: ActiveSession | null): OnlineLink | null {
    if (session?.kind !== 'online') return null;
    const { link } = this;
    const { link: peer, presenter, seat } = session.s;
    link.signalingUp = seat.isConnected;
    link.linkUp = peer?.isUp ?? false;
    link.route = peer?.route ?? null;
    link.iceRttMs = peer?.iceRttMs ?? null;
    if (presenter) link.drawnJump = presenter.drawnJump;
    return link;
  }
}
