import { wallClockMs } from '#engine/wallClock';
import type { Hud } from '#ui/hud/Hud';

const refreshMs = 200;

/** "3, 2, 1" in the match display, before the first serve and when play goes on. The end may move meanwhile. */
export class StartDigits {
  end = 0; // wall clock ms
  private shown = '';
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly hud: Pick<Hud, 'message' | 'clearMessage'>) {}

  /** Without `clears` the last digit stays until the first serve is announced. */
  run(sub: string, clears: boolean): void {
    this.stop();
    const tick = (): void => {
      const seconds = Math.ceil((this.end - wallClockMs()) / 1000);
      if (seconds <= 0) {
        this.halt();
        if (clears) this.clear();
        return;
      }
      const text = String(seconds);
      if (text === this.shown) return;
      this.shown = text;
      this.hud.message(text, sub, 0);
    };
    this.timer = setInterval(tick, refreshMs);
    tick();
  }

  stop(): void {
    this.halt();
    this.clear();
  }

  /** Leaves the display as it is. */
  halt(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  private clear(): void {
    if (this.shown) this.hud.clearMessage(this.shown);
    this.shown = '';
  }
}
