import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { memoryStorage } from '#device/memoryStorage';
import { ApiClient } from './ApiClient';
import { slowServer, testUser as user } from './slowServer';

const token = (value: string | null) =>
  localStorage.setItem('brimvale.auth.v1', JSON.stringify({ token: value }));

beforeEach(() => vi.stubGlobal('localStorage', memoryStorage()));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function signedIn(id: string) {
  token(`token-${id}`);
  const server = slowServer();
  const api = new ApiClient(server.send);
  const ready = api.init();
  server.answer('GET /api/me', { body: { user: user(id) } });
  await ready;
  return { api, ...server };
}

it('signs in, sends the token along, keeps it for the next visit, and signs out', async () => {
  const { send, sent, answer } = slowServer();
  const api = new ApiClient(send);
  const login = api.login('ann', 'secret');
  answer('POST /api/auth/login', {
    body: { token: 't1', user: user('ann', { level: 4 }), deletionCancelled: true },
  });
  await login;
  expect(api.player).toEqual({ id: 'ann', name: 'ann', country: 'RO', rating: 1000, level: 4, resets: 0 });
  expect([api.takeDeletionCancelled(), api.takeDeletionCancelled()]).toEqual([true, false]);
  expect(new ApiClient(send).token).toBe('t1');

  const logout = api.logout();
  expect([api.loggedIn, new ApiClient(send).token]).toEqual([false, null]);
  expect(sent.at(-1)?.init.headers).toMatchObject({ authorization: 'Bearer t1' });
  answer('POST /api/auth/logout', { status: 500 });
  await logout;
});

it('a sign-in that the server has ended is over here too, unless another one began meanwhile', async () => {
  const { api, answer } = await signedIn('ann');
  const ended = vi.fn();
  api.onEnded = ended;
  const signedOut = { status: 401, body: { error: 'signed-out' } };
  const early = api.resetLevel();
  const login = api.login('ben', 'secret');
  answer('POST /api/auth/login', { body: { token: 'token-2', user: user('ben') } });
  await login;
  answer('POST /api/me/reset-level', signedOut);
  await expect(early).rejects.toMatchObject({ code: 'signed-out' });
  expect([api.loggedIn, ended.mock.calls.length]).toEqual([true, 0]);

  const late = api.resetLevel();
  answer('POST /api/me/reset-level', signedOut);
  await expect(late).rejects.toMatchObject({ code: 'signed-out' });
  expect([api.loggedIn, api.token, ended.mock.calls.length]).toEqual([false, null, 1]);
});

it('a sign-in that was refused is tried again on the next visit, unless its player signs out on a screen that was left', async () => {
  const { send, answer } = slowServer();
  const api = new ApiClient(send);
  const login = api.login('ann', 'secret');
  const looks = { owned: ['trail-sparks'], equipped: {} };
  answer('POST /api/auth/login', { body: { token: 't1', user: user('ann', { looks }) } });
  await login;
  const refused = api.resetLevel();
  answer('POST /api/me/reset-level', { status: 401, body: { error: 'signed-out' } });
  await expect(refused).rejects.toMatchObject({ code: 'signed-out' });
  const next = new ApiClient(send);
  expect([api.loggedIn, next.token, next.looks]).toEqual([false, 't1', null]);

  void api.logout();
  expect(new ApiClient(send).token).toBeNull();
});

it.each([
  [
    'a refusal',
    { status: 409, body: { error: 'rename-too-soon', message: 'Wait.', nextAt: 5 } },
    'rename-too-soon',
  ],
  ['a page of HTML in place of an error', { status: 502, body: '<html>' }, 'error'],
  ['the sign-in page of a hotel, for any request,', { body: '<!doctype html>' }, 'network'],
  ['an account without a name', { body: { user: { id: 'x' } } }, 'error'],
])('%s leaves the account as it was', async (_, reply, code) => {
  const { api, answer } = await signedIn('ann');
  const rename = api.rename('bea');
  answer('PUT /api/me/username', reply);
  await expect(rename).rejects.toMatchObject({ name: 'ApiError', code });
  expect(api.me?.username).toBe('ann');
});

it.each([
  [401, null],
  [503, 'token-ann'],
])('a start-up answer %i leaves the token %s', async (status, left) => {
  token('token-ann');
  const { send, answer } = slowServer();
  const api = new ApiClient(send);
  const ready = api.init();
  answer('GET /api/me', { status });
  await ready;
  expect([api.token, api.me]).toEqual([left, null]);
});

it('a late answer never reaches the next player', async () => {
  const { api, answer } = await signedIn('ann');
  const result = {
    id: 'match',
    mode: 'quick',
    difficulty: 'easy',
    won: true,
    scoreFor: 11,
    scoreAgainst: 3,
    durationS: 60,
  };
  const report = api.sendResult(result);
  const password = api.changePassword('old', 'new');
  const seen = api.markMessageSeen(3);
  void api.logout();
  const login = api.login('bea', 'secret');
  answer('POST /api/auth/login', { body: { token: 'token-bea', user: user('bea') } });
  await login;
  const xp = { gained: 9, xp: 9, level: 1, leveledUp: false, note: null };
  answer('POST /api/me/results', { body: { user: user('ann'), xp, bolts: { gained: 5 } } });
  answer('PUT /api/me/password', { body: { token: 'token-ann-2', user: user('ann') } });
  answer('POST /api/me/messages/3/seen', { body: { user: user('ann') } });
  await Promise.all([report, password, seen]);
  expect([api.me?.id, api.token]).toEqual(['bea', 'token-bea']);
});

