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
const confirmedMs = 45_000; // of that, by the other side: its reports may miss some

type TimedReport = MatchReport & { at: number };
type Held = [number, number]; // how long each side could have served

const figuresOf = ({ score, hits }: MatchReport): string => `${score} ${hits}`;

/** Whether the two devices have reached each other. */
export const isPlay = ({ phase, route }: MatchReport): boolean => phase !== 'connecting' || route !== null;

export class PlayReports {
  private readonly last: [TimedReport | null, TimedReport | null] = [null, null];
  private readonly stillSince: [number, number]; // by the figures of each side
  private readonly heldMs: [Held, Held]; // of that, as each side tells
  private readonly hasPlayed: [boolean, boolean];
  private pausedAt: number | null = null;

  /** After a restart the match `isOn` already. */
  constructor(now: number, isOn: boolean) {
    this.stillSince = [now, now];
    this.heldMs = [
      [0, 0],
      [0, 0],
    ];
    this.hasPlayed = [isOn, isOn];
  }

  /** Both have told of play. */
  get isMatch(): boolean {
    return this.hasPlayed[0] && this.hasPlayed[1];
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
    this.hasPlayed[side] ||= isPlay(report);
    if (!before || figuresOf(before) !== figuresOf(report)) {
      this.stillSince[side] = now;
      this.heldMs[side] = [0, 0];
    } else if (toServe !== undefined && toServe === before.toServe) {
      this.heldMs[side][toServe] += now - before.at;
    }
  }

  /** By the side's word there is no match: an opponent can make its game refuse one at any time. */
  refuse(side: Side): void {
    this.hasPlayed[side] = false;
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
    const waitedMs = this.isBehind(side) ? this.heldMs[side][otherSide(side)] : this.stillMs(side, now);
    return waitedMs >= patienceMs;
  }

  /** Who is behind and doesn't serve, or all who lose could make the opponent leave. */
  hasGivenUp(side: Side): boolean {
    return this.isBehind(side) && this.heldMs[side][side] >= confirmedMs;
  }

  /**
   * Null: the side itself tells of a match that was on. One that says otherwise never pays, or an opponent could make it
   * pay by a word. But somebody may be lying, if the opponent told of play all the while.
   */
  excuseOf(side: Side, now: number): 'agreed' | 'disputed' | null {
    if (this.hasPlayed[side] && !this.mayGo(side, now)) return null;
    return this.stillMs(otherSide(side), now) >= confirmedMs ? 'agreed' : 'disputed';
  }

  private stillMs(side: Side, now: number): number {
    return (this.pausedAt ?? now) - this.stillSince[side];
  }

  private isBehind(side: Side): boolean {
    return this.last.every((report) => report !== null && report.score[side] < report.score[otherSide(side)]);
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
