/*
 * Builds the detail box for one look, in the Store and in the Inventory. For the Store, `offerFor`
 * goes through the player's state first and the look's status second, and returns the controls and
 * notes that `detailBox` lays out. Buying, redeeming and equipping all take the same shape: a
 * request, a test of whether the shopper now has the result, a follow-up and a text for failure.
 * The desk is shared by all of them and holds what was just bought, which question is open and
 * whether something is under way.
 */
import type { LookItem } from '#core/catalogue/lookTypes';
import { ownsLook } from '#core/catalogue/ownsLook';
import { redeemConfirmText, resetsText } from '#elements/boltsTexts';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { withIcon } from '#elements/widgets';
import type { StoreStatus } from '#net/StoreClient';
import { largePrice } from './boltPrice';
import { confirmBox, deedButton, detailBox, type Offer, purchase } from './detailBox';
import { lock, ticked } from './lookCard';
import { lookLine } from './lookLabels';
import { lookStoreStatus, type Redemption } from './lookStatus';
import { note, signInButton, silence, unsupportedNote } from './notes';
import type { StoreDesk } from './storeDesk';

export function lookDetail(desk: StoreDesk, look: LookItem): HTMLElement {
  return detailBox(desk, { tier: look.tier, line: lookLine(look), name: look.name, ...offerFor(desk, look) });
}

/** In the Inventory there is only one thing to do with a look. */
export function ownedDetail(desk: StoreDesk, look: LookItem): HTMLElement {
  const { player, shopper } = desk;
  // Without an account that the server supports there is no equip button, but a look that is
  // already worn still gets its mark.
  const canEquip = player.signedIn && player.supported;
  const offer =
    shopper.equipped[look.type] === look.id ? equippedMark() : canEquip && equipButton(desk, look);
  return detailBox(desk, { tier: look.tier, line: lookLine(look), name: look.name, offer: [offer] });
}

/**
 * The order of the checks matters. Sign-in and server support come before the status, because
 * ownership and balance mean little until the player is known, and each early return narrows the
 * status type for the code below it.
 */
function offerFor(desk: StoreDesk, look: LookItem): Offer {
  const { player, got } = desk;
  const { id, name } = look;
  if (!player.signedIn) {
    if (look.price === null) return { offer: [freeForEveryone()] };
    // A null text means a plain guest, who gets the button to sign in. A player whose server is
    // silent or still being asked gets that news instead.
    const text = silence(player);
    return { offer: [text ? note(text, 'looks-offline') : signInButton(desk, 'Sign in to collect')] };
  }
  if (!player.supported) return { offer: [unsupportedNote()] };

  const status = lookStoreStatus(look, desk.shopper);
  if (status.kind === 'equipped') {
    // `got` matches only for the look that was just bought, so opening a look owned for longer
    // shows no thanks. False is passed as the note otherwise.
    return { offer: [equippedMark()], notes: [got === id && boughtNote(`${name} is yours and on.`)] };
  }
  if (status.kind === 'owned') {
    return { offer: [equipButton(desk, look)], notes: [got === id && boughtNote(`${name} is yours.`)] };
  }
  if (status.kind === 'unavailable') {
    return { offer: [lockMark(), notOnSaleNote()] };
  }

  // Only `locked` and `buy` are left here, and both carry a redemption that may be null. The row
  // is built before the two part ways, because resets can pay for a look even when its Bolt price
  // is unknown.
  const redeem = status.redemption && redeemRow(desk, look, status.redemption);
  if (status.kind === 'locked') return { offer: [lockMark(), closedNote(desk.status)], notes: [redeem] };
  const { price, fullPrice, short } = status;
  // Shows the price without a way to pay it. The help with the address takes the place of the buy
  // button, while the redeem row stays.
  if (player.emailLocked) {
    return { offer: [largePrice(price, fullPrice)], notes: [desk.actions.emailLock(), redeem] };
  }
  const { offer, notes = [] } = purchase(desk, {
    key: id,
    name,
    price,
    fullPrice,
    short,
    button: 'Buy',
    purchase: {
      // Sends along the price that was on the screen, the deal price if there is one, as the price
      // the player expects to pay.
      request: () => desk.actions.buy({ lookId: id }, price),
      // Success is judged by what the player owns, not by what the request returned.
      isDone: ({ owned }) => ownsLook(id, owned),
      done: () => desk.bought(id, [id]),
      failure: 'Could not buy that look.',
    },
  });
  // The redeem row goes last, after any notes that `purchase` brings.
  return { offer, notes: [...notes, redeem] };
}

