/**
 * What the two pages tell while a match is played, each as it sees it itself.
 *
 * By that the server also knows how long nothing has happened at the table, pauses left out: whoever doesn't serve can
 * hold the opponent for ever. A side is asked for what it has seen itself; the other's word could keep it there.
 */

import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { MatchReport } from '#wire/signalling';
import type { LastReport } from './judgeResults';

const patienceMs = 90_000;

type TimedReport = MatchReport & { at: number };

const figuresOf = ({ score, hits }: MatchReport): string => `${score} ${hits}`;

export class PlayReports {
  private readonly last: [TimedReport | null, TimedReport | null] = [null, null];
  private readonly stillSince: [number, number]; // by the figures of each side
  private readonly unservedMs: [number, number] = [0, 0]; // of that, while the opponent could have served
  private pausedAt: number | null = null;

  constructor(now: number) {
    this.stillSince = [now, now];
  }

  of(side: Side): TimedReport | null {
    return this.last[side];
  }

  /** The newer one. */
  get latest(): TimedReport | null {
    const [near, far] = this.last;
    return (near?.at ?? 0) > (far?.at ?? 0) ? near : far;
  }

  add(side: Side, { score, route, rttMs, phase, hits, toServe }: MatchReport, now: number): void {
    const report = { score, route, rttMs, phase, hits, toServe, at: now };
    const before = this.last[side];
    this.last[side] = report;
    if (!before || figuresOf(before) !== figuresOf(report)) {
      this.stillSince[side] = now;
      this.unservedMs[side] = 0;
    } else if (before.toServe === otherSide(side) && toServe === otherSide(side)) {
      this.unservedMs[side] += now - before.at;
    }
  }

  pause(now: number): void {
    this.pausedAt = now;
  }

  goOn(now: number): void {
    if (this.pausedAt === null) return;
    const pausedMs = now - this.pausedAt;
    this.pausedAt = null;
    this.stillSince[0] += pausedMs;
    this.stillSince[1] += pausedMs;
  }

  /**
   * Nobody has to wait for an opponent who doesn't play. But whoever is behind, as both say, has lost, unless the
   * opponent could have served all that time: a loser may hold the ball as well, or cut the line.
   */
  mayGo(side: Side, now: number): boolean {
    const isBehind = this.last.every(
      (report) => report !== null && report.score[side] < report.score[otherSide(side)],
    );
    const waitedMs = isBehind ? this.unservedMs[side] : (this.pausedAt ?? now) - this.stillSince[side];
    return waitedMs >= patienceMs;
  }

  /** What each side had told when the result came. One that told nothing had the whole match for its points. */
  before(toldAt: number, matchMs: number): readonly [LastReport, LastReport] {
    const lastOf = (report: TimedReport | null): LastReport =>
      report
        ? { score: report.score, hits: report.hits ?? null, agoMs: toldAt - report.at }
        : { score: [0, 0], hits: null, agoMs: matchMs };
    return [lastOf(this.last[0]), lastOf(this.last[1])];
  }
}
