/** Says when the next part of a trail is due: at most one a frame, and no more than one is ever made up for. */
export class Cadence {
  private waited = 0; // s

  /** `perTrail` parts in the time that the trail lasts, but never closer than `leastS`. */
  constructor(
    private readonly perTrail: number,
    private readonly leastS: number,
  ) {}

  isDue(dtS: number, trailS: number): boolean {
    const interval = Math.max(this.leastS, trailS / this.perTrail);
    this.waited += dtS;
    if (this.waited < interval) return false;
    this.waited = Math.min(this.waited - interval, interval);
    return true;
  }

  reset(): void {
    this.waited = 0;
  }
}
