/**
 * What a press means. Held still it winds up a toss: the longer, the higher. A finger that creeps away tosses at
 * once, one that flicks away was a swipe through the ball and tosses nothing.
 *
 * Times are ms on the page's monotonic clock, places are px.
 */

import { clientConfig } from '#clientConfig';
import { clamp } from '#core/maths/detMath';

const { toss } = clientConfig.controls;

export interface TossAction {
  toss: number; // 0 plain toss to 1 highest
}

interface PressState {
  start: number;
  x: number;
  y: number;
  moveEnds: boolean; // a move may end it: fingers, pens and the touch pad
  restX: number; // where the finger last rested
  restY: number;
  restAt: number;
}

function tossCharge(heldMs: number): number {
  return clamp((heldMs - toss.tapMs) / Math.max(1, toss.fullMs - toss.tapMs), 0, 1);
}

function classifyPressMove(
  movedPx: number,
  fromRestPx: number,
  sinceRestMs: number,
): 'still' | 'swipe' | 'toss' {
  if (!(movedPx > toss.movePx)) return 'still';
  const windowMs = Math.min(Math.max(sinceRestMs, 1), toss.swipeGapMs);
  return fromRestPx >= toss.swipePxPerMs * windowMs ? 'swipe' : 'toss';
}

export class TossPress {
  isHeld = false;
  press: PressState | null = null;
  action: TossAction | null = null; // waits to be consumed

  constructor(public endsByMove: boolean) {} // as the last press

  begin(x: number, y: number, moveEnds: boolean, now: number): void {
    this.isHeld = true;
    this.endsByMove = moveEnds;
    this.press ??= { start: now, x, y, moveEnds, restX: x, restY: y, restAt: now };
  }

  release(now: number): void {
    this.isHeld = false;
    this.end(now);
  }

  drop(): void {
    this.isHeld = false;
    this.press = null;
  }

  charge(now: number): number | null {
    return this.press && tossCharge(now - this.press.start);
  }

  /** A press held for the full time tosses by itself; it stays held until its release. */
  consume(now: number): TossAction | null {
    if (this.press && now - this.press.start >= toss.fullMs) this.end(now);
    const { action } = this;
    this.action = null;
    return action;
  }

  movedTo(x: number, y: number, now: number): void {
    const { press } = this;
    if (!press?.moveEnds) return;
    const movedPx = Math.hypot(x - press.x, y - press.y);
    const fromRestPx = Math.hypot(x - press.restX, y - press.restY);
    const kind = classifyPressMove(movedPx, fromRestPx, now - press.restAt);
    if (kind === 'swipe') this.press = null;
    else if (kind === 'toss') this.end(now);
    else if (movedPx <= toss.movePx / 2) rest(press, x, y, now);
  }

  /** The aim jumped with the finger still: the press goes on from there. */
  carryTo(x: number, y: number, now: number): void {
    const { press } = this;
    if (!press?.moveEnds) return;
    press.x = x;
    press.y = y;
    rest(press, x, y, now);
  }

  private end(now: number): void {
    if (!this.press) return;
    this.action = { toss: tossCharge(now - this.press.start) };
    this.press = null;
  }
}

function rest(press: PressState, x: number, y: number, now: number): void {
  press.restX = x;
  press.restY = y;
  press.restAt = now;
}
