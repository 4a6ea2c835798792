import { readdirSync, readFileSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import type { AccountUser } from '#wire/account';
import { sweep } from '../sweep';
import { onBothDatabases, type TestServer } from '../testServer';
import { sendLeftMails } from './mailLinks';

const outboxes = await mkdtemp(join(tmpdir(), 'kestrova-mail-'));
afterAll(() => rm(outboxes, { recursive: true }));

const minute = 60_000;
const day = 24 * 60 * minute;
const password = 'correct horse';

onBothDatabases((startServer) => {
  const startWithMail = async () => startServer({ mailOutbox: await mkdtemp(join(outboxes, 'out-')) });

  /** All mails so far, the oldest first. */
  async function mails(server: TestServer) {
    await server.services.errands.settle();
    const folder = server.services.settings.mailOutbox ?? '';
    return readdirSync(folder)
      .toSorted()
      .map((file) => {
        const text = readFileSync(join(folder, file), 'utf8');
        const [, to] = /^To: (.*)$/m.exec(text) ?? [];
        const [, name] = /^Hello (.*),$/m.exec(text) ?? [];
        const [, kind, token] = /^https:\/\/play\.example\/\?(confirm|reset)=([\w-]+)$/m.exec(text) ?? [];
        return { to, name, kind, token };
      });
  }

  const register = (server: TestServer, username: string, email: string) =>
    server.call('POST', '/api/auth/register', { username, password, country: 'GB', email });

  async function registerConfirmed(server: TestServer, username: string, email: string): Promise<string> {
    const { body } = await register(server, username, email);
    const mail = (await mails(server)).findLast((sent) => sent.to === email);
    await server.call('POST', '/api/auth/confirm', { token: mail?.token });
    server.clock.now += 1;
    return body.token;
  }

  test('a player is locked until the link in the mail is opened, also by who opens it twice', async () => {
    const server = await startWithMail();
    const { body } = await register(server, 'Anna', 'Anna@Example.org');
    const locked = { pendingEmail: 'anna@example.org', emailConfirmed: false, emailLocked: true };
    expect(body.user).toMatchObject({ ...locked, needsEmail: false });

    const [mail] = await mails(server);
    expect(mail).toMatchObject({ to: 'anna@example.org', kind: 'confirm' });
    const confirm = () => server.call('POST', '/api/auth/confirm', { token: mail.token });
    for (const _ of ['once', 'twice']) expect((await confirm()).body).toEqual({ email: 'anna@example.org' });
    const { user } = (await server.call('GET', '/api/me', undefined, body.token)).body;
    expect(user).toMatchObject({ email: 'anna@example.org', pendingEmail: null, emailLocked: false });
    const byAddress = await server.call('POST', '/api/auth/login', {
      username: 'ANNA@example.org',
      password,
    });
    expect(byAddress.status).toBe(200);
  });

  test('an address belongs to whoever confirms it first', async () => {
    const server = await startWithMail();
    await register(server, 'Anna', 'shared@example.org');
    server.clock.now += 1;
    await register(server, 'Bela', 'shared@example.org');
    const [annas, belas] = await mails(server);
    expect((await server.call('POST', '/api/auth/confirm', { token: belas.token })).status).toBe(200);
    expect((await server.call('POST', '/api/auth/confirm', { token: annas.token })).body.error).toBe(
      'email-taken',
    );
    expect((await register(server, 'Cleo', 'shared@example.org')).body.error).toBe('email-taken');
  });

  test('whoever got the link because of a typo can’t take the account with it', async () => {
    const server = await startWithMail();
    await register(server, 'Bela', 'bela@example.org');
    const { body } = await register(server, 'Anna', 'ana@example.org');
    const change = (name: string) =>
      server.call('POST', '/api/me/email', { email: `${name}@example.org`, password }, body.token);
    await change('anna');
    const confirm = async (name: string) => {
      const token = (await mails(server)).find(({ to }) => to === `${name}@example.org`)?.token;
      return (await server.call('POST', '/api/auth/confirm', { token })).status;
    };
    expect([await confirm('ana'), await confirm('anna'), await confirm('bela')]).toEqual([400, 200, 200]);
    await change('hanna');
    await change('anna'); // as it was
    expect(await confirm('hanna')).toBe(400);
  });

  test('whose address was given at many sign-ups gets few mails, but an account, and the link later', async () => {
    const server = await startWithMail();
    const players: { token: string; user: AccountUser }[] = [];
    for (let player = 0; player < 8; player += 1) {
      players.push((await register(server, `Anna_${player}`, 'anna@example.org')).body);
      server.clock.now += 1;
    }
    expect(players.map(({ user }) => user.linkSent)).toEqual([
      ...Array(5).fill(true),
      ...Array(3).fill(false),
    ]);
    expect(await mails(server)).toHaveLength(5);
    const resend = async () =>
      (await server.call('POST', '/api/me/email/resend', undefined, players[7].token)).status;
    expect(await resend()).toBe(429);
    server.clock.now += 60 * minute;
    expect(await resend()).toBe(204);
    expect((await mails(server)).at(-1)).toMatchObject({ name: 'Anna_7', kind: 'confirm' });
  });

  test('mails that can’t be sent use up nothing, and nobody reads that there is a link', async () => {
    const server = await startServer({ smtpUrl: 'smtp://127.0.0.1:1' });
    const { token } = (await register(server, 'Anna', 'anna@example.org')).body;
    for (let mail = 0; mail < 12; mail += 1) {
      await server.services.errands.settle();
      const { user } = (await server.call('GET', '/api/me', undefined, token)).body;
      expect(user).toMatchObject({ pendingEmail: 'anna@example.org', linkSent: false });
      expect((await server.call('POST', '/api/me/email/resend', undefined, token)).status).toBe(204);
      server.clock.now += 1;
    }
  });

  test('a confirmed address changes only with the password, and stays until the new one is confirmed', async () => {
    const server = await startWithMail();
    const token = await registerConfirmed(server, 'Anna', 'old@example.org');
    const change = (typed?: string) =>
      server.call('POST', '/api/me/email', { email: 'new@example.org', password: typed }, token);
    expect((await change()).body.error).toBe('wrong-password');
    expect((await change('guess')).body.error).toBe('wrong-password');
    const both = { email: 'old@example.org', pendingEmail: 'new@example.org', emailLocked: false };
    expect((await change(password)).body.user).toMatchObject(both);

    const resend = () => server.call('POST', '/api/me/email/resend', undefined, token);
    expect((await resend()).status).toBe(429);
    server.clock.now += minute;
    expect((await resend()).status).toBe(204);
    expect((await mails(server)).filter((mail) => mail.to === 'new@example.org')).toHaveLength(2);
  });

  test('a borrowed device is not enough to give an account an address, however fresh the sign-in', async () => {
    const server = await startWithMail();
    const { token } = await server.signUp('Anna');
    const give = (email: string, typed?: string, by = token) =>
      server.call('POST', '/api/me/email', { email, password: typed }, by);
    server.clock.now += 16 * minute;
    expect(await give('thief@example.org')).toMatchObject({
      status: 403,
      body: { error: 'reauth-required', message: 'For your safety, sign in again to add your email.' },
    });
    const fresh = (await server.call('POST', '/api/auth/login', { username: 'Anna', password })).body.token;
    expect((await give('thief@example.org', undefined, fresh)).body.error).toBe('reauth-required');
    expect((await give('thief@example.org', 'guess')).body.error).toBe('wrong-password');
    expect((await give('anna@example.org', password)).status).toBe(200);
    expect((await give('thief@example.org')).body.message).toMatch(/change your email\.$/);

    const newcomer = (await register(server, 'Bela', 'bella@example.org')).body.token;
    expect((await give('bela@example.org', undefined, newcomer)).status).toBe(200); // a typo, seen at once

    const { db } = server.services.database;
    await db.updateTable('accounts').set({ passwordHash: null }).where('username', '=', 'Anna').execute();
    expect((await give('new@example.org', undefined, fresh)).status).toBe(200); // nothing else can be asked for
    server.clock.now += 16 * minute;
    expect((await give('thief@example.org', undefined, fresh)).body.error).toBe('reauth-required');
  });

  test('a signed-in device is no quicker way to guess the password', async () => {
    const server = await startWithMail();
    const { token } = await server.signUp('Anna');
    const answers = new Set<string>();
    for (let guess = 0; guess < 150; guess += 1) {
      if (guess % 20 === 0) server.clock.now += minute; // as many as a household has
      const reply = await server.call('PUT', '/api/me/password', { current: 'guess', password }, token);
      answers.add(reply.body.message);
    }
    expect([...answers]).toEqual([
      'That is not your password.',
      'Too many tries. Wait a while, or sign in again.',
    ]);
  });

  test('a new password ends the links that were mailed before; the address waits on, for a new one', async () => {
    const server = await startWithMail();
    const token = await registerConfirmed(server, 'Anna', 'anna@example.org');
    await server.call('POST', '/api/me/email', { email: 'new@example.org', password }, token);
    const change = { current: password, password: 'battery staple' };
    const { body } = await server.call('PUT', '/api/me/password', change, token);
    expect(body.user).toMatchObject({
      email: 'anna@example.org',
      pendingEmail: 'new@example.org',
      linkSent: false,
    });

    const confirm = async () => {
      const link = (await mails(server)).findLast(({ to }) => to === 'new@example.org');
      return (await server.call('POST', '/api/auth/confirm', { token: link?.token })).body;
    };
    expect((await confirm()).error).toBe('invalid-token');
    server.clock.now += 1;
    await server.call('POST', '/api/me/email/resend', undefined, body.token);
    expect(await confirm()).toEqual({ email: 'new@example.org' });
  });

  test('who once knew the password keeps no address to come back by, not even to an account without one', async () => {
    const server = await startWithMail();
    const { token } = (await register(server, 'Anna', 'anna@example.org')).body;
    server.clock.now += day;
    await server.call('POST', '/api/me/email', { email: 'thief@example.org', password }, token);
    const forgot = async () => {
      server.clock.now += minute;
      await server.call('POST', '/api/auth/forgot', { email: 'thief@example.org' });
      return (await mails(server)).filter(({ kind }) => kind === 'reset').length;
    };
    const change = { current: password, password: 'battery staple' };
    const { body } = await server.call('PUT', '/api/me/password', change, token);
    expect(await forgot()).toBe(0);
    await server.call('POST', '/api/me/email/resend', undefined, body.token); // it was the owner's after all
    expect(await forgot()).toBe(1);
  });

  test('the address that another one takes the place of hears of it, confirmed or not', async () => {
    const server = await startWithMail();
    const { token } = (await register(server, 'Anna', 'first@example.org')).body;
    const change = async (name: string) => {
      server.clock.now += 1;
      await server.call('POST', '/api/me/email', { email: `${name}@example.org`, password }, token);
    };
    const told = async () => (await mails(server)).filter(({ kind }) => !kind).map(({ to }) => to);
    await change('second');
    expect(await told()).toEqual(['first@example.org']);
    const link = (await mails(server)).findLast(({ to }) => to === 'second@example.org');
    await server.call('POST', '/api/auth/confirm', { token: link?.token });
    await change('third');
    await change('fourth');
    expect(await told()).toHaveLength(1); // the second is still in force
    const last = (await mails(server)).findLast(({ to }) => to === 'fourth@example.org');
    await server.call('POST', '/api/auth/confirm', { token: last?.token });
    expect(await told()).toEqual(['first@example.org', 'second@example.org']);
  });

  test('who never opened the first link gets in by the address all the same, and by mail without the password', async () => {
    const server = await startWithMail();
    const email = 'anna@example.org';
    await register(server, 'Anna', email);
    server.clock.now += 8 * day;
    const { token } = (await server.call('POST', '/api/auth/login', { username: email, password })).body;

    await server.call('POST', '/api/auth/forgot', { email });
    const link = (await mails(server)).at(-1);
    expect(link).toMatchObject({ to: email, name: 'Anna', kind: 'reset' });
    server.clock.now += 1;
    await server.call('POST', '/api/me/email/resend', undefined, token);
    const confirm = (await mails(server)).at(-1); // opened first, it leaves the other mail as good as it was
    expect((await server.call('POST', '/api/auth/confirm', { token: confirm?.token })).status).toBe(200);
    const { body } = await server.call('POST', '/api/auth/reset', {
      token: link?.token,
      password: 'new words',
    });
    expect(body.user).toMatchObject({ username: 'Anna', email, pendingEmail: null, emailLocked: false });
  });

  test('of those who wait for one address the oldest get a mail each and come in, and one of them has it then', async () => {
    const server = await startWithMail();
    const { db } = server.services.database;
    const email = 'family@example.org';
    for (const name of ['Boss', 'Gone', 'Anna', 'Bela', 'Cleo', 'Dora', 'Erik']) {
      await register(server, name, email);
      server.clock.now += 1;
    }
    await db.updateTable('accounts').set({ role: 'admin' }).where('username', '=', 'Boss').execute();
    await db.updateTable('accounts').set({ deletedAt: 1 }).where('username', '=', 'Gone').execute();
    const forgot = async () => {
      const before = (await mails(server)).length;
      await server.call('POST', '/api/auth/forgot', { email });
      const sent = (await mails(server)).slice(before);
      return new Map(sent.map(({ name, token }) => [name, token]));
    };
    const links = await forgot();
    expect([...links.keys()].toSorted()).toEqual(['Anna', 'Bela', 'Cleo', 'Dora']);

    const save = (name: string) =>
      server.call('POST', '/api/auth/reset', { token: links.get(name), password: `${name} again` });
    const players = (await Promise.all([save('Anna'), save('Bela')])).map((reply) => reply.body);
    const users = players.map((player) => player.user);
    expect(users.map((user) => user.username)).toEqual(['Anna', 'Bela']);
    expect(users.map((user) => user.email).toSorted()).toEqual([email, null]);
    server.clock.now += 60 * minute;
    const other = players.find((player) => player.user.email === null);
    const resent = await server.call('POST', '/api/me/email/resend', undefined, other?.token);
    expect(resent.body.error).toBe('email-taken'); // rather than a link that confirms nothing
    expect((await forgot()).size).toBe(1); // it leads to its owner alone
  });

  test('who gave one address sign in by it, each with their own password', async () => {
    const server = await startWithMail();
    const email = 'family@example.org';
    const names = ['Anna', 'Bela', 'Cleo', 'Dora'];
    for (const username of names) {
      const form = { username, password: `${username}’s own`, country: 'GB', email };
      await server.call('POST', '/api/auth/register', form);
      server.clock.now += 1;
    }
    const signIn = async (typed: string) => {
      const { body } = await server.call('POST', '/api/auth/login', { username: email, password: typed });
      return body.user?.username ?? body.error;
    };
    const met = () => Promise.all(names.map((name) => signIn(`${name}’s own`)));
    expect([...(await met()), await signIn('guess')]).toEqual([...names, 'bad-credentials']);
    const { token } = (await mails(server))[1];
    await server.call('POST', '/api/auth/confirm', { token });
    expect(await met()).toEqual(names); // also once it is Bela’s

    const byOnePassword = async () => {
      const form = { username: 'anna@example.org', password };
      return (await server.call('POST', '/api/auth/login', form)).body.user.username;
    };
    await register(server, 'Forgotten', 'anna@example.org');
    server.clock.now += 1;
    const link = (await mails(server)).at(-1);
    await register(server, 'Newer', 'anna@example.org');
    expect(await byOnePassword()).toBe('Newer');
    await server.call('POST', '/api/auth/confirm', { token: link?.token });
    expect(await byOnePassword()).toBe('Forgotten');
  });

  test('a deleted account leaves its address to the next one, and never takes it back', async () => {
    const server = await startWithMail();
    const email = 'anna@example.org';
    const linkOf = async (name: string) =>
      (await mails(server)).findLast((mail) => mail.name === name && mail.kind === 'confirm')?.token;
    const confirm = async (token?: string) =>
      (await server.call('POST', '/api/auth/confirm', { token })).body.error ?? 'confirmed';
    const mistake = await registerConfirmed(server, 'Mistake', email);
    await server.call('DELETE', '/api/me', { password }, mistake);
    expect((await register(server, 'Anna', email)).status).toBe(200);
    expect(await confirm(await linkOf('Mistake'))).toBe('deleted');
    expect(await confirm(await linkOf('Anna'))).toBe('confirmed');

    const back = await server.call('POST', '/api/auth/login', { username: 'Mistake', password });
    expect(back.body).toMatchObject({ deletionCancelled: true, user: { email: null, needsEmail: true } });
    expect(await confirm(await linkOf('Mistake'))).toBe('other-address');
    const byAddress = await server.call('POST', '/api/auth/login', { username: email, password });
    expect(byAddress.body.user.username).toBe('Anna');
  });

  test('an operator’s mistyped address opens nothing to whoever has it', async () => {
    const server = await startWithMail();
    const { body } = await register(server, 'Boss', 'bos@example.org');
    await server.services.database.db.updateTable('accounts').set({ role: 'admin' }).execute();
    const [{ token }] = await mails(server);
    const confirm = (by?: string) => server.call('POST', '/api/auth/confirm', { token }, by);
    expect((await confirm()).body.error).toBe('sign-in-first');
    await server.call('POST', '/api/auth/forgot', { email: 'bos@example.org' });
    expect(await mails(server)).toHaveLength(1);
    expect((await confirm(body.token)).status).toBe(200);
  });

  test('a lost password is replaced by mail, which signs in here and out everywhere else', async () => {
    const server = await startWithMail();
    const token = await registerConfirmed(server, 'Anna', 'anna@example.org');
    const before = (await mails(server)).length;
    const forgot = (email: string) => server.call('POST', '/api/auth/forgot', { email });
    const [known, unknown] = [await forgot('anna@example.org'), await forgot('nobody@example.org')];
    expect([known.status, known.body]).toEqual([unknown.status, unknown.body]);
    const sent = (await mails(server)).slice(before);
    expect(sent).toMatchObject([{ to: 'anna@example.org', kind: 'reset' }]);

    const link = { token: sent[0].token };
    const save = { ...link, password: 'battery staple' };
    expect((await server.call('POST', '/api/auth/reset/check', link)).body).toEqual({ username: 'Anna' });
    expect((await server.call('POST', '/api/auth/reset', { ...link, password: 'short' })).status).toBe(400);
    const { body } = await server.call('POST', '/api/auth/reset', save);
    expect((await server.call('GET', '/api/me', undefined, body.token)).status).toBe(200);
    expect((await server.call('GET', '/api/me', undefined, token)).status).toBe(401);
    expect((await server.call('POST', '/api/auth/reset', save)).body.error).toBe('invalid-token');
  });

  test('links work as long as the mail says, whatever is cleaned up meanwhile, and no longer', async () => {
    const server = await startWithMail();
    await registerConfirmed(server, 'Anna', 'anna@example.org');
    await server.call('POST', '/api/auth/forgot', { email: 'anna@example.org' });
    const reset = (await mails(server)).at(-1);
    const check = async () =>
      (await server.call('POST', '/api/auth/reset/check', { token: reset?.token })).status;
    server.clock.now += 60 * minute - 1;
    await sweep(server.services);
    expect(await check()).toBe(200);
    server.clock.now += 1;
    expect(await check()).toBe(400);

    await register(server, 'Bela', 'bela@example.org');
    server.clock.now += 1;
    await register(server, 'Cleo', 'cleo@example.org'); // whose link lives a moment longer
    const sent = await mails(server);
    const confirm = async (email: string) => {
      const token = sent.find(({ to }) => to === email)?.token;
      return (await server.call('POST', '/api/auth/confirm', { token })).status;
    };
    server.clock.now += 7 * day - 1;
    expect(await confirm('bela@example.org')).toBe(400);
    await sweep(server.services);
    expect(await confirm('cleo@example.org')).toBe(200);
  });

  test('a mail that the server owed when it was cut off goes out at the next start', async () => {
    const server = await startWithMail();
    await register(server, 'Anna', 'anna@example.org');
    expect(await mails(server)).toHaveLength(1);
    await server.services.database.db.updateTable('mails').set({ status: 'queued' }).execute();
    server.clock.now += 1;
    await sendLeftMails(server.services);
    const [, again] = await mails(server);
    await sendLeftMails(server.services);
    expect(await mails(server)).toHaveLength(2);
    expect((await server.call('POST', '/api/auth/confirm', { token: again.token })).status).toBe(200);
  });
});
