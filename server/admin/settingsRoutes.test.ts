import { expect, test } from 'vitest';
import { defaultGameConfig } from '#wire/gameSettings';
import { onBothDatabases, type TestServer } from '../testServer';

async function withOperator(server: TestServer) {
  const { id, token } = await server.signUp('Samir');
  const { db } = server.services.database;
  await db.updateTable('accounts').set({ role: 'superadmin' }).where('id', '=', id).execute();
  const ask = (method: 'GET' | 'POST' | 'PUT', path: string, body?: object) =>
    server.call(method, `/api/admin/config${path}`, body, token);
  const save = (patch: object, note: string | null = null) => ask('PUT', '', { patch, note });
  return { id, db, ask, save };
}

onBothDatabases((startServer) => {
  test('what two operators change at once adds up, and players meet it', async () => {
    const server = await startServer();
    const { id, ask, save } = await withOperator(server);
    const replies = await Promise.all([
      save({ disabled: { guests: true } }, 'Too many bots'),
      save({ disabled: { ranked: true } }),
      save({ xp: { onlineWin: 120 }, maintenance: { message: 'Back soon.' } }),
    ]);
    expect(replies.map(({ status }) => status)).toEqual([200, 200, 200]);

    const expected = {
      ...defaultGameConfig,
      disabled: { ...defaultGameConfig.disabled, guests: true, ranked: true },
      maintenance: { ...defaultGameConfig.maintenance, message: 'Back soon.' },
      xp: { ...defaultGameConfig.xp, onlineWin: 120 },
    };
    const { config, versions } = (await ask('GET', '')).body;
    expect(config).toEqual(expected);
    expect(versions.map(({ version }: { version: number }) => version)).toEqual([4, 3, 2, 1]);
    const { now } = server.clock;
    expect(versions).toContainEqual({
      version: expect.any(Number),
      ts: now,
      adminId: id,
      adminName: 'Samir',
      note: 'Too many bots',
    });
    expect(versions.at(-1)).toEqual({ version: 1, ts: now, adminId: null, adminName: null, note: null });

    await server.services.errands.settle();
    expect((await server.call('GET', '/api/config')).body.disabled).toEqual(expected.disabled);
  });

  test('an older version comes back whole, kill switches included', async () => {
    const server = await startServer();
    const { ask, save } = await withOperator(server);
    await save({ disabled: { signUps: true }, bannedWords: ['rude'] });
    expect((await ask('POST', '/restore/1')).body).toEqual({ config: defaultGameConfig });
    expect((await ask('GET', '/versions/2')).body.config.bannedWords).toEqual(['rude']);
    expect((await ask('GET', '')).body.versions[0]).toMatchObject({ version: 3, note: 'Restored v1' });
    await server.services.errands.settle();
    expect((await server.call('GET', '/api/config')).body.disabled.signUps).toBe(false);
    for (const version of ['9', 'x', '99999999999999']) {
      expect((await ask('POST', `/restore/${version}`)).status).toBe(404);
    }
  });

  test('what breaks the rules is refused with its reason, and leaves no version', async () => {
    const server = await startServer();
    const { ask, save, db } = await withOperator(server);
    await save({ maintenance: { startsAt: 2000 } });
    const refused = await save({ maintenance: { endsAt: 1000 } }); // wrong only on top of the other
    expect([refused.status, refused.body.message]).toEqual([400, 'Maintenance must end after it starts.']);
    expect((await save({ xp: { newRule: 1 } })).status).toBe(400);
    expect((await ask('PUT', '', {})).status).toBe(400);
    expect((await ask('GET', '')).body.versions).toHaveLength(2);
    expect(await db.selectFrom('audit').select('action').execute()).toHaveLength(1);
  });

  test('a kill switch works although something else in the settings is out of bounds', async () => {
    const server = await startServer();
    const { save } = await withOperator(server);
    await server.changeSettings({ xp: { minHits: 5000 } });
    expect((await save({ disabled: { ranked: true } })).status).toBe(200);
    expect((await save({ xp: { minHits: 5000, onlineWin: -1 } })).status).toBe(400);
  });

  test('the audit log tells what changed and why, and of the banned words which ones', async () => {
    const server = await startServer();
    const { db, save } = await withOperator(server);
    await save({ bannedWords: ['bad', 'rude'] });
    await save({ bannedWords: ['rude', 'vile'], xp: { minHits: 5, onlineWin: 100 } }, 'New insults');
    const entries = await db
      .selectFrom('audit')
      .select(['before', 'after', 'reason'])
      .orderBy('id', 'desc')
      .execute();
    expect(entries.map(({ reason }) => reason)).toEqual(['New insults', null]);
    expect(JSON.parse(entries[0].before ?? '')).toEqual({ xp: { minHits: 10 }, bannedWords: ['bad'] });
    expect(JSON.parse(entries[0].after ?? '')).toEqual({ xp: { minHits: 5 }, bannedWords: ['vile'] });
  });
});
