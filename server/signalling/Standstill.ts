/**
 * How long nothing has happened at a table, pauses left out: whoever doesn't serve can hold the opponent for ever.
 *
 * Each side is asked for what it has seen itself. The other's word could keep it there.
 */

import type { Side } from '#core/physics/physicsConfig';
import type { MatchReport } from '#wire/signalling';

const patienceMs = 90_000;

type Seen = Pick<MatchReport, 'score' | 'hits'>;

export class Standstill {
  private readonly seen: [string, string] = ['', ''];
  private readonly since: [number, number];
  private pausedAt: number | null = null;

  constructor(now: number) {
    this.since = [now, now];
  }

  report(side: Side, { score, hits }: Seen, now: number): void {
    const seen = `${score} ${hits}`;
    if (seen === this.seen[side]) return;
    this.seen[side] = seen;
    this.since[side] = now;
  }

  pause(now: number): void {
    this.pausedAt = now;
  }

  goOn(now: number): void {
    if (this.pausedAt === null) return;
    const pausedMs = now - this.pausedAt;
    this.pausedAt = null;
    this.since[0] += pausedMs;
    this.since[1] += pausedMs;
  }

  isTooLong(side: Side, now: number): boolean {
    return (this.pausedAt ?? now) - this.since[side] >= patienceMs;
  }
}
