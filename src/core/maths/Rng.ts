/**
 * The only source of chance in the simulation: a small seeded generator (Mulberry32), so that a match
 * replays from its seed.
 */
export class Rng {
  private state: number; // unsigned 32-bit

  constructor(seed: number) {
    this.state = seed >>> 0;
  }

  /** A number in [0, 1). */
  next(): number {
    this.state = (this.state + 0x6d2b79f5) >>> 0;
    let t = this.state;
    t = Math.imul(t ^ (t >>> 15), t | 1);
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61);
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  }

  range(from: number, to: number): number {
    return from + (to - from) * this.next();
  }

  /** A bell-like draw: mean 0, variance 1/3, never beyond ±2. */
  gauss(): number {
    return this.next() + this.next() + this.next() + this.next() - 2;
  }

  pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.next() * list.length)];
  }
}
