/** What a look is to a player: worn, owned, for sale or out of reach. */

import { isOnSale } from '#core/catalogue/currentCatalogue';
import type { LookItem, LookSet } from '#core/catalogue/lookTypes';
import { isOfferedLook } from '#core/catalogue/offeredLooks';
import { ownsLook } from '#core/catalogue/ownsLook';
import { tourCities } from '#core/tour/tourProgression';
import type { StoreState } from '#wire/store';

export interface Shopper {
  readonly owned: readonly string[];
  readonly equipped: Readonly<LookSet>;
  readonly resets: number;
  readonly store: StoreState | null; // null while it is closed
  readonly now: number; // ms since the epoch
}

/** Some mythic looks can also be had for level resets. */
export interface Redemption {
  readonly cost: number;
  readonly canRedeem: boolean;
}

export type LookStatus =
  | { readonly kind: 'equipped' }
  | { readonly kind: 'owned' }
  | { readonly kind: 'unavailable' }
  | { readonly kind: 'locked'; readonly redemption: Redemption | null } // on sale, at a price not known yet
  | {
      readonly kind: 'buy';
      readonly price: number;
      readonly fullPrice: number | null; // of the deal of the day
      readonly short: number; // Bolts that the player lacks
      readonly redemption: Redemption | null;
    };

const tourRewards: ReadonlySet<string> = new Set(tourCities.flatMap((city) => city.rewards));

export function lookStoreStatus(look: LookItem, shopper: Shopper): LookStatus {
  const { owned, equipped, resets, store, now } = shopper;
  if (equipped[look.type] === look.id) return { kind: 'equipped' };
  if (ownsLook(look.id, owned)) return { kind: 'owned' };
  if (!isOnSale(look, now)) return { kind: 'unavailable' };

  const cost = look.tier === 'mythic' ? look.resetCost : undefined;
  const redemption = cost ? { cost, canRedeem: resets >= cost } : null;
  if (!store || !Object.hasOwn(store.prices, look.id)) return { kind: 'locked', redemption };

  const deal = store.deal?.lookId === look.id ? store.deal : null;
  const price = deal?.price ?? store.prices[look.id];
  const short = Math.max(0, price - store.bolts);
  return { kind: 'buy', price, fullPrice: deal?.fullPrice ?? null, short, redemption };
}

/** What only World Tour bosses give isn't for the shelves. */
export function shownInStore(look: LookItem, { owned, equipped, now }: Shopper): boolean {
  if (tourRewards.has(look.id) || !isOfferedLook(look)) return false;
  return equipped[look.type] === look.id || ownsLook(look.id, owned) || isOnSale(look, now);
}
