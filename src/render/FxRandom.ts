/** Chance for light effects: the same effects after the same events. */
export class FxRandom {
  private seed = 2654435769;

  /** 0 up to 1 */
  next(): number {
    this.seed = (Math.imul(this.seed, 1664525) + 1013904223) >>> 0;
    return this.seed / 2 ** 32;
  }

  range(low: number, high: number): number {
    return low + (high - low) * this.next();
  }
}
