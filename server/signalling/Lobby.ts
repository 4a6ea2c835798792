/**
 * Everybody who is online, and where they are: in a queue, in a room, or about to choose.
 *
 * A connection first says who speaks (`hello`), or shows the token of a seat that it had before (`resume`).
 */

import type { MatchKind } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import type { PlayerSummary, RatingUpdate } from '#wire/account';
import type { LiveView } from '#wire/admin/live';
import type { GameConfig } from '#wire/gameSettings';
import { type ClientMessage, type IceServer, signallingVersion } from '#wire/signalling';
import type { DiskShares } from '../DiskShares';
import { Limiter } from '../Limiter';
import { mostBusy, own, shared } from '../limits';
import type { World } from '../World';
import { closedNow } from './availability';
import { FriendRooms, privateKind, tooManyTries } from './FriendRooms';
import type { Line, Present } from './Line';
import { liveView } from './liveView';
import { drawSide } from './lots';
import { MatchQueue, type QueueRules } from './MatchQueue';
import { MatchRoom, type MatchRoomHost } from './MatchRoom';
import type { Accounts, Identified, PlayedMatch, Refused, TellSearch } from './onlineServices';
import { PlayerLimiter } from './PlayerLimiter';
import { RematchTickets } from './RematchTickets';
import { Rooms } from './Rooms';
import { newSeat, type Room, type Seat, sitDown } from './seats';
import type { WaitingRoom, WaitingRoomHost } from './WaitingRoom';

interface LobbyOptions {
  world: World;
  disk: DiskShares;
  accounts: Accounts;
  config: () => Readonly<GameConfig>;
  iceServers: () => IceServer[];
  /** Keeps a room over a restart. Null: it has closed. */
  keep: (code: string, room: string | null) => void;
  tellSearch: TellSearch;
  report: (error: unknown) => void;
}

type Message<T extends ClientMessage['t']> = Extract<ClientMessage, { t: T }>;

const mostEarly = 32;
const minute = 60_000;
const apartMs = 5 * minute; // for two who didn't reach each other
const signInKnownMs = 10_000; // then it may have ended, as by a new password
const tooManyMatches: Refused = {
  code: 'rate-limited',
  message: 'Your network has played very many matches today. Try again in two hours, or play as a guest.',
};
const tooManyGuests: Refused = {
  code: 'rate-limited',
  message: 'Too many guests on your network are online. Sign in, or try again later.',
};
const tooManyWindows: Refused = {
  code: 'rate-limited',
  message: 'You have too many games open. Close one of them first.',
};
const stillPlaying: Refused = {
  code: 'still-playing',
  message: 'You are playing a ranked match in another window. Finish that one first.',
};
const signedOut: Refused = { code: 'auth', message: 'You are signed out. Sign in again to play online.' };
const unavailable: Refused = {
  code: 'unavailable',
  message: 'The server has a problem. Try again in a moment.',
};
const mayGoOn: Refused = {
  code: 'still-playing',
  message: 'Your last match may still go on. Try again in a minute.',
};

export class Lobby implements MatchRoomHost, WaitingRoomHost {
  readonly world: World;
  private readonly lines = new Set<Line>();
  private readonly rooms: Rooms;
  private readonly friends: FriendRooms;
  private readonly ranked: MatchQueue;
  private readonly guests: MatchQueue;
  private readonly tickets: RematchTickets;
  private readonly wishes: Limiter<Line>;
  private readonly ownMatches: Limiter;
  private readonly roomsLeft: PlayerLimiter;
  private readonly unlinked: Limiter; // players who didn't reach each other, by pairs

  constructor(private readonly options: LobbyOptions) {
    const { world, config } = options;
    this.world = world;
    this.rooms = new Rooms(world, options.keep);
    this.friends = new FriendRooms(this.rooms, this, options.report);
    const rulesOf = (
      kind: 'ranked' | 'guest',
    ): Pick<QueueRules, 'closedNow' | 'lookAfter' | 'mayMeet' | 'pair' | 'tellSearch'> => ({
      closedNow: () => this.closedNow(kind),
      lookAfter: (line) => void this.lookAfter(line),
      mayMeet: (pair) => this.mayMeet(pair),
      pair: (pair) => this.pair(kind, pair, world.now() - pair[0].since),
      tellSearch: (event, { caller }) => options.tellSearch(event, kind, caller.address),
    });
    this.ranked = new MatchQueue(
      {
        ...rulesOf('ranked'),
        window(waitedMs) {
          const { baseWindow, windowPerSecond, openAfterMs } = config().matchmaking;
          const isOpen = waitedMs >= openAfterMs;
          return isOpen ? Number.POSITIVE_INFINITY : baseWindow + (windowPerSecond * waitedMs) / 1000;
        },
        offerComputerAfterMs: () => config().matchmaking.offerComputerAfterMs,
        figures: () => ({ online: this.lines.size }),
      },
      world,
    );
    this.guests = new MatchQueue(
      {
        ...rulesOf('guest'),
        window: () => Number.POSITIVE_INFINITY,
        offerComputerAfterMs: () => config().matchmaking.guestOfferComputerAfterMs,
        figures: () => ({ online: this.lines.size, signedInSearching: this.ranked.size }),
      },
      world,
    );
    this.tickets = new RematchTickets(world, (pair) => this.pair('ranked', pair, null));
    this.wishes = new Limiter<Line>(...own.wishes, world);
    this.ownMatches = new Limiter(...own.matches, world);
    this.roomsLeft = new PlayerLimiter(shared.roomsLeft, own.roomsLeft, world);
    this.unlinked = new Limiter(1, apartMs, world);
  }

