import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TestLobby } from './testLobby';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

it('operators see no room that is over and empty', async () => {
  const lobby = new TestLobby();
  const rooms = () => lobby.doors.look().rooms.length;
  const [anna, ben] = await lobby.friends();
  for (const player of [anna, ben]) player.say({ t: 'result', winner: 0, score: [11, 4], hits: 90 });
  ben.drop();
  await vi.advanceTimersByTimeAsync(0); // it is recorded
  expect(rooms()).toBe(1);
  anna.drop();
  expect([rooms(), lobby.roomsKept()]).toEqual([0, 1]); // for whoever comes back late
});

it('a room that an operator closes is gone at once, though its players are still told about it', async () => {
  const lobby = new TestLobby();
  const [anna] = await lobby.friends();
  lobby.doors.closeRoom(anna.last('paired').code);
  expect([lobby.doors.look().rooms, lobby.roomsKept()]).toEqual([[], 1]);
});
