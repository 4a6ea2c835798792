import { expect, test } from 'vitest';
import { moveBolts, openWallet } from '../store/wallet';
import { onBothDatabases, type TestServer } from '../testServer';
import { Desk } from './Desk';

/** A change of a wallet, as plain as it can be. */
function routeFor({ app, services }: TestServer): void {
  new Desk(app, services, { areRivals: () => false }).change(
    'POST',
    '/players/:id/pocket',
    { need: 'superadmin', reason: 'required', once: true },
    async ({ tx, player, fields }) => {
      const { bolts: before } = await openWallet(tx, services.world, player.id);
      const delta = fields.wholeNumber('delta', -1000, 1000);
      const bolts = await moveBolts(tx, services.world, player.id, delta, 'admin');
      return {
        answer: { bolts },
        log: { action: 'wallet.adjust', target: player.id, before: { bolts: before }, after: { bolts } },
      };
    },
  );
}

async function staffed(server: TestServer) {
  const { db } = server.services.database;
  const sign = async (name: string, role: 'player' | 'admin' | 'superadmin', isOwner: 0 | 1 = 0) => {
    const player = await server.signUp(name);
    await db.updateTable('accounts').set({ role, isOwner }).where('id', '=', player.id).execute();
    return player;
  };
  const people = {
    owner: await sign('Olga', 'superadmin', 1),
    superadmin: await sign('Samir', 'superadmin'),
    admin: await sign('Adam', 'admin'),
    player: await sign('Pia', 'player'),
  };
  let sent = 0;
  const change = (by: keyof typeof people | null, on: string, body: object = {}) =>
    server.call(
      'POST',
      `/api/admin/players/${on}/pocket`,
      { opId: `op-${++sent}`, delta: 1, reason: 'Cup', ...body },
      by ? people[by].token : undefined,
    );
  return { db, people, change };
}

onBothDatabases((startServer) => {
  test('one change happens once, however often and however closely it is sent', async () => {
    const server = await startServer();
    routeFor(server);
    const { db, people, change } = await staffed(server);
    const { id } = people.player;
    const sent = { opId: 'a', delta: 100 };
    const replies = await Promise.all(Array.from({ length: 12 }, () => change('superadmin', id, sent)));
    for (const { status, body } of replies)
      expect([status, body.bolts, body.player.bolts]).toEqual([200, 200, 200]);
    expect((await change('superadmin', id, { ...sent, reason: 'in other words' })).body.bolts).toBe(200);
    expect((await change('superadmin', id, { ...sent, delta: 101 })).status).toBe(409);
    expect((await change('owner', id, sent)).body.bolts).toBe(300); // an operation is its operator's own

    const kept = await db
      .selectFrom('audit')
      .select(['adminId', 'targetType', 'before', 'after', 'reason'])
      .execute();
    expect(kept).toHaveLength(2);
    expect(kept[0]).toEqual({
      adminId: people.superadmin.id,
      targetType: 'wallet',
      before: '{"bolts":100}',
      after: '{"bolts":200}',
      reason: 'Cup',
    });
  });

  test('operators change accounts below their own, and only with a reason', async () => {
    const server = await startServer();
    routeFor(server);
    const { people, change } = await staffed(server);
    const { owner, superadmin, admin, player } = people;
    const outcome = async (...sent: Parameters<typeof change>) => {
      const { status, body } = await change(...sent);
      return status === 200 ? 'done' : body.error;
    };
    expect([
      await outcome(null, player.id),
      await outcome('player', player.id),
      await outcome('admin', player.id),
      await outcome('superadmin', 'nobody'),
      await outcome('superadmin', owner.id),
      await outcome('superadmin', superadmin.id),
      await outcome('superadmin', admin.id),
      await outcome('owner', owner.id),
      await outcome('superadmin', player.id, { reason: ' ' }),
      await outcome('superadmin', player.id, { opId: undefined }),
    ]).toEqual([
      'signed-out',
      'forbidden',
      'forbidden',
      'not-found',
      'rank',
      'rank',
      'done',
      'done',
      'invalid',
      'bad-request',
    ]);
  });

  test('what is nested too deep is refused, and so is more in a day than the disk can take', async () => {
    const server = await startServer();
    const { superadmin } = (await staffed(server)).people;
    const send = async (patch: string) => {
      const headers = { authorization: `Bearer ${superadmin.token}`, 'content-type': 'application/json' };
      const request = {
        method: 'PUT',
        url: '/api/admin/config',
        headers,
        payload: `{"patch":${patch}}`,
      } as const;
      return (await server.app.inject(request)).statusCode;
    };
    expect(await send('['.repeat(20_000) + ']'.repeat(20_000))).toBe(400);
    const large = `"${'x'.repeat(500_000)}"`;
    for (let sent = 0; sent < 40; sent += 1) expect(await send(large)).toBe(400);
    expect(await send(large)).toBe(429);
  });

  test('writes that cross wait for each other, and who was demoted meanwhile changes nothing', async () => {
    const server = await startServer();
    routeFor(server);
    const { db, people, change } = await staffed(server);
    const crossed = await Promise.all(
      Array.from({ length: 20 }, (_, i) =>
        i % 2 ? change('owner', people.superadmin.id) : change('superadmin', people.admin.id),
      ),
    );
    expect(new Set(crossed.map(({ status }) => status))).toEqual(new Set([200]));

    const { transaction } = server.services.database;
    server.services.database.transaction = async (work) => {
      await db
        .updateTable('accounts')
        .set({ role: 'player' })
        .where('id', '=', people.superadmin.id)
        .execute();
      return transaction(work);
    };
    expect((await change('superadmin', people.player.id)).body.error).toBe('forbidden');
  });
});
