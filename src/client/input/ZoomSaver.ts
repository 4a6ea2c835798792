/**
 * Keeps a chosen zoom once the player has settled on it, and tells at most once a match that it was changed:
 * only when the match goes on with another zoom than it began with.
 */

import { sameZoom } from '#view/zoom';
import type { ZoomMethod } from './ZoomGestures';

interface ZoomSaverOptions {
  save(zoom: number): void;
  report(method: ZoomMethod, zoom: number): void;
  settleMs: number;
  quietMs: number;
}

type Timer = ReturnType<typeof setTimeout>;

export class ZoomSaver {
  private last: { method: ZoomMethod; zoom: number } | null = null;
  private reported = false;
  private saveTimer: Timer | null = null;
  private reportTimer: Timer | null = null;

  constructor(
    private readonly opts: ZoomSaverOptions,
    private matchZoom: number,
  ) {}

  zoomed(method: ZoomMethod, zoom: number): void {
    this.last = { method, zoom };
    clear(this.saveTimer);
    this.saveTimer = setTimeout(this.save, this.opts.settleMs);
    if (this.reported) return;
    clear(this.reportTimer);
    this.reportTimer = setTimeout(this.report, this.opts.quietMs);
  }

  matchStarted(zoom: number): void {
    this.flush();
    this.reported = false;
    this.matchZoom = zoom;
  }

  matchEnded(): void {
    this.flush();
  }

  flush(): void {
    if (this.saveTimer !== null) this.save();
    if (this.reportTimer !== null) this.report();
  }

  private readonly save = (): void => {
    clear(this.saveTimer);
    this.saveTimer = null;
    if (this.last) this.opts.save(this.last.zoom);
  };

  private readonly report = (): void => {
    clear(this.reportTimer);
    this.reportTimer = null;
    const { last } = this;
    if (!last || this.reported || sameZoom(last.zoom, this.matchZoom)) return;
    this.reported = true;
    this.opts.report(last.method, Math.round(last.zoom * 100) / 100);
  };
}

function clear(timer: Timer | null): void {
  if (timer !== null) clearTimeout(timer);
}
