import type { ArcadeFlags } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import type { PlayerSummary } from '#wire/account';
import type { LiveRoom, LiveSeat } from '#wire/admin/live';
import type { ClientMessage } from '#wire/signalling';
import { hashToken, newToken } from '../accounts/secrets';
import type { World } from '../World';
import type { Line } from './Line';

/** A place in a room. It belongs to whoever shows its token, on whatever connection. */
export interface Seat {
  readonly side: Side;
  tokenHash: string; // all that is kept of the token
  token: string; // empty after a restart, until its player shows it
  player: PlayerSummary;
  sessionId: string | null; // the player's sign-in
  line: Line | null; // null while the player is away
  household: string | null; // that the player was last seen in; null after a restart
  awaySince: number; // ms since the epoch, while nobody looks at its page
  showsPast?: boolean; // its page may still show a match that is off
  olderHash?: string; // of the token by which another page of the player had it before
}

export type KeptSeat = Pick<Seat, 'tokenHash' | 'player' | 'sessionId' | 'showsPast' | 'olderHash'>;

export interface Room {
  readonly code: string;
  readonly arcade: ArcadeFlags | null;
  readonly seats: readonly Seat[];
  readonly isOpen: boolean; // to whoever comes with its code, if there is a seat
  readonly isOver: boolean; // the match in it
  /** The seat's player is back, on a new connection. */
  returned(seat: Seat): void;
  /** The seat's connection ended. */
  lost(seat: Seat): void;
  receive(seat: Seat, message: ClientMessage): void;
  /** The operators take the seat's player out for good. */
  dismiss(seat: Seat): void;
  /** The operators end it. */
  shut(): void;
  /** No other match is to begin in it. */
  makeLast(): void;
  look(): LiveRoom;
  /** What is kept over a restart. */
  toJSON(): unknown;
  dispose(): void;
}

/** A token begins with the code of its room, by which the seat is found again. */
export function newSeat(
  world: World,
  code: string,
  side: Side,
  player: PlayerSummary,
  line: Line,
  olderHash?: string,
): Seat {
  const token = `${code}.${newToken(world)}`;
  const { sessionId, caller } = line;
  const seat: Seat = {
    side,
    tokenHash: hashToken(token),
    token,
    player,
    sessionId,
    line,
    household: caller.address,
    awaySince: 0,
    olderHash,
  };
  line.seat = seat;
  return seat;
}

export const hasToken = ({ tokenHash }: Seat, token: string): boolean => tokenHash === hashToken(token);

/** For a page that doesn't know the seat's token. An older one can't come back with it. */
export function renewToken(world: World, code: string, seat: Seat): void {
  seat.olderHash = seat.tokenHash;
  seat.token = `${code}.${newToken(world)}`;
  seat.tokenHash = hashToken(seat.token);
}

/** The seat's player is back on this line, and has it to themselves. */
export function sitDown(seat: Seat, line: Line): void {
  seat.line?.tellElsewhere();
  seat.line = line;
  seat.household = line.caller.address;
  line.seat = seat;
}

/** Calls whoever has the game open, but looks elsewhere while the other is here. True: both look at it. */
export function callTogether(seats: readonly Seat[]): boolean {
  const areHere = seats.length === 2 && seats.every(({ line }) => line);
  for (const { line } of seats) line?.call(areHere && !line.isSeen);
  return areHere && seats.every(({ line }) => line?.isSeen);
}

export const codeInToken = (token: string): string => token.split('.', 1)[0];

export const keptSeat = ({ tokenHash, player, sessionId, showsPast, olderHash }: Seat): KeptSeat => ({
  tokenHash,
  player,
  sessionId,
  showsPast,
  olderHash,
});

/** As it is after a restart. */
export const emptySeat = (side: Side, kept: KeptSeat, now: number): Seat => ({
  side,
  ...kept,
  token: '',
  line: null,
  household: null,
  awaySince: now,
});

/** As operators see it. */
export const liveSeat = ({ player, line }: Seat): LiveSeat => ({
  id: player.guest ? null : player.id,
  name: player.name,
  country: player.country,
  connected: line !== null,
});

/** The names of the timers that run while a side is away. */
export const awayTimer = ['away0', 'away1'] as const;
