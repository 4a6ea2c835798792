import type { FastifyInstance } from 'fastify';
import { isOnSale, lookById } from '#core/catalogue/currentCatalogue';
import { lookTypes } from '#core/catalogue/lookTypes';
import { isOfferedLook } from '#core/catalogue/offeredLooks';
import { ownsLook } from '#core/catalogue/ownsLook';
import { readEquipped, readUser } from '../accounts/readUser';
import { holdAccounts } from '../database/openDatabase';
import { Fields } from '../http/Fields';
import { badRequest, Refusal } from '../http/Refusal';
import type { Services } from '../services';
import { alreadyOwned, notOnSale } from './buy';
import { grantLooks } from './grantLooks';
import { ownedLooks } from './offers';

const longestId = 80;

/** What players do with looks besides buying them. */
export function lookRoutes(app: FastifyInstance, services: Services): void {
  const { database, sessions, world } = services;

  app.put('/api/me/looks', async (request) => {
    const { account } = await sessions.require(request);
    const wanted = readLooks(new Fields(request.body).record('equipped'));
    return database.transaction(async (tx) => {
      const [held] = await holdAccounts(tx, account.id);
      const owned = (await ownedLooks(tx, account.id)).map((look) => look.lookId);
      if (!Object.values(wanted).every((id) => ownsLook(id, owned))) {
        throw new Refusal(403, 'not-owned', 'You do not own that look.');
      }
      const equipped = JSON.stringify({ ...readEquipped(held), ...wanted });
      await tx.updateTable('accounts').set({ equipped }).where('id', '=', account.id).execute();
      return { user: await readUser(services, account.id, tx) };
    });
  });

  app.post('/api/me/looks/redeem', async (request) => {
    const { account } = await sessions.require(request);
    const look = lookById(new Fields(request.body).text('lookId', longestId));
    return database.transaction(async (tx) => {
      const [{ id, resets }] = await holdAccounts(tx, account.id);
      const now = world.now();
      const cost = look?.resetCost;
      if (!look || !cost || !isOfferedLook(look) || !isOnSale(look, now)) throw notOnSale();
      const gained = await grantLooks(tx, id, [look.id], { source: 'redeem', paid: 1, createdAt: now });
      if (gained.length === 0) throw alreadyOwned();
      if (resets < cost) throw new Refusal(409, 'resets-short', 'You need more level resets.');
      await tx
        .updateTable('accounts')
        .set({ resets: resets - cost })
        .where('id', '=', id)
        .execute();
      return { user: await readUser(services, id, tx) };
    });
  });
}

/** Look ids by their types. */
function readLooks(fields: Fields): Record<string, string> {
  const wanted = lookTypes
    .filter((type) => fields.has(type))
    .map((type) => [type, fields.text(type, longestId)]);
  if (wanted.length === 0) throw badRequest();
  if (!wanted.every(([type, id]) => lookById(id)?.type === type)) {
    throw new Refusal(400, 'unknown-look', 'There is no such look.');
  }
  return Object.fromEntries(wanted);
}
