import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { exportJWK, generateKeyPair, SignJWT } from 'jose';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { anonymize } from './deletion';

const { privateKey, publicKey } = await generateKeyPair('RS256');
const stranger = await generateKeyPair('RS256');
let issuer: Server;
let googleKeysUrl = '';

beforeAll(async () => {
  const keys = JSON.stringify({ keys: [{ ...(await exportJWK(publicKey)), kid: 'now', alg: 'RS256' }] });
  issuer = createServer((_request, reply) => reply.setHeader('content-type', 'application/json').end(keys));
  await new Promise<void>((resolve) => issuer.listen(0, '127.0.0.1', resolve));
  googleKeysUrl = `http://127.0.0.1:${(issuer.address() as AddressInfo).port}/keys`;
});
afterAll(() => new Promise((resolve) => issuer.close(resolve)));

const noon = Date.UTC(2026, 5, 15, 12) / 1000;
const good = {
  iss: 'https://accounts.google.com',
  aud: 'the-game',
  sub: '1001',
  exp: noon + 3600,
  email: 'anna@gmail.com',
  email_verified: true,
  given_name: 'Ánna',
};

const credential = (change: object = {}, key = privateKey) =>
  new SignJWT({ ...good, ...change }).setProtectedHeader({ alg: 'RS256', kid: 'now' }).sign(key);

