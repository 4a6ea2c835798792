import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { hasUnsavedRecords } from '#device/keptRecords';
import { memoryStorage } from '#device/memoryStorage';
import { hasUnsentTourResults } from '#device/tourTrace';
import { ApiClient } from '#net/ApiClient';
import { testUser } from '#net/slowServer';
import { TourProgressStore } from './TourProgressStore';
import type { TourResultEntry } from './tourProgress';
import { loadTourProgress, saveTourProgress } from './tourStorage';

beforeEach(() => vi.stubGlobal('localStorage', memoryStorage()));
afterEach(() => vi.unstubAllGlobals());

interface Reply {
  status?: number;
  body?: unknown;
}

const page = { body: '<!doctype html>' }; // of a proxy, in place of the server's answer
const down = (): never => {
  throw new Error('no network');
};

const win = (opponent: string, stars = 3): TourResultEntry => ({
  id: `of-${opponent}`,
  opponent,
  difficulty: 'easy',
  won: true,
  scoreFor: 11,
  scoreAgainst: 4,
  durationS: 90,
  challenge: true,
  stars,
  met: 7,
});

/** The server's answer to a win, for whichever player sent it. */
const counted = (opponent: string, stars = 3, more = {}): Reply => ({
  body: { user: testUser('ann'), tour: { opponent, stars, best: stars, ...more } },
});

/** One tab of the game. Tabs share the device's storage. */
function openTab() {
  const server = {
    result: (opponent: string): Reply | Promise<Reply> => counted(opponent),
    stars: (): Reply => ({ body: { results: {} } }),
  };
  const heard: string[] = [];
  const api = new ApiClient(async (url, init) => {
    const isReading = String(url).endsWith('/api/me/tour');
    const { opponent = '' } = isReading ? {} : JSON.parse(String(init?.body)).tour;
    heard.push(isReading ? 'stars?' : opponent);
    const { status = 200, body } = await (isReading ? server.stars() : server.result(opponent));
    return new Response(typeof body === 'string' ? body : JSON.stringify(body ?? {}), { status });
  });
  const signIn = (name: string): void => {
    api.token = `token-${name}`;
    api.acceptMe(testUser(name));
  };
  signIn('ann');
  const trouble = vi.fn();
  const answered = vi.fn();
  const refused = vi.fn();
  const store = new TourProgressStore({
    userId: () => api.me?.id ?? null,
    load: loadTourProgress,
    save: saveTourProgress,
    send: (result) => api.sendResult(result),
    fetch: () => api.tourResults(),
    answered,
    refused,
    changed: () => {},
    trouble,
    pendingMax: 50,
  });
  const play = (entry: TourResultEntry) => {
    store.add('ann', entry);
    return store.deliver('ann', entry.id);
  };
  return { answered, api, heard, play, refused, server, signIn, store, trouble };
}

const waiting = (player = 'ann'): string[] =>
  (loadTourProgress(player).pending ?? []).map(({ opponent }) => opponent);

it.each<[string, () => Reply, string | null, number]>([
  ['counts the match', () => counted('new-york-r1', 2), null, 2],
  ['speaks of another opponent', () => counted('new-york-r2'), null, 0],
  ['finds the match too short', () => counted('new-york-r1', 0, { note: 'invalid' }), null, 0],
  ['refuses it', () => ({ status: 400, body: { error: 'bad-request', message: 'No.' } }), null, 0],
  ['is out of reach', down, 'queued', 3],
  ['is hidden by a proxy', () => page, 'queued', 3],
  ['is behind a proxy that refuses', () => ({ status: 413, ...page }), 'queued', 3],
  ['is behind one that speaks JSON', () => ({ status: 403, body: { error: 'Access Denied' } }), 'queued', 3],
  ['has ended the sign-in', () => ({ status: 401, body: { error: 'signed-out' } }), 'queued', 3],
  ['hears too much', () => ({ status: 429, body: { error: 'rate-limited' } }), 'queued', 3],
  ['fails', () => ({ status: 500 }), 'queued', 3],
])('stars while the server %s', async (_, reply, outcome, stars) => {
  const { play, server, store } = openTab();
  server.result = reply;
  expect(await play(win('new-york-r1'))).toBe(outcome);
  expect(store.view('ann').best['new-york-r1'] ?? 0).toBe(stars);
  expect(waiting()).toEqual(outcome === 'queued' ? ['new-york-r1'] : []);
});

it('tells of a match that the server refuses, also when it had waited', async () => {
  const { play, refused, server, store } = openTab();
  server.result = down;
  await play(win('new-york-r1'));
  server.result = () => ({ status: 400, body: { error: 'bad-request' } });
  await store.flush();
  expect(refused).toHaveBeenCalledWith('of-new-york-r1');
});

