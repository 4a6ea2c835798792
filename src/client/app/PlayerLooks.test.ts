import { afterEach, expect, it, vi } from 'vitest';
import { memoryStorage } from '#device/memoryStorage';
import { defaultSettings, type PlayerSettings } from '#device/playerSettings';
import { ApiClient } from '#net/ApiClient';
import { slowServer, testUser } from '#net/slowServer';
import { Court } from './Court';
import { PlayerLooks } from './PlayerLooks';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('a chosen paddle stays though the server never answers, and no button waits for that longer than a moment', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('localStorage', memoryStorage());
  vi.stubGlobal('location', { search: '' });
  const { send, sent, answer } = slowServer();
  const account = new ApiClient(send);
  const login = account.login('ann', 'secret');
  const user = testUser('ann', { loadout: { rubber: 'inverted' } });
  answer('POST /api/auth/login', { body: { token: 'token', user } });
  await login;
  const prefs = {
    settings: defaultSettings,
    update: (change: Partial<PlayerSettings>) => {
      prefs.settings = { ...prefs.settings, ...change };
    },
  };
  const arena = { setRubber: () => {}, setLooks: () => {}, setOwnLooks: () => {} };
  const parts = { account, arena, court: new Court(), prefs };
  const looks = new PlayerLooks(parts as unknown as ConstructorParameters<typeof PlayerLooks>[0]);

  looks.change('anti');
  const known = vi.fn();
  void looks.syncRubber().then(known);
  await vi.advanceTimersByTimeAsync(1000);
  expect(known).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(600_000);
  looks.applyMenu();
  expect(looks.rubber).toBe('anti');

  account.acceptMe(testUser('bea', { loadout: { rubber: 'shortPips' } }));
  looks.applyMenu();
  expect(looks.rubber).toBe('shortPips');
  expect(sent.filter(({ route }) => route === 'PUT /api/me/loadout')).toHaveLength(2);
});
