import { expect, test } from 'vitest';
import { onBothDatabases, type TestServer } from '../testServer';
import { dayMs } from '../utcDay';

const password = 'correct horse';

/** A browser's cookies, as it sends them to the route that both are for. */
class Jar {
  private readonly kept = new Map<string, string>();

  constructor(private readonly server: TestServer) {}

  async call(method: 'GET' | 'POST' | 'PUT', url: string, payload?: object, token = '') {
    const headers = { cookie: this.header, authorization: `Bearer ${token}` };
    const reply = await this.server.app.inject({ method, url, headers, ...(payload && { payload }) });
    for (const { name, value } of reply.cookies) this.kept.set(name, value);
    return { status: reply.statusCode, cookies: reply.cookies, body: reply.json() };
  }

  get header(): string {
    return Array.from(this.kept, (pair) => pair.join('=')).join('; ');
  }

  /** The page can reach this one, and deletes it to sign out. */
  setMark(value: string): void {
    this.kept.set('kestrova-remembered', value);
  }

  /** Who comes back. */
  async comeBack(): Promise<string | null> {
    const { status, body } = await this.call('GET', '/api/auth/return');
    return status === 200 ? body.user.username : null;
  }
}

onBothDatabases((startServer) => {
  async function signedIn(username = 'Anna') {
    const server = await startServer();
    const jar = new Jar(server);
    const form = { username, password, country: 'GB' };
    const { body, cookies } = await jar.call('POST', '/api/auth/register', form);
    return { server, jar, token: String(body.token), cookies };
  }

  test('no script can read a whole sign-in, and no other site send it', async () => {
    const { cookies, token } = await signedIn();
    const kept = { sameSite: 'Strict', secure: true, maxAge: 90 * 24 * 60 * 60 };
    expect(cookies).toEqual([
      {
        ...kept,
        name: 'kestrova-sign-in',
        value: token.slice(0, 22),
        path: '/api/auth/return',
        httpOnly: true,
      },
      { ...kept, name: 'kestrova-remembered', value: token.slice(22), path: '/' },
    ]);
  });

  test.each<[string, string | null, (at: Awaited<ReturnType<typeof signedIn>>) => unknown]>([
    ['nothing else happened', 'Anna', () => {}],
    ['the page has signed out, without a network', null, ({ jar }) => jar.setMark('')],
    ['somebody made up what the page had deleted', null, ({ jar }) => jar.setMark('x'.repeat(21))],
    [
      'another device has set a new password',
      null,
      ({ server, token }) =>
        server.call('PUT', '/api/me/password', { current: password, password: 'battery staple' }, token),
    ],
    [
      'Anna was away for longer than a sign-in lasts',
      null,
      ({ server }) => {
        server.clock.now += 91 * dayMs;
      },
    ],
    [
      'Bela has signed in since, and a tab of Anna’s is still open',
      'Bela',
      async ({ jar, token }) => {
        await jar.call('POST', '/api/auth/register', { username: 'Bela', password, country: 'HU' });
        await jar.call('GET', '/api/me', undefined, token);
      },
    ],
  ])('after Anna’s sign-in, when %s, the browser brings back %s', async (_what, who, happens) => {
    const at = await signedIn();
    await happens(at);
    expect(await at.jar.comeBack()).toBe(who);
  });

  test('a sign-in from before the cookies gets them with the next visit', async () => {
    const { server, token } = await signedIn();
    const jar = new Jar(server);
    expect(await jar.comeBack()).toBeNull();
    await jar.call('GET', '/api/me', undefined, token);
    expect(await jar.comeBack()).toBe('Anna');
  });
});
