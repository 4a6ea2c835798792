import type { FastifyInstance } from 'fastify';
import { readUser } from '../accounts/readUser';
import { holdAccounts } from '../database/openDatabase';
import { Fields } from '../http/Fields';
import type { Services } from '../services';
import { buy, type Wish } from './buy';
import { storeState } from './storeState';
import { openWallet } from './wallet';

const longestId = 80;
const highestPrice = 1_000_000;

export function storeRoutes(app: FastifyInstance, services: Services): void {
  const { database, sessions, world } = services;

  app.get('/api/store', async (request) => {
    const { account } = await sessions.require(request);
    const wallet = await database.db
      .selectFrom('wallets')
      .where('accountId', '=', account.id)
      .selectAll()
      .executeTakeFirst();
    if (wallet) return storeState(services, database.db, wallet);
    return database.transaction(async (tx) => {
      await holdAccounts(tx, account.id);
      return storeState(services, tx, await openWallet(tx, world, account.id));
    });
  });

  app.post('/api/store/buy', async (request) => {
    const { account } = await sessions.require(request);
    const fields = new Fields(request.body);
    const wish: Wish = fields.has('set')
      ? { set: fields.text('set', longestId) }
      : { lookId: fields.text('lookId', longestId) };
    const expectPrice = fields.has('expectPrice') ? fields.wholeNumber('expectPrice', 0, highestPrice) : null;
    return database.transaction(async (tx) => {
      const purchase = await buy(services, tx, account.id, wish, expectPrice);
      return {
        store: await storeState(services, tx, await openWallet(tx, world, account.id)),
        user: await readUser(services, account.id, tx),
        ...purchase,
      };
    });
  });
}
