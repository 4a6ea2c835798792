/**
 * A private room, until there are two in it.
 *
 * Either may be away for a while: on a phone, sending the code to a friend can cost the connection, and the friend may
 * go on in another browser. Or the page is open, but its player is in the chat, and would not see the match begin. So
 * whoever is here waits until both look at the game.
 */

import type { ArcadeFlags } from '#core/match/matchRules';
import type { LiveRoom } from '#wire/admin/live';
import { unjoinedRoomMs } from '#wire/rooms';
import type { ClientMessage } from '#wire/signalling';
import type { World } from '../World';
import { callTogether, type KeptSeat, keptSeat, liveSeat, type Room, type Seat } from './seats';
import { Timers } from './Timers';

export interface WaitingRoomHost {
  readonly world: World;
  /** Both players are here. */
  startMatch(room: WaitingRoom, seats: [Seat, Seat]): void;
  /** Somebody is back in it. */
  waitAgain(room: Room): void;
  closed(room: Room): void;
}

export interface KeptWaitingRoom {
  code: string;
  arcade: ArcadeFlags | null;
  createdAt: number;
  creator: KeptSeat;
  friend?: KeptSeat | null;
}

export class WaitingRoom implements Room {
  readonly isOpen = true;
  readonly isOver = false;
  private readonly timers = new Timers<'unjoined'>();

  constructor(
    readonly code: string,
    readonly arcade: ArcadeFlags | null,
    readonly createdAt: number,
    private readonly creator: Seat,
    private friend: Seat | null,
    private readonly host: WaitingRoomHost,
  ) {
    const leftMs = createdAt + unjoinedRoomMs - host.world.now();
    this.timers.start('unjoined', Math.max(0, leftMs), () => {
      this.creator.line?.send({ t: 'room-closed', reason: 'unjoined' });
      this.close();
    });
  }

  get seats(): readonly Seat[] {
    return this.friend ? [this.creator, this.friend] : [this.creator];
  }

  /** Two play at once. One alone is told where they are. */
  begin(): void {
    const { code, creator, friend, seats } = this;
    for (const { line, showsPast } of seats) {
      if (showsPast) line?.send({ t: 'opponent-left', aborted: true, why: 'left' });
    }
    if (callTogether(seats) && friend) {
      this.host.startMatch(this, [creator, friend]);
      return;
    }
    const isKnown = friend !== null;
    for (const { line, token, side } of seats) {
      line?.send({ t: 'room', code, token, side, ...(isKnown && { known: true }) });
    }
  }

  returned(): void {
    if (this.friend) this.host.waitAgain(this);
    else this.begin();
  }

  /** The room stays open for whoever comes back to it. */
  lost(): void {
    callTogether(this.seats);
  }

  receive(seat: Seat, message: ClientMessage): void {
    if (message.t === 'cancel' || message.t === 'leave') this.dismiss(seat);
    else if (message.t === 'seen' && callTogether(this.seats)) this.begin();
  }

  dismiss(seat: Seat): void {
    if (seat !== this.friend) {
      this.close();
      return;
    }
    this.friend = null;
    this.lost();
  }

  shut(): void {
    this.creator.line?.send({ t: 'room-closed', reason: 'left' });
    this.close();
  }

  makeLast(): void {
    this.shut();
  }

  look(): LiveRoom {
    const { code, createdAt, creator, friend } = this;
    return {
      code,
      players: [liveSeat(creator), friend && liveSeat(friend)],
      resultsReported: [false, false],
      recorded: false,
      pairedAt: null,
      createdAt,
    };
  }

  toJSON(): KeptWaitingRoom {
    const { code, arcade, createdAt, creator, friend } = this;
    return { code, arcade, createdAt, creator: keptSeat(creator), friend: friend && keptSeat(friend) };
  }

  dispose(): void {
    this.timers.dispose();
  }

  private close(): void {
    this.friend?.line?.send({ t: 'room-closed', reason: 'left' });
    this.host.closed(this);
  }
}
