import type { LookItem } from '#core/catalogue/lookTypes';

/**
 * What the lists of this folder say of a look besides its art; pictures stand in `pictures/` under its id. The Store shows them by tier and price.
 *
 * Players own these looks: one that was released never leaves its list and never changes its type. `releasedLooks.ts`
 * holds that.
 */
export type SoldLook = Pick<LookItem, 'id' | 'name' | 'tier' | 'set' | 'resetCost'> & { price: number };
