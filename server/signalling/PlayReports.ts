/**
 * What the two pages tell while a match is played, each as it sees it itself.
 *
 * By that the server also knows how long nothing has happened at the table: whoever doesn't serve can hold the opponent
 * for ever. A side is asked for what it has seen itself; the other's word could keep it there.
 */

import { clamp } from '#core/maths/detMath';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { MatchReport } from '#wire/signalling';
import type { LastReport } from './judgeResults';

const patienceMs = 90_000;
const confirmedMs = 45_000; // of that, by the other side: its reports may miss some
const longestGapMs = 10_000; // between two reports; a page that is silent for longer was away

type TimedReport = MatchReport & { at: number };

/** By one side. */
interface Told {
  last: TimedReport | null;
  hasPlayed: boolean;
  stillMs: number; // for which nothing has happened
  heldMs: [number, number]; // of that, how long each side could have served
}

const figuresOf = ({ score, hits }: MatchReport): string => `${score} ${hits}`;

/** Whether the two devices have reached each other. */
export const isPlay = ({ phase, route }: MatchReport): boolean => phase !== 'connecting' || route !== null;

export class PlayReports {
  private readonly told: readonly [Told, Told];

  /** After a restart the match `isOn` already. */
  constructor(isOn: boolean) {
    const nothing = (): Told => ({ last: null, hasPlayed: isOn, stillMs: 0, heldMs: [0, 0] });
    this.told = [nothing(), nothing()];
  }

  /** Both have told of play. */
  get isMatch(): boolean {
    return this.told.every(({ hasPlayed }) => hasPlayed);
  }

  of(side: Side): TimedReport | null {
    return this.told[side].last;
  }

  /** The newer one. */
  get latest(): TimedReport | null {
    const [near, far] = [this.of(0), this.of(1)];
    return (near?.at ?? 0) > (far?.at ?? 0) ? near : far;
  }

  /** Nobody waits for the opponent while play `rests`: in a pause, or until somebody is back. */
  add(side: Side, message: MatchReport, now: number, rests: boolean): void {
    const { score, route, rttMs, phase, hits, toServe } = message;
    const told = this.told[side];
    const { last } = told;
    told.last = { score, route, rttMs, phase, hits, toServe, at: now };
    told.hasPlayed ||= isPlay(message);
    if (!last || figuresOf(last) !== figuresOf(message)) {
      told.stillMs = 0;
      told.heldMs = [0, 0];
    } else if (!rests) {
      const waitedMs = clamp(now - last.at, 0, longestGapMs);
      told.stillMs += waitedMs;
      if (toServe !== undefined && toServe === last.toServe) told.heldMs[toServe] += waitedMs;
    }
  }

  /** By the side's word there is no match: an opponent can make its game refuse one at any time. */
  refuse(side: Side): void {
    this.told[side].hasPlayed = false;
  }

  /**
   * Nobody has to wait for an opponent who doesn't play. But whoever is behind, as both say, has lost, unless the
   * opponent could have served all that time: a loser may hold the ball as well, or cut the line.
   */
  mayGo(side: Side): boolean {
    const { stillMs, heldMs } = this.told[side];
    return (this.isBehind(side) ? heldMs[otherSide(side)] : stillMs) >= patienceMs;
  }

  /** Who is behind and doesn't serve, or all who lose could make the opponent leave. */
  hasGivenUp(side: Side): boolean {
    return this.isBehind(side) && this.told[side].heldMs[side] >= confirmedMs;
  }

  /**
   * Null: the side itself tells of a match that was on. One that says otherwise never pays, or an opponent could make it
   * pay by a word. But somebody may be lying, if the opponent told of play all the while.
   */
  excuseOf(side: Side): 'agreed' | 'disputed' | null {
    if (this.told[side].hasPlayed && !this.mayGo(side)) return null;
    return this.told[otherSide(side)].stillMs >= confirmedMs ? 'agreed' : 'disputed';
  }

  private isBehind(side: Side): boolean {
    return this.told.every(({ last }) => last !== null && last.score[side] < last.score[otherSide(side)]);
  }

  /** What each side had told when the result came. One that told nothing had the whole match for its points. */
  before(toldAt: number, matchMs: number): readonly [LastReport, LastReport] {
    const lastOf = ({ last }: Told): LastReport =>
      last
        ? { score: last.score, hits: last.hits ?? null, agoMs: toldAt - last.at }
        : { score: [0, 0], hits: null, agoMs: matchMs };
    return [lastOf(this.told[0]), lastOf(this.told[1])];
  }
}