  /** A room as it was kept before a restart. */
  recover(room: string): void {
    this.rooms.recover(room, this);
  }

  opened(line: Line): void {
    this.lines.add(line);
  }

  lost(line: Line): void {
    line.closed = true;
    this.lines.delete(line);
    this.ranked.remove(line);
    this.guests.remove(line);
    const place = this.rooms.placeOf(line);
    if (!place) return;
    const { room, seat } = place;
    seat.line = null;
    seat.awaySince = this.world.now();
    room.lost(seat);
    const isLeft = room.isOpen && seat.side === 0; // for half an hour
    if (isLeft && !this.roomsLeft.take({ line, player: seat.player })) room.makeLast();
  }

  /** Whoever searches, waits for a friend or plays would lose something with the connection. */
  isBusy(line: Line): boolean {
    return this.rooms.placeOf(line) !== null || this.ranked.has(line) || this.guests.has(line);
  }

  receive(line: Line, message: ClientMessage): void {
    if (line.closed) return; // the last words of a page that was cut off
    if (message.t === 'seen') {
      const isNews = message.seen !== line.isSeen;
      this.noteSight(line, message.seen);
      if (!isNews) return; // the page only asks for a word
    } else if ('unseen' in message) line.isSeen = false;
    if (message.t === 'hello') this.greet(line, message).catch(this.options.report);
    else if (message.t === 'resume') this.resume(line, message.token);
    else if (line.player) this.serve(line, line.player, message);
    else if (line.early && line.early.length < mostEarly) line.early.push(message);
  }

  private noteSight(line: Line, isSeen: boolean): void {
    const { seat } = line;
    line.isSeen = isSeen;
    if (isSeen) line.answerLook();
    else if (seat?.line === line) seat.awaySince = this.world.now();
  }

  // What operators may do

  look(): LiveView {
    const { lines, rooms, ranked, guests } = this;
    const { matchmaking } = this.options.config();
    return liveView([...lines], rooms, ranked, guests, matchmaking);
  }

  /** Those that aren't over. */
  private get matches(): MatchRoom[] {
    return this.rooms.all.filter((room) => room instanceof MatchRoom).filter(({ isOver }) => !isOver);
  }

  /** Whether these two accounts are in the middle of a match against each other. */
  areRivals(one: string, other: string): boolean {
    return this.matches.some((match) =>
      match.seats.some((seat) => seat.player.id === one && match.opponentOf(seat).player.id === other),
    );
  }

  /** A running match is forfeit. False: there is no such connection. */
  disconnect(connectionId: string): boolean {
    return this.disconnectAll(({ caller }) => caller.id === connectionId);
  }

  /** The player signed out by force, on one device. */
  endSession(sessionId: string): void {
    this.disconnectAll((line) => line.sessionId === sessionId);
  }

  /** Takes an account out of queues, rooms and matches, wherever it is connected. */
  dismiss(accountId: string): void {
    for (const room of this.rooms.all) {
      for (const seat of room.seats) if (seat.player.id === accountId) room.dismiss(seat);
    }
    // Whoever is being identified just now may be that account, as it stood before. The page asks again.
    this.disconnectAll(({ early, player }) => early !== null || player?.id === accountId);
  }

  /** False: there is no such room. */
  closeRoom(code: string): boolean {
    const room = this.rooms.get(code);
    room?.shut();
    return room !== undefined;
  }

  private disconnectAll(isMeant: (line: Line) => boolean): boolean {
    const found = [...this.lines].filter(isMeant);
    for (const line of found) {
      const place = this.rooms.placeOf(line);
      if (place?.room instanceof MatchRoom) place.room.drop(place.seat, 'removed');
      this.lost(line);
      line.close();
    }
    return found.length > 0;
  }

  dispose(): void {
    this.ranked.dispose();
    this.guests.dispose();
    this.tickets.dispose();
    this.rooms.dispose();
  }

  // Who speaks

