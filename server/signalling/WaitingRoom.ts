/**
 * A private room, until there are two in it.
 *
 * Either may be away for a while: on a phone, sending the code to a friend can cost the connection, and the friend may
 * go on in another browser. Whoever is here waits for the other.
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
  friend?: KeptSeat | null;
}

const friendWaitsMs = 4 * rejoinBaseMs;

export class WaitingRoom implements Room {
  readonly isOpen = true;
  readonly isOver = false;
  private readonly timers = new Timers<'unjoined' | 'friend'>();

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
  returned(): void {
    const { code, creator, friend, seats } = this;
    for (const { line, showsPast } of seats) {
      if (showsPast) line?.send({ t: 'opponent-left', aborted: true, why: 'left' });
    }
    if (creator.line && friend?.line) {
      this.host.startMatch(this, [creator, friend]);
      return;
    }
    for (const { line, token, side } of seats) line?.send({ t: 'room', code, token, side });
    if (friend?.line) this.timers.start('friend', friendWaitsMs, () => this.tellAway());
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
    const { code, arcade, createdAt, creator, friend } = this;
    return { code, arcade, createdAt, creator: keptSeat(creator), friend: friend && keptSeat(friend) };
  }

  dispose(): void {
    this.timers.dispose();
  }

  /** The page then hangs up, and asks whether its player waits on. */
  private tellAway(): void {
    const text = 'Your friend is still away. The link stays good: keep waiting, or come back later.';
    this.friend?.line?.refuse('away', text);
  }

  private close(): void {
    this.friend?.line?.send({ t: 'room-closed', reason: 'left' });
    this.host.closed(this);
  }
}
