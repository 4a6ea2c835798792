/**
 * A match of two players, from their pairing to its end.
 *
 * It outlives their connections. Who drops out is missed after a moment, pays a pause for it and may come back for a
 * while; then the match is forfeit, also if the other has left meanwhile. When both just drop out it waits for both, and
 * then ends without a trace. After a restart of the server nobody is missed before they had time to return: the players
 * go on meanwhile, and the first that the server hears of them may be their result.
 *
 * Friends who have hardly begun lose nothing by any of this: their room waits for whoever is missing. Nor does anybody by
 * an opponent who doesn't come to the match at all.
 */

import type { ArcadeFlags } from '#core/match/matchRules';
import { otherSide } from '#core/physics/physicsConfig';
import type { PlayerSummary, RatingUpdate } from '#wire/account';
import type { LiveReport, LiveRoom } from '#wire/admin/live';
import { rejoinBaseMs } from '#wire/rooms';
import type {
  CancelReason,
  ClientMessage,
  ForfeitReason,
  MatchReport,
  MatchResult,
  MatchTerms,
  ServerMessage,
} from '#wire/signalling';
import type { World } from '../World';
import { AfterMatch } from './AfterMatch';
import { judgeResults, type MatchEnd } from './judgeResults';
import type { Line } from './Line';
import { type Match, newMatch, type RoomTerms } from './matchRecord';
import { termsFor } from './matchTerms';
import type { PlayedMatch, Refused } from './onlineServices';
import { Pauses } from './Pauses';
import { PlayReports } from './PlayReports';
import { awayTimer, type KeptSeat, keptSeat, liveSeat, type Room, type Seat } from './seats';
import { Timers } from './Timers';

export interface MatchRoomHost {
  readonly world: World;
  /** Why no match of this kind may begin. */
  closedNow(kind: RoomTerms['kind']): Refused | null;
  /** Why this player may not begin another one. */
  refuseWish(line: Line): Refused | null;
  recordMatch(match: PlayedMatch): Promise<[RatingUpdate, RatingUpdate]>;
  /** Admits these two accounts to their next ranked match, each on a new connection. */
  newTicket(accounts: [string, string]): string;
  /** The room is open again. `leaver` is gone for good. */
  waitAgain(room: Room, leaver?: Seat): void;
  /** The same two, in the same room. */
  playAgain(room: MatchRoom): void;
  changed(room: Room): void;
  closed(room: Room): void;
}

export interface KeptMatchRoom {
  code: string;
  terms: RoomTerms;
  match: Omit<Match, 'stands'> & Partial<Pick<Match, 'stands'>>;
  players: [KeptSeat, KeptSeat];
}

const flickerMs = 3000; // who is back by then was never missed
const shortGraceMs = rejoinBaseMs;
const longGraceMs = 4 * rejoinBaseMs; // for who can pay with a pause
const linkDueMs = 20_000; // after which the pages say that they didn't reach each other
const goodbyeMs = 300; // a page that reloads is hidden first, and comes back
const comeDueMs = 20_000; // for both pages to show that they are at work
const playDueMs = 60_000;
const secondResultMs = 10_000;
const pointsToStand = 3; // from which a match of friends is no longer begun anew

export class MatchRoom implements Room {
  onUnlinked: (() => void) | null = null; // the two can't play with each other
  private readonly reports: PlayReports;
  private readonly pauses: Pauses;
  private readonly missed = [false, false]; // the opponent was told that the side is gone
  private readonly mayGo = [false, false]; // the side was told that leaving costs it nothing
  private deserter: Seat | null = null; // wants another match while both are away
  private toldAt = 0; // when the first of the results came
  private patientUntil = 0; // after a restart, until both were here
  private after: AfterMatch | null = null;
  isLast = false; // no other match is to begin in here
  private readonly timers = new Timers<'away0' | 'away1' | 'come' | 'deserted' | 'play' | 'results'>();

  constructor(
    readonly code: string,
    readonly seats: readonly [Seat, Seat],
    readonly terms: RoomTerms,
    private readonly host: MatchRoomHost,
    private readonly match: Match = newMatch(host.world),
  ) {
    this.reports = new PlayReports(match.startedAt !== null);
    this.pauses = new Pauses(match.pauses, host.world, (news) => this.tellBoth(news));
  }

