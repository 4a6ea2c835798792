import { expect, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { hireOperators } from './testOperators';

onBothDatabases((startServer) => {
  test('the directory finds, sorts and pages, and a page past the end is the last one', async () => {
    const server = await startServer();
    const { admin } = await hireOperators(server);
    const { db } = server.services.database;
    const [anna, bela, cleo] = [
      await server.signUp('Anna_1'),
      await server.signUp('Bela'),
      await server.signUp('Cleo'),
    ];
    const set = (id: string, values: object) =>
      db.updateTable('accounts').set(values).where('id', '=', id).execute();
    await set(anna.id, { email: 'anna@example.org', rating: 1500, xp: 250, country: 'RO', lastPlayedAt: 50 });
    await set(bela.id, { pendingEmail: '100%@example.org', deletedAt: 5, xp: 549 });
    await db
      .insertInto('wallets')
      .values([
        { accountId: cleo.id, bolts: 900, createdAt: 1 },
        { accountId: bela.id, bolts: 20, createdAt: 1 },
      ])
      .execute();
    await admin.call('POST', `/players/${cleo.id}/bans`, { kind: 'online', days: 1 });

    const names = async (cases: string) => {
      const query = cases.includes('sort=') ? cases : `${cases}&sort=username`;
      const { body } = await admin.call('GET', `/players?role=player&${query}`);
      return body.players.map(({ username }: { username: string }) => username).join(' ');
    };
    const cases: Record<string, string> = {
      'q=ANNA': 'Anna_1',
      'q=a_1': 'Anna_1', // not "a" and any character
      'q=100%25': 'Bela',
      [`q=${cleo.id.slice(0, 12)}`]: 'Cleo',
      'country=RO': 'Anna_1',
      'email=none': 'Cleo',
      'email=pending': 'Bela',
      'deleted=1': 'Bela',
      'banned=1': 'Cleo',
      'banned=0': 'Anna_1 Bela',
      'minLevel=2&maxLevel=2': 'Anna_1 Bela',
      'minLevel=51': '',
      'bolts=%3E20': 'Cleo',
      'bolts=nonsense&country=&deleted=7': 'Anna_1 Bela Cleo',
      'playedAfter=50': 'Anna_1',
      [`createdBefore=${server.clock.now}`]: '',
      'sort=bolts': 'Cleo Bela Anna_1',
      'sort=rating&deleted=0': 'Anna_1 Cleo',
    };
    const found = Object.fromEntries(
      await Promise.all(Object.keys(cases).map(async (query) => [query, await names(query)])),
    );
    expect(found).toEqual(cases);

    const { body } = await admin.call('GET', '/players?page=9');
    expect(body).toMatchObject({ page: 1, pageSize: 50, total: 6 });
    expect(body.players).toHaveLength(6);
  });

  test('the last pages by Bolts hold the players without a wallet', async () => {
    const server = await startServer();
    const { admin } = await hireOperators(server);
    const { db } = server.services.database;
    const ids = Array.from({ length: 120 }, (_, index) => `a${String(index).padStart(3, '0')}`);
    const account = (id: string) => ({ id, username: id, usernameKey: id, country: 'GB', createdAt: 1 });
    await db.insertInto('accounts').values(ids.map(account)).execute();
    const wallets = ids.slice(0, 70).map((accountId, bolts) => ({ accountId, bolts, createdAt: 1 }));
    await db.insertInto('wallets').values(wallets).execute();
    const pages = await Promise.all(
      [1, 2, 3].map((page) => admin.call('GET', `/players?role=player&sort=bolts&page=${page}`)),
    );
    const listed = pages.flatMap(({ body }) => body.players.map(({ id }: { id: string }) => id));
    expect(listed).toEqual([...ids.slice(0, 70).toReversed(), ...ids.slice(70).toReversed()]);

    // A few rich players are looked for in another way than many.
    const richer = async (bolts: number) => (await admin.call('GET', `/players?bolts=%3E${bolts}`)).body;
    expect(await richer(64)).toMatchObject({ total: 5, players: { length: 5 } });
    expect(await richer(9)).toMatchObject({ total: 60, players: { length: 50 } });
  });

  test('a spreadsheet runs nothing from an export, and each export is told of', async () => {
    const server = await startServer();
    const { admin } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const { db } = server.services.database;
    const email = '=hyperlink("http://a","b");=1+1@a.bc';
    await db.updateTable('accounts').set({ email }).where('id', '=', pia.id).execute();
    const { payload, headers } = await server.app.inject({
      url: '/api/admin/players?q=pia&sort=newest&format=csv',
      headers: { authorization: `Bearer ${admin.token}` },
    });
    expect(headers['content-type']).toContain('text/csv');
    const [head, row, ...more] = payload.split('\r\n');
    expect(head).toContain('"id","username"');
    expect(row).toContain(`"'=hyperlink(""http://a"",""b"");'=1+1@a.bc"`);
    expect(more).toEqual([]);
    const [entry] = await db.selectFrom('audit').select(['action', 'after']).execute();
    expect(entry).toEqual({
      action: 'user.csv',
      after: '{"filter":{"sort":"newest"},"rows":1}',
    });
  });

  test('an export of an account has all about it but what opens it', async () => {
    const server = await startServer();
    const { admin, superadmin } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    await admin.call('POST', `/players/${pia.id}/notes`, { text: 'Nice to everybody.' });
    const friendly = (id: string, a: string, b: string) =>
      ({ id, mode: 'friend', a, b, createdAt: 1 }) as const;
    const matches = [
      friendly('invited', pia.id, admin.id),
      friendly('was invited', admin.id, pia.id),
      friendly('of others', admin.id, superadmin.id),
    ];
    await server.services.database.db.insertInto('matches').values(matches).execute();
    expect((await admin.call('GET', `/players/${pia.id}/export`)).status).toBe(403);
    const { body } = await superadmin.call('GET', `/players/${pia.id}/export`);
    expect(body).toMatchObject({
      account: { username: 'Pia' },
      sessions: [{}],
      notes: [{ text: 'Nice to everybody.' }],
      matches: [{ id: 'invited' }, { id: 'was invited' }],
    });
    expect(JSON.stringify(body)).not.toMatch(/hash|token/i);
  });

  test('operators rename, switch and note; notes also above their own rank', async () => {
    const server = await startServer();
    const { admin, superadmin, owner } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const path = `/players/${pia.id}`;
    await admin.call('POST', `${path}/must-rename`, { on: true });
    expect((await admin.call('POST', `${path}/username`, { username: 'ADAM' })).body.error).toBe(
      'username-taken',
    );
    expect((await admin.call('POST', `${path}/username`, { username: 'x' })).body.error).toBe(
      'invalid-username',
    );
    const { body } = await admin.call('POST', `${path}/username`, { username: 'PIA' });
    expect(body.player).toMatchObject({ username: 'PIA', mustRename: false, renames: 0 });
    await admin.call('PUT', `${path}/leaderboard`, { hidden: true });
    const { user } = (await server.call('GET', '/api/me', undefined, pia.token)).body;
    expect(user).toMatchObject({ username: 'PIA', nextRenameAt: null });

    const noted = await admin.call('POST', `/players/${owner.id}/notes`, { text: ' Said hello. ' });
    expect(noted.body.player.notes).toMatchObject([{ text: 'Said hello.', adminName: 'Adam' }]);
    expect((await admin.call('PUT', `/players/${superadmin.id}/stats`, { on: true })).body.error).toBe(
      'rank',
    );
    const log = await server.services.database.db.selectFrom('audit').select(['action', 'after']).execute();
    expect(log).toEqual([
      { action: 'user.must-rename', after: '{"mustRename":true}' },
      { action: 'user.rename', after: '{"username":"PIA"}' },
      { action: 'user.leaderboard', after: '{"leaderboardHidden":true}' },
      { action: 'user.note', after: null }, // what it says is nobody else's
    ]);
  });

  test('superadmins make admins, but no superadmins and none of the deleted', async () => {
    const server = await startServer();
    const { superadmin, owner, admin } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const role = async (by: typeof owner, id: string, wanted: string) => {
      const { status, body } = await by.call('POST', `/players/${id}/role`, { role: wanted });
      return status === 200 ? body.player.role : body.error;
    };
    expect(await role(admin, pia.id, 'admin')).toBe('forbidden');
    expect(await role(superadmin, pia.id, 'superadmin')).toBe('bad-request');
    expect(await role(superadmin, pia.id, 'admin')).toBe('admin');
    expect(await role(owner, superadmin.id, 'player')).toBe('conflict');
    await superadmin.call('POST', `/players/${pia.id}/delete`);
    expect(await role(superadmin, pia.id, 'player')).toBe('conflict');
  });
});
