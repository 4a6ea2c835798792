/** The open rooms, by their codes. Each change of one is kept, so that a restart of the server ends no match. */

import { hashToken } from '../accounts/secrets';
import type { World } from '../World';
import type { Line } from './Line';
import { drawCode } from './lots';
import { type KeptMatchRoom, MatchRoom, type MatchRoomHost } from './MatchRoom';
import { codeInToken, emptySeat, type Room, type Seat } from './seats';
import { type KeptWaitingRoom, WaitingRoom, type WaitingRoomHost } from './WaitingRoom';

/** Where a line is; null in the lobby. */
export type Place = { room: Room; seat: Seat } | null;

const mostRooms = 10_000; // past which nobody finds a match again that both have left
const roomFormat = 2; // rooms that an older server kept in another form are given up

export class Rooms {
  private readonly byCode = new Map<string, Room>();

  constructor(
    private readonly world: World,
    /** Null: the room has closed. */
    private readonly keep: (code: string, room: string | null) => void,
  ) {}

  get all(): Room[] {
    return [...this.byCode.values()];
  }

  get(code: string): Room | undefined {
    return this.byCode.get(code);
  }

  freeCode(): string {
    const code = drawCode(this.world);
    return this.byCode.has(code) ? this.freeCode() : code;
  }

  /** The seat that this token opens. */
  placeFor(token: string): Place {
    const room = this.get(codeInToken(token));
    const tokenHash = hashToken(token);
    const seat = room?.seats.find((taken) => taken.tokenHash === tokenHash);
    return room && seat ? { room, seat } : null;
  }

  /** Its seat was given to a newer page. */
  isTakenOver(token: string): boolean {
    const tokenHash = hashToken(token);
    return this.get(codeInToken(token))?.seats.some((seat) => seat.olderHash === tokenHash) ?? false;
  }

  /** Null too for a connection whose seat was taken up by a newer one. */
  placeOf(line: Line): Place {
    const { seat } = line;
    if (seat?.line !== line) return null;
    const room = this.get(codeInToken(seat.token));
    return room?.seats.includes(seat) ? { room, seat } : null;
  }

  /** In the place of one with the same code. */
  add(room: Room): void {
    if (this.byCode.size >= mostRooms) this.all.find(isLeft)?.shut();
    this.byCode.set(room.code, room);
  }

  changed(room: Room): void {
    this.keep(room.code, JSON.stringify({ format: roomFormat, room }));
  }

  close(room: Room): void {
    room.dispose();
    this.byCode.delete(room.code);
    this.keep(room.code, null);
  }

  /** A room as it was kept before a restart. */
  recover(text: string, host: MatchRoomHost & WaitingRoomHost): void {
    const { format, room }: { format: number; room: KeptWaitingRoom | KeptMatchRoom } = JSON.parse(text);
    if (format !== roomFormat) return;
    const now = this.world.now();
    if ('match' in room) {
      const seats = [emptySeat(0, room.players[0], now), emptySeat(1, room.players[1], now)] as const;
      const match = { stands: true, ...room.match }; // as older servers had it for all
      const recovered = new MatchRoom(room.code, seats, room.terms, host, match);
      this.add(recovered);
      recovered.recover();
    } else {
      const { code, arcade, createdAt, creator, friend } = room;
      const seats = [emptySeat(0, creator, now), friend ? emptySeat(1, friend, now) : null] as const;
      this.add(new WaitingRoom(code, arcade, createdAt, ...seats, host));
    }
  }

  dispose(): void {
    for (const room of this.all) room.dispose();
  }
}

/** The match is over, and waits only for who comes back late. */
const isLeft = (room: Room): boolean =>
  room instanceof MatchRoom && room.isOver && room.seats.every(({ line }) => line === null);
