import { afterEach, expect, it, vi } from 'vitest';
import { ApiError } from '#net/ApiError';
import { Awards } from './Awards';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([
  ['counts when its player comes out, though the server is busy', 'ann', 1],
  ['counts for nobody else who signs in meanwhile', 'ben', 0],
])('a match that ends in a tunnel %s', async (_, later, times) => {
  vi.useFakeTimers();
  const device = new EventTarget();
  vi.stubGlobal('addEventListener', device.addEventListener.bind(device));
  vi.stubGlobal('navigator', { onLine: false });
  const counted = vi.fn(() => null);
  const busy = [502, 429];
  const reportSingleResult = async () => {
    if (!navigator.onLine) throw ApiError.network();
    const status = busy.shift();
    if (status) throw ApiError.fromReply({}, status);
    return counted();
  };
  const account = { me: { id: 'ann' }, reportSingleResult };
  const parts = { account, court: {} } as unknown as ConstructorParameters<typeof Awards>[0];
  const match = {
    mode: 'quick',
    difficulty: 'easy',
    won: true,
    scoreFor: 11,
    scoreAgainst: 3,
    durationS: 90,
  };
  const told = new Awards(parts).report(match);

  await vi.advanceTimersByTimeAsync(600_000);
  vi.stubGlobal('navigator', { onLine: true });
  account.me.id = later;
  device.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(60_000);
  await told;
  expect(counted).toHaveBeenCalledTimes(times);
});
