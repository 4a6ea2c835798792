/*
 * Builds the detail box for a set: the offer to buy what the player lacks of it, and, after
 * buying, a button to put on all its looks at once. Both go through the same deeds as single
 * looks, but count as done only when each look concerned is owned or worn.
 */
import { setName } from '#core/catalogue/currentCatalogue';
import { ownsLook } from '#core/catalogue/ownsLook';
import { percentOff } from '#elements/boltsTexts';
import type { SetOffer } from '#wire/store';
import { largePrice } from './boltPrice';
import { deedButton, detailBox, purchase } from './detailBox';
import { boughtNote } from './lookDetail';
import { looksText } from './lookLabels';
import { shownSetLooks } from './shelves';
import type { StoreDesk } from './storeDesk';
import { setKey } from './storeView';

/**
 * Counts and sells only the missing looks, not the whole set.
 */
export function setDetail(desk: StoreDesk, set: string, offer: SetOffer): HTMLElement {
  const { name, price, fullPrice, missing } = offer;
  const head = {
    tier: 'legendary',
    line: `Set · ${looksText(missing.length)}`,
    name: `${name} set`,
  } as const;
  // Until the address is confirmed, the price stands without a buy button.
  if (desk.player.emailLocked) {
    const notes = [desk.actions.emailLock()];
    return detailBox(desk, { ...head, offer: [largePrice(price, fullPrice)], notes });
  }
  // The key tells a set apart from a look with the same id. The shortfall below is never negative:
  // a price of 560 against 350 Bolts gives 210, and a closed store counts as 0 Bolts.
  const key = setKey(set);
  const offered = purchase(desk, {
    key,
    name: `the ${name} set`,
    price,
    fullPrice,
    short: Math.max(0, price - (desk.shopper.store?.bolts ?? 0)),
    button: 'Buy set',
    note: `The ${looksText(missing.length)} you do not own yet, ${percentOff(price, fullPrice)}% off.`,
    purchase: {
      request: () => desk.actions.buy({ set }, price),
      // Owning some of the missing looks is not enough.
      isDone: ({ owned }) => missing.every((look) => ownsLook(look, owned)),
      done: () => desk.bought(key, missing),
      failure: 'Could not buy that set.',
    },
  });
  return detailBox(desk, { ...head, ...offered });
}

/** Right after a set was bought: all of it can be put on at once. */
export function ownedSetDetail(desk: StoreDesk, set: string): HTMLElement {
  // Drops looks the player does not own, so the request names only what can be worn.
  const looks = shownSetLooks(set).filter((look) => ownsLook(look.id, desk.shopper.owned));
  const ids = looks.map((look) => look.id);
  // Falls back to the set's id when the catalogue has no name for it.
  const name = setName(set) ?? set;
  const equipAll = deedButton(desk, 'Equip all', 'store-equip-all', {
    request: () => desk.actions.equip(ids),
    // Compares slot by slot, by each look's own type.
    isDone: ({ equipped }) => looks.every(({ id, type }) => equipped[type] === id),
    done: () => {
      // Clears the New flag from every look put on.
      for (const id of ids) desk.view.fresh.delete(id);
    },
    failure: 'Could not equip the set.',
  });
  return detailBox(desk, {
    tier: 'legendary',
    line: `Set · ${looksText(looks.length)}`,
    name: `${name} set`,
    offer: [equipAll],
    notes: [boughtNote(`The ${name} set is yours.`)],
  });
}
