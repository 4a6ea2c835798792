/**
 * What a player can buy right now, and for how much. The Store shows it and purchases hold to it.
 *
 * The deal of the day is one look that the player lacked when the day began; it stays the same until midnight, bought
 * or not.
 */

import { createHash } from 'node:crypto';
import { getCatalogue, isOnSale, looksOfSet } from '#core/catalogue/currentCatalogue';
import { isOfferedLook } from '#core/catalogue/offeredLooks';
import type { StoreState } from '#wire/store';
import type { Queries } from '../database/openDatabase';
import { dayMs, utcDay } from '../utcDay';

const dealShare = 0.7; // of the full price
const setShare = 0.8;

export type Offers = Pick<StoreState, 'prices' | 'sets' | 'deal'>;

interface OwnedLook {
  lookId: string;
  createdAt: number;
}

export function ownedLooks(db: Queries, accountId: string): Promise<OwnedLook[]> {
  return db
    .selectFrom('ownedLooks')
    .where('accountId', '=', accountId)
    .select(['lookId', 'createdAt'])
    .execute();
}

export function offersFor(accountId: string, owned: readonly OwnedLook[], now: number): Offers {
  const { items, sets } = getCatalogue();
  const prices = new Map<string, number>();
  for (const look of items) {
    if (look.price !== null && isOnSale(look, now) && isOfferedLook(look)) prices.set(look.id, look.price);
  }
  const ownedIds = new Set(owned.map((look) => look.lookId));

  const setOffers: Offers['sets'] = {};
  for (const [id, { name }] of Object.entries(sets)) {
    const missing = looksOfSet(id).filter((look) => prices.has(look.id) && !ownedIds.has(look.id));
    if (missing.length < 2) continue;
    const fullPrice = missing.reduce((sum, look) => sum + (look.price ?? 0), 0);
    const price = Math.round(fullPrice * setShare);
    setOffers[id] = { name, fullPrice, price, missing: missing.map((look) => look.id) };
  }
  return {
    prices: Object.fromEntries(prices),
    sets: setOffers,
    deal: dealOfDay(accountId, owned, prices, now),
  };
}

function dealOfDay(
  accountId: string,
  owned: readonly OwnedLook[],
  prices: ReadonlyMap<string, number>,
  now: number,
): Offers['deal'] {
  const today = utcDay(now);
  const ownedBefore = new Set(
    owned.filter((look) => look.createdAt < today * dayMs).map((look) => look.lookId),
  );
  const choices = [...prices].filter(([lookId]) => !ownedBefore.has(lookId));
  if (choices.length === 0) return null;
  const lot = createHash('sha256').update(`${today} ${accountId}`).digest().readUInt32BE();
  const [lookId, fullPrice] = choices[lot % choices.length];
  return { lookId, fullPrice, price: Math.round(fullPrice * dealShare), endsAt: (today + 1) * dayMs };
}