  /** Both players are here, and are told. */
  begin(): void {
    for (const seat of this.seats) {
      seat.line?.send({ t: 'paired', token: seat.token, code: this.code, ...this.termsOf(seat) });
    }
    this.expectBoth();
    this.host.changed(this);
  }

  /** Connected is not yet come: a page may sleep, or stand in another tab. */
  private expectBoth(): void {
    this.expectPlay();
    if (this.hasBegun) return;
    for (const seat of this.seats) this.expectLook(seat, seat.line?.isSeen === true);
    this.timers.start('come', comeDueMs, () => {
      if (this.missing) this.giveUp(this.missing);
    });
  }

  /** Nobody's match begins unseen. */
  private expectLook(seat: Seat, isSeen: boolean): void {
    const timer = awayTimer[seat.side];
    this.timers.stop(timer);
    if (isSeen) return;
    this.timers.start(timer, goodbyeMs, () => {
      if (!this.hasBegun) this.giveUp(seat);
    });
  }

  /** Whose page hasn't said a word of the match: it may sleep, though its connection answers. */
  private get missing(): Seat | undefined {
    return this.seats.find(({ side }) => !this.reports.of(side));
  }

  /** After a restart: nobody is here yet. */
  recover(): void {
    const { end } = this.match;
    if (end) {
      this.after = new AfterMatch(this, this.match, end, this.host);
      return;
    }
    this.patientUntil = this.host.world.now() + longGraceMs;
    if (this.isTold()) this.expectResult(longGraceMs);
    else if (this.parted) this.awaitReturn(this.opponentOf(this.parted));
    else this.waitForBoth();
  }

  returned(seat: Seat): void {
    const { results, startedAt } = this.match;
    const isLost = seat.showsPast && startedAt === null; // its page may not know of this match
    if (this.after) this.after.returned(seat);
    else if (isLost) this.host.waitAgain(this);
    else if (!results[seat.side]) this.resume(seat);
  }

  lost(seat: Seat): void {
    this.after?.lost(seat);
    if (this.after || this.isTold()) return;
    this.reports.lost(seat.side);
    this.timers.stop('come');
    this.timers.stop('play');
    if (this.opponentOf(seat).line) this.awaitReturn(seat);
    else this.waitForBoth();
  }

  receive(seat: Seat, message: ClientMessage): void {
    switch (message.t) {
      case 'signal':
        if (this.after) break;
        this.opponentOf(seat).line?.send(message);
        if (this.timers.isRunning('play')) this.expectPlay();
        break;
      case 'report':
        this.takeReport(seat, message);
        break;
      case 'pause':
        this.takePause(seat, message.tick);
        break;
      case 'unpause':
        if (this.pauses.terms?.side === seat.side) this.pauses.end();
        break;
      case 'result':
        this.takeResult(seat, message);
        break;
      case 'leave':
      case 'cancel':
        if (message.t === 'leave' && message.unfit) {
          this.reports.refuse(seat.side);
          this.onUnlinked?.();
        }
        if (this.after) this.after.part(seat);
        else this.leave(seat);
        break;
      case 'rematch':
        this.after?.askRematch(seat);
        break;
      case 'seen':
        if (this.after) this.after.playAgain();
        else if (!this.hasBegun) this.expectLook(seat, message.seen);
        break;
    }
  }

  dismiss(seat: Seat): void {
    this.isLast = true;
    if (this.after) this.after.part(seat);
    else this.drop(seat, 'removed');
  }

  /**
   * The match ends as by a connection that never came back. One whose result is told goes its way. False: it may still
   * go on, in a window that is on its way back after a restart. Or the opponent is away too, which is no way out of a
   * match that goes badly: it is lost once the opponent returns.
   */
  drop(seat: Seat, reason?: 'removed'): boolean {
    if (this.after || this.isTold()) return true;
    if (this.match.startedAt === null) this.cancel(reason ? 'closed' : 'left');
    else if (reason) this.forfeit(seat, 'gone', reason);
    else if (this.host.world.now() < this.patientUntil) return false;
    else if (this.opponentOf(seat).line || this.parted) this.forfeit(seat, 'gone');
    else this.deserter = seat;
    return this.isOver;
  }

