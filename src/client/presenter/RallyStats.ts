import type { PointReason } from '#core/match/matchState';

const shortRally = 2; // hits at most

/** The figures of a match's rallies and, online, of its connection, as telemetry sends them. */
export class RallyStats {
  points = 0;
  hits = 0; // in finished rallies
  longest = 0;
  short = 0;
  whiffs = 0; // points lost without touching the ball
  rally = 0; // hits of the rally under way
  pingSum = 0; // ms
  pingN = 0;
  pingMax = 0;
  rbMax = 0; // deepest rollback, ticks
  behindMax = 0; // ticks

  hit(): void {
    this.rally += 1;
  }

  let(): void {
    this.rally = 0;
  }

  point(lost: boolean, reason: PointReason): void {
    const { rally } = this;
    this.points += 1;
    this.hits += rally;
    this.longest = Math.max(this.longest, rally);
    if (rally <= shortRally) this.short += 1;
    if (lost && isWhiff(reason)) this.whiffs += 1;
    this.rally = 0;
  }

  sample(rttMs: number | null, rollbackDepth: number, lagTicks: number): void {
    this.rbMax = Math.max(this.rbMax, rollbackDepth);
    this.behindMax = Math.max(this.behindMax, lagTicks);
    if (rttMs === null) return;
    this.pingSum += rttMs;
    this.pingN += 1;
    this.pingMax = Math.max(this.pingMax, rttMs);
  }

  get average(): number {
    return this.points === 0 ? 0 : this.hits / this.points;
  }

  rallyProps(): Record<'points' | 'rallyAvg' | 'rallyMax' | 'shortPts' | 'whiffs', number> {
    const { points, average, longest, short, whiffs } = this;
    return { points, rallyAvg: Math.round(average * 10) / 10, rallyMax: longest, shortPts: short, whiffs };
  }

  /** Empty for a match without a connection. */
  lagProps(): Partial<Record<'pingAvg' | 'pingMax' | 'rbMax' | 'behindMax', number>> {
    const { pingSum, pingN, pingMax, rbMax, behindMax } = this;
    if (pingN === 0) return {};
    return { pingAvg: Math.round(pingSum / pingN), pingMax: Math.round(pingMax), rbMax, behindMax };
  }
}

/** The ball came, and the player did not reach it. */
export function isWhiff(reason: PointReason): boolean {
  return reason === 'not-returned' || reason === 'double-bounce';
}