onBothDatabases((startServer) => {
  const startWithGoogle = () => startServer({ googleClientId: 'the-game', googleKeysUrl });

  test('a new player is offered a name, takes it and comes back to the same account', async () => {
    const server = await startWithGoogle();
    const ask = async (extra: object = {}) =>
      (await server.call('POST', '/api/auth/google', { credential: await credential(), ...extra })).body;
    expect(await ask()).toEqual({ suggested: 'Anna' });
    const { user } = await ask({ username: 'Anna', country: 'HU' });
    expect(user).toMatchObject({
      username: 'Anna',
      email: 'anna@gmail.com',
      hasPassword: false,
      identities: [{ provider: 'google' }],
    });
    expect(await ask()).toMatchObject({ user: { id: user.id }, deletionCancelled: false });
    const guess = { username: 'Anna', password: 'nobody has this password' }; // see Passwords.ts
    expect((await server.call('POST', '/api/auth/login', guess)).status).toBe(401);
    await anonymize(server.services.database.db, user.id, server.clock.now);
    expect(await ask()).toEqual({ suggested: 'Anna' }); // and may begin anew
  });

  test('who has no password deletes the account by typing its name, and takes that back with Google', async () => {
    const server = await startWithGoogle();
    const signIn = async () => {
      const form = { credential: await credential(), username: 'Anna', country: 'HU' };
      return (await server.call('POST', '/api/auth/google', form)).body;
    };
    const { token, user } = await signIn();
    const remove = async (confirm: string) =>
      (await server.call('DELETE', '/api/me', { confirm }, token)).status;
    expect(await remove('Bela')).toBe(403);
    expect(await remove('Anna')).toBe(200);
    expect(await signIn()).toMatchObject({ user: { id: user.id }, deletionCancelled: true });
  });

  test('quick sign-up takes a free name by itself, and makes one account however often it is pressed', async () => {
    const server = await startWithGoogle();
    await server.signUp('Anna');
    const form = { credential: await credential(), auto: true, country: 'HU' };
    const presses = [1, 2, 3].map(() => server.call('POST', '/api/auth/google', form));
    const [first, ...others] = (await Promise.all(presses)).map((reply) => reply.body.user);
    expect(first.username).toMatch(/^Anna\d{5}$/);
    expect(others.map((user) => user.id)).toEqual([first.id, first.id]);
  });

  test('who signed up with the address and never confirmed it is asked before there is a second account', async () => {
    const server = await startWithGoogle();
    await server.signUp('Anna');
    const gone = await server.signUp('Gone');
    const { db } = server.services.database;
    await db.updateTable('accounts').set({ pendingEmail: 'anna@gmail.com' }).execute();
    await db.updateTable('accounts').set({ deletedAt: 1 }).where('id', '=', gone.id).execute();
    const ask = async (extra: object) =>
      (await server.call('POST', '/api/auth/google', { credential: await credential(), ...extra })).body;
    const asked = {
      suggested: expect.stringMatching(/^Anna\d{5}$/),
      waiting: ['Anna'],
      email: 'anna@gmail.com',
    };
    expect([await ask({}), await ask({ auto: true, country: 'HU' })]).toEqual([asked, asked]);

    await server.changeSettings({ disabled: { signUps: true } });
    expect(await ask({})).toEqual(asked);
    expect((await ask({ username: 'Second', country: 'HU' })).error).toBe('sign-ups-off');
    await server.changeSettings({ disabled: { signUps: false } });
    expect((await ask({ username: 'Second', country: 'HU' })).user.email).toBe('anna@gmail.com');
  });

  test('Google wakes a deleted account by its address only where no newer one waits for that', async () => {
    const server = await startWithGoogle();
    const { db } = server.services.database;
    const gone = await server.signUp('Gone');
    await db.updateTable('accounts').set({ email: 'anna@gmail.com' }).where('id', '=', gone.id).execute();
    await server.call('DELETE', '/api/me', { password: 'correct horse' }, gone.token);
    const anna = await server.signUp('Anna');
    const wait = (pendingEmail: string | null) =>
      db.updateTable('accounts').set({ pendingEmail }).where('id', '=', anna.id).execute();
    const ask = async () =>
      (await server.call('POST', '/api/auth/google', { credential: await credential() })).body;
    await wait('anna@gmail.com');
    expect(await ask()).toMatchObject({ waiting: ['Anna'] });
    await wait(null);
    expect(await ask()).toMatchObject({ user: { id: gone.id }, deletionCancelled: true });
  });

  test('a new password ends a sign-in with Google that a thief has added, also before the owner’s address is back', async () => {
    const server = await startWithGoogle();
    const { db } = server.services.database;
    const anna = await server.signUp('Anna');
    const has = (email: string) =>
      db.updateTable('accounts').set({ email }).where('id', '=', anna.id).execute();
    const signIn = async (sub: string) => {
      const form = { credential: await credential({ sub, email: `${sub}@gmail.com` }) };
      return (await server.call('POST', '/api/auth/google', form)).body.user?.username;
    };
    server.clock.now += 2 * 60_000;
    for (const name of ['anna', 'thief']) {
      await has(`${name}@gmail.com`);
      expect(await signIn(name)).toBe('Anna');
    }
    const change = { current: 'correct horse', password: 'battery staple' };
    await server.call('PUT', '/api/me/password', change, anna.token);
    await has('anna@gmail.com');
    expect([await signIn('anna'), await signIn('thief')]).toEqual(['Anna', undefined]);
  });

  test('while sign-ups are paused, players with an account still come in, and nobody new', async () => {
    const server = await startWithGoogle();
    const signIn = async (sub: string) => {
      const player = await credential({ sub, email: `${sub}@gmail.com` });
      const form = { credential: player, auto: true, country: 'HU' };
      return (await server.call('POST', '/api/auth/google', form)).body;
    };
    const { user } = await signIn('anna');
    await server.changeSettings({ disabled: { signUps: true } });
    expect(await signIn('anna')).toMatchObject({ user: { id: user.id } });
    expect(await signIn('bela')).toMatchObject({ error: 'sign-ups-off' });
  });

  test('an address that Google gives out leads into the account that confirmed it, any other does not', async () => {
    const server = await startWithGoogle();
    const { db } = server.services.database;
    const anna = await server.signUp('Anna');
    const signIn = async (claims: object) =>
      (
        await server.call('POST', '/api/auth/google', {
          credential: await credential(claims),
          auto: true,
          country: 'HU',
        })
      ).body;
    await db.updateTable('accounts').set({ email: 'anna@work.example' }).where('id', '=', anna.id).execute();
    expect((await signIn({ email: 'anna@work.example' })).error).toBe('email-taken');
    await db.updateTable('accounts').set({ email: 'anna@gmail.com' }).where('id', '=', anna.id).execute();
    expect((await signIn({ email_verified: false, sub: '1002' })).user.id).not.toBe(anna.id);
    const typedByAnOperator = db.updateTable('accounts').set({ emailProven: 0 }).where('id', '=', anna.id);
    await typedByAnOperator.execute();
    expect((await signIn({})).error).toBe('email-taken');
    await db.updateTable('accounts').set({ emailProven: 1 }).where('id', '=', anna.id).execute();
    expect((await signIn({})).user.id).toBe(anna.id);
  });

  test('an address from an operator leads Google to the account once its player has opened a link that went there', async () => {
    const mailOutbox = await mkdtemp(join(tmpdir(), 'kestrova-mail-'));
    onTestFinished(() => rm(mailOutbox, { recursive: true }));
    const server = await startServer({ googleClientId: 'the-game', googleKeysUrl, mailOutbox });
    const { database, errands } = server.services;
    const password = 'correct horse';
    const ways = [
      { ask: '/api/auth/forgot', open: '/api/auth/reset' },
      { ask: '/api/me/email', open: '/api/auth/confirm' },
    ];
    for (const [index, { ask, open }] of ways.entries()) {
      const email = `player${index}@gmail.com`;
      const { id, token } = await server.signUp(`Player${index}`);
      const typedByAnOperator = { email, emailProven: 0 } as const;
      await database.db.updateTable('accounts').set(typedByAnOperator).where('id', '=', id).execute();
      await server.call('POST', ask, { email, password }, token);
      await errands.settle();
      const [mail] = await readdir(mailOutbox);
      const link = /=(\S+)/.exec(await readFile(join(mailOutbox, mail), 'utf8'))?.[1];
      await rm(join(mailOutbox, mail));
      await server.call('POST', open, { token: link, password });
      const form = { credential: await credential({ sub: email, email }) };
      expect((await server.call('POST', '/api/auth/google', form)).body.user?.id, ask).toBe(id);
    }
  });

  test('only what Google signed for this game, and not long ago, is believed', async () => {
    const server = await startWithGoogle();
    const forged = [
      credential({}, stranger.privateKey),
      credential({ aud: 'another-game' }),
      credential({ iss: 'https://accounts.example' }),
      credential({ exp: noon - 1 }),
      'rubbish',
    ];
    for (const [index, bad] of forged.entries()) {
      const { status } = await server.call('POST', '/api/auth/google', { credential: await bad });
      expect(status, `number ${index}`).toBe(401);
    }
  });
});
