import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { memoryStorage } from '#device/memoryStorage';
import { ApiClient } from './ApiClient';
import { StoreClient } from './StoreClient';
import { slowServer, testUser } from './slowServer';

beforeEach(() => vi.stubGlobal('localStorage', memoryStorage()));
afterEach(() => void vi.unstubAllGlobals());

async function openStore(id: string) {
  const server = slowServer();
  const api = new ApiClient(server.send);
  const signIn = async (name: string) => {
    const login = api.login(name, 'secret');
    server.answer('POST /api/auth/login', { body: { token: `token-${name}`, user: testUser(name) } });
    await login;
  };
  await signIn(id);
  return { api, store: new StoreClient(api), signIn, ...server };
}

it('a purchase brings the wallet and the looks up to date', async () => {
  const { api, store, answer, sent } = await openStore('ann');
  const loaded = Promise.all([store.load(), store.load()]);
  expect([store.status, store.bolts, sent.length]).toEqual(['loading', null, 2]); // the sign-in and one question
  answer('GET /api/store', { body: { bolts: 500 } });
  await loaded;
  expect([store.status, store.bolts]).toEqual(['ok', 500]);

  const buy = store.buy({ lookId: 'ball-tornado' }, 300);
  const early = store.load(); // sees the wallet as it was before
  const user = testUser('ann', { looks: { owned: ['ball-tornado'], equipped: {} } });
  answer('POST /api/store/buy', {
    body: { store: { bolts: 200 }, user, bought: ['ball-tornado'], spent: 300 },
  });
  expect(await buy).toEqual({ bought: ['ball-tornado'], spent: 300 });
  answer('GET /api/store', { body: { bolts: 500 } });
  await early;
  expect([store.bolts, api.looks?.owned]).toEqual([200, ['ball-tornado']]);
  const order = sent.find(({ route }) => route === 'POST /api/store/buy');
  expect(order?.init.body).toBe('{"lookId":"ball-tornado","expectPrice":300}');
});

it('a refused purchase changes nothing and says why', async () => {
  const { store, answer } = await openStore('ann');
  const buy = store.buy({ set: 'tornado' });
  answer('POST /api/store/buy', { status: 409, body: { error: 'bolts-short', message: 'Too few.' } });
  await expect(buy).rejects.toMatchObject({ code: 'bolts-short', message: 'Too few.' });
  expect(store.state).toBeNull();
});

it.each([
  ['no Store', { status: 404 }, 'unsupported', 'unsupported', null],
  ['an error', { status: 500 }, 'error', 'ok', 7],
  ['a page of HTML', { body: '<html>' }, 'error', 'ok', 7],
])('a server with %s', async (_, reply, first, later, bolts) => {
  const { store, answer } = await openStore('ann');
  const load = async (body: object) => {
    const loaded = store.load();
    answer('GET /api/store', body);
    await loaded;
    return store.status;
  };
  expect(await load(reply)).toBe(first);
  await load({ body: { bolts: 7 } });
  expect([await load(reply), store.bolts]).toEqual([later, bolts]);
});

it('late answers never reach the next player', async () => {
  const { api, store, signIn, answer } = await openStore('ann');
  const late = [store.buy({ lookId: 'ball-tornado' }), store.load()];
  void api.logout();
  await signIn('bea');
  const load = store.load();
  answer('POST /api/store/buy', { body: { store: { bolts: 1 }, user: testUser('ann') } });
  answer('GET /api/store', { body: { bolts: 900 } });
  await Promise.all(late);
  expect([api.me?.id, store.status, store.bolts]).toEqual(['bea', 'loading', null]);
  answer('GET /api/store', { body: { bolts: 5 } });
  await load;
  expect(store.bolts).toBe(5);
  void api.logout();
  expect(store.bolts).toBeNull();
});
