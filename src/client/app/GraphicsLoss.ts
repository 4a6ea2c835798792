/**
 * The 3D context can be lost at any time, when the graphics driver restarts or memory runs short. Mostly it comes back
 * by itself; when it doesn't, only a fresh page helps. A hidden page gets none back, so its time doesn't run.
 */

import { clientConfig } from '#clientConfig';
import { reportLoadFailed } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import { GraphicsResetOverlay } from '#ui/graphicsFailure';

export class GraphicsLoss {
  private readonly notice = new GraphicsResetOverlay(document.body);
  private reloadTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly arena: Arena,
    private readonly pauseUnattended: () => void,
  ) {
    arena.onContextLost = () => this.lost();
    arena.onContextRestored = () => this.restored();
  }

  private lost(): void {
    reportLoadFailed('context-lost');
    this.pauseUnattended();
    this.notice.show();
    this.armReload();
  }

  private restored(): void {
    clearTimeout(this.reloadTimer);
    this.notice.hide();
  }

  /** Also when the page comes back into sight. */
  armReload(): void {
    clearTimeout(this.reloadTimer);
    if (!this.isStuck()) return;
    this.reloadTimer = setTimeout(() => {
      if (this.isStuck()) location.reload();
    }, clientConfig.gfx.restoreTimeoutMs);
  }

  private isStuck(): boolean {
    return this.arena.contextLost && document.visibilityState === 'visible';
  }
}
