import { gunzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { catalogueHash } from '#core/catalogue/catalogueHash';
import { getCatalogue, installCatalogue, lookById } from '#core/catalogue/currentCatalogue';
import { isRetiredLook } from '#core/catalogue/offeredLooks';
import { parseStoreState } from '#wire/store';
import { onBothDatabases } from '../testServer';
import { dayMs } from '../utcDay';
import { publishCatalogue, publishRelease } from './publishCatalogue';
import { moveBolts } from './wallet';

const anyPicture = (catalogue: unknown): string =>
  /[0-9a-f]{64}\.webp/.exec(JSON.stringify(catalogue))?.[0] ?? '';

onBothDatabases((startServer) => {
  async function shopper(bolts = 0) {
    const server = await startServer();
    const { id, token } = await server.signUp('Anna');
    const { database, world } = server.services;
    if (bolts > 0) await database.transaction((tx) => moveBolts(tx, world, id, bolts, 'admin'));
    const store = async () => {
      const state = parseStoreState((await server.call('GET', '/api/store', undefined, token)).body);
      if (!state) throw new Error('The game could not read the store.');
      return state;
    };
    const buy = (wish: object) => server.call('POST', '/api/store/buy', wish, token);
    return { server, id, token, store, buy };
  }

  test('a wallet opens with 100 Bolts, and nothing retired is sold', async () => {
    const { server, store, token } = await shopper();
    const opened = await Promise.all([store(), store(), store()]);
    expect(opened.map((state) => state.bolts)).toEqual([100, 100, 100]);
    const state = await store();
    const { body } = await server.call('GET', '/api/store', undefined, token);
    expect(body).toEqual(state); // the game reads all that is sent
    const offered = [
      ...Object.keys(state.prices),
      ...Object.values(state.sets).flatMap((set) => set.missing),
    ];
    expect(offered.filter((id) => isRetiredLook(id) || !lookById(id)?.onSale)).toEqual([]);
    expect(state.sets.tornado).toEqual({
      name: 'Tornado',
      fullPrice: 700,
      price: 560,
      missing: ['ball-tornado', 'table-tornado', 'paddle-tornado'],
    });
  });

  test('many purchases at once spend no Bolt twice', async () => {
    const { buy, store } = await shopper(250); // on top of 100
    const { deal, prices } = await store();
    const cheap = Object.keys(prices).filter((id) => prices[id] === 100 && id !== deal?.lookId);
    const replies = await Promise.all(
      [...cheap, ...cheap].map((lookId) => buy({ lookId, expectPrice: 100 })),
    );
    const bought = replies.flatMap((reply) => reply.body.bought ?? []);
    expect(bought).toHaveLength(3);
    expect(new Set(bought).size).toBe(3);
    expect(await store()).toMatchObject({ bolts: 50 });
  });

  test('the player pays what was agreed, or nothing', async () => {
    const { buy, store } = await shopper(1000);
    const { deal, sets } = await store();
    const refusals: [wish: object, status: number, error: string][] = [
      [{ lookId: 'paddle-mint', expectPrice: 1 }, 409, 'price-changed'],
      [{ lookId: 'trail-flames' }, 409, 'not-on-sale'],
      [{ lookId: 'paddle-tour-rio' }, 409, 'not-on-sale'],
      [{ lookId: 'paddle-classic' }, 409, 'not-on-sale'],
      [{ lookId: 'paddle-phoenix' }, 409, 'bolts-short'],
      [{ set: 'toString' }, 409, 'not-on-sale'],
      [{ lookId: 5 }, 400, 'bad-request'],
    ];
    for (const [wish, status, error] of refusals) {
      const reply = await buy(wish);
      expect([reply.status, reply.body.error], JSON.stringify(wish)).toEqual([status, error]);
    }
    const { body } = await buy({ set: 'tornado', expectPrice: sets.tornado.price });
    expect(body).toMatchObject({ spent: 560, store: { bolts: 540 } });
    expect(body.user.looks.owned.toSorted()).toEqual(body.bought.toSorted());
    expect(parseStoreState(body.store)?.sets.tornado).toBeUndefined();
    expect((await buy({ lookId: 'ball-tornado' })).body.error).toBe('owned');
    expect((await store()).deal).toEqual(deal); // the same all day
  });

  test('the deal of the day costs less, and changes with the day', async () => {
    const { buy, server, store } = await shopper(5000);
    const deals = new Set<string>();
    for (let day = 0; day < 5; day++) {
      const { deal, prices } = await store();
      if (!deal) throw new Error('There is no deal.');
      deals.add(deal.lookId);
      expect(deal.price).toBeLessThan(prices[deal.lookId]);
      if (day === 0) {
        const { body } = await buy({ lookId: deal.lookId });
        expect(body).toMatchObject({ spent: deal.price, store: { deal } }); // the next one comes at midnight
      }
      server.clock.now += dayMs;
    }
    expect(deals.size).toBeGreaterThan(1);
  });

  test('players wear what they own, and level resets buy mythic looks', async () => {
    const { id, server, token } = await shopper();
    const wear = (equipped: object) => server.call('PUT', '/api/me/looks', { equipped }, token);
    const redeem = (lookId: string) => server.call('POST', '/api/me/looks/redeem', { lookId }, token);
    expect((await redeem('ball-supernova')).body.error).toBe('resets-short');
    await server.services.database.db
      .updateTable('accounts')
      .set({ resets: 1 })
      .where('id', '=', id)
      .execute();
    expect((await wear({ ball: 'ball-supernova' })).body.error).toBe('not-owned');
    expect((await redeem('ball-supernova')).body.user).toMatchObject({ resets: 0 });
    expect((await redeem('ball-supernova')).body.error).toBe('owned');
    expect((await redeem('paddle-mint')).body.error).toBe('not-on-sale');

    await wear({ paddle: 'paddle-classic' });
    const { body } = await wear({ ball: 'ball-supernova' });
    expect(body.user.looks.equipped).toEqual({ paddle: 'paddle-classic', ball: 'ball-supernova' });
    expect((await wear({ paddle: 'ball-supernova' })).body.error).toBe('unknown-look');
  });

  test('games take the catalogue, and are told when it is still the same', async () => {
    const { server, store } = await shopper();
    const { body, headers } = await server.call('GET', '/api/catalog');
    expect(() => installCatalogue(body)).not.toThrow();
    expect((await store()).catalogHash).toBe(body.hash);
    const again = await server.app.inject({
      url: '/api/catalog',
      headers: { 'if-none-match': String(headers.etag) },
    });
    expect([again.statusCode, again.body]).toEqual([304, '']);

    const picture = await server.app.inject(`/api/catalog/files/${anyPicture(body)}`);
    expect(picture.headers).toMatchObject({
      'content-type': 'image/webp',
      'access-control-allow-origin': '*',
    });
    for (const name of ['index.json', '..%2Fwallet.ts', `${'0'.repeat(64)}.webp`]) {
      const missing = await server.call('GET', `/api/catalog/files/${name}`);
      expect([missing.status, missing.body.error]).toEqual([404, 'not-found']);
    }

    await publishRelease(server.services);
    expect(getCatalogue().version).toBe(1); // nothing new, no new version
  });

  test('a catalogue that is brought back reaches players of every process, packed for those who can unpack it', async () => {
    const { server, store } = await shopper();
    const { database, published, world } = server.services;
    const { hash: newest, items, sets } = getCatalogue();
    const older = { items: items.slice(0, -1), sets };
    const hash = catalogueHash(older.items, sets);
    expect(hash).not.toBe(newest);
    const restored = database.transaction((tx) => publishCatalogue(tx, world, { ...older, hash }, 'restore'));
    expect(await restored).toBe(2);
    await published.read(); // as each process does every few seconds
    expect((await store()).catalogHash).toBe(hash);
    const { body, headers } = await server.call('GET', '/api/catalog');
    expect([body.version, body.hash, headers.etag]).toEqual([2, hash, `"${hash}"`]);
    const packed = await server.app.inject({
      url: '/api/catalog',
      headers: { 'accept-encoding': 'gzip, br' },
    });
    expect(packed.headers['content-encoding']).toBe('gzip');
    expect(JSON.parse(gunzipSync(packed.rawPayload).toString())).toEqual(body);
  });
});
