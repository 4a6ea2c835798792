import { request as send } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { expect, test } from 'vitest';
import { onBothDatabases, type TestServer } from './testServer';

const form = { username: 'Anna', password: 'correct horse', country: 'GB' };

onBothDatabases((startServer) => {
  test('who is being answered when the server ends still gets the answer; who only holds the line does not delay it', async () => {
    const server = await startServer();
    await server.app.listen({ host: '127.0.0.1', port: 0 });
    const { port } = server.app.server.address() as AddressInfo;
    const silent = connect(port, '127.0.0.1');
    const cut = new Promise((resolve) => silent.once('close', resolve));
    const answer = await new Promise<number | undefined>((resolve, reject) => {
      const headers = { 'content-type': 'application/json' };
      const path = '/api/auth/register';
      const slow = send({ port, host: '127.0.0.1', path, method: 'POST', headers }, (reply) =>
        resolve(reply.statusCode),
      );
      slow.on('error', reject);
      const body = JSON.stringify(form);
      slow.write(body.slice(0, 5));
      server.app.server.once('request', () => {
        void server.app.close();
        slow.end(body.slice(5));
      });
    });
    expect(answer).toBe(200);
    await cut;
  });

  test('rubbish is refused with one plain sentence', async () => {
    const server = await startServer();
    const { token } = await server.signUp('Bela');
    const post = (payload: string, headers: object = { 'content-type': 'application/json' }) =>
      server.app.inject({ method: 'POST', url: '/api/auth/login', headers: { ...headers }, payload });
    const rubbish: [Awaited<ReturnType<typeof post>>, number][] = [
      [await post('{"username":'), 400],
      [await post('null'), 400],
      [await post('[]'), 400],
      [await post('{"__proto__":{"x":1}}'), 400],
      [await post('x', { 'content-type': 'image/png' }), 400],
      [await post(JSON.stringify({ username: 'x'.repeat(70_000) })), 413],
      [await server.app.inject({ url: '/api/nothing' }), 404],
      [await server.app.inject({ url: '/api/%zz' }), 400],
      [
        await server.app.inject({
          method: 'PUT',
          url: '/api/me/news',
          headers: { authorization: `Bearer ${token}` },
        }),
        400,
      ],
    ];
    for (const [index, [reply, status]] of rubbish.entries()) {
      expect(reply.statusCode, `number ${index}`).toBe(status);
      expect(reply.json(), `number ${index}`).toEqual({
        error: expect.any(String),
        message: expect.stringMatching(/^[A-Z][^{}]*\.$/),
      });
    }
  });

  test('a fault of ours tells the player nothing of it, and the operators all', async () => {
    const server = await startServer();
    server.app.get('/api/broken', () => {
      throw new TypeError('Cannot read properties of null');
    });
    const { token } = await server.signUp('Anna');
    const { status, body } = await server.call('GET', '/api/broken', undefined, token);
    expect([status, JSON.stringify(body)]).toEqual([500, expect.not.stringContaining('null')]);
    expect(server.log).toEqual([expect.stringContaining('GET /api/broken: TypeError: Cannot read')]);
    expect(server.log[0]).not.toContain(token);
    await server.services.reports.write();
    const [kept] = await server.services.database.db.selectFrom('errors').selectAll().execute();
    expect(kept).toMatchObject({ source: 'server', message: 'Cannot read properties of null' });
  });

  test('whoever guesses passwords is slowed down, and locks nobody out from one address', async () => {
    const server = await startServer({ trustProxy: ['127.0.0.1'] });
    const { token } = await server.signUp('Anna');
    await server.signUp('Bela');
    const signIn = async (address: string, password = 'guess', username = 'Anna') =>
      (
        await server.app.inject({
          method: 'POST',
          url: '/api/auth/login',
          headers: { 'x-forwarded-for': address },
          payload: { username, password },
        })
      ).statusCode;
    const guesses = async (count: number, address: (index: number) => string) => {
      const replies = await Promise.all(Array.from({ length: count }, (_, index) => signIn(address(index))));
      return replies.filter((status) => status === 401).length;
    };
    const flood = [
      guesses(150, () => '10.0.0.1'),
      guesses(150, (index) => `2001:db8:1:1::${index}`),
      guesses(256, (index) => `2001:db8:2:${index.toString(16)}::1`), // one household
    ];
    expect(await Promise.all(flood)).toEqual([100, 100, 100]);
    server.clock.now += 10 * 60_000;
    expect(await guesses(40, () => '10.0.0.1')).toBeLessThan(20);
    expect(await signIn('10.0.0.1', 'correct horse', 'Bela')).toBe(200);
    expect(await signIn('10.0.0.2', 'correct horse')).toBe(200);
    expect(await signIn('2001:db8:2:100::1', 'correct horse')).toBe(200); // the one next to it

    const atHerDevice = (_: unknown, index: number) =>
      server.app.inject({
        method: 'PUT',
        url: '/api/me/password',
        headers: { 'x-forwarded-for': `10.2.0.${index}`, authorization: `Bearer ${token}` },
        payload: { current: 'guess', password: 'battery staple' },
      });
    const tries = await Promise.all(Array.from({ length: 150 }, atHerDevice));
    expect(tries.filter(({ statusCode }) => statusCode === 403)).toHaveLength(100);

    await guesses(1000, (index) => `10.1.${index >> 8}.${index & 255}`);
    expect(await signIn('10.0.0.2', 'correct horse')).toBe(429);
  });

  test('a proxy near by that is not trusted is told of once, and one that is shares no limit', async () => {
    const ask = (server: TestServer, address: string, remoteAddress: string) =>
      server.app.inject({
        method: 'POST',
        url: '/api/auth/forgot',
        headers: { 'x-forwarded-for': address },
        remoteAddress,
        payload: { email: 'a@b.cc' },
      });
    const answered = async (server: TestServer, remoteAddress: string) => {
      const addresses = Array.from({ length: 45 }, (_, index) => `10.0.0.${index}`);
      const replies = await Promise.all(addresses.map((address) => ask(server, address, remoteAddress)));
      return replies.filter(({ statusCode }) => statusCode === 204).length;
    };
    const unaware = await startServer({ trustProxy: ['127.0.0.1'] });
    expect(await answered(unaware, '203.0.113.7')).toBe(20); // a player who makes it up
    expect(unaware.log).toEqual([]);
    expect(await answered(unaware, '::1')).toBe(20);
    expect(unaware.log).toEqual([expect.stringMatching(/TRUST_PROXY=127\.0\.0\.1,loopback\.$/)]);

    const aware = await startServer({ trustProxy: ['loopback'] });
    expect([await answered(aware, '::1'), aware.log]).toEqual([45, []]);
  });

  test('only the named origins may call from elsewhere', async () => {
    const server = await startServer({ allowedOrigins: ['https://localhost'] });
    const preflight = async (origin: string) => {
      const headers = { origin, 'access-control-request-method': 'DELETE' };
      return (await server.app.inject({ method: 'OPTIONS', url: '/api/me', headers })).headers;
    };
    expect(await preflight('https://localhost')).toMatchObject({
      'access-control-allow-origin': 'https://localhost',
      'access-control-allow-methods': 'GET, POST, PUT, DELETE',
      'access-control-allow-headers': 'authorization, content-type',
    });
    // Nor do these bring the cookies that hold a sign-in.
    expect(await preflight('https://localhost')).not.toHaveProperty('access-control-allow-credentials');
    expect((await preflight('https://elsewhere.example'))['access-control-allow-origin']).toBeUndefined();
  });
});
