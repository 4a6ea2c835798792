/**
 * What follows a match: its record, a rematch, the parting.
 *
 * Friends stay in their room and play on there. Players of the queue get a ticket to a new one. Whoever comes back late
 * learns how the match ended.
 */

import type { Side } from '#core/physics/physicsConfig';
import { idleRoomMs, rejoinBaseMs, rematchOfferMs } from '#wire/rooms';
import type { CancelReason } from '#wire/signalling';
import type { MatchEnd } from './judgeResults';
import type { MatchRoom, MatchRoomHost } from './MatchRoom';
import type { Match } from './matchRecord';
import { awayTimer, callTogether, type Seat } from './seats';
import { Timers } from './Timers';

const partedAfterMs = rejoinBaseMs; // without a connection
const recordAgainMs = 5000;
const cancelledKnownMs = 60_000;

export class AfterMatch {
  private readonly timers = new Timers<'record' | 'rematch' | 'idle' | 'away0' | 'away1'>();
  private readonly wishes = new Set<Side>(); // for a rematch
  private readonly isRanked: boolean;
  private mayPlayAgain: boolean;
  private recording = false;

  constructor(
    private readonly room: MatchRoom,
    private readonly match: Match,
    private readonly end: MatchEnd | CancelReason,
    private readonly host: MatchRoomHost,
  ) {
    const { kind } = room.terms;
    this.isRanked = kind === 'ranked';
    const isCancelled = typeof end === 'string';
    this.mayPlayAgain = !isCancelled && !end.forfeit && kind !== 'guest' && !room.isLast;
    this.timers.start('idle', isCancelled ? cancelledKnownMs : idleRoomMs, () => this.close());
    for (const seat of room.seats) if (!seat.line) this.lost(seat);
    if (!isCancelled && !match.recorded) void this.record(end);
  }

  returned(seat: Seat): void {
    const { end, match } = this;
    this.timers.stop(awayTimer[seat.side]);
    if (typeof end === 'string') {
      seat.line?.send({ t: 'opponent-left', aborted: true, why: end });
      return;
    }
    if (!match.results[seat.side]) {
      seat.line?.send({ t: 'resumed', ...this.room.termsOf(seat) }); // a page opened anew must know its side first
      this.room.tellEnd(seat, end);
    }
    this.tellRecorded(seat, end);
    if (!this.mayPlayAgain && !end.forfeit) seat.line?.send({ t: 'rematch-expired' });
    const opponent = this.room.opponentOf(seat);
    if (!opponent.line) this.lost(opponent); // of which the seat's player may not know
    if (this.wishes.has(opponent.side)) seat.line?.send({ t: 'rematch-offer' });
    else if (this.wishes.has(seat.side)) this.offer(seat); // the opponent may have been told that the friend left
    this.playAgain();
  }

  lost(seat: Seat): void {
    this.timers.start(awayTimer[seat.side], partedAfterMs, () => {
      if (this.isRanked) this.part(seat);
      else if (this.mayPlayAgain) this.tellLeft(seat); // and may be back, as after a break in which the phone slept
    });
  }

  /** The seat's player has gone for good. */
  part(seat: Seat): void {
    if (!this.mayPlayAgain) return;
    this.mayPlayAgain = false;
    if (!this.isRanked) this.tellLeft(seat);
    else if (this.wishes.size > 0) this.room.tellBoth({ t: 'rematch-expired' });
    this.forgetWishes();
  }

  askRematch(seat: Seat): void {
    if (!this.mayPlayAgain) seat.line?.send({ t: 'rematch-expired' });
    if (!this.mayPlayAgain || this.wishes.has(seat.side)) return;
    if (this.wishes.size === 0 && this.isRanked) {
      this.timers.start('rematch', rematchOfferMs, () => {
        this.forgetWishes();
        this.room.tellBoth({ t: 'rematch-expired' });
      });
    }
    this.wishes.add(seat.side);
    if (this.wishes.size === 1) this.offer(seat);
    this.playAgain();
  }

  private tellLeft(seat: Seat): void {
    this.room.opponentOf(seat).line?.send({ t: 'room-closed', reason: 'left' });
  }

  /** The seat's player wants to play again. Whoever looks elsewhere is called. */
  private offer(seat: Seat): void {
    const { line } = this.room.opponentOf(seat);
    line?.send({ t: 'rematch-offer' });
    line?.call(!line.isSeen);
  }

  private forgetWishes(): void {
    this.wishes.clear();
    for (const { line } of this.room.seats) line?.call(false);
  }

  dispose(): void {
    this.timers.dispose();
  }

  /** Once both want it, look at the game and have their figures of the last match. */
  playAgain(): void {
    const [near, far] = this.room.seats;
    if (this.wishes.size < 2 || this.recording || !callTogether(this.room.seats) || !near.line) return;
    this.timers.stop('rematch');
    this.forgetWishes();
    if (this.host.closedNow(this.room.terms.kind) || this.host.refuseWish(near.line)) {
      this.room.tellBoth({ t: 'rematch-expired' });
    } else if (this.isRanked) {
      this.mayPlayAgain = false;
      const ticket = this.host.newTicket([near.player.id, far.player.id]);
      this.room.tellBoth({ t: 'rematch-ready', ticket });
    } else {
      this.host.playAgain(this.room);
    }
  }

  private async record(end: MatchEnd): Promise<void> {
    const { match, host, room } = this;
    const { kind, waitMs } = room.terms;
    if (kind !== 'ranked' && kind !== 'friend') return;
    const [near, far] = [room.seats[0].player, room.seats[1].player];
    this.recording = true;
    try {
      const { id, pairedAt } = match;
      const ratingGap = Math.abs(near.rating - far.rating);
      match.recorded = await host.recordMatch({
        id,
        kind,
        players: [near.id, far.id],
        pairedAt,
        waitMs,
        ratingGap,
        ...end,
      });
    } catch {
      this.timers.start('record', recordAgainMs, () => void this.record(end));
      return;
    }
    this.recording = false;
    host.changed(room);
    for (const seat of room.seats) this.tellRecorded(seat, end);
    this.playAgain();
  }

  private tellRecorded(seat: Seat, { forfeit }: MatchEnd): void {
    const own = this.match.recorded?.[seat.side];
    if (!own) return;
    const { rating, level } = seat.player;
    seat.player = { ...seat.player, rating: own.ranked ? own.rating : rating, level: own.xp?.level ?? level };
    seat.line?.send({ t: 'recorded', forfeit: forfeit !== null, ...own });
  }

  /** Once the match is recorded. */
  close(): void {
    if (this.recording) {
      this.timers.start('idle', idleRoomMs, () => this.close());
      return;
    }
    if (this.mayPlayAgain && !this.isRanked) this.room.tellBoth({ t: 'room-closed', reason: 'idle' });
    this.host.closed(this.room);
  }
}
