import { expect, test } from 'vitest';
import { catalogueHash } from '#core/catalogue/catalogueHash';
import { getCatalogue } from '#core/catalogue/currentCatalogue';
import type { LedgerRow } from '#wire/admin/economy';
import { publishCatalogue, publishRelease } from '../store/publishCatalogue';
import { sweep } from '../sweep';
import { onBothDatabases } from '../testServer';
import { dayMs } from '../utcDay';
import { hireOperators } from './testOperators';

onBothDatabases((startServer) => {
  test('all Bolts add up, and each move is found by reason, player and day', async () => {
    const server = await startServer();
    const { admin, superadmin } = await hireOperators(server);
    const [anna, bela] = [await server.signUp('Anna'), await server.signUp('Bela')];
    const give = (id: string, delta: number) =>
      superadmin.call('POST', `/players/${id}/wallet/adjust`, { delta });
    await give(anna.id, 50);
    server.clock.now += dayMs;
    const { now } = server.clock;
    await give(bela.id, -30);

    expect((await admin.call('GET', '/economy')).status).toBe(403);
    const { supply, catalog } = (await superadmin.call('GET', '/economy')).body;
    expect(supply).toMatchObject({ total: 220, wallets: 2 });
    expect(supply.byReason30d).toEqual(
      expect.arrayContaining([
        { reason: 'welcome', delta: 200 },
        { reason: 'admin', delta: 20 },
      ]),
    );
    await sweep(server.services); // which counts the first day for good
    expect((await superadmin.call('GET', '/economy')).body.supply).toEqual(supply);
    expect(catalog).toMatchObject({ version: 1, items: getCatalogue().items.length });

    const deltas = async (query: string) =>
      (await superadmin.call('GET', `/ledger?${query}`)).body.items.map((move: LedgerRow) => move.delta);
    const cases: [query: string, found: number[]][] = [
      ['', [-30, 100, 50, 100]],
      ['reason=admin', [-30, 50]],
      ['user=anna&reason=admin', [50]],
      [`user=${bela.id}`, [-30, 100]],
      ['user=nobody', []],
      [`from=${now}`, [-30, 100]],
      [`to=${now}`, [50, 100]],
      [`from=${now + 1}`, []],
    ];
    for (const [query, found] of cases) expect(await deltas(query), query).toEqual(found);
  });

  test('what the operators brought back outlives a restart', async () => {
    const server = await startServer();
    const { database, world } = server.services;
    const older = { items: [], sets: {}, hash: 'older' };
    const version = await database.transaction((tx) => publishCatalogue(tx, world, older, 'restore'));
    await publishRelease(server.services); // as each start does
    const versions = await database.db.selectFrom('catalogueVersions').select('version').execute();
    expect(Math.max(...versions.map((made) => made.version))).toBe(version);
  });

  test('an older catalogue goes live again as a new version, and players get it', async () => {
    const server = await startServer();
    const { superadmin } = await hireOperators(server);
    const { database, published, world } = server.services;
    const { items, sets, hash } = getCatalogue();
    const fewer = items.slice(0, -1);
    const newer = { items: fewer, sets, hash: catalogueHash(fewer, sets) };
    await database.transaction((tx) => publishCatalogue(tx, world, newer, 'release'));
    const nothing = { items: [], sets: {}, hash: 'x' }; // as if from a release with other rules
    await database.transaction((tx) => publishCatalogue(tx, world, nothing, 'release'));
    await database.transaction((tx) => publishCatalogue(tx, world, newer, 'release'));
    await published.read();

    const restore = (version: number) => superadmin.call('POST', '/catalog/restore', { version });
    expect((await restore(4)).body.error).toBe('conflict');
    expect((await restore(3)).body.error).toBe('conflict');
    expect((await restore(9)).status).toBe(404);
    expect((await restore(1)).body).toEqual({ version: 5 });
    expect((await superadmin.call('GET', '/economy')).body.catalog).toEqual({
      version: 5,
      items: items.length,
      hash,
    });
    expect((await server.call('GET', '/api/catalog')).body).toMatchObject({ version: 5, hash });
    expect((await superadmin.call('GET', '/catalog/versions')).body).toMatchObject([
      { version: 5, source: 'restore', note: 'Version 1 again', count: items.length },
      { version: 4, source: 'release', count: items.length - 1 },
      { version: 3, count: 0 },
      { version: 2, count: items.length - 1 },
      { version: 1, hash },
    ]);
  });
});
