/** The look or set on show: what it is, and the one thing to do about it. */

import type { LookTier } from '#core/catalogue/lookTypes';
import { buyConfirmText, needMoreText } from '#elements/boltsTexts';
import { deafAtFirst } from '#elements/deafAtFirst';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { boltPrice, largePrice } from './boltPrice';
import type { Deed, StoreDesk } from './storeDesk';

export interface Offer {
  readonly offer: readonly Child[]; // beside the name
  readonly notes?: readonly Child[];
}

interface Detail extends Offer {
  readonly tier: LookTier;
  readonly line: string; // above the name
  readonly name: string;
}

export function detailBox(
  { error }: StoreDesk,
  { tier, line, name, offer, notes = [] }: Detail,
): HTMLElement {
  return makeElement(
    'div',
    { class: `look-detail store-detail tier-${tier}`, testid: 'look-detail' },
    makeElement(
      'div',
      { class: 'ld-head' },
      makeElement('span', { class: 'ld-line' }, line),
      makeElement('b', { class: 'ld-name' }, name),
    ),
    makeElement('div', { class: 'store-cta' }, ...offer),
    ...notes,
    error && makeElement('p', { class: 'error-text', testid: 'looks-error', role: 'alert' }, error),
  );
}

/** A button that needs the server: it rests while another request is out. */
export function deedButton(desk: StoreDesk, label: string, testId: string, deed: Deed): HTMLButtonElement {
  const button = makeButton(label, () => desk.run(deed), 'btn btn-primary', testId);
  button.disabled = desk.isBusy;
  return button;
}

interface Goods {
  readonly key: string; // a look, or a set by its key
  readonly name: string; // as in "Buy … for 100 Bolts?"
  readonly price: number;
  readonly fullPrice: number | null;
  readonly short: number; // Bolts that the player lacks
  readonly button: string;
  readonly purchase: Deed;
  readonly note?: string;
}

/** Buying takes two presses: one asks, one agrees to the price that the question named. */
export function purchase(desk: StoreDesk, goods: Goods): Offer {
  const { key, name, price, fullPrice, short, button, note } = goods;
  const { store } = desk.shopper;
  if (!store) return { offer: [] };
  const question = { kind: 'buy', key, price } as const;
  if (desk.isAsked(question)) {
    const text = buyConfirmText(name, price, store.bolts);
    return {
      offer: [largePrice(price, fullPrice)],
      notes: [
        confirmBox(desk, text, 'store-buy', deedButton(desk, 'Buy', 'store-buy-confirm', goods.purchase)),
      ],
    };
  }
  const buy = makeButton(button, () => desk.ask(question), 'btn btn-primary', 'store-buy');
  buy.append(boltPrice(price, fullPrice));
  buy.disabled = short > 0 || desk.isBusy;
  const needed = needMoreText(short, store.rules);
  return {
    offer: [buy],
    notes: [
      note && makeElement('p', { class: 'store-note' }, note),
      short > 0 && makeElement('p', { class: 'store-short', testid: 'store-need-more' }, needed),
    ],
  };
}

export function confirmBox(
  desk: StoreDesk,
  text: string,
  testId: string,
  yes: HTMLButtonElement,
): HTMLElement {
  const cancel = makeButton('Cancel', () => desk.ask(null), 'btn btn-ghost', `${testId}-cancel`);
  cancel.disabled = desk.isBusy;
  return makeElement(
    'div',
    { class: 'store-confirm', testid: `${testId}-confirm-box` },
    makeElement('p', {}, text),
    deafAtFirst(makeElement('div', { class: 'store-cta' }, cancel, yes)),
  );
}
