/** A lobby with players in it, for tests with a false clock. What players hear passes the page's own parser. */

import { randomBytes, randomUUID } from 'node:crypto';
import { vi } from 'vitest';
import type { PlayerSummary, RatingUpdate } from '#wire/account';
import { defaultGameConfig, type GameConfig } from '#wire/gameSettings';
import {
  type ClientMessage,
  type MatchReport,
  parseServerMessage,
  type ServerMessage,
  signallingVersion,
} from '#wire/signalling';
import { DiskShares } from '../DiskShares';
import { Line } from './Line';
import { Lobby } from './Lobby';
import type { PlayedMatch } from './onlineServices';

type Heard<T extends ServerMessage['t']> = Extract<ServerMessage, { t: T }>;

const world = { now: () => Date.now(), randomBytes };

const account = (name: string, rating: number): PlayerSummary => ({
  id: name,
  name,
  country: 'GB',
  rating,
  level: 3,
  resets: 0,
  rubber: 'longPips',
});

export class TestLobby {
  readonly recorded: PlayedMatch[] = [];
  readonly config: GameConfig = structuredClone(defaultGameConfig);
  readonly searches: string[] = [];
  recordFails = false;
  readonly signedOut = new Set<string>(); // sessions: `of Anna`
  private readonly disk = new DiskShares(world);
  private readonly kept = new Map<string, string>();
  private lobby = this.open();

  /** Signs in with a token that says name and rating: `Anna 1200`. Without one, plays as a guest. */
  async enter(token?: string, household?: string): Promise<TestPlayer> {
    const player = this.connect(household);
    player.say({ t: 'hello', v: signallingVersion, ...(token ? { token } : { guest: true }) });
    await vi.advanceTimersByTimeAsync(0);
    return player;
  }

  /** A new connection, which has said nothing yet. */
  connect(household = 'here'): TestPlayer {
    return new TestPlayer(this.lobby, household);
  }

  /** On a new connection, with the token of the player's seat. */
  comeBack({ token }: TestPlayer): TestPlayer {
    const player = this.connect();
    player.token = token;
    player.say({ t: 'resume', token });
    return player;
  }

  /** All connections end, and another server reads the rooms as they were kept: by an older one, if `asKept` says so. */
  restart(asKept = (room: string) => room): void {
    this.lobby.dispose();
    this.lobby = this.open();
    for (const room of [...this.kept.values()]) this.lobby.recover(asKept(room));
  }

  /** They look for an opponent, until the first may be paired. */
  async search(...players: TestPlayer[]): Promise<void> {
    for (const player of players) player.say({ t: 'quick', region: 'Europe' });
    await vi.advanceTimersByTimeAsync(4000);
  }

  /** Two signed-in friends in a room, at the table. */
  async friends(): Promise<[TestPlayer, TestPlayer]> {
    const creator = await this.enter('Anna 1200');
    creator.say({ t: 'create' });
    const friend = await this.enter('Ben 1000');
    friend.say({ t: 'join', code: creator.last('room').code });
    await vi.advanceTimersByTimeAsync(0);
    return [creator, friend];
  }

  /** The household has used up its share, as with matches of made-up accounts. */
  fillDisk(): void {
    for (const count of [1000, 1]) while (this.disk.take('here', 'match', count));
  }

  roomsKept(): number {
    return this.kept.size;
  }

  /** What operators use. */
  get doors(): Pick<Lobby, 'look' | 'disconnect' | 'endSession' | 'dismiss' | 'closeRoom'> {
    return this.lobby;
  }

  private open(): Lobby {
    return new Lobby({
      world,
      disk: this.disk,
      accounts: {
        identify: async (token) => {
          const [name, rating] = token.split(' ');
          if (!rating) return { refused: { code: 'auth', message: 'You are signed out.' } };
          return { player: account(name, Number(rating)), sessionId: `of ${name}` };
        },
        isSignedIn: async (sessionId) => !this.signedOut.has(sessionId),
        recordMatch: async (match) => this.record(match),
      },
      config: () => this.config,
      iceServers: () => [{ urls: ['stun:stun.example'] }],
      keep: (code, room) => {
        if (room === null) this.kept.delete(code);
        else this.kept.set(code, room);
      },
      tellSearch: (event, kind) => this.searches.push(`${event} ${kind}`),
      report: () => {},
    });
  }

  private record(match: PlayedMatch): [RatingUpdate, RatingUpdate] {
    if (this.recordFails) throw new Error('The database is away.');
    this.recorded.push(match);
    const figures = (won: boolean): RatingUpdate => ({
      ranked: match.kind === 'ranked' && !match.notCounted,
      rating: won ? 1016 : 984,
      delta: won ? 16 : -16,
      xp: null,
    });
    return [figures(match.winner === 0), figures(match.winner === 1)];
  }
}

export class TestPlayer {
  token = ''; // of the player's seat
  isCutOff = false;
  isGone = false; // without a goodbye: the server takes the player for present
  private readonly heard: ServerMessage[] = [];
  private known = 0;
  private readonly line: Line;

  constructor(
    private readonly lobby: Lobby,
    address: string,
  ) {
    const caller = { id: randomUUID(), address, userAgent: 'a browser', since: Date.now() };
    this.line = new Line(caller, {
      write: (sent) => this.read(sent),
      close: () => {
        this.isCutOff = true;
      },
      check: async () => {
        if (this.isGone) this.drop();
      },
    });
    lobby.opened(this.line);
  }

  get id(): string {
    return this.line.caller.id;
  }

  private read(sent: ServerMessage): void {
    const message = parseServerMessage(JSON.stringify(sent));
    if (!message) throw new Error(`The page can't read a ${sent.t}`);
    this.heard.push(message);
    if (message.t === 'room' || message.t === 'paired') this.token = message.token;
  }

  say(message: ClientMessage): void {
    this.lobby.receive(this.line, message);
  }

  report(
    score: [number, number],
    phase: MatchReport['phase'] = 'rally',
    more: Pick<MatchReport, 'hits' | 'toServe' | 'doubted'> = {},
  ): void {
    this.say({ t: 'report', score, route: 'host', rttMs: 20, phase, hits: 40, ...more });
  }

  /** At the page, or elsewhere. */
  look(seen: boolean): void {
    this.say({ t: 'seen', seen });
  }

  drop(): void {
    this.lobby.lost(this.line);
  }

  /** All messages since the last call. */
  hear(): ServerMessage[] {
    const news = this.heard.slice(this.known);
    this.known = this.heard.length;
    return news;
  }

  /** Their types. */
  news(): string[] {
    return this.hear().map(({ t }) => t);
  }

  last<T extends ServerMessage['t']>(t: T): Heard<T> {
    const found = this.heard.findLast((message): message is Heard<T> => message.t === t);
    if (!found) throw new Error(`No ${t} among ${this.heard.map((message) => message.t)}`);
    return found;
  }
}
