import { expect, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { hireOperators } from './testOperators';

const day = 86_400_000;

onBothDatabases((startServer) => {
  test('a ban shuts out at once, tells why, and ends when it is lifted', async () => {
    const server = await startServer();
    const { admin, superadmin, owner } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const ban = (body: object) => admin.call('POST', `/players/${pia.id}/bans`, body);
    const signIn = () =>
      server.call('POST', '/api/auth/login', { username: 'Pia', password: 'correct horse' });

    await ban({ kind: 'online', days: 7, reason: 'Slow play' });
    const { user } = (await server.call('GET', '/api/me', undefined, pia.token)).body;
    expect(user.ban).toMatchObject({ kind: 'online', reason: 'Slow play' });

    const { bans } = (await ban({ kind: 'full', days: null, reason: 'Cheating', note: 'See 12 March' })).body
      .player;
    expect(bans).toMatchObject([
      { kind: 'full', active: true, reason: 'Cheating', note: 'See 12 March', endsAt: null },
      { kind: 'online', active: true, endsAt: server.clock.now + 7 * day },
    ]);
    expect((await server.call('GET', '/api/me', undefined, pia.token)).status).toBe(401);
    expect((await signIn()).body.message).toContain('Cheating');

    const lifted = await admin.call('POST', `/bans/${bans[0].id}/lift`);
    expect(lifted.body.player).toMatchObject({ id: pia.id, bans: [{ active: false }, { active: true }] });
    expect((await signIn()).status).toBe(200);
    expect((await admin.call('POST', `/bans/${bans[0].id}/lift`)).status).toBe(409);
    expect((await admin.call('POST', '/bans/999/lift')).status).toBe(404);

    expect((await ban({ kind: 'full', days: 0 })).status).toBe(400);
    expect((await ban({ kind: 'full', reason: 'x'.repeat(201) })).body.error).toBe('invalid');
    expect((await admin.call('POST', `/players/${superadmin.id}/bans`, { kind: 'full' })).body.error).toBe(
      'rank',
    );
    expect((await owner.call('POST', `/players/${owner.id}/bans`, { kind: 'full' })).body.error).toBe(
      'conflict', // nobody could lift it
    );
  });

  test('a deleted account stays away until it is restored; an anonymized one for good', async () => {
    const server = await startServer();
    const { admin, superadmin, owner } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const outcome = async (by: typeof owner, change: string, id = pia.id) => {
      const { status, body } = await by.call('POST', `/players/${id}/${change}`, { reason: 'For "Piotr"' });
      return status === 200 ? 'done' : body.error;
    };
    const signIn = async () =>
      (await server.call('POST', '/api/auth/login', { username: 'Pia', password: 'correct horse' })).status;

    expect(await outcome(admin, 'delete')).toBe('forbidden');
    expect(await outcome(owner, 'delete', owner.id)).toBe('conflict');
    expect(await outcome(superadmin, 'delete')).toBe('done');
    expect(await outcome(superadmin, 'delete')).toBe('conflict');
    expect(await signIn()).toBe(403);
    expect(await outcome(superadmin, 'restore')).toBe('done');
    expect(await signIn()).toBe(200);

    await admin.call('POST', `/players/${pia.id}/username`, { username: 'Piotr' });
    const ban = { kind: 'online', reason: 'Rude, "piotr"', note: 'Also plays as "Piotr"' };
    await admin.call('POST', `/players/${pia.id}/bans`, ban);
    expect(await outcome(superadmin, 'anonymize')).toBe('forbidden');
    expect(await outcome(owner, 'anonymize', owner.id)).toBe('conflict');
    expect(await outcome(owner, 'anonymize')).toBe('done');
    expect(await outcome(superadmin, 'restore')).toBe('conflict');
    const address = { email: 'pia@example.org' }; // would belong to nobody, and be taken for good
    expect((await owner.call('POST', `/players/${pia.id}/email`, address)).body.error).toBe('conflict');
    const { db } = server.services.database;
    const log = await db.selectFrom('audit').selectAll().execute();
    expect(log).toHaveLength(5);
    const bans = await db.selectFrom('bans').selectAll().execute();
    expect(JSON.stringify([log, bans])).not.toMatch(/pi(a|otr)\\?"/i);

    const account = db.selectFrom('accounts').where('id', '=', pia.id).selectAll();
    const erased = await account.executeTakeFirst();
    const late = { pendingEmail: 'pia@example.org', country: 'GB' }; // by a request that was under way
    await db.updateTable('accounts').set(late).where('id', '=', pia.id).execute();
    await owner.call('POST', '/system/sweep');
    expect(await account.executeTakeFirst()).toEqual(erased);
  });
});
