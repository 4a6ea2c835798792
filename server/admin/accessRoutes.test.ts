import { readdirSync, readFileSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { hireOperators } from './testOperators';

const outboxes = await mkdtemp(join(tmpdir(), 'kestrova-mail-'));
afterAll(() => rm(outboxes, { recursive: true }));

const mailsIn = (outbox: string): string[] =>
  readdirSync(outbox).map((name) => readFileSync(join(outbox, name), 'utf8'));

onBothDatabases((startServer) => {
  test('an address from an operator is confirmed, but opens the account to nobody else', async () => {
    const server = await startServer();
    const { admin, superadmin } = await hireOperators(server);
    const { db } = server.services.database;
    const pia = await server.signUp('Pia');
    const path = `/players/${pia.id}/email`;
    const proven = () =>
      db.selectFrom('accounts').where('id', '=', pia.id).select(['email', 'emailProven']).executeTakeFirst();

    expect((await admin.call('POST', path, { email: ' Pia@Example.org ' })).body.player.email).toBe(
      'pia@example.org',
    );
    expect(await proven()).toEqual({ email: 'pia@example.org', emailProven: 0 });
    const taken = await superadmin.call('POST', `/players/${admin.id}/email`, { email: 'pia@example.org' });
    expect(taken.body).toMatchObject({ error: 'email-taken', message: 'Another account has that email.' });

    const confirm = (email: string) => admin.call('POST', `${path}/confirm`, { email });
    expect((await confirm('new@example.org')).status).toBe(409);
    await db
      .updateTable('accounts')
      .set({ pendingEmail: 'new@example.org' })
      .where('id', '=', pia.id)
      .execute();
    expect((await confirm('seen@example.org')).body.message).toMatch(/^Another address is waiting by now/);
    const { player } = (await confirm('new@example.org')).body;
    expect(player).toMatchObject({ email: 'new@example.org', pendingEmail: null, mail: [] });
    expect((await admin.call('POST', `${path}/resend`)).body.error).toBe('mail-off');
  });

  test('who loses an address to another one hears of it there, and reads neither the new one nor a link', async () => {
    const mailOutbox = await mkdtemp(join(outboxes, 'out-'));
    const server = await startServer({ mailOutbox });
    const { admin, superadmin } = await hireOperators(server);
    const { db } = server.services.database;
    const pia = await server.signUp('Pia');
    await superadmin.call('POST', `/players/${admin.id}/email`, { email: 'taken@example.org' });
    const wait = (pendingEmail: string) =>
      db.updateTable('accounts').set({ pendingEmail }).where('id', '=', pia.id).execute();
    const path = `/players/${pia.id}/email`;
    const give = (name: string) => admin.call('POST', path, { email: `${name}@example.org` });

    await wait('waiting@example.org');
    await give('first');
    await give('first');
    await give('taken');
    await give('second');
    await wait('third@example.org');
    await admin.call('POST', `${path}/confirm`, { email: 'third@example.org' });

    await server.services.errands.settle();
    const mails = mailsIn(mailOutbox);
    const told = mails.map((mail) => /^To: (\w+)@example.org\n/.exec(mail)?.[1]);
    expect(told.toSorted()).toEqual(['first', 'second', 'waiting']);
    for (const mail of mails) expect(mail.match(/@|:\/\//g)).toHaveLength(1);
  });

  test('an address from an operator opens no operator’s account, nor does a link from before', async () => {
    const mailOutbox = await mkdtemp(join(outboxes, 'out-'));
    const server = await startServer({ mailOutbox });
    const { admin, superadmin } = await hireOperators(server);
    const { db } = server.services.database;
    const pia = await server.signUp('Pia');
    const linksTo = async (email: string) => {
      await server.call('POST', '/api/auth/forgot', { email });
      await server.services.errands.settle();
      return mailsIn(mailOutbox).flatMap((mail) => /reset=([\w-]+)/.exec(mail)?.[1] ?? []);
    };
    const reset = (token: string) =>
      server.call('POST', '/api/auth/reset', { token, password: 'battery staple' });

    await admin.call('POST', `/players/${pia.id}/email`, { email: 'admins@example.org' });
    const [early] = await linksTo('admins@example.org');
    const promote = (role: string) =>
      superadmin.call('POST', `/players/${pia.id}/role`, { role, reason: 'Helps out' });
    expect((await promote('admin')).status).toBe(200);
    expect((await reset(early)).body.error).toBe('invalid-token');
    server.clock.now += 60_000;
    expect(await linksTo('admins@example.org')).toEqual([early]);
    const byConsole = await superadmin.call('POST', `/players/${pia.id}/reset-link`);
    expect(byConsole.body.message).toMatch(/never confirmed the address/);

    // Once she has proved one, it does, but for links from before her role changed.
    await db.updateTable('accounts').set({ emailProven: 1 }).where('id', '=', pia.id).execute();
    const late = (await linksTo('admins@example.org')).find((token) => token !== early) ?? '';
    expect((await server.call('POST', '/api/auth/reset/check', { token: late })).status).toBe(200);
    await promote('player');
    expect((await reset(late)).body.error).toBe('invalid-token');
  });

  test('of players who are given one address at the same moment, one has it', async () => {
    const server = await startServer();
    const { admin } = await hireOperators(server);
    const players = await Promise.all(
      ['Pia', 'Quin', 'Rosa', 'Sven', 'Tom'].map((name) => server.signUp(name)),
    );
    const given = await Promise.all(
      players.map(({ id }) => admin.call('POST', `/players/${id}/email`, { email: 'one@example.org' })),
    );
    expect(given.map(({ status }) => status).toSorted()).toEqual([200, 409, 409, 409, 409]);
  });

  test('a new password ends every session, and the player hears of it without a link', async () => {
    const mailOutbox = await mkdtemp(join(outboxes, 'out-'));
    const server = await startServer({ mailOutbox });
    const { admin } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    await admin.call('POST', `/players/${pia.id}/email`, { email: 'pia@example.org' });
    const path = `/players/${pia.id}/password`;
    expect((await admin.call('POST', path, { password: 'short' })).body.error).toBe('weak-password');
    const password = ' a longer one ';
    const { body } = await admin.call('POST', path, { password });
    expect(body.player.activeSessions).toBe(0);
    expect((await server.call('GET', '/api/me', undefined, pia.token)).status).toBe(401);
    expect((await server.call('POST', '/api/auth/login', { username: 'Pia', password })).status).toBe(200);

    await server.services.errands.settle();
    const mails = mailsIn(mailOutbox);
    expect(mails).toHaveLength(1);
    expect(mails[0]).toContain('To: pia@example.org');
    expect(mails[0]).not.toContain('https://');

    expect((await admin.call('POST', `/players/${pia.id}/reset-link`)).status).toBe(204);
    await server.services.errands.settle();
    expect(readdirSync(mailOutbox)).toHaveLength(2);
    const kept = await server.services.database.db.selectFrom('audit').selectAll().execute();
    expect(JSON.stringify(kept)).not.toMatch(/longer one|reset=|argon/);
  });

  test('sessions end one by one or all together', async () => {
    const server = await startServer();
    const { admin } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const login = { username: 'Pia', password: 'correct horse' };
    const { token } = (await server.call('POST', '/api/auth/login', login)).body;
    await server.call('POST', '/api/auth/login', login);
    const path = `/players/${pia.id}/sessions`;
    const { sessions } = (await admin.call('GET', path)).body;
    expect(sessions).toHaveLength(3);
    expect(JSON.stringify(sessions)).not.toMatch(/hash/i);

    const revoke = async (body: object) => (await admin.call('POST', `${path}/revoke`, body)).body.revoked;
    expect(await revoke({ id: sessions[0].id })).toBe(1);
    expect(await revoke({ id: sessions[0].id })).toBe(0);
    expect(await revoke({})).toBe(2);
    expect((await server.call('GET', '/api/me', undefined, token)).status).toBe(401);
  });
});
