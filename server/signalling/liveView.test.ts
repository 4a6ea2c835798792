import { expect, it, vi } from 'vitest';
import { TestLobby } from './testLobby';

it('operators see no room that is over and empty', async () => {
  vi.useFakeTimers();
  const lobby = new TestLobby();
  const rooms = () => lobby.doors.look().rooms.length;
  const [anna, ben] = await lobby.friends();
  for (const player of [anna, ben]) player.say({ t: 'result', winner: 0, score: [11, 4], hits: 90 });
  ben.drop();
  await vi.advanceTimersByTimeAsync(0); // it is recorded
  expect(rooms()).toBe(1);
  anna.drop();
  expect([rooms(), lobby.roomsKept()]).toEqual([0, 1]); // for whoever comes back late
  vi.useRealTimers();
});
