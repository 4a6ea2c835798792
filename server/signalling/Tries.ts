import type { World } from '../World';

/** How often an address did something within the minute. */
export class Tries {
  private readonly counts = new Map<string, number>();
  private minute = 0;

  constructor(
    private readonly most: number,
    private readonly world: World,
  ) {}

  /** Counts a try. False for one too many. */
  take(address: string): boolean {
    if (this.areSpent(address)) return false;
    this.counts.set(address, (this.counts.get(address) ?? 0) + 1);
    return true;
  }

  areSpent(address: string): boolean {
    this.turn();
    return (this.counts.get(address) ?? 0) >= this.most;
  }

  /** All counts begin anew with each minute of the clock. */
  private turn(): void {
    const minute = Math.floor(this.world.now() / 60_000);
    if (minute === this.minute) return;
    this.minute = minute;
    this.counts.clear();
  }
}
