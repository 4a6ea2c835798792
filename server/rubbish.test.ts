import { expect, test } from 'vitest';
import { onBothDatabases } from './testServer';

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

const abyss = '(abyss)'; // stands for lists in lists in lists
const written = (body: unknown): string =>
  JSON.stringify(body).replace(`"${abyss}"`, '['.repeat(30_000) + ']'.repeat(30_000));

/** What stands where something else belongs. */
const rubbish: readonly unknown[] = [
  null,
  true,
  -1,
  0.5,
  1e300,
  2 ** 53,
  '',
  'x'.repeat(5000),
  '\0',
  '\ud800',
  "' or 1=1; --",
  '<img src=x onerror=alert(1)>',
  'constructor',
  [],
  {},
  [[null]],
  { length: 3 },
  abyss,
];

const quick = { mode: 'quick', difficulty: 'hard', won: true, scoreFor: 11, scoreAgainst: 2, durationS: 90 };
const tour = { opponent: 'new-york-r1', challenge: true };

/** Every endpoint that takes a body, with one that it understands. */
const requests: readonly (readonly [Method, string, Readonly<Record<string, unknown>>])[] = [
  [
    'POST',
    '/api/auth/register',
    { username: 'Carl', password: 'correct horse', country: 'GB', email: 'c@d.ee' },
  ],
  ['POST', '/api/auth/login', { username: 'Anna', password: 'wrong horse' }],
  ['POST', '/api/auth/google', { credential: 'a.b.c', username: 'Dora', country: 'GB', auto: true }],
  ['POST', '/api/auth/confirm', { token: 'x' }],
  ['POST', '/api/auth/forgot', { email: 'a@b.cc' }],
  ['POST', '/api/auth/reset/check', { token: 'x' }],
  ['POST', '/api/auth/reset', { token: 'x', password: 'correct horse' }],
  ['DELETE', '/api/me', { password: 'wrong horse' }],
  ['PUT', '/api/me/password', { current: 'wrong horse', password: 'correct horse' }],
  ['PUT', '/api/me/username', { username: 'Anna' }],
  ['POST', '/api/me/email', { email: 'a@b.cc', password: 'correct horse' }],
  ['PUT', '/api/me/news', { optIn: true }],
  ['POST', '/api/me/results', { ...quick, detail: 'quick:hard' }],
  ['POST', '/api/me/results', { ...quick, mode: 'tour', tour }],
  ['PUT', '/api/me/looks', { equipped: { paddle: 'classic' } }],
  ['POST', '/api/me/looks/redeem', { lookId: 'x' }],
  ['PUT', '/api/me/loadout', { rubber: 'anti' }],
  ['POST', '/api/store/buy', { lookId: 'x', set: 'y', expectPrice: 3 }],
  ['POST', '/api/events', { sid: 's', events: [{ name: 'n', props: { a: 1 } }] }],
  ['POST', '/api/errors', { message: 'm', stack: 's', url: 'u', release: 'r', sid: 's' }],
  ['POST', '/api/presence', { sid: 's', state: 'menu', signedIn: true }],
];

/** The body with rubbish in each of its places, one at a time. */
function* spoilt(value: unknown): Generator<unknown> {
  yield* rubbish;
  if (typeof value !== 'object' || value === null) return;
  for (const [key, member] of Object.entries(value)) {
    for (const other of spoilt(member)) {
      yield Array.isArray(value) ? value.with(Number(key), other) : { ...value, [key]: other };
    }
  }
}

onBothDatabases((startServer) => {
  test('rubbish is refused in plain words, wherever it stands, and changes nothing for others', async () => {
    const server = await startServer({ trustProxy: ['127.0.0.1'], googleClientId: 'game' });
    const [anna, ben] = [await server.signUp('Anna'), await server.signUp('Ben')];
    const before = await server.call('GET', '/api/me', undefined, ben.token);
    const faults: string[] = [];
    let calls = 0;
    for (const [method, url, body] of requests) {
      for (const payload of spoilt(body)) {
        calls += 1;
        const headers = {
          authorization: `Bearer ${anna.token}`,
          'content-type': 'application/json',
          'x-forwarded-for': `10.0.${calls >> 8}.${calls & 255}`,
        };
        const reply = await server.app.inject({ method, url, headers, payload: written(payload) });
        const isPlain = reply.statusCode < 300 || /^[A-Z].*\.$/.test(reply.json().message);
        if (reply.statusCode >= 500 || !isPlain) {
          faults.push(`${reply.statusCode} ${method} ${url} ${JSON.stringify(payload).slice(0, 200)}`);
        }
      }
    }
    expect(faults).toEqual([]);
    expect(server.log).toEqual([]);
    expect(await server.call('GET', '/api/me', undefined, ben.token)).toMatchObject({ body: before.body });
  });
});
