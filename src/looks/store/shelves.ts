/** Which looks stand on the shelves of the Store and of the Inventory, and what their tags say. */

import { isOnSale, lookById, looksOfSet, looksOfType } from '#core/catalogue/currentCatalogue';
import { isDefaultLook, type LookItem, type LookType } from '#core/catalogue/lookTypes';
import { emptyIfOnlyClassicTrail, isOfferedLook } from '#core/catalogue/offeredLooks';
import { ownsLook } from '#core/catalogue/ownsLook';
import { type LookStatus, type Shopper, shownInStore } from './lookStatus';

const dayMs = 86_400_000;
const newForMs = 7 * dayMs;

/** `wanted` is a look that the player came for: it shows even when it isn't sold. */
export function storeShelf(type: LookType, shopper: Shopper, wanted: string | null): readonly LookItem[] {
  const looks = looksOfType(type).filter(
    (look) => (look.id === wanted && isOfferedLook(look)) || shownInStore(look, shopper),
  );
  return emptyIfOnlyClassicTrail(looks);
}

/** What everyone has comes first. */
export function ownedShelf(type: LookType, owned: readonly string[]): readonly LookItem[] {
  const looks = looksOfType(type).filter((look) => isOfferedLook(look) && ownsLook(look.id, owned));
  return looks.toSorted((a, b) => Number(isDefaultLook(b.id)) - Number(isDefaultLook(a.id)));
}

/** The look of a shelf that is on show: the player's pick, else what the player wears. */
export function lookOnShow(
  shelf: readonly LookItem[],
  picked: string | null,
  { equipped }: Pick<Shopper, 'equipped'>,
): LookItem | null {
  return (
    shelf.find((look) => look.id === picked) ??
    shelf.find((look) => look.id === equipped[look.type]) ??
    shelf[0] ??
    null
  );
}

/** A set as it is worn. */
export function shownSetLooks(set: string): LookItem[] {
  return looksOfSet(set).filter(isOfferedLook);
}

export function hasLooksOnSale(type: LookType, now: number): boolean {
  return looksOfType(type).some(
    (look) => !isDefaultLook(look.id) && isOfferedLook(look) && isOnSale(look, now),
  );
}

/** For the statistics: what the player has beyond what everyone has. */
export function ownedLookCount(owned: readonly string[]): number {
  return new Set(owned.filter((id) => !isDefaultLook(id) && lookById(id))).size;
}

export function showsNewFlag({ addedAt }: LookItem, status: LookStatus['kind'], now: number): boolean {
  return status !== 'owned' && status !== 'equipped' && addedAt > 0 && now - addedAt < newForMs;
}

/** Empty unless the player could miss it. */
export function leavesSoonText(look: LookItem, { owned, now }: Pick<Shopper, 'owned' | 'now'>): string {
  if (look.until === undefined || ownsLook(look.id, owned) || !isOnSale(look, now)) return '';
  const days = Math.floor((look.until - now) / dayMs);
  if (days < 1) return 'Leaves today';
  return `Leaves in ${days} ${days === 1 ? 'day' : 'days'}`;
}
