/**
 * When the scoreboard shows.
 *
 * On a phone held sideways it would cover the play, so there it comes up only when it matters: for a moment after a
 * point and at the first serve, and for as long as something holds it, such as a pause.
 */

interface TimerSource {
  set(callback: () => void, ms: number): number;
  clear(timer: number): void;
}

const pageTimers: TimerSource = {
  set: (callback, ms) => window.setTimeout(callback, ms),
  clear: (timer) => window.clearTimeout(timer),
};

export class ScoreTileVisibility {
  private compact = false; // a phone held sideways
  private readonly holds = new Set<string>();
  private revealTimer = 0; // 0: no reveal runs
  private shown = true;

  constructor(
    private readonly onChange: (visible: boolean) => void,
    private readonly revealMs: number,
    private readonly timers: TimerSource = pageTimers,
  ) {}

  get visible(): boolean {
    return !this.compact || this.holds.size > 0 || this.revealTimer !== 0;
  }

  setLandscapePhone(compact: boolean): void {
    if (compact === this.compact) return;
    this.compact = compact;
    this.update();
  }

  reveal(): void {
    this.stopReveal();
    this.revealTimer = this.timers.set(() => {
      this.revealTimer = 0;
      this.update();
    }, this.revealMs);
    this.update();
  }

  hold(key: string, on: boolean): void {
    if (on === this.holds.has(key)) return;
    if (on) {
      this.holds.add(key);
      this.update();
    } else {
      this.holds.delete(key);
      this.reveal();
    }
  }

  reset(): void {
    this.holds.clear();
    this.stopReveal();
    this.update();
  }

  private stopReveal(): void {
    if (this.revealTimer !== 0) this.timers.clear(this.revealTimer);
    this.revealTimer = 0;
  }

  private update(): void {
    if (this.visible === this.shown) return;
    this.shown = this.visible;
    this.onChange(this.shown);
  }
}

/** A tablet has room for the scoreboard whichever way it is held. */
export function isLandscapePhone(
  touch: boolean,
  width: number,
  height: number,
  maxShortSidePx: number,
): boolean {
  return touch && width > height && height <= maxShortSidePx;
}