it('an account that was read before the latest change is read again', async () => {
  const { api, answer, sent } = await signedIn('ann');
  const reading = api.init();
  const rename = api.rename('anna');
  answer('PUT /api/me/username', { body: { user: user('ann', { username: 'anna' }) } });
  await rename;
  answer('GET /api/me', { body: { user: user('ann') } });
  await vi.waitFor(() => expect(sent).toHaveLength(4));
  answer('GET /api/me', { body: { user: user('ann', { username: 'anna', xp: 7 }) } });
  await reading;
  expect(api.me).toMatchObject({ username: 'anna', xp: 7 });
});

it.each([
  ['ben', 'has ended', 'stays'],
  ['ben', 'is ended by its player', 'stays'],
  ['ann', 'is ended by its player', 'is over too'],
])('a newer sign-in of %s in another tab, when that of ann in this one %s, %s', async (player, how, then) => {
  const { api, send, answer } = await signedIn('ann');
  const other = new ApiClient(send);
  const login = other.login(player, 'secret');
  const looks = { owned: ['trail-sparks'], equipped: {} };
  answer('POST /api/auth/login', { body: { token: 'token-2', user: user(player, { looks }) } });
  await login;
  api.acceptMe(user('ann', { looks: { owned: [], equipped: {} } }));
  if (how === 'has ended') {
    const visit = api.init();
    answer('GET /api/me', { status: 401, body: { error: 'signed-out' } });
    await visit;
  } else void api.logout();
  const { token: kept, looks: worn } = new ApiClient(send);
  expect(api.loggedIn).toBe(false);
  expect([kept, worn?.owned]).toEqual(then === 'stays' ? ['token-2', ['trail-sparks']] : [null, undefined]);
});

it('what a tab asks under a sign-in that has ended is asked again under a newer one of its player in another tab', async () => {
  const { api, send, sent, answer } = await signedIn('ann');
  const other = new ApiClient(send);
  const login = other.login('ann', 'secret');
  answer('POST /api/auth/login', { body: { token: 'token-2', user: user('ann') } });
  await login;
  const asked = Promise.all([api.messages(), api.leaderboard()]);
  answer('GET /api/me/messages', { status: 401, body: { error: 'signed-out' } });
  answer('GET /api/leaderboard', { status: 401, body: { error: 'signed-out' } });
  await vi.waitFor(() => expect(sent).toHaveLength(6));
  for (const { init } of sent.slice(4))
    expect(init.headers).toMatchObject({ authorization: 'Bearer token-2' });
  answer('GET /api/me/messages', { body: { messages: [] } });
  answer('GET /api/leaderboard', { body: { players: [] } });
  expect([await asked, api.loggedIn]).toEqual([[[], []], true]);
});

it('a visit whose old token has expired can sign in before the server has said so', async () => {
  token('token-old');
  const { send, answer } = slowServer();
  const api = new ApiClient(send);
  const ready = api.init();
  const login = api.login('ann', 'secret');
  answer('GET /api/me', { status: 401 });
  await ready;
  answer('POST /api/auth/login', { body: { token: 'token-ann', user: user('ann') } });
  await login;
  expect([api.me?.id, api.token]).toEqual(['ann', 'token-ann']);
});

it('of two attempts to sign in, the later one counts', async () => {
  const { send, answer } = slowServer();
  const api = new ApiClient(send);
  const first = api.register('ann', '', 'secret', 'RO');
  const second = api.login('bea', 'secret');
  answer('POST /api/auth/register', { body: { token: 'token-ann', user: user('ann') } });
  answer('POST /api/auth/login', { body: { token: 'token-bea', user: user('bea') } });
  await Promise.all([first, second]);
  expect([api.me?.id, api.token]).toEqual(['bea', 'token-bea']);
});

it('gives up on reading after a while, later on what it can tell again, and never on another order', async () => {
  vi.useFakeTimers();
  const { api, answer } = await signedIn('ann');
  const failed: string[] = [];
  const told = (name: string) => (error: { code: string }) => void failed.push(`${name} ${error.code}`);
  void api.config().catch(told('config'));
  void api.leaderboard().catch(told('leaderboard'));
  void api.setRubber('anti').catch(told('paddle'));
  const order = api.redeemLook('ball-neon');
  await vi.advanceTimersByTimeAsync(4000);
  expect(failed).toEqual(['config network']);
  await vi.advanceTimersByTimeAsync(50_000);
  expect(failed).toEqual(['config network', 'leaderboard network']);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(failed).toEqual(['config network', 'leaderboard network', 'paddle network']);
  answer('POST /api/me/looks/redeem', { body: { user: user('ann', { xp: 7 }) } });
  await order;
  expect(api.me?.xp).toBe(7);
});

it.each([
  ['a result, even while the page closes', 200, true],
  ['what operators list, too long for that', 70_000, false],
])('sends %s', async (_, length, keepalive) => {
  const { api, sent } = await signedIn('ann');
  void api.call('POST', '/api/any', 'x'.repeat(length));
  expect(sent.at(-1)?.init).toMatchObject({ keepalive });
});

it('a server without flags or tour results has none', async () => {
  const { api, answer } = await signedIn('ann');
  const flags = api.flags({ sid: 's', platform: 'pc', v: '1' });
  const results = api.tourResults();
  answer('GET /api/flags?sid=s&platform=pc&v=1', { status: 404 });
  answer('GET /api/me/tour', { status: 404, body: '<html>' });
  expect([await flags, await results]).toEqual([{ revision: 0, values: {} }, {}]);
});