  private async greet(line: Line, { v, token, guest, country }: Message<'hello'>): Promise<void> {
    if (line.player || line.early) return;
    if (v !== signallingVersion) {
      line.refuse('version', 'There is a new version of the game. Reload to play online.');
      return;
    }
    if (guest && token === undefined) {
      line.player = guestFrom(country);
    } else {
      line.early = [];
      const identified = await this.identify(token ?? '');
      if ('refused' in identified) {
        line.early = null;
        line.refuse(identified.refused.code, identified.refused.message);
        return;
      }
      if (line.closed) return;
      line.player = identified.player;
      line.sessionId = identified.sessionId;
      line.signInSeenAt = this.world.now();
    }
    this.welcome(line, line.player);
    const { early } = line;
    line.early = null;
    for (const message of early ?? []) this.receive(line, message);
  }

  private async identify(token: string): Promise<Identified> {
    try {
      return await this.options.accounts.identify(token);
    } catch (error) {
      this.options.report(error);
      return { refused: unavailable };
    }
  }

  private welcome(line: Line, you: PlayerSummary): void {
    line.send({ t: 'welcome', iceServers: this.options.iceServers(), you });
  }

  private resume(line: Line, token: string): void {
    if (line.player || line.early) return;
    const place = this.rooms.placeFor(token);
    if (!place) {
      if (this.rooms.isTakenOver(token)) line.tellElsewhere();
      else line.refuse('bad-token', 'That match is no longer available.');
      return;
    }
    const { room, seat } = place;
    if (!seat.line && this.refuseCrowd(line, seat.player)) {
      line.close(); // until there is a place again
      return;
    }
    sitDown(seat, line);
    line.player = seat.player;
    line.isEngaged = true;
    seat.token = token;
    line.sessionId = seat.sessionId;
    this.welcome(line, seat.player);
    room.returned(seat);
  }

  // What they wish for

  private serve(line: Line, player: PlayerSummary, message: ClientMessage): void {
    switch (message.t) {
      case 'quick':
        this.grant(line, player.guest ? 'guest' : 'ranked', () => {
          (player.guest ? this.guests : this.ranked).add(line, player, message.region);
          return null;
        });
        break;
      case 'create':
        this.grant(line, privateKind(player), () =>
          this.friends.create(line, player, message.arcade ?? null),
        );
        break;
      case 'join':
        this.grant(line, privateKind(player), () => this.friends.join(line, player, message));
        break;
      case 'rematch-join':
        this.grant(line, 'ranked', () => this.tickets.join({ line, player }, message.ticket));
        break;
      case 'cancel':
        this.ranked.remove(line);
        this.guests.remove(line);
        this.tellRoom(line, message);
        break;
      case 'rematch':
        if (this.mayBeSignedOut(line)) void this.lookAgain(line, () => this.tellRoom(line, message));
        else this.tellRoom(line, message);
        break;
      default:
        this.tellRoom(line, message);
    }
  }

  private grant(line: Line, kind: MatchKind, act: () => Refused | null): void {
    if (line.isEngaged || line.closed) return;
    if (this.mayBeSignedOut(line)) {
      void this.lookAgain(line, () => this.grant(line, kind, act));
      return;
    }
    const refused =
      this.refuseWish(line) ??
      this.closedNow(kind) ??
      this.playingElsewhere(line, kind) ??
      this.refuseCrowd(line) ??
      act();
    if (refused) line.refuse(refused.code, refused.message);
    else line.isEngaged = true;
  }

  private mayBeSignedOut({ sessionId, signInSeenAt }: Line): boolean {
    return sessionId !== null && this.world.now() - signInSeenAt > signInKnownMs;
  }

  /** Whoever was signed out plays the match to its end, and begins no other on the connection that was kept. */
  private async lookAgain(line: Line, goOn: () => void): Promise<void> {
    const refused = await this.refuseSignIn(line);
    if (!refused) goOn();
    else if (line.seat) line.send({ t: 'rematch-expired' });
    else line.refuse(refused.code, refused.message);
  }

  /** Nor does a search outlive its sign-in. */
  private async lookAfter(line: Line): Promise<void> {
    if (!this.mayBeSignedOut(line) || (await this.refuseSignIn(line)) !== signedOut) return;
    if (!this.ranked.has(line)) return; // it was paired just now
    this.ranked.remove(line);
    line.refuse(signedOut.code, signedOut.message);
  }

  private async refuseSignIn(line: Line): Promise<Refused | null> {
    try {
      if (!(await this.options.accounts.isSignedIn(line.sessionId ?? ''))) return signedOut;
      line.signInSeenAt = this.world.now();
      return null;
    } catch (error) {
      this.options.report(error);
      return unavailable;
    }
  }

