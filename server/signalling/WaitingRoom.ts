/**
 * A private room, until there are two in it.
 *
 * Its creator may be away for a while: on a phone, sending the code to a friend can cost the connection. A friend who
 * comes meanwhile waits too.
 */

import type { ArcadeFlags } from '#core/match/matchRules';
import type { LiveRoom } from '#wire/admin/live';
import { rejoinBaseMs, unjoinedRoomMs } from '#wire/rooms';
import type { ClientMessage } from '#wire/signalling';
import type { World } from '../World';
import { type KeptSeat, keptSeat, liveSeat, type Room, type Seat } from './seats';
import { Timers } from './Timers';

export interface WaitingRoomHost {
  readonly world: World;
  /** Both players are here. */
  startMatch(room: WaitingRoom, seats: [Seat, Seat]): void;
  closed(room: Room): void;
}

export interface KeptWaitingRoom {
  code: string;
  arcade: ArcadeFlags | null;
  createdAt: number;
  creator: KeptSeat;
}

const friendWaitsMs = 4 * rejoinBaseMs;

export class WaitingRoom implements Room {
  private friend: Seat | null = null;
  private readonly timers = new Timers<'unjoined' | 'friend'>();

  constructor(
    readonly code: string,
    readonly arcade: ArcadeFlags | null,
    readonly createdAt: number,
    public creator: Seat,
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

  join(friend: Seat): void {
    this.friend = friend;
    this.timers.start('friend', friendWaitsMs, () => this.dismissFriend());
    this.returned(friend);
  }

  returned(seat: Seat): void {
    const { creator, friend } = this;
    if (creator.line && friend?.line) this.host.startMatch(this, [creator, friend]);
    else seat.line?.send({ t: 'room', code: this.code, token: seat.token, side: seat.side });
  }

  lost(): void {
    // The room stays open for whoever comes back to it.
  }

  receive(seat: Seat, { t }: ClientMessage): void {
    if (t === 'cancel' || t === 'leave') this.dismiss(seat);
  }

  dismiss(seat: Seat): void {
    if (seat === this.friend) this.friend = null;
    else this.close();
  }

  shut(): void {
    this.creator.line?.send({ t: 'room-closed', reason: 'left' });
    this.close();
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
    const { code, arcade, createdAt, creator } = this;
    return { code, arcade, createdAt, creator: keptSeat(creator) };
  }

  dispose(): void {
    this.timers.dispose();
  }

  private dismissFriend(): void {
    this.friend?.line?.send({ t: 'room-closed', reason: 'left' });
    this.friend = null;
  }

  private close(): void {
    this.dismissFriend();
    this.host.closed(this);
  }
}
