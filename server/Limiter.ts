/**
 * So much at once for each key, be it an address, a name or a socket, and as much again over each `windowMs`.
 *
 * What a key has spent comes back steadily, so all that is kept of it is the time at which it has everything again.
 */

import type { World } from './World';

export class Limiter<Key = string> {
  private readonly wholeAt = new Map<Key, number>();
  private readonly eachMs: number;
  private tidiedAt = 0;

  constructor(
    most: number,
    private readonly windowMs: number,
    private readonly world: Pick<World, 'now'>,
  ) {
    this.eachMs = Math.floor(windowMs / most); // all of it has to fit
  }

  /** False, and nothing is spent, when so much isn't left. */
  take(key: Key, count = 1): boolean {
    if (!this.has(key, count)) return false;
    this.wholeAt.set(key, this.wholeSince(key) + count * this.eachMs);
    return true;
  }

  has(key: Key, count = 1): boolean {
    this.tidy();
    return this.wholeSince(key) + count * this.eachMs <= this.world.now() + this.windowMs;
  }

  /** How long until the key has everything again. */
  wholeInMs(key: Key): number {
    return this.wholeSince(key) - this.world.now();
  }

  private wholeSince(key: Key): number {
    return Math.max(this.world.now(), this.wholeAt.get(key) ?? 0);
  }

  private tidy(): void {
    const now = this.world.now();
    const wasSetBack = now < this.tidiedAt;
    if (!wasSetBack && now < this.tidiedAt + this.windowMs) return;
    this.tidiedAt = now;
    for (const [key, at] of this.wholeAt) if (wasSetBack || at <= now) this.wholeAt.delete(key);
  }
}
