/** Says when the next part of a trail is due: at most one a frame, and no more than one is ever made up for. */
import type { BallTracker } from './BallTracker';

export class Cadence {
  private waited = 0; // s

  /** `perTrail` parts in the time that the trail lasts, but never closer than `leastS`. */
  constructor(
    private readonly perTrail: number,
    private readonly leastS: number,
  ) {}

  /** Once a frame. A ball that leaves nothing starts the wait anew. */
  isDue(dtS: number, { emitting, trailS }: Readonly<BallTracker>): boolean {
    if (!emitting) {
      this.waited = 0;
      return false;
    }
    const interval = Math.max(this.leastS, trailS / this.perTrail);
    this.waited += dtS;
    if (this.waited < interval) return false;
    this.waited = Math.min(this.waited - interval, interval);
    return true;
  }
}
