/**
 * The pauses that both players have left, and the one in force.
 *
 * The server grants them. This keeps its last word, so that a request which can't succeed isn't sent. Times are
 * monotonic ms.
 */

import { otherSide, type Side } from '#core/physics/physicsConfig';

/** The pause as the player sees it. */
export type PauseView =
  | { readonly s: 'off' }
  | { readonly s: 'mine' | 'theirs'; readonly until: number; readonly left: number } // left to who paused
  | { readonly s: 'over' }; // the player has none left

/** `send`: ask the server; `busy`: wait; `menu`: there is nothing to pause; `over`: none left. */
export type PauseAnswer = 'send' | 'busy' | 'menu' | 'over';

const askGapMs = 2000;

export class PauseBudget {
  private me: Side = 0;
  private left: [number, number] = [2, 2];
  private on: { side: Side; until: number } | null = null;
  private askedAt: number | null = null;

  get isOn(): boolean {
    return this.on !== null;
  }

  get isMine(): boolean {
    return this.on?.side === this.me;
  }

  reset(me: Side, left: readonly [number, number]): void {
    this.me = me;
    this.left = [...left];
    this.on = null;
    this.askedAt = null;
  }

  request(isPlaying: boolean, now: number): PauseAnswer {
    if (this.on) return 'busy';
    if (!isPlaying) return 'menu';
    if (this.left[this.me] <= 0) return 'over';
    if (this.askedAt !== null && now - this.askedAt < askGapMs) return 'busy';
    this.askedAt = now;
    return 'send';
  }

  paused(side: Side, left: readonly [number, number], ms: number, now: number): void {
    this.askedAt = null;
    this.left = [...left];
    this.on = { side, until: now + Math.max(0, ms) };
  }

  ended(): void {
    this.on = null;
  }

  /** The server said no. Null when that has nothing to do with pauses, or nothing is to be shown. */
  refused(code: string): PauseView | null {
    if (code !== 'pause-budget' && code !== 'not-playing') return null;
    this.askedAt = null;
    if (code === 'not-playing') return null;
    this.left[this.me] = 0;
    return { s: 'over' };
  }

  /** The opponent's connection broke off, which costs a pause. Returns what is left of theirs. */
  opponentDropped(): number {
    const side = otherSide(this.me);
    this.left[side] = Math.max(0, this.left[side] - 1);
    this.on = null;
    return this.left[side];
  }

  view(): PauseView {
    if (!this.on) return { s: 'off' };
    const { side, until } = this.on;
    return { s: side === this.me ? 'mine' : 'theirs', until, left: this.left[side] };
  }
}