it('matches go out in their order, and wait in it behind one that fails', async () => {
  const { heard, play, server, store } = openTab();
  server.result = down;
  const stages = ['new-york-r1', 'new-york-r2', 'new-york-r3'];
  for (const stage of stages) await play(win(stage));
  heard.length = 0;
  server.result = (stage) => (stage === stages[1] ? { status: 503 } : counted(stage));
  await store.flush();
  expect(waiting()).toEqual(stages.slice(1));
  server.result = (stage) => counted(stage);
  await store.flush();
  expect(heard).toEqual([stages[0], stages[1], stages[1], stages[2]]);
  expect(loadTourProgress('ann').best).toEqual({ 'new-york-r1': 3, 'new-york-r2': 3, 'new-york-r3': 3 });
});

it('a tab that changes the country keeps the stars that another one has won meanwhile', async () => {
  const [first, second] = [openTab(), openTab()];
  second.store.view();
  first.server.result = down;
  await first.play(win('new-york-r1'));
  second.store.update((progress) => ({ ...progress, country: 'RO' }));
  expect(first.store.view()).toMatchObject({ country: 'RO', best: { 'new-york-r1': 3 } });
  await second.store.flush();
  await first.store.flush();
  expect(first.heard).toEqual(['new-york-r1']); // the other tab has sent it
  expect(loadTourProgress('ann')).toMatchObject({ country: 'RO', best: { 'new-york-r1': 3 } });
});

it('an answer goes to the account that played, whoever has signed in meanwhile', async () => {
  const { answered, heard, play, server, signIn, store } = openTab();
  server.result = down;
  await play(win('new-york-r1'));
  await play(win('new-york-r2'));
  server.result = (stage) => {
    signIn('bea');
    return counted(stage);
  };
  await store.flush();
  expect(heard.filter((stage) => stage === 'new-york-r2')).toEqual([]); // not under Bea's name
  expect(answered).toHaveBeenLastCalledWith(expect.anything(), expect.anything(), [], 'ann');
  expect([loadTourProgress('ann').best, waiting()]).toEqual([{ 'new-york-r1': 3 }, ['new-york-r2']]);
  expect(store.view().best).toEqual({});

  store.add('ann', win('new-york-r3')); // begun before Bea came
  expect(await store.deliver('ann', 'of-new-york-r3')).toBe('queued');
  expect(waiting()).toEqual(['new-york-r2', 'new-york-r3']);
});

it('a stage that the server holds locked makes this device ask for its stars anew', async () => {
  const { heard, play, server, store } = openTab();
  saveTourProgress('ann', { country: 'RO', best: { 'new-york-r1': 1, 'havana-r1': 3 }, wins: 2, losses: 0 });
  server.result = (stage) => counted(stage, 0, { note: 'locked' });
  server.stars = () => ({ body: { results: { 'havana-r1': { best: 2, wins: 1 } } } });
  await play(win('new-york-r2'));
  expect(heard).toEqual(['new-york-r2', 'stars?']);
  expect(store.view().best).toEqual({ 'havana-r1': 2 });
});

it.each<[string, () => Reply, object]>([
  ['the server', () => ({ body: { results: { 'rio-boss': { best: 1, wins: 1 } } } }), { 'rio-boss': 1 }],
  ['a proxy', () => page, { 'new-york-r1': 3 }],
  ['nobody', down, { 'new-york-r1': 3 }],
])('stars after a refresh that %s answers', async (_, reply, best) => {
  const { heard, server, store } = openTab();
  saveTourProgress('ann', { country: 'RO', best: { 'new-york-r1': 3 }, wins: 1, losses: 0 });
  server.stars = reply;
  await Promise.all([store.refresh(), store.refresh()]);
  expect([heard, store.view().best]).toEqual([['stars?'], best]);
});

it('where the device stores nothing, the page itself keeps the stars and sends them, and “Sign out” knows', async () => {
  const { heard, play, server, store, trouble } = openTab();
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  server.result = down;
  expect(await play(win('new-york-r1'))).toBe('unsaved');
  await play(win('new-york-r2'));
  expect(store.view().best).toEqual({ 'new-york-r1': 3, 'new-york-r2': 3 });
  expect([hasUnsentTourResults('ann'), hasUnsavedRecords()]).toEqual([true, true]);
  server.result = (stage) => counted(stage);
  await store.flush();
  expect(heard.slice(-2)).toEqual(['new-york-r1', 'new-york-r2']);
  expect(trouble).toHaveBeenCalledOnce();
});