/**
 * Two steps in one place: first a button that only asks, then, once the desk has this question
 * open, a box whose Confirm button does the deed.
 */
function redeemRow(desk: StoreDesk, look: LookItem, { cost, canRedeem }: Redemption): HTMLElement {
  const { resets } = desk.shopper;
  const { id, name } = look;
  // Both `isAsked` and `ask` get this same object, so the question that is opened is the one that
  // is looked for on the next drawing.
  const question = { kind: 'redeem', key: id, price: cost } as const;
  if (desk.isAsked(question)) {
    const yes = deedButton(desk, 'Confirm', 'look-redeem-confirm', {
      request: () => desk.actions.redeem(id),
      isDone: ({ owned }) => ownsLook(id, owned),
      done: () => desk.bought(id, [id]),
      failure: 'Could not get that look.',
    });
    return confirmBox(desk, redeemConfirmText(name, cost, resets), 'look-redeem', yes);
  }
  const use = makeButton(`Use ${resetsText(cost)}`, () => desk.ask(question), 'btn btn-small', 'look-redeem');
  // Disabled when resets fall short or another deed is under way. With 1 reset and a cost of 1 it
  // can be used; with 0 resets the text below says how to earn more.
  use.disabled = !canRedeem || desk.isBusy;
  const text = canRedeem
    ? note(`Or take it for ${resetsText(cost)}.`, 'look-redeem-note')
    : note(
        `Or ${resetsText(cost)} (you have ${resets}). Reach level 50 and reset to earn more.`,
        'look-redeem-short',
      );
  return makeElement('div', { class: 'store-alt-row' }, text, withIcon(use, 'arrowCounterClockwise'));
}

/**
 * Used by both the Store and the Inventory. It is done when the slot of this look's type holds its
 * id.
 */
function equipButton(desk: StoreDesk, { id, type }: LookItem): HTMLElement {
  return deedButton(desk, 'Equip', 'look-equip', {
    request: () => desk.actions.equip([id]),
    isDone: ({ equipped }) => equipped[type] === id,
    // A look that has been put on is no longer fresh, so its card in the Inventory loses the New
    // flag.
    done: () => desk.view.fresh.delete(id),
    failure: 'Could not equip that look.',
  });
}

export const boughtNote = (text: string): HTMLElement =>
  makeElement('p', { class: 'store-bought', testid: 'store-bought', role: 'status' }, text);

const freeForEveryone = (): HTMLElement =>
  makeElement('span', { class: 'look-free', testid: 'look-price' }, 'Free for everyone');

const equippedMark = (): HTMLElement =>
  makeElement('span', { class: 'look-equipped', testid: 'look-equipped' }, ...ticked('Equipped'));

const lockMark = (): HTMLElement =>
  makeElement('span', { class: 'look-locked', testid: 'look-price' }, lock());

const notOnSaleNote = (): HTMLElement => note('Not in the store right now.', 'look-not-on-sale');

/**
 * Explains a look that is on sale but has no known price, by the state of the store request.
 * Whatever is not named in the checks falls through to the loading text.
 */
function closedNote(status: StoreStatus): HTMLElement {
  if (status === 'unsupported') {
    return note('The store is not open on this server yet.', 'store-unavailable');
  }
  if (status === 'error') return note('Could not load the store.', 'store-error');
  if (status === 'ok') return notOnSaleNote(); // the server's catalogue isn't the page's
  return note('Loading the price', 'store-loading');
}
