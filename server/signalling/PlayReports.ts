/**
 * What the two pages tell while a match is played, and whose time it is while the table stands still.
 *
 * That time is of whoever is away or has just come back, else of whoever holds the ball, and nobody's while the line
 * between the two is broken. Whoever has used up 90 s of the other's time in one match may be left for free while it
 * goes on, and has lost by that if they are behind.
 *
 * Each side is judged by its own reports and by what the server sees: the opponent's word could make it pay.
 */

import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { MatchReport } from '#wire/signalling';
import { isCheated, type LastReport } from './judgeResults';

const usualMs = 20_000; // of each point, which don't count: some take their time over a serve
const patienceMs = 90_000;
const admittedMs = 75_000; // of that, by the one who used it up: the two pages report at different moments
const silentMs = 10_000; // after which a page is away: it reports every five seconds
const settleMs = 8000; // from a return until both play again
const pressMs = 2000; // from what a player reads beside "Leave" until the press on it gets here

const nobody = 2;
type Owner = Side | typeof nobody;

type TimedReport = MatchReport & { at: number };

/** By one side. */
interface Told {
  last: TimedReport | null;
  hasPlayed: boolean;
  backAt: number; // on its newest connection; endless while it has none
  stillMs: number; // of this point, all the time in which nothing happened
  usedMs: [number, number, number]; // of the whole match, by owner, beyond the usual
  owner: Owner | null; // of the time that is running; null: play goes on
  freeUntil: number; // a moment after leaving began to cost the match again, which its player may not have seen
}

const newTold = (hasPlayed: boolean): Told => ({
  last: null,
  hasPlayed,
  backAt: 0,
  stillMs: 0,
  usedMs: [0, 0, 0],
  owner: null,
  freeUntil: 0,
});

export class PlayReports {
  private readonly told: readonly [Told, Told];

  /** After a restart the match `isOn` already. */
  constructor(isOn: boolean) {
    this.told = [newTold(isOn), newTold(isOn)];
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

  /** Played by now, as the one tells who has seen more. */
  get points(): number {
    return Math.max(...this.told.map(({ last }) => (last ? last.score[0] + last.score[1] : 0)));
  }

  add(side: Side, message: MatchReport, now: number, isPaused: boolean): void {
    const { score, route, rttMs, phase, hits, toServe, doubted } = message;
    const told = this.told[side];
    const report = { score, route, rttMs, phase, hits, toServe, doubted, at: now };
    const wasFree = this.mayGo(side);
    if (told.hasPlayed && !isPaused) this.count(side, report);
    told.last = report;
    if (wasFree && !this.mayGo(side)) told.freeUntil = now + pressMs;
    told.hasPlayed ||= phase !== 'connecting';
  }

  lost(side: Side): void {
    this.told[side].backAt = Number.POSITIVE_INFINITY;
  }

  returned(side: Side, now: number): void {
    this.told[side].backAt = now;
  }

  /** By the side's word there is no match: an opponent can make its game refuse one at any time. */
  refuse(side: Side): void {
    this.told[side].hasPlayed = false;
  }

  /** Leaving costs the side nothing. Nobody's time doesn't free who is behind: anybody can cut the line. */
  mayGo(side: Side): boolean {
    const { owner, usedMs } = this.told[side];
    if (owner === null || owner === side || (owner === nobody && this.isBehind(side))) return false;
    return usedMs[owner] >= patienceMs;
  }

  /** How the match ends for a side that leaves. Disputed: the two tell different stories, or play just went on. */
  afterLeaving(side: Side, now: number): 'lost' | 'won' | 'idle' | 'disputed' {
    if (!this.isExcused(side) && now > this.told[side].freeUntil) return 'lost';
    if (!this.mayGo(side)) return 'disputed';
    const other = otherSide(side);
    const theirs = this.told[other];
    if (theirs.last) this.count(other, { ...theirs.last, at: now }); // a page that is never there for long says no more
    if (theirs.owner === null) return 'disputed';
    const hasLost = theirs.owner === other && theirs.usedMs[other] >= admittedMs && this.isBehind(other);
    return hasLost ? 'won' : 'idle';
  }

  /** What each side had told when the result came. One that told nothing had the whole match for its points. */
  before(toldAt: number, matchMs: number): readonly [LastReport, LastReport] {
    const lastOf = (side: Side): LastReport => {
      const { score = [0, 0], hits = null, at = toldAt - matchMs } = this.of(side) ?? {};
      return { score, hits, agoMs: toldAt - at, isExcused: this.isExcused(side) };
    };
    return [lastOf(0), lastOf(1)];
  }

  /** Whether it loses nothing by an end that only the opponent tells of, nor by leaving. */
  private isExcused(side: Side): boolean {
    const { hasPlayed, last } = this.told[side];
    return !hasPlayed || isCheated(last?.doubted) || this.mayGo(side);
  }

  /** The time since the side's last report, if nothing has happened in it. */
  private count(side: Side, report: TimedReport): void {
    const told = this.told[side];
    const { last } = told;
    const other = otherSide(side);
    if (!last || (this.isAway(other, report.at) && this.mayGo(other))) return; // who may go and is away has left
    const isSamePoint = last.score.join() === report.score.join();
    if (!isSamePoint) told.stillMs = 0;
    told.owner = null;
    if (!isSamePoint || last.hits !== report.hits) return;
    const waitedMs = report.at - last.at;
    told.stillMs += waitedMs;
    if (told.stillMs <= usualMs) return;
    told.owner = this.ownerOf(last, report);
    told.usedMs[told.owner] += Math.min(waitedMs, told.stillMs - usualMs);
  }

  private ownerOf(last: TimedReport, { toServe, at }: TimedReport): Owner {
    const [isNearAway, isFarAway] = [this.isAway(0, at), this.isAway(1, at)];
    if (isNearAway !== isFarAway) return isNearAway ? 0 : 1;
    return toServe !== undefined && toServe === last.toServe ? toServe : nobody;
  }

  private isAway(side: Side, now: number): boolean {
    const { backAt, last } = this.told[side];
    return now - backAt < settleMs || now - (last?.at ?? 0) > silentMs;
  }

  private isBehind(side: Side): boolean {
    return this.told.every(({ last }) => last !== null && last.score[side] < last.score[otherSide(side)]);
  }
}