  shut(): void {
    this.isLast = true;
    if (this.after) this.after.close();
    else if (!this.isTold()) this.cancel('closed');
  }

  makeLast(): void {
    this.isLast = true;
  }

  /** Where this account is in a ranked match that it hasn't played to its end. */
  rankedSeatOf(accountId: string): Seat | null {
    if (this.terms.kind !== 'ranked' || this.after) return null;
    const seat = this.seats.find(({ player }) => player.id === accountId);
    return seat && seat !== this.parted && !this.match.results[seat.side] ? seat : null;
  }

  get arcade(): ArcadeFlags | null {
    return this.terms.arcade;
  }

  /** Friends who have hardly begun may begin anew. */
  get isOpen(): boolean {
    const { kind } = this.terms;
    const isAmongFriends = kind === 'friend' || kind === 'casual';
    if (!isAmongFriends || this.after || this.isLast || this.parted || this.isTold()) return false;
    return !this.match.stands;
  }

  get hasBegun(): boolean {
    return this.match.startedAt !== null;
  }

  get isOver(): boolean {
    return this.after !== null;
  }

  get isCancelled(): boolean {
    return typeof this.match.end === 'string';
  }

  look(): LiveRoom {
    const { code, seats, terms, match } = this;
    const { results, end, recorded, pairedAt } = match;
    const isWritten = terms.kind === 'ranked' || terms.kind === 'friend';
    return {
      code,
      players: [liveSeat(seats[0]), liveSeat(seats[1])],
      resultsReported: [results[0] !== null, results[1] !== null],
      recorded: end !== null && (!isWritten || recorded !== null),
      pairedAt,
      createdAt: terms.createdAt,
    };
  }

  reportOf({ side }: Seat): LiveReport | null {
    return this.reports.of(side);
  }

  termsOf({ side }: Seat): MatchTerms & { opponent: PlayerSummary } {
    const { roll, pauses } = this.match;
    return termsFor(side, {
      ...this.terms,
      roll,
      pauses,
      players: [this.seats[0].player, this.seats[1].player],
    });
  }

  opponentOf({ side }: Seat): Seat {
    return this.seats[otherSide(side)];
  }

  tellBoth(message: ServerMessage): void {
    for (const { line } of this.seats) line?.send(message);
  }

  toJSON(): KeptMatchRoom {
    const { code, terms, match, seats } = this;
    return { code, terms, match, players: [keptSeat(seats[0]), keptSeat(seats[1])] };
  }

  dispose(): void {
    this.timers.dispose();
    this.pauses.drop();
    this.after?.dispose();
  }

  // Play

  /** Nobody sits at a table where nothing happens. */
  private expectPlay(): void {
    this.timers.start('play', playDueMs, () => this.cancel('unlinked'));
  }

  private takeReport({ side }: Seat, report: MatchReport): void {
    if (this.after) return;
    const now = this.host.world.now();
    const wasSilent = (this.reports.of(side)?.at ?? 0) <= this.toldAt;
    this.reports.add(side, report, now, this.pauses.terms !== null);
    if (this.isTold()) {
      // Whoever is there tells the same end soon, or hasn't seen it.
      if (wasSilent && !this.match.results[side]) this.expectResult(secondResultMs);
      return;
    }
    if (this.reports.isMatch) {
      this.start(now);
      if (this.reports.points >= pointsToStand) this.stand();
      if (report.phase !== 'connecting') this.timers.stop('play');
    }
    this.tellWhoMayGo();
  }

  private tellWhoMayGo(): void {
    for (const { side, line } of this.seats) {
      const free = this.reports.mayGo(side);
      if (free === this.mayGo[side]) continue;
      this.mayGo[side] = free;
      line?.send({ t: 'leaving', free });
    }
  }

  private start(now: number): void {
    if (this.match.startedAt !== null) return;
    this.match.startedAt = now;
    this.host.changed(this);
  }

  /** Also after a restart, when who is behind may be the first to report. */
  private stand(): void {
    if (this.match.stands) return;
    this.match.stands = true;
    this.host.changed(this);
  }