  /** Nobody takes all places of a household. Its guests can't be told apart, so they share what one may have. */
  private refuseCrowd(line: Line, player = line.player): Refused | null {
    if (!player) return null;
    const name = nameOf({ line, player });
    let busy = 0;
    for (const other of this.lines) {
      const isSame = other.player && nameOf({ line: other, player: other.player }) === name;
      if (isSame && this.isBusy(other)) busy += 1;
    }
    if (player.guest) return busy < mostBusy.guests ? null : tooManyGuests;
    return busy < mostBusy.windows ? null : tooManyWindows;
  }

  /** An account plays one ranked match at a time. One that it has left without a word is over. */
  private playingElsewhere({ player }: Line, kind: MatchKind): Refused | null {
    if (kind !== 'ranked' || !player) return null;
    for (const match of this.matches) {
      const seat = match.rankedSeatOf(player.id);
      if (seat?.line) return stillPlaying;
      if (seat && !match.drop(seat)) return mayGoOn;
    }
    return null;
  }

  private tellRoom(line: Line, message: ClientMessage): void {
    const place = this.rooms.placeOf(line);
    place?.room.receive(place.seat, message);
  }

  // What rooms and queues need

  refuseWish(line: Line): Refused | null {
    if (!this.wishes.take(line)) return tooManyTries;
    const { player } = line;
    return !player || player.guest || this.mayRecord(player.id) ? null : tooManyMatches;
  }

  /** Those that it plays now are counted when they are recorded. */
  private mayRecord(accountId: string): boolean {
    const open = this.matches.filter(({ seats }) => seats.some(({ player }) => player.id === accountId));
    return this.ownMatches.has(accountId, open.length + 1);
  }

  closedNow(kind: MatchKind): Refused | null {
    return closedNow(kind, this.options.config(), this.world.now());
  }

  async recordMatch(match: PlayedMatch): Promise<[RatingUpdate, RatingUpdate]> {
    const { accounts, disk } = this.options;
    const lines = [...this.lines]; // whoever has hung up by now pays for the match alone
    try {
      const told = await accounts.recordMatch(match);
      for (const accountId of match.players) {
        const line = lines.find(({ player }) => player?.id === accountId);
        const isPaid = line && disk.take(line.caller.address, 'match');
        if (!isPaid) this.ownMatches.take(accountId);
      }
      return told;
    } catch (error) {
      this.options.report(error);
      throw error;
    }
  }

  newTicket(accounts: [string, string]): string {
    return this.tickets.add(accounts);
  }

  changed(room: Room): void {
    this.rooms.changed(room);
  }

  closed(room: Room): void {
    this.rooms.close(room);
  }

  startMatch(room: WaitingRoom, seats: [Seat, Seat]): void {
    room.dispose();
    const kind = privateKind(seats[0].player, seats[1].player);
    const { arcade, createdAt } = room;
    this.openMatch(new MatchRoom(room.code, seats, { kind, arcade, waitMs: null, createdAt }, this));
  }

  waitAgain(room: Room, leaver?: Seat): void {
    this.friends.waitAgain(room, leaver);
  }

  playAgain(room: MatchRoom): void {
    room.dispose();
    this.openMatch(new MatchRoom(room.code, room.seats, room.terms, this));
  }

  private pair(kind: 'ranked' | 'guest', pair: readonly [Present, Present], waitMs: number | null): void {
    const code = this.rooms.freeCode();
    const host = drawSide(this.world);
    const seatOf = (side: Side) => {
      const { line, player } = pair[side === host ? 0 : 1];
      return newSeat(this.world, code, side, player, line);
    };
    if (kind === 'ranked') {
      for (const { player } of pair) {
        this.ranked.replace(player.id);
        this.tickets.withdraw(player.id);
      }
    }
    const terms = { kind, arcade: null, waitMs, createdAt: this.world.now() };
    const room = new MatchRoom(code, [seatOf(0), seatOf(1)], terms, this);
    room.onUnlinked = () => this.unlinked.take(pairName(pair));
    this.openMatch(room);
  }

  /** Two who didn't reach each other look for others first: the next match would fail as well. */
  private mayMeet(pair: readonly [Present, Present]): boolean {
    const isHousehold = nameOf(pair[0]) === nameOf(pair[1]); // whose guests can't be told apart
    return isHousehold || this.unlinked.has(pairName(pair));
  }

  private openMatch(room: MatchRoom): void {
    this.rooms.add(room);
    room.begin();
  }
}

const nameOf = ({ line, player }: Present): string => (player.guest ? line.caller.address : player.id);
const pairName = (pair: readonly [Present, Present]): string => pair.map(nameOf).toSorted().join(' ');

const guestFrom = (country = 'RO'): PlayerSummary => ({
  id: 'guest',
  name: 'Guest',
  country,
  rating: 0,
  level: 1,
  resets: 0,
  guest: true,
});
