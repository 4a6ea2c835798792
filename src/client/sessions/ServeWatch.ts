import type { MatchEvent, PointReason } from '#core/match/matchState';
import type { Side } from '#core/physics/physicsConfig';

export type ServeFault = 'missed' | 'net' | 'bounce'; // the paddle missed it, it met the net, it bounced wrong

/** Follows one side's serve, to tell what went wrong with it. */
export class ServeWatch {
  stage: 'none' | 'held' | 'struck' = 'none';
  private touchedNet = false;

  constructor(private readonly side: Side) {}

  event(event: MatchEvent): void {
    switch (event.type) {
      case 'serveReady':
        this.stage = event.server === this.side ? 'held' : 'none';
        this.touchedNet = false;
        break;
      case 'hit':
        this.stage = event.side === this.side && this.stage === 'held' ? 'struck' : 'none';
        break;
      case 'net':
        if (this.stage === 'struck') this.touchedNet = true;
        break;
      case 'let':
      case 'point':
        this.stage = 'none';
        break;
    }
  }

  /** To be asked before the lost point is passed on. Null when the point was not lost by the serve. */
  fault(reason: PointReason): ServeFault | null {
    if (this.stage === 'none') return null;
    if (this.stage === 'held' || reason === 'serve-missed') return 'missed';
    return this.touchedNet ? 'net' : 'bounce';
  }
}
