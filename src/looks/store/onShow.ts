/** What the arena shows while the player browses: the look or the set that the open tab has on show. */

import { lookById } from '#core/catalogue/currentCatalogue';
import type { LookItem } from '#core/catalogue/lookTypes';
import type { Shopper } from './lookStatus';
import { lookOnShow, ownedShelf, storeShelf } from './shelves';
import { type StoreView, setKey, setOfKey } from './storeView';

type OnShow = { readonly look: LookItem } | { readonly set: string };

export function onShow(
  { section, tab, selected, inventory, wanted }: StoreView,
  shopper: Shopper,
): OnShow | null {
  if (section === 'inventory') {
    return shown(lookOnShow(ownedShelf(inventory.tab, shopper.owned), inventory.selected, shopper));
  }
  if (tab !== 'featured') return shown(lookOnShow(storeShelf(tab, shopper, wanted), selected, shopper));
  const set = setOfKey(selected);
  return set === null ? shown(lookById(selected ?? '')) : { set };
}

const shown = (look: LookItem | null): OnShow | null => look && { look };

/** Featured always has an offer on show, while there is one. */
export function featuredPick(selected: string | null, got: string | null, { store }: Shopper): string | null {
  if (!store) return selected;
  const offers = [...(store.deal ? [store.deal.lookId] : []), ...Object.keys(store.sets).map(setKey)];
  if (selected !== null && (offers.includes(selected) || selected === got)) return selected;
  return offers[0] ?? null;
}
