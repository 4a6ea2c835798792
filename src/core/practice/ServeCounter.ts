import type { MatchEvent } from '#core/match/matchState';
import type { Side } from '#core/physics/physicsConfig';

/** Counts one side's good serves: off its own half, then off the other, clear of the net. */
export class ServeCounter {
  private n = 0;
  private serve: 'none' | 'held' | 'struck' = 'none';
  private ownBounce = false; // the struck serve has bounced on the server's half
  private net = false; // it has touched the net

  constructor(private readonly side: Side = 0) {}

  feed(events: readonly MatchEvent[]): number {
    for (const event of events) this.event(event);
    return this.n;
  }

  event(event: MatchEvent): void {
    switch (event.type) {
      case 'serveReady':
        this.serve = event.server === this.side ? 'held' : 'none';
        this.ownBounce = false;
        this.net = false;
        break;
      case 'hit':
        this.serve = event.side === this.side && this.serve === 'held' ? 'struck' : 'none';
        break;
      case 'net':
        if (this.serve === 'struck') this.net = true;
        break;
      case 'bounce':
        if (this.serve === 'struck') this.onBounce(event.side);
        break;
      case 'let':
      case 'point':
        this.serve = 'none';
        break;
    }
  }

  private onBounce(half: Side): void {
    if (half === this.side && !this.ownBounce) {
      this.ownBounce = true;
      return;
    }
    if (half !== this.side && this.ownBounce && !this.net) this.n++;
    this.serve = 'none';
  }
}