  private takePause({ side, line }: Seat, tick: number): void {
    const isPlayed =
      this.match.startedAt !== null && !this.after && !this.isTold() && this.seats.every((seat) => seat.line);
    if (!isPlayed || this.pauses.terms) {
      line?.refuse('not-playing', 'You can only pause while you play.');
    } else if (!this.pauses.pay(side)) {
      line?.refuse('pause-budget', 'You have no pauses left.');
    } else {
      this.pauses.begin(side, tick);
      this.host.changed(this);
    }
  }

  // Lost connections

  /** Who left as soon as the end was told, or while the opponent was away. */
  private get parted(): Seat | null {
    const { left } = this.match;
    return left === undefined ? null : this.seats[left];
  }

  private part(seat: Seat): void {
    this.match.left = seat.side;
    this.match.lastReport = this.reports.latest;
    this.host.changed(this);
  }

  private resume(seat: Seat): void {
    const { side, line } = seat;
    const paused = this.pauses.terms;
    const told = this.hasBegun && (this.reports.of(side) ?? this.reports.latest);
    const soFar = told && { points: told.score, hits: told.hits ?? 0 };
    line?.send({ t: 'resumed', ...this.termsOf(seat), ...(paused && { paused }), ...(soFar && { soFar }) });
    this.reports.returned(side, this.host.world.now());
    this.mayGo[side] = false; // the page knows nothing of it
    this.tellWhoMayGo();
    if (this.isTold()) return;
    const opponent = this.opponentOf(seat);
    this.timers.stop('deserted');
    this.timers.stop(awayTimer[side]);
    if (this.missed[side]) opponent.line?.send({ t: 'opponent-reconnected' });
    this.missed[side] = false;
    if (this.deserter === seat) this.deserter = null;
    if (this.parted === opponent) {
      this.lose(opponent, 'left', null);
      return;
    }
    if (!opponent.line) {
      if (this.deserter) this.forfeit(opponent, 'gone');
      else this.awaitReturn(opponent);
      return;
    }
    this.patientUntil = 0;
    this.expectBoth();
  }

  private waitForBoth(): void {
    if (this.parted) return; // only the other is awaited
    this.timers.stop('away0');
    this.timers.stop('away1');
    this.timers.start('deserted', longGraceMs, () => {
      if (this.isOpen) this.host.waitAgain(this);
      else this.host.closed(this);
    });
  }

  private awaitReturn(seat: Seat): void {
    if (this.missed[seat.side]) {
      this.allow(seat, longGraceMs);
      return;
    }
    const patienceMs = this.match.startedAt === null ? shortGraceMs : flickerMs;
    const leftMs = this.patientUntil - this.host.world.now();
    this.timers.start(awayTimer[seat.side], Math.max(patienceMs, leftMs), () => this.miss(seat));
  }

  private miss(seat: Seat): void {
    if (this.match.startedAt === null) {
      this.giveUp(seat);
      return;
    }
    this.pauses.end();
    this.missed[seat.side] = true;
    this.allow(seat, this.pauses.pay(seat.side) ? longGraceMs : shortGraceMs);
    this.host.changed(this);
  }

  private allow(seat: Seat, graceMs: number): void {
    this.opponentOf(seat).line?.send({ t: 'opponent-disconnected', graceMs });
    this.timers.start(awayTimer[seat.side], graceMs, () => this.giveUp(seat));
  }

  /** The seat's player doesn't come back. */
  private giveUp(seat: Seat): void {
    if (this.isOpen) this.host.waitAgain(this);
    else if (this.match.startedAt === null) this.cancel(this.terms.waitMs === null ? 'left' : 'absent');
    else this.forfeit(seat, 'gone');
  }

  // The end

  private leave(seat: Seat): void {
    const { results, startedAt } = this.match;
    if (this.isTold()) {
      this.part(seat);
      if (!results[seat.side]) this.judge();
    } else if (this.isOpen) {
      this.host.waitAgain(this, seat); // who has the link may think better of it, or go on in another browser
    } else if (startedAt !== null) {
      this.forfeit(seat, 'left');
    } else {
      this.cancel('left', seat);
    }
  }

