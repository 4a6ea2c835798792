/**
 * Rooms that are entered by their code, which only the link tells.
 *
 * Phones drop the page that waits while its player sends the link, and chats open links in a browser of their own, from
 * which people go on to the real one. So a seat in which nobody sits is free again: the first for the room's maker, the
 * other for anybody who has the code. Friends who have hardly begun to play then begin anew. Later their match stays as
 * it is, or who is behind could undo it.
 */

import type { ArcadeFlags, MatchKind } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import type { PlayerSummary } from '#wire/account';
import { normalizeInviteCode } from '#wire/rooms';
import { own, shared } from '../limits';
import type { Line } from './Line';
import { MatchRoom } from './MatchRoom';
import type { Refused } from './onlineServices';
import { PlayerLimiter } from './PlayerLimiter';
import type { Rooms } from './Rooms';
import { newSeat, type Room, type Seat } from './seats';
import { WaitingRoom, type WaitingRoomHost } from './WaitingRoom';

interface FriendRoomsHost extends WaitingRoomHost {
  closedNow(kind: MatchKind): Refused | null;
  changed(room: Room): void;
}

export const tooManyTries: Refused = { code: 'rate-limited', message: 'Too many tries. Wait a moment.' };
const noRoom: Refused = { code: 'no-room', message: 'There is no game with that code.' };
const roomOver: Refused = {
  code: 'no-room',
  message: 'That game is over. Your friend can send you a new link.',
};
const roomFull: Refused = {
  code: 'room-full',
  message:
    'Two are in that game already. Is it open in another window? Go on there, or ask your friend for a new link.',
};
const ownRoom: Refused = {
  code: 'own-room',
  message: 'This is your own game. Send the code to a friend.',
};

export class FriendRooms {
  private readonly wrongCodes: PlayerLimiter;

  constructor(
    private readonly rooms: Rooms,
    private readonly host: FriendRoomsHost,
    private readonly report: (error: unknown) => void,
  ) {
    this.wrongCodes = new PlayerLimiter(shared.wrongCodes, own.wrongCodes, host.world);
  }

  /** Whoever has left a room open gets it again: a friend has its link. The rules are those chosen this time. */
  create(line: Line, player: PlayerSummary, arcade: ArcadeFlags | null): Refused | null {
    return this.afterCheck(line, this.madeBy(player).at(-1)?.seats ?? [], () => {
      const left = this.madeBy(player).findLast(({ seats }) => !seats[0].line);
      const code = left?.code ?? this.rooms.freeCode();
      this.open(code, arcade, this.seat(line, player, code, 0, left?.seats[0]), left?.seats.at(1));
      return null;
    });
  }

  join(line: Line, player: PlayerSummary, typed: string): Refused | null {
    if (!this.wrongCodes.has({ line, player })) return tooManyTries;
    const code = normalizeInviteCode(typed);
    const room = this.rooms.get(code);
    if (!room) {
      this.wrongCodes.take({ line, player });
      return noRoom;
    }
    return this.afterCheck(line, room.isOpen ? room.seats : [], () => this.enter(line, player, code));
  }

  /** The two have hardly begun, and one is missing, or has left for good. */
  waitAgain({ code, arcade, seats: [creator, friend] }: MatchRoom, leaver?: Seat): void {
    this.open(code, arcade, creator, friend === leaver ? null : friend);
  }

  /** Their rooms that still wait for a match, the newest last. Guests can't be told apart. */
  private madeBy(player: PlayerSummary): Room[] {
    return player.guest ? [] : this.rooms.all.filter(({ isOpen, seats }) => isOf(player, seats[0]) && isOpen);
  }

  /** A page may be gone without a goodbye, and nobody is to meet it. So whoever sits in the room answers first. */
  private afterCheck(line: Line, seats: readonly Seat[], take: () => Refused | null): Refused | null {
    const taken = seats.flatMap((seat) => seat.line ?? []);
    if (taken.length === 0) return take();
    const answered = Promise.all(taken.map((other) => other.check())).then(() => {
      const refused = line.closed ? null : take();
      if (!refused) return;
      line.isEngaged = false;
      line.refuse(refused.code, refused.message);
    });
    answered.catch(this.report);
    return null;
  }

  private enter(line: Line, player: PlayerSummary, code: string): Refused | null {
    const room = this.rooms.get(code);
    if (!room?.isOpen) return !room || room.isOver ? roomOver : roomFull;
    const { arcade } = room;
    const creator = room.seats[0];
    const friend = room.seats.at(1);
    if (isOf(player, creator)) {
      if (creator.line) return ownRoom;
      this.open(code, arcade, this.seat(line, player, code, 0, creator), friend);
      return null;
    }
    if (friend?.line && !isOf(player, friend)) return roomFull;
    const refused = this.host.closedNow(privateKind(player, creator.player));
    if (!refused) this.open(code, arcade, creator, this.seat(line, player, code, 1, friend));
    return refused;
  }

  /** In the place of an older one, whose page may still be open somewhere. */
  private seat(line: Line, player: PlayerSummary, code: string, side: Side, older?: Seat): Seat {
    older?.line?.tellElsewhere();
    return newSeat(this.host.world, code, side, player, line, older?.tokenHash);
  }

  /** For half an hour from now, in the place of what went on under this code. */
  private open(code: string, arcade: ArcadeFlags | null, creator: Seat, friend: Seat | null = null): void {
    const { host, rooms } = this;
    const before = rooms.get(code);
    if (before instanceof MatchRoom) for (const seat of before.seats) seat.showsPast = true;
    before?.dispose();
    const room = new WaitingRoom(code, arcade, host.world.now(), creator, friend, host);
    rooms.add(room);
    host.changed(room);
    room.returned();
  }
}

const isOf = (player: PlayerSummary, seat: Seat): boolean => !player.guest && seat.player.id === player.id;

export const privateKind = (...players: PlayerSummary[]): MatchKind =>
  players.some(({ guest }) => guest) ? 'casual' : 'friend';
