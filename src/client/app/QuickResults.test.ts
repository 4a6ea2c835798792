import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { memoryStorage } from '#device/memoryStorage';
import { ApiClient } from '#net/ApiClient';
import { testUser } from '#net/slowServer';
import { Awards } from './Awards';
import { Court } from './Court';
import { QuickResults } from './QuickResults';

let device: EventTarget;
let counted: string[]; // by the server: each match as its player's
let refusals: (number | 'silence')[]; // what the next results meet with
let isEnded: boolean; // the sign-ins so far: their player has set a new password on another device

beforeEach(() => {
  vi.useFakeTimers();
  device = new EventTarget();
  counted = [];
  refusals = [];
  isEnded = false;
  vi.stubGlobal('addEventListener', device.addEventListener.bind(device));
  vi.stubGlobal('localStorage', memoryStorage());
  vi.stubGlobal('navigator', { onLine: true });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const match = { difficulty: 'easy', won: true, scoreFor: 11, scoreAgainst: 3, durationS: 90 } as const;
const settled = Promise.resolve();

/** A sign-in's token is its player's name. */
const server: typeof fetch = async (url, { body, headers, signal } = {}) => {
  if (!navigator.onLine) throw new Error('No network');
  const told = JSON.parse(String(body ?? '{}'));
  if (url === '/api/auth/login') {
    isEnded = false;
    return Response.json({ token: told.username, user: testUser(told.username) });
  }
  const player = new Headers(headers).get('authorization')?.slice('Bearer '.length) ?? '';
  if (isEnded) return Response.json({ error: 'signed-out' }, { status: 401 });
  const refusal = url === '/api/me/results' && refusals.shift();
  if (refusal === 'silence') return new Promise((_, fail) => signal?.addEventListener('abort', fail));
  if (refusal) return Response.json({ error: 'refused' }, { status: refusal });
  if (told.id) counted.push(player);
  const xp = { gained: 10, xp: 10 * counted.length, level: 1, leveledUp: false, note: null };
  return Response.json({ user: testUser(player), xp, bolts: { balance: 100 } });
};

/** The game as one page shows it. What the device keeps outlives it. */
async function openPage(player: string | null = 'ann') {
  const account = new ApiClient(server);
  if (player) await account.login(player, 'secret');
  const court = new Court();
  court.moment = 'result';
  const menus = {
    showXp: vi.fn(),
    showBolts: () => {},
    earned: { tellSignedIn: vi.fn(), tellSignedOut: vi.fn() },
  };
  const visitor = { redrawMainMenu: () => {}, loadStore: async () => {} };
  const parts = { account, court, menus, store: {}, visitor };
  const awards = new Awards(parts as unknown as ConstructorParameters<typeof Awards>[0]);
  const results = new QuickResults({ ...parts, awards } as unknown as ConstructorParameters<
    typeof QuickResults
  >[0]);
  account.onMeChange = () => void results.sendUnsent();
  return { account, court, menus, results };
}

const goOffline = (): void => void vi.stubGlobal('navigator', { onLine: false });

function comeOnline(): void {
  vi.stubGlobal('navigator', { onLine: true });
  device.dispatchEvent(new Event('online'));
}

it.each([
  ['counts when its player comes out, though the server is busy', 'ann', [502, 429], ['ann']],
  ['counts for nobody else who signs in meanwhile', 'ben', [], []],
  ['is forgotten when the server refuses it', 'ann', [400], []],
])('a match that ends in a tunnel %s', async (_, later, busy, result) => {
  const { account, results } = await openPage();
  goOffline();
  void results.report(match, settled);
  await vi.advanceTimersByTimeAsync(600_000);
  refusals = busy;
  vi.stubGlobal('navigator', { onLine: true });
  if (later !== 'ann') await account.login(later, 'secret');
  device.dispatchEvent(new Event('online'));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(counted).toEqual(result);
});

it('rematches after a sign-in that has ended wait for their player, whoever plays there meanwhile', async () => {
  const { account, menus, results } = await openPage();
  const play = async (): Promise<boolean> => {
    menus.earned.tellSignedOut.mockClear();
    void results.report(match, settled);
    await vi.advanceTimersByTimeAsync(60_000);
    return menus.earned.tellSignedOut.mock.calls.length > 0;
  };
  isEnded = true;
  expect([await play(), await play(), await play()]).toEqual([true, true, true]);
  await account.login('ben', 'secret');
  expect([await play(), counted]).toEqual([false, ['ben']]);
  void account.logout();
  expect(await play()).toBe(false); // a guest

  isEnded = true;
  const later = await openPage(null);
  void later.results.report(match, settled); // another one
  await later.account.login('ann', 'secret');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(counted).toEqual(['ben', 'ann', 'ann', 'ann']);
});

it('a result asks for no sign-in that its player has had in another tab', async () => {
  const { account, menus, results } = await openPage();
  isEnded = true;
  void results.report(match, settled);
  await vi.advanceTimersByTimeAsync(1000);
  expect(menus.earned.tellSignedOut).toHaveBeenCalled();
  await (await openPage()).results.sendUnsent();
  expect(counted).toEqual(['ann']);
  expect(menus.earned.tellSignedIn).not.toHaveBeenCalled();
  account.followTabs();
  await account.init();
  await vi.advanceTimersByTimeAsync(1000);
  expect(menus.earned.tellSignedIn).toHaveBeenCalled();
});

it('an answer that never comes holds back the next match for a minute at most', async () => {
  const { results } = await openPage();
  refusals = ['silence'];
  void results.report(match, settled);
  void results.report(match, settled);
  await vi.advanceTimersByTimeAsync(59_000);
  expect(counted).toEqual([]); // a server may be as slow as that
  await vi.advanceTimersByTimeAsync(4000);
  expect(counted).toEqual(['ann', 'ann']);
});

it('matches that were won without network count once, though their page is closed', async () => {
  const first = await openPage();
  goOffline();
  void first.results.report(match, settled);
  void first.results.report(match, settled);
  await vi.advanceTimersByTimeAsync(1000);

  comeOnline();
  refusals = [503];
  const later = await openPage();
  await later.results.sendUnsent();
  expect(counted).toEqual([]);
  await Promise.all([later.results.sendUnsent(), later.results.sendUnsent()]);
  expect(counted).toHaveLength(2);
  await (await openPage()).results.sendUnsent();
  expect(counted).toHaveLength(2);
  expect(later.menus.showXp).not.toHaveBeenCalled(); // no result is theirs
});

it('a result shows the XP of its own match, though an older one comes with it, and neither in mid-match', async () => {
  const { court, menus, results } = await openPage();
  goOffline();
  void results.report(match, settled);
  void results.report(match, settled);
  await vi.advanceTimersByTimeAsync(1000);
  comeOnline();
  court.moment = 'play';
  await results.sendUnsent();
  expect(counted).toEqual([]);
  court.moment = 'result';
  await results.sendUnsent();
  expect(counted).toHaveLength(2);
  expect(menus.showXp.mock.calls).toEqual([[expect.objectContaining({ xp: 20 }), 'ai', '']]);
});

it('a match is sent with its last point, and its XP wait for the result', async () => {
  const { court, menus, results } = await openPage();
  court.moment = 'play';
  let settle = (): void => {};
  const result = new Promise<void>((resolve) => {
    settle = resolve;
  });
  void results.report(match, result);
  await vi.advanceTimersByTimeAsync(1000);
  expect([counted.length, menus.showXp.mock.calls.length]).toEqual([1, 0]);
  court.moment = 'result';
  settle();
  await vi.advanceTimersByTimeAsync(0);
  expect(menus.showXp).toHaveBeenCalledOnce();
});

it('where the device stores nothing, the page itself keeps a match, also when the sign-in has ended', async () => {
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  const { account, results } = await openPage();
  isEnded = true;
  void results.report(match, settled);
  void results.report(match, settled);
  await vi.advanceTimersByTimeAsync(1000);
  void results.report(match, settled);
  await account.login('ann', 'secret');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(counted).toHaveLength(3);
});
