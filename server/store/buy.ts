import { emailStanding } from '../accounts/readUser';
import { holdAccounts, type Queries } from '../database/openDatabase';
import { Refusal } from '../http/Refusal';
import { sendsMail } from '../mail/sendsMail';
import type { Services } from '../services';
import { type Offers, offersFor, ownedLooks } from './offers';
import { moveBolts } from './wallet';

export type Wish = { lookId: string } | { set: string };

export const alreadyOwned = () => new Refusal(409, 'owned', 'You own that already.');
export const notOnSale = () => new Refusal(409, 'not-on-sale', 'That is not in the Store right now.');

interface Purchase {
  bought: string[]; // look ids
  spent: number;
}

/** Buys at the price that the player agreed to, or not at all. */
export async function buy(
  { settings, world }: Services,
  tx: Queries,
  accountId: string,
  wish: Wish,
  expectPrice: number | null,
): Promise<Purchase> {
  const [account] = await holdAccounts(tx, accountId);
  if (emailStanding(account, sendsMail(settings)).emailLocked) {
    throw new Refusal(403, 'email-locked', 'Confirm your email to buy in the Store.');
  }
  const now = world.now();
  const owned = await ownedLooks(tx, accountId);
  const offers = offersFor(accountId, owned, now);
  const ownedIds = new Set(owned.map((look) => look.lookId));
  const { bought, spent } =
    'set' in wish ? setPurchase(wish.set, offers) : lookPurchase(wish.lookId, offers, ownedIds);
  if (expectPrice !== null && expectPrice !== spent) {
    throw new Refusal(409, 'price-changed', 'The price has changed. Look again.');
  }

  const [reason, ref] = 'set' in wish ? (['set', wish.set] as const) : (['buy', wish.lookId] as const);
  const balance = await moveBolts(tx, world, accountId, -spent, reason, ref);
  if (balance === null) throw new Refusal(409, 'bolts-short', 'You do not have enough Bolts.');
  const source = reason === 'set' ? 'set' : 'store';
  await tx
    .insertInto('ownedLooks')
    .values(bought.map((lookId) => ({ accountId, lookId, source, paid: 1 as const, createdAt: now })))
    .execute();
  return { bought, spent };
}

function lookPurchase(lookId: string, { prices, deal }: Offers, owned: ReadonlySet<string>): Purchase {
  if (owned.has(lookId)) throw alreadyOwned();
  if (!Object.hasOwn(prices, lookId)) throw notOnSale();
  return { bought: [lookId], spent: deal?.lookId === lookId ? deal.price : prices[lookId] };
}

function setPurchase(set: string, { sets }: Offers): Purchase {
  if (!Object.hasOwn(sets, set)) throw notOnSale();
  return { bought: sets[set].missing, spent: sets[set].price };
}
