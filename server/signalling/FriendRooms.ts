/**
 * Rooms that are entered by their code, which only the link tells.
 *
 * Phones drop the page that waits while its player sends the link, and chats open links in a browser of their own, from
 * which people go on to the real one. So a seat in which nobody sits is free again: the first for the room's maker, the
 * other for anybody who has the code, once its player had time to come back to a match. Friends who have hardly begun to
 * play then begin anew. Later their match stays as it is, or who is behind could undo it.
 */

import type { ArcadeFlags, MatchKind } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import type { PlayerSummary } from '#wire/account';
import { normalizeInviteCode } from '#wire/rooms';
import type { ClientMessage } from '#wire/signalling';
import { own, shared } from '../limits';
import type { Line } from './Line';
import { MatchRoom } from './MatchRoom';
import type { Refused } from './onlineServices';
import { PlayerLimiter } from './PlayerLimiter';
import type { Rooms } from './Rooms';
import { hasToken, newSeat, type Room, renewToken, type Seat, sitDown } from './seats';
import { WaitingRoom, type WaitingRoomHost } from './WaitingRoom';

interface FriendRoomsHost extends WaitingRoomHost {
  closedNow(kind: MatchKind): Refused | null;
  changed(room: Room): void;
}

type Join = Extract<ClientMessage, { t: 'join' }>;

const returnMs = 15_000; // in which nobody else gets the seat of a friend who has gone from a match

export const tooManyTries: Refused = { code: 'rate-limited', message: 'Too many tries. Wait a moment.' };
const noRoom: Refused = {
  code: 'no-room',
  message: 'There is no game with that code. Check it, or ask your friend for a new link.',
};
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
      const left = this.madeBy(player).findLast(({ seats }) => !seats[0].line?.isSeen);
      const code = left?.code ?? this.rooms.freeCode();
      this.open(code, arcade, this.seat(line, player, code, 0, left?.seats[0]), left?.seats.at(1));
      return null;
    });
  }

  join(line: Line, player: PlayerSummary, { code: typed, token }: Join): Refused | null {
    if (!this.wrongCodes.has({ line, player })) return tooManyTries;
    const code = normalizeInviteCode(typed);
    const room = this.rooms.get(code);
    if (!room) {
      this.wrongCodes.take({ line, player });
      return noRoom;
    }
    return this.afterCheck(line, room.isOpen ? room.seats : [], () => this.enter(line, player, code, token));
  }

  /** Somebody is back in it. Or the two have hardly begun, and one is missing, or has left for good. */
  waitAgain({ code, arcade, seats }: Room, leaver?: Seat): void {
    const [creator, friend] = seats;
    if (leaver?.line) leaver.line.isSeen = false; // its page is about to hang up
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

  private enter(line: Line, player: PlayerSummary, code: string, token?: string): Refused | null {
    const room = this.rooms.get(code);
    if (!room || room.isOver) return roomOver;
    const own = room.seats.find((seat) => isOf(player, seat) || (player.guest && isGuestOf(seat, token)));
    const isPlayed = !room.isOpen || (room instanceof MatchRoom && room.hasBegun);
    if (own && isPlayed) return this.goOn(line, room, own);
    if (!room.isOpen) return roomFull;
    const { arcade } = room;
    const [creator, friend] = room.seats;
    if (own === creator) {
      if (creator.line?.isSeen) return ownRoom;
      this.open(code, arcade, this.seat(line, player, code, 0, creator), friend);
      return null;
    }
    const older = own ?? (friend && isGuestAgain(line, friend) ? friend : undefined);
    const isKept = friend && (friend.line || (room instanceof MatchRoom && this.hasJustGone(friend)));
    if (isKept && !older) return roomFull;
    const refused = this.host.closedNow(privateKind(player, creator.player));
    if (!refused) this.open(code, arcade, creator, this.seat(line, player, code, 1, older));
    return refused;
  }

  private hasJustGone({ awaySince }: Seat): boolean {
    return this.host.world.now() < awaySince + returnMs;
  }

  /** Back to the table, on a page that knows nothing of the match. */
  private goOn(line: Line, room: Room, seat: Seat): null {
    const { code } = room;
    sitDown(seat, line);
    seat.sessionId = line.sessionId;
    renewToken(this.host.world, code, seat);
    this.host.changed(room);
    line.send({ t: 'room', code, token: seat.token, side: seat.side });
    room.returned(seat);
    return null;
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
    const near = friend ? this.newest(code, creator, friend) : creator;
    const far = friend && this.newest(code, friend, near);
    const room = new WaitingRoom(code, arcade, host.world.now(), near, far, host);
    rooms.add(room);
    host.changed(room);
    room.begin();
  }

  /**
   * Each of two has made a link, and opened the other's: then there are two rooms of theirs, and one waits in each. They
   * meet on the pages that they opened last.
   */
  private newest(code: string, seat: Seat, other: Seat): Seat {
    for (const room of this.rooms.all) {
      if (room.code === code || !room.isOpen) continue;
      const there = room.seats.find((each) => hasGoneOn(seat, each, other));
      const others = room.seats.find((each) => each !== there && hasGoneOn(each, other, seat));
      if (!there?.line || !others || this.mayBeOthers(room, [seat, there, others, other])) continue;
      const moved = this.seat(there.line, there.player, code, seat.side, seat);
      moved.showsPast = room instanceof MatchRoom;
      there.line = null;
      there.awaySince = this.host.world.now();
      room.lost(there);
      others.line?.tellElsewhere();
      return moved;
    }
    return seat;
  }

  /**
   * Of a guest only the household is known, and it may be a school or a phone network. So nobody is taken from a page that
   * they look at, nor from a match that is on, nor where others play too.
   */
  private mayBeOthers(room: Room, known: readonly [Seat, ...Seat[]]): boolean {
    if (!known.some(({ player }) => player.guest)) return false;
    if (known[0].line?.isSeen || (room instanceof MatchRoom && room.hasBegun)) return true;
    const households = known.map(({ household }) => household);
    return this.rooms.all.some(({ seats }) =>
      seats.some((seat) => seat.line && !known.includes(seat) && households.includes(seat.household)),
    );
  }
}

const isOf = (player: PlayerSummary, seat: Seat): boolean => !player.guest && seat.player.id === player.id;

const isGuestOf = (seat: Seat, token = ''): boolean => seat.player.guest === true && hasToken(seat, token);

/**
 * Most guests who go on in another browser do so on the same device, where the first one may still be open. A chat's own
 * browser knows no sign-in, so they may have an account by then.
 */
const isGuestAgain = ({ caller }: Line, { household, line, player }: Seat): boolean =>
  player.guest === true && !line?.isSeen && household === caller.address;

/** From one page to another, opened later. Guests are known by their household, if the friend is of another. */
function hasGoneOn(from: Seat, to: Seat, friend: Seat): boolean {
  if (lookedAtSince(to) <= lookedAtSince(from)) return false;
  if (!from.player.guest && !to.player.guest) return from.player.id === to.player.id;
  const { household } = from;
  return household !== null && household === to.household && household !== friend.household;
}

/** 0: the player looks elsewhere. */
const lookedAtSince = ({ line }: Seat): number => (line?.isSeen ? line.caller.since : 0);

export const privateKind = (...players: PlayerSummary[]): MatchKind =>
  players.some(({ guest }) => guest) ? 'casual' : 'friend';
