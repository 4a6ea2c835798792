import { expect, test } from 'vitest';
import { getCatalogue } from '#core/catalogue/currentCatalogue';
import { defaultLookIds } from '#core/catalogue/lookTypes';
import { onBothDatabases } from '../testServer';
import { hireOperators } from './testOperators';

onBothDatabases((startServer) => {
  test('granted looks can be taken back, bought and redeemed ones never', async () => {
    const server = await startServer();
    const { admin, superadmin } = await hireOperators(server);
    const { db } = server.services.database;
    const pia = await server.signUp('Pia');
    const path = `/players/${pia.id}/looks`;
    const change = async (what: string, lookIds: unknown) => {
      const { status, body } = await superadmin.call('POST', `${path}/${what}`, { lookIds });
      return status === 200 ? body.player.looksOwned : body.error;
    };
    const bought = {
      accountId: pia.id,
      lookId: 'ball-gone',
      source: 'store',
      paid: 1,
      createdAt: 1,
    } as const;
    await db.insertInto('ownedLooks').values(bought).execute();

    expect((await admin.call('POST', `${path}/grant`, { lookIds: ['ball-tornado'] })).status).toBe(403);
    expect(await change('grant', ['ball-tornado', 'ball-classic'])).toBe(2);
    expect(await change('grant', ['ball-tornado', 'no-such'])).toBe('unknown-look');
    await server.call('PUT', '/api/me/looks', { equipped: { ball: 'ball-tornado' } }, pia.token);

    const { body } = await admin.call('GET', path);
    expect(body.equipped).toEqual({ ...defaultLookIds, ball: 'ball-tornado' });
    expect(body.owned).toMatchObject([
      { lookId: 'ball-gone', name: 'ball-gone', type: null, source: 'store', paid: true },
      { lookId: 'ball-tornado', type: 'ball', source: 'grant', paid: false },
    ]);

    await db.updateTable('accounts').set({ resets: 1 }).where('id', '=', pia.id).execute();
    await server.call('POST', '/api/me/looks/redeem', { lookId: 'ball-supernova' }, pia.token);
    await server.call('POST', '/api/store/buy', { lookId: 'paddle-mint' }, pia.token);
    for (const paid of ['ball-gone', 'ball-supernova', 'paddle-mint']) {
      expect(await change('revoke', ['ball-tornado', paid]), paid).toBe('conflict');
    }
    expect(await change('revoke', ['ball-tornado'])).toBe(3);
    expect((await admin.call('GET', path)).body.equipped.ball).toBe('ball-classic');
    const looks = getCatalogue().items.filter(({ id }) => !Object.values(defaultLookIds).includes(id));
    expect(await change('grant', 'all')).toBe(looks.length + 1);
  });

  test('a gift arrives once, and its message can be taken out of the inbox until it is read', async () => {
    const server = await startServer();
    const { admin, superadmin } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const path = `/players/${pia.id}/messages`;
    const gift = {
      kind: 'gift',
      title: 'Sorry',
      body: 'For the trouble.',
      bolts: 50,
      lookIds: ['ball-tornado'],
    };
    expect((await admin.call('POST', path, gift)).body.error).toBe('forbidden');
    expect((await superadmin.call('POST', path, { ...gift, kind: 'notice' })).status).toBe(400);
    expect((await superadmin.call('POST', path, { ...gift, lookIds: ['none'] })).body.error).toBe(
      'unknown-look',
    );
    for (const reason of ['Outage', 'The outage']) {
      const { body } = await superadmin.call('POST', path, { ...gift, opId: 'same', reason });
      expect(body.player).toMatchObject({ bolts: 150, looksOwned: 1, unreadMessages: 1 });
    }
    await admin.call('POST', path, { kind: 'warning', title: 'Fair play', body: 'Please.' });

    const { messages } = (await admin.call('GET', path)).body;
    expect(messages).toMatchObject([
      { kind: 'warning', adminName: 'Adam', seenAt: null },
      { kind: 'gift', adminName: 'Samir', bolts: 50, looks: ['ball-tornado'] },
    ]);
    await server.call('POST', `/api/me/messages/${messages[0].id}/seen`, undefined, pia.token);
    const remove = (id: number) => superadmin.call('DELETE', `/messages/${id}`);
    expect((await remove(messages[0].id)).status).toBe(409);
    expect((await remove(messages[1].id)).status).toBe(204);
    expect((await remove(messages[1].id)).status).toBe(404);
    expect((await server.call('GET', '/api/store', undefined, pia.token)).body.bolts).toBe(150);
    const log = await server.services.database.db.selectFrom('audit').selectAll().execute();
    expect(JSON.stringify(log)).not.toMatch(/trouble|Sorry/);
  });
});
