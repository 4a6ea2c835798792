/** Where the player is in the Store. It outlives the screen, so that the next visit begins where this one ended. */

import type { LookItem, LookType } from '#core/catalogue/lookTypes';
import { track } from '#net/usageEvents';
import { ownedLookCount } from './shelves';

export type StoreTab = 'featured' | LookType;

export interface StoreView {
  section: 'store' | 'inventory';
  tab: StoreTab;
  selected: string | null; // a look, or a set by its key
  readonly inventory: { tab: LookType; selected: string | null };
  readonly fresh: Set<string>; // looks that the player got on this page and hasn't looked at since
  readonly previewed: Set<string>; // looks reported as tried on during this visit
  readonly wanted: string | null; // the look that the player came for
}

const setPrefix = 'set:';

export const setKey = (set: string): string => setPrefix + set;

export function setOfKey(key: string | null): string | null {
  return key?.startsWith(setPrefix) ? key.slice(setPrefix.length) : null;
}

export function newStoreView(tab: StoreTab = 'featured', wanted: string | null = null): StoreView {
  return {
    section: 'store',
    tab,
    selected: wanted,
    inventory: { tab: 'paddle', selected: null },
    fresh: new Set(),
    previewed: new Set(),
    wanted,
  };
}

/** The Store opened at one look. */
export function storeViewAt(look: LookItem): StoreView {
  return newStoreView(look.type, look.id);
}

/** A visit begins. */
export function storeOpened(view: StoreView, from: 'menu' | 'match', owned: readonly string[]): void {
  view.previewed.clear();
  track('store_opened', { from });
  if (view.section === 'inventory') inventoryOpened(owned);
}

export function inventoryOpened(owned: readonly string[]): void {
  track('inventory_opened', { owned_count: ownedLookCount(owned) });
}
