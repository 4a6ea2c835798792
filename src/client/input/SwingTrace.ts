/**
 * The last moments of the hand's path, as the player sees it: metres to the right and toward the net. The swing's
 * speed and its bend are read from it.
 *
 * The points lie in a ring made once, since a fast mouse adds thousands a second.
 */

import { clientConfig } from '#clientConfig';
import { clamp, length2 } from '#core/maths/detMath';

const { velocityWindow, curl: bend } = clientConfig.controls;
const capacity = 1024; // a power of two; 0.12 s of the fastest mice
const mask = capacity - 1;

interface SwingSpeed {
  right: number; // m/s
  forward: number; // toward the net
}

export class SwingTrace {
  private readonly times = new Float64Array(capacity); // ms
  private readonly rights = new Float64Array(capacity);
  private readonly forwards = new Float64Array(capacity);
  private readonly lengths = new Float64Array(capacity); // of the path up to each point, since the last `clear`
  private first = 0;
  private count = 0;
  private recent = 0; // so many of the newest points give the speed

  clear(): void {
    this.count = 0;
    this.recent = 0;
  }

  add(timeMs: number, right: number, forward: number): void {
    if (this.count === capacity) this.dropFirst();
    const at = this.at(this.count);
    const before = this.at(this.count - 1);
    const step = length2(right - this.rights[before], forward - this.forwards[before]);
    this.lengths[at] = this.count === 0 ? 0 : this.lengths[before] + step;
    this.times[at] = timeMs;
    this.rights[at] = right;
    this.forwards[at] = forward;
    this.count += 1;
    while (this.count > 2 && timeMs - this.times[this.first] > bend.windowS * 1000) this.dropFirst();
    this.recent = Math.min(this.recent + 1, this.count);
    while (this.recent > 2 && timeMs - this.times[this.firstRecent] > velocityWindow * 1000) this.recent -= 1;
  }

  /** Over the short window, or over the last two points when they lie further apart. */
  speed(out: SwingSpeed): void {
    const start = this.firstRecent;
    const last = this.at(this.count - 1);
    const span = (this.times[last] - this.times[start]) / 1000;
    const isReadable = this.count > 1 && span > 0.001;
    out.right = isReadable ? (this.rights[last] - this.rights[start]) / span : 0;
    out.forward = isReadable ? (this.forwards[last] - this.forwards[start]) / span : 0;
  }

  /**
   * How the swipe bends, times its speed: positive to the player's right. Its two halves are taken as straight, so a
   * path that is too crooked for that gives none.
   */
  curl(): number {
    const { count, rights, forwards, lengths } = this;
    if (count < 3) return 0;
    const start = this.first;
    const end = this.at(count - 1);
    const spanMs = this.times[end] - this.times[start];
    if (spanMs < bend.minSpanMs) return 0;

    const length = lengths[end] - lengths[start];
    const speed = Math.min(bend.maxSpeed, length / (spanMs / 1000));
    if (speed < bend.minSpeed || length === 0) return 0;

    const half = lengths[start] + length / 2;
    let middle = 1;
    while (middle < count - 1 && lengths[this.at(middle)] < half) middle++;
    const before = this.at(middle - 1);
    const after = this.at(middle);
    const size = lengths[after] - lengths[before];
    const share = size > 0 ? clamp((half - lengths[before]) / size, 0, 1) : 0;
    const middleRight = rights[before] + (rights[after] - rights[before]) * share;
    const middleForward = forwards[before] + (forwards[after] - forwards[before]) * share;

    const inRight = middleRight - rights[start];
    const inForward = middleForward - forwards[start];
    const outRight = rights[end] - middleRight;
    const outForward = forwards[end] - middleForward;
    const shortest = (bend.minChord * length) / 2;
    if (length2(inRight, inForward) < shortest || length2(outRight, outForward) < shortest) return 0;

    const cross = inForward * outRight - inRight * outForward;
    const turn = 2 * Math.atan2(cross, inRight * outRight + inForward * outForward);
    const amount = Math.min(bend.maxTurn, Math.abs(turn) - bend.turnDeadzone);
    return amount > 0 ? Math.sign(turn) * speed * amount : 0;
  }

  private get firstRecent(): number {
    return this.at(this.count - this.recent);
  }

  private at(index: number): number {
    return (this.first + index) & mask;
  }

  private dropFirst(): void {
    this.first = this.at(1);
    this.count -= 1;
  }
}