  private cancel(why: CancelReason, leaver?: Seat): void {
    for (const seat of this.seats)
      if (seat !== leaver) seat.line?.send({ t: 'opponent-left', aborted: true, why });
    this.finish(why);
  }

  private forfeit(seat: Seat, forfeit: 'left' | 'gone', reason?: ForfeitReason): void {
    const opponent = this.opponentOf(seat);
    const outcome = this.reports.afterLeaving(seat.side, this.host.world.now());
    if (outcome === 'won') this.lose(opponent, 'gone', null, 'unserved');
    else if (outcome === 'idle') this.cancel('idle', seat);
    else if (outcome === 'lost' && forfeit === 'left' && this.mayHaveQuit(opponent)) {
      this.part(seat); // and has lost only if the opponent comes back in time
    } else this.lose(seat, forfeit, outcome === 'disputed' ? outcome : null, reason);
  }

  /** Nobody quits who leads, nor by a restart of the server: against them whoever leaves gives up. */
  private mayHaveQuit({ side, line }: Seat): boolean {
    const leaver = otherSide(side);
    const score = this.reports.of(leaver)?.score ?? [0, 0]; // a lie gains nothing that waiting wouldn't
    return !line && this.host.world.now() >= this.patientUntil && score[leaver] >= score[side];
  }

  private lose(
    seat: Seat,
    forfeit: 'left' | 'gone',
    notCounted: MatchEnd['notCounted'],
    reason?: ForfeitReason,
  ): void {
    const opponent = this.opponentOf(seat);
    const winner = opponent.side;
    const { score, hits = 0 } = this.reports.latest ?? this.match.lastReport ?? { score: [0, 0] };
    if (forfeit === 'gone') {
      seat.line?.send({ t: 'forfeit', winner, ...(reason && { reason }) });
      opponent.line?.send({ t: 'forfeit', winner });
    } else {
      opponent.line?.send({ t: 'opponent-left', aborted: false });
    }
    this.finish({ winner, score, hits, durationMs: this.playedMs(), forfeit, notCounted });
  }

  private takeResult(seat: Seat, { winner, score, hits, doubted }: MatchResult): void {
    const { results, pairedAt } = this.match;
    const { side } = seat;
    if (this.after || results[side]) return;
    results[side] = { winner, score, hits, doubted };
    this.start(pairedAt);
    if (results[otherSide(side)]) {
      this.judge();
      return;
    }
    this.toldAt = this.host.world.now();
    this.timers.stopAll();
    this.expectResult(longGraceMs); // the opponent may be away, come back and play on
    this.host.changed(this);
  }

  private expectResult(patienceMs: number): void {
    this.timers.start('results', patienceMs, () => this.judge());
  }

  /** One of the players has told the end. */
  private isTold(): boolean {
    return this.match.results.some((result) => result !== null);
  }

  private judge(): void {
    const { results, pairedAt } = this.match;
    const reports = this.reports.before(this.toldAt, this.host.world.now() - pairedAt);
    const end = judgeResults(results, reports, this.playedMs());
    if (!end) return;
    for (const seat of this.seats) if (!results[seat.side]) this.tellEnd(seat, end);
    this.finish(end);
  }

  /** To a player who didn't see it. */
  tellEnd({ side, line }: Seat, { winner, score, forfeit, notCounted }: MatchEnd): void {
    const played = notCounted === 'disputed' ? (this.reports.of(side)?.score ?? score) : score;
    line?.send({ t: 'forfeit', winner, ...(forfeit === null && { played }) });
  }

  private playedMs(): number {
    const { startedAt, pairedAt } = this.match;
    return this.host.world.now() - (startedAt ?? pairedAt);
  }

  private finish(end: MatchEnd | CancelReason): void {
    const { host, match } = this;
    this.timers.stopAll();
    this.pauses.drop();
    match.end = end;
    const haveTried = match.startedAt === null && !this.missing;
    if (haveTried && this.playedMs() >= linkDueMs) this.onUnlinked?.();
    host.changed(this);
    this.after = new AfterMatch(this, match, end, host);
    if (this.parted) this.after.part(this.parted);
  }
}
