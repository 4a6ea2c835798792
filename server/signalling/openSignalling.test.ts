import { createServer, type Server } from 'node:http';
import { afterEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import type { RatingUpdate } from '#wire/account';
import { defaultGameConfig } from '#wire/gameSettings';
import {
  type ClientMessage,
  parseServerMessage,
  type ServerMessage,
  signallingVersion,
} from '#wire/signalling';
import { DiskShares } from '../DiskShares';
import { realWorld } from '../World';
import type { Lobby } from './Lobby';
import type { PlayedMatch } from './onlineServices';
import { openSignalling } from './openSignalling';

type Heard<T extends ServerMessage['t']> = Extract<ServerMessage, { t: T }>;

/** A page's socket. */
class Page {
  readonly closed: Promise<unknown>;
  private readonly heard: ServerMessage[] = [];
  private readonly socket: WebSocket;
  private wake = () => {};

  constructor(port: number, first: ClientMessage) {
    this.socket = new WebSocket(`ws://127.0.0.1:${port}/ws`);
    this.closed = new Promise((closed) => this.socket.on('close', closed));
    this.socket.on('open', () => this.say(first));
    this.socket.on('message', (data) => {
      const message = parseServerMessage(String(data));
      if (message) this.heard.push(message);
      this.wake();
    });
  }

  say(message: ClientMessage): void {
    this.socket.send(JSON.stringify(message));
  }

  shout(text: string): void {
    this.socket.send(text);
  }

  /** The next message of this type. Those before it are let go. */
  async next<T extends ServerMessage['t']>(
    t: T,
    letGo: (message: ServerMessage) => void = () => {},
  ): Promise<Heard<T>> {
    for (;;) {
      const message = this.heard.shift();
      if (message && isOf(message, t)) return message;
      if (message) letGo(message);
      if (!message) {
        await new Promise<void>((woken) => {
          this.wake = woken;
        });
      }
    }
  }

  drop(): void {
    this.socket.terminate();
  }

  /** As a phone does with a page behind others: nobody reads or answers, and the connection stays. */
  freeze(): void {
    this.socket.pause();
  }
}

const isOf = <T extends ServerMessage['t']>(message: ServerMessage, t: T): message is Heard<T> =>
  message.t === t;

const rooms = new Map<string, string>(); // outlive the server
let recoveries = 0;
const recorded: PlayedMatch[] = [];
const log: string[] = [];
let lobby: Lobby;
let stop = async () => {};
afterEach(() => stop());

/** Gives the port. */
async function start(): Promise<number> {
  const server: Server = createServer();
  const signalling = openSignalling({
    server,
    world: realWorld,
    disk: new DiskShares(realWorld),
    mostSockets: 20,
    accounts: {
      identify: async (name) => ({
        player: { id: name, name, country: 'GB', rating: 1000, level: 1, resets: 0 },
        sessionId: name,
      }),
      isSignedIn: async () => true,
      recordMatch: async (match) => {
        recorded.push(match);
        const figures: RatingUpdate = { ranked: false, rating: 1000, delta: 0, xp: null };
        return [figures, figures];
      },
    },
    config: () => ({ ...defaultGameConfig, xp: { ...defaultGameConfig.xp, minMatchMs: 0 } }),
    store: {
      readAll: async () => {
        recoveries += 1;
        return [...rooms.values()];
      },
      write: async (changes) => {
        for (const [code, room] of changes) {
          if (room === null) rooms.delete(code);
          else rooms.set(code, room);
        }
      },
    },
    iceServers: () => [],
    addressOf: (request) => request.socket.remoteAddress ?? '',
    tellSearch: () => {},
    report: console.error,
    log: (line) => log.push(line),
  });
  lobby = signalling.lobby;
  stop = async () => {
    await signalling.close();
    await new Promise((closed) => server.close(closed));
  };
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  const address = server.address();
  return typeof address === 'object' && address ? address.port : 0;
}

const hello = { t: 'hello', v: signallingVersion } as const;

it('two guests meet in the queue and reach each other', async () => {
  const port = await start();
  const pages = [new Page(port, { ...hello, guest: true }), new Page(port, { ...hello, guest: true })];
  for (const page of pages) {
    await page.next('welcome');
    page.say({ t: 'quick', region: 'Europe' });
  }
  const [a, b] = await Promise.all(pages.map((page) => page.next('paired')));
  expect([a.kind, a.side + b.side]).toEqual(['guest', 1]);
  pages[0].say({ t: 'signal', data: { kind: 'offer', sdp: 'v=0' } });
  expect((await pages[1].next('signal')).data).toEqual({ kind: 'offer', sdp: 'v=0' });

  // Each offer makes the other page connect anew, so there is an end to them.
  for (let count = 0; count < 50; count++) pages[0].say({ t: 'signal', data: { kind: 'offer', sdp: '' } });
  pages[0].say({ t: 'leave' });
  const offers: ServerMessage[] = [];
  const left = await pages[1].next('opponent-left', (message) => offers.push(message));
  expect(left.aborted).toBe(true);
  expect(offers.length).toBeLessThan(15);
});

it('friends play from the first code to the record, through a lost connection and a restart', async () => {
  let port = await start();
  let anna = new Page(port, { ...hello, token: 'Anna' });
  await anna.next('welcome');
  anna.say({ t: 'create' });
  const { code } = await anna.next('room');
  let ben = new Page(port, { ...hello, token: 'Ben' });
  await ben.next('welcome');
  ben.say({ t: 'join', code });
  const seats = [(await anna.next('paired')).token, (await ben.next('paired')).token];
  for (const page of [anna, ben]) {
    page.say({ t: 'report', score: [9, 10], route: 'host', rttMs: 9, phase: 'rally' });
  }

  anna.drop();
  anna = new Page(port, { t: 'resume', token: seats[0] });
  await anna.next('resumed');

  await stop();
  await Promise.all([anna.closed, ben.closed]);
  port = await start();
  [anna, ben] = seats.map((token) => new Page(port, { t: 'resume', token }));
  for (const page of [anna, ben]) {
    expect((await page.next('resumed')).pauses).toEqual([2, 2]);
    page.say({ t: 'result', winner: 1, score: [9, 11], hits: 80 });
  }
  await Promise.all([anna.next('recorded'), ben.next('recorded')]);
  expect(recorded).toMatchObject([{ kind: 'friend', players: ['Anna', 'Ben'], winner: 1, notCounted: null }]);
});

it('a page that is gone without a goodbye gives its room to the next one, and one that answers keeps it', async () => {
  const port = await start();
  const create = async () => {
    const page = new Page(port, { ...hello, token: 'Anna' });
    await page.next('welcome');
    page.say({ t: 'create' });
    return { page, code: (await page.next('room')).code };
  };
  const first = await create();
  const second = await create();
  second.page.freeze();
  const third = await create();
  expect(second.code).not.toBe(first.code);
  expect(third.code).toBe(second.code);
});

it('a process that no player comes to leaves the kept rooms to the others', async () => {
  const port = await start();
  const before = recoveries;
  const stray = new WebSocket(`ws://127.0.0.1:${port}/elsewhere`);
  await new Promise((refused) => stray.on('error', refused));
  expect(recoveries).toBe(before);
  for (let count = 0; count < 3; count++) {
    await new Page(port, { ...hello, guest: true }).next('welcome');
    expect(recoveries).toBe(before + 1);
  }
});

it('in a full household who plays or searches stays, and who only holds a connection makes room, guests first', async () => {
  const port = await start();
  const visit = async (who: { token: string } | { guest: true } = { guest: true }) => {
    const page = new Page(port, { ...hello, ...who });
    await page.next('welcome');
    return page;
  };
  const [anna, ben] = [await visit({ token: 'Anna' }), await visit({ token: 'Ben' })];
  anna.say({ t: 'quick', region: null });
  await anna.next('queued');
  const idle: Page[] = [];
  for (let count = 0; count < 18; count++) idle.push(await visit());
  for (let pair = 0; pair < 9; pair++) {
    const players = [await visit(), await visit()];
    for (const page of players) page.say({ t: 'quick', region: null });
    await Promise.all(players.map((page) => page.next('paired')));
  }
  await Promise.all(idle.map((page) => page.closed));
  ben.say({ t: 'quick', region: null });
  await Promise.all([anna.next('paired'), ben.next('paired')]);

  const late = new Page(port, { ...hello, guest: true });
  expect((await late.next('error')).message).toMatch(/^Too many players on your network/);
  const returning = new Page(port, { t: 'resume', token: 'x' });
  await Promise.all([late.closed, returning.closed]);
  expect(log).toEqual([expect.stringMatching(/^One household has as many connections/)]);
});

it('operators see how far away a player is, and can cut the connection', async () => {
  const port = await start();
  const page = new Page(port, { ...hello, token: 'Anna' });
  await page.next('welcome');
  await expect.poll(() => lobby.look().connections[0].serverRttMs).toBeGreaterThan(0);
  const [{ id, ip, player }] = lobby.look().connections;
  expect([ip, player?.name]).toEqual(['127.0.0.1', 'Anna']);
  expect(lobby.disconnect(id)).toBe(true);
  await page.closed;
  expect(lobby.disconnect(id)).toBe(false);
});

it('rubbish is ignored, and whoever sends a flood of it is cut off', async () => {
  const port = await start();
  const page = new Page(port, { ...hello, guest: true });
  await page.next('welcome');
  for (const rubbish of ['', '{', '[]', '{"t":"__proto__"}', '{"t":"pause","tick":"now"}'])
    page.shout(rubbish);
  page.say({ t: 'quick', region: null });
  await page.next('queued');
  page.shout(`"${'x'.repeat(40_000)}"`);
  await page.closed;

  const flood = new Page(port, { ...hello, guest: true });
  await flood.next('welcome');
  for (let count = 0; count < 500; count++) flood.shout('{}');
  await flood.closed;
});
