import { afterEach, expect, it, vi } from 'vitest';
import { ApiError } from '#net/ApiError';
import { Awards } from './Awards';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('a match that ends in a tunnel counts when its player comes out', async () => {
  vi.useFakeTimers();
  const device = new EventTarget();
  vi.stubGlobal('addEventListener', device.addEventListener.bind(device));
  vi.stubGlobal('navigator', { onLine: false });
  const counted = vi.fn(() => null);
  const reportSingleResult = async () => {
    if (!navigator.onLine) throw ApiError.network();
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
  device.dispatchEvent(new Event('online'));
  await told;
  expect(counted).toHaveBeenCalledOnce();
});
