/** The top of the screen: Store or Inventory, the wallet, the way back. */

import {
  boltsText,
  earnMeter,
  groupedNumber,
  hasFirstWinRules,
  resetsInText,
  resetsText,
  storeResetAt,
} from '#elements/boltsTexts';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { tabKeyboardNav } from '#elements/stripKeys';
import type { StoreState } from '#wire/store';
import type { StoreDesk } from './storeDesk';

const walletNote = "Show today's earnings";

/**
 * With a store state the head shows the wallet button, and the level resets move into the panel
 * that it opens. Without one the resets stand here themselves, so they have exactly one place in
 * either case. An entry is null when there are no resets to show.
 */
export function storeHead(desk: StoreDesk): (HTMLElement | null)[] {
  const { store } = desk.shopper;
  return [
    makeElement('h2', { class: 'unseen' }, 'Store & Inventory'),
    sectionTabs(desk),
    store ? walletChip(desk, store) : resetsChip(desk),
    makeButton('Back', () => desk.actions.back(), 'btn btn-small', 'looks-back'),
  ];
}

/**
 * Draws both tabs anew from `desk.view.section`. A click only tells the desk, and the active class
 * and `aria-selected` follow from the view at the next drawing.
 */
function sectionTabs(desk: StoreDesk): HTMLElement {
  const tab = (section: 'store' | 'inventory', label: string): HTMLElement => {
    const isOpen = desk.view.section === section;
    const button = makeButton(
      label,
      () => desk.showSection(section),
      isOpen ? 'section-tab seg active' : 'section-tab seg',
      `store-section-${section}`,
    );
    button.setAttribute('role', 'tab');
    button.setAttribute('aria-selected', String(isOpen));
    return button;
  };
  const strip = makeElement(
    'div',
    { class: 'section-tabs segmented', 'aria-label': 'Store and Inventory' },
    tab('store', 'Store'),
    tab('inventory', 'Inventory'),
  );
  tabKeyboardNav(strip, desk.scope);
  return strip;
}

/**
 * `toggleWallet` is taken off the desk and handed over bare, here and in `walletPanel`, so whoever
 * implements it can't rely on `this`.
 */
function walletChip({ isWalletOpen, toggleWallet }: StoreDesk, { bolts }: StoreState): HTMLElement {
  const chip = makeButton(
    makeIcon('lightningFill'),
    toggleWallet,
    `bolts-chip bolts-chip-lg store-wallet-btn plate${isWalletOpen ? ' open' : ''}`,
    'store-balance',
  );
  chip.append(makeElement('span', { class: 'bolts-n' }, groupedNumber(bolts)));
  chip.title = walletNote;
  chip.setAttribute('aria-expanded', String(isWalletOpen));
  // An `aria-label` replaces the button's content for screen readers, so the balance has to be
  // repeated in it, or only the note would be heard.
  chip.setAttribute('aria-label', `${boltsText(bolts)}. ${walletNote}`);
  return chip;
}

function resetsChip({ player }: StoreDesk): HTMLElement | null {
  if (!player.looks || player.resets === 0) return null;
  return makeElement(
    'span',
    { class: 'looks-resets', testid: 'looks-resets', title: 'Level resets' },
    makeIcon('arrowCounterClockwise', 'ic ic-xs'),
    resetsText(player.resets),
  );
}

/** What today has brought, and what it may bring yet. */
export function walletPanel(desk: StoreDesk, store: StoreState): HTMLElement {
  // The time of the reset and the time left until it are reckoned from the same `now`, so they
  // can't disagree within one drawing.
  const { now } = desk.shopper;
  // Either chip may be null. With both gone, the row of extras is left out altogether.
  const extras = [firstWinChip(store), resetsChip(desk)].filter((chip) => chip !== null);
  return makeElement(
    'div',
    { class: 'store-wallet', testid: 'store-wallet', role: 'region', 'aria-label': 'Your Bolts' },
    makeElement(
      'div',
      { class: 'sw-head' },
      makeElement('b', {}, makeIcon('lightningFill'), groupedNumber(store.bolts)),
      makeButton('Close', desk.toggleWallet, 'btn btn-small', 'store-wallet-close'),
    ),
    makeElement(
      'div',
      { class: 'sw-today' },
      todayMeter(store),
      makeElement(
        'span',
        { class: 'store-resets', testid: 'store-resets' },
        resetsInText(storeResetAt(store, now) - now),
      ),
    ),
    extras.length > 0 && makeElement('div', { class: 'sw-extras' }, ...extras),
  );
}

/**
 * Two bands side by side, one for the full rate and one for the half rate. With `halfShare` 0.25,
 * `full` 1 and `half` 0.4 they grow as 0.75 to 0.25, the first filled wholly and the second to
 * 40%. A `halfShare` of 0 drops the second band.
 */
function todayMeter(store: StoreState): HTMLElement {
  const { dailyCap, softCap } = store;
  const { zone, text, full, half, halfShare } = earnMeter(store);
  // Only a soft cap above the daily cap leaves room for half-rate earnings: 100 and 150 name both
  // stretches, 100 and 100 just the first.
  const title =
    softCap > dailyCap
      ? `Bolts from matches today: full rate up to ${dailyCap}, then half rate up to ${softCap}`
      : `Bolts from matches today: up to ${dailyCap}`;
  // `share` is the band's part of the meter, `filled` the part of the band itself that is earned,
  // from 0 to 1.
  const band = (name: string, share: number, filled: number): HTMLElement =>
    makeElement(
      'span',
      { class: name, style: `flex-grow: ${share}` },
      makeElement('span', { style: `width: ${filled * 100}%` }),
    );
  return makeElement(
    'span',
    { class: `store-today zone-${zone}`, testid: 'store-today', title },
    text,
    makeElement(
      'span',
      { class: 'earn-meter' },
      band('em-full', 1 - halfShare, full),
      halfShare > 0 && band('em-half', halfShare, half),
    ),
  );
}

/**
 * Null when the store has no first-win rules. The check has to come before `store.rules` is read.
 */
function firstWinChip(store: StoreState): HTMLElement | null {
  if (!hasFirstWinRules(store)) return null;
  const { firstWinBolts } = store.rules;
  // A state that says nothing about the first win counts as not done yet.
  const isDone = store.firstWinDone === true;
  const title = isDone
    ? `First win of the day: +${boltsText(firstWinBolts)} paid`
    : `Win a match today (any mode) for +${boltsText(firstWinBolts)}`;
  return makeElement(
    'span',
    { class: isDone ? 'first-win done' : 'first-win', testid: 'store-first-win', title },
    makeIcon(isDone ? 'check' : 'trophy', 'ic ic-xs'),
    `First win +${groupedNumber(firstWinBolts)}`,
  );
}
