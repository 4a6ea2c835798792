/** A look on a shelf. */

import type { LookItem } from '#core/catalogue/lookTypes';
import { percentOff, resetsText } from '#elements/boltsTexts';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { tierLabels } from '#elements/tierLabels';
import { lookArt } from '#looks/lookArt';
import { boltPrice } from './boltPrice';
import { type LookStatus, lookStoreStatus } from './lookStatus';
import { leavesSoonText, showsNewFlag } from './shelves';
import type { StoreDesk } from './storeDesk';

/**
 * Adds the Store's own tags to the shared card: a status line, the time left, the New flag and the
 * deal flag. Those that don't apply go in as false or an empty string among the children.
 */
export function storeCard(desk: StoreDesk, look: LookItem, isSelected: boolean): HTMLElement {
  const { player, shopper } = desk;
  const status = lookStoreStatus(look, shopper);
  // Holds the deal itself or false, not a plain boolean. The flag needs both a look that can be
  // bought and a deal for this very look, so a look already owned shows no discount.
  const deal = status.kind === 'buy' && shopper.store?.deal?.lookId === look.id && shopper.store.deal;
  const leaves = leavesSoonText(look, shopper);
  const card = lookCard(desk, look, `look-${look.id}`, isSelected, [
    makeElement(
      'span',
      { class: 'look-status' },
      ...(player.looks ? statusLine(status) : [look.price === null ? 'Free' : lock()]),
    ),
    leaves && makeElement('span', { class: 'look-leaves', testid: 'look-leaves' }, leaves),
    showsNewFlag(look, status.kind, shopper.now) && newFlag(),
    deal && dealFlag(deal),
  ]);
  // Only with the player's looks known is a card marked as equipped. Without them the status line
  // too ignores ownership and shows either Free or a lock, going by the list price.
  if (player.looks) card.classList.toggle('equipped', status.kind === 'equipped');
  // Marks a price beyond the player's balance: with 350 Bolts, a look at 500 is short by 150 and
  // gets the class, while one at 350 does not.
  card.classList.toggle('short', status.kind === 'buy' && status.short > 0);
  return card;
}

/**
 * Reads the equipped state straight from the shopper and skips the store status, since a card here
 * shows no price. The New flag depends on the `fresh` set of the view, not on the date the look
 * was added.
 */
export function inventoryCard(desk: StoreDesk, look: LookItem, isSelected: boolean): HTMLElement {
  const isEquipped = desk.shopper.equipped[look.type] === look.id;
  const card = lookCard(desk, look, `inv-${look.id}`, isSelected, [
    // Something always stands there, so that all cards are of one height.
    makeElement('span', { class: 'look-status' }, ...(isEquipped ? ticked('Equipped') : ['\u00a0'])),
    desk.view.fresh.has(look.id) && newFlag(),
  ]);
  card.classList.toggle('equipped', isEquipped);
  return card;
}

/**
 * The frame common to both shelves. `more` goes after the name in the order given, so callers
 * decide the order of their tags. The result is a real button, with `aria-pressed` telling
 * assistive tools what the `selected` class shows by sight.
 */
function lookCard(
  desk: StoreDesk,
  look: LookItem,
  testId: string,
  isSelected: boolean,
  more: readonly Child[],
): HTMLElement {
  const card = makeElement(
    'button',
    {
      type: 'button',
      class: `look-card tier-${look.tier}${isSelected ? ' selected' : ''}`,
      testid: testId,
      'aria-pressed': isSelected,
    },
    makeElement('span', { class: 'look-art' }, lookArt(look)),
    makeElement('span', { class: 'look-tier' }, tierLabels[look.tier]),
    makeElement('span', { class: 'look-name' }, look.name),
    ...more,
  );
  // A click only reports the id to the desk; the card does not change its own selected state.
  card.addEventListener('click', () => desk.pick(look.id));
  return card;
}

/**
 * Gives a list of children to spread, since some states need an icon next to their text.
 */
function statusLine(status: LookStatus): Child[] {
  if (status.kind === 'equipped') return ticked('Equipped');
  if (status.kind === 'owned') return ticked('Owned');
  if (status.kind === 'buy') return [boltPrice(status.price, status.fullPrice)];
  // Reached for both `locked` and `unavailable`. Only `locked` carries a redemption, so the kind
  // is tested before the field is read, and a look without one shows the bare lock.
  return [lock(), status.kind === 'locked' && status.redemption && resetsText(status.redemption.cost)];
}

/**
 * Returns two siblings without a wrapper, so the caller must spread them into an element of its
 * own.
 */
export const ticked = (text: string): Child[] => [makeIcon('check', 'ic ic-xs'), text];
export const lock = (): SVGElement => makeIcon('lockSimple', 'ic ic-xs');

export const newFlag = (): HTMLElement =>
  makeElement('span', { class: 'new-flag', testid: 'new-flag' }, 'New');

/**
 * Takes just the two prices, so it fits whatever offer carries both. `percentOff` gives the
 * number, and the minus sign is added here.
 */
export function dealFlag({ price, fullPrice }: { price: number; fullPrice: number }): HTMLElement {
  return makeElement(
    'span',
    { class: 'deal-flag', testid: 'deal-flag' },
    `-${percentOff(price, fullPrice)}%`,
  );
}
