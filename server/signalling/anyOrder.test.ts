import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Rng } from '#core/maths/Rng';
import { type ClientMessage, signallingVersion } from '#wire/signalling';
import { TestLobby, type TestPlayer } from './testLobby';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const names = ['Anna 1200', 'Ben 1000', 'Cleo 1100', 'Dora 1050', undefined, undefined]; // the last two are guests

/** Everything that can be said, whether it makes sense or not. */
function* messages(codes: string[], tokens: string[], tickets: string[]): Generator<ClientMessage> {
  const report = { t: 'report', route: 'host', rttMs: 20, hits: 40 } as const;
  yield { t: 'quick', region: null };
  yield { t: 'quick', region: 'Europe' };
  yield { t: 'create' };
  for (const code of codes.slice(-2)) yield { t: 'join', code };
  for (const token of tokens.slice(-3)) yield { t: 'resume', token };
  for (const token of tokens.slice(-2)) yield { t: 'join', code: token.slice(0, 6), token };
  yield { t: 'seen', seen: false };
  yield { t: 'seen', seen: true };
  yield { t: 'seen', seen: true };
  for (const ticket of tickets.slice(-2)) yield { t: 'rematch-join', ticket };
  yield { t: 'hello', v: signallingVersion, token: 'Eve 900' };
  yield { t: 'signal', data: { kind: 'restart' } };
  yield { ...report, score: [0, 0], phase: 'connecting', route: null };
  yield { ...report, score: [10, 5], phase: 'rally' };
  yield { ...report, score: [10, 5], phase: 'rally' };
  yield { t: 'pause', tick: 5 };
  yield { t: 'unpause' };
  yield { t: 'result', winner: 0, score: [11, 5], hits: 60 };
  yield { t: 'result', winner: 0, score: [11, 5], hits: 60 };
  yield { t: 'result', winner: 1, score: [0, 11], hits: 60 };
  yield { t: 'rematch' };
  yield { t: 'rematch' };
  yield { t: 'leave' };
  yield { t: 'cancel' };
}

it.each([1, 2, 3])(
  'whatever is said in whatever order, a match has one record and every room closes (%i)',
  async (seed) => {
    const rng = new Rng(seed);
    const lobby = new TestLobby();
    const present = new Map<number, TestPlayer>();
    const codes: string[] = [];
    const tokens: string[] = [];
    const tickets: string[] = [];

    for (let step = 0; step < 60_000; step += 1) {
      const seat = Math.floor(rng.next() * names.length);
      const player = present.get(seat);
      if (!player) {
        const isBack = tokens.length > 0 && rng.next() < 0.5;
        const newcomer = isBack ? lobby.connect() : await lobby.enter(names[seat]);
        if (isBack) newcomer.say({ t: 'resume', token: rng.pick(tokens.slice(-4)) });
        present.set(seat, newcomer);
      } else if (rng.next() < 0.08) {
        player.isGone = rng.next() < 0.3;
        if (player.isGone)
          setTimeout(() => player.drop(), 45_000); // when the server finds out
        else player.drop();
        present.delete(seat);
      } else {
        player.say(rng.pick([...messages(codes, tokens, tickets)]));
      }
      for (const message of [...present.values()].flatMap((each) => each.hear())) {
        if (message.t === 'room') codes.push(message.code);
        if (message.t === 'room' || message.t === 'paired') tokens.push(message.token);
        if (message.t === 'rematch-ready') tickets.push(message.ticket);
      }
      if (rng.next() < 0.3) await vi.advanceTimersByTimeAsync(rng.next() ** 4 * 90_000);
      if (rng.next() < 0.01) {
        const { connections, rooms } = lobby.doors.look();
        if (connections.length > 0) lobby.doors.disconnect(rng.pick(connections).id);
        if (rooms.length > 0) lobby.doors.closeRoom(rng.pick(rooms).code);
        lobby.doors.dismiss(rng.pick(['Anna', 'Ben', 'Eve']));
      }
      if (rng.next() < 0.005) lobby.recordFails = !lobby.recordFails;
      if (rng.next() < 0.002) {
        lobby.restart();
        for (const each of present.values()) each.drop();
        present.clear();
      }
    }

    const records = new Map(lobby.recorded.map((match) => [match.id, match]));
    expect(records.size).toBeGreaterThan(10);
    for (const match of lobby.recorded) {
      expect(match).toEqual(records.get(match.id)); // a restart may ask for it again
      expect(match.players[0]).not.toBe(match.players[1]);
    }
    lobby.recordFails = false;
    for (const player of present.values()) player.drop();
    await vi.advanceTimersByTimeAsync(60 * 60_000);
    expect([lobby.roomsKept(), vi.getTimerCount()]).toEqual([0, 0]);
  },
);
