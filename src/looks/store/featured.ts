/** The first tab of the Store: the deal of the day, the sets, and how Bolts are earned. */

import { lookById } from '#core/catalogue/currentCatalogue';
import { countdownText, type EarningRule, earningRuleLines, percentOff } from '#elements/boltsTexts';
import type { IconName } from '#elements/iconShapes';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { tierLabels } from '#elements/tierLabels';
import { lookArt } from '#looks/lookArt';
import type { DealOffer, SetOffer, StoreState } from '#wire/store';
import { largePrice } from './boltPrice';
import { dealFlag, newFlag, ticked } from './lookCard';
import { looksText, typeLabels } from './lookLabels';
import { lookStoreStatus } from './lookStatus';
import { note, retryNote, signInNudge, silenceNote } from './notes';
import { showsNewFlag } from './shelves';
import type { StoreDesk } from './storeDesk';
import { setKey } from './storeView';

const ruleIcons: Readonly<Record<EarningRule['rule'], IconName>> = {
  online: 'pingPong',
  'first-win': 'trophy',
  limit: 'hourglassHigh',
  single: 'gameController',
  tour: 'globeHemisphereWest',
  level: 'arrowUp',
  friend: 'userCircle',
};

export function featuredBody(desk: StoreDesk): HTMLElement {
  return makeElement(
    'div',
    { class: 'store-featured store-body', testid: 'store-featured', role: 'tabpanel' },
    ...featured(desk),
  );
}

function featured(desk: StoreDesk): Child[] {
  const { player, shopper } = desk;
  const { store } = shopper;
  if (!player.signedIn) {
    return [
      silenceNote(desk) ??
        signInNudge(
          desk,
          'Earn Bolts, collect looks',
          'Sign in to earn Bolts from every match and spend them here.',
          'store-signin-nudge',
        ),
    ];
  }
  if (!store) return [closedNote(desk)];
  const sets = Object.entries(store.sets);
  return [
    store.deal && dealCard(desk, store.deal),
    ...sets.map(([set, offer]) => setCard(desk, set, offer)),
    !store.deal &&
      sets.length === 0 &&
      makeElement('p', { class: 'store-note' }, 'No deals today: you own every look on sale. Nice.'),
    howToEarn(store),
  ];
}

function closedNote(desk: StoreDesk): HTMLElement {
  if (desk.status === 'unsupported' || !desk.player.supported) {
    return note(
      'The store is not open on this server yet. Your looks can still be equipped.',
      'store-unavailable',
    );
  }
  if (desk.status !== 'error') return note('Loading the store', 'store-loading');
  return retryNote(desk, 'Could not load the store.');
}

export function dealTimeText(leftMs: number): string {
  return leftMs > 0 ? `Ends in ${countdownText(leftMs)}` : 'Ending now';
}

function dealCard(desk: StoreDesk, deal: DealOffer): HTMLElement | null {
  const { shopper, view } = desk;
  const look = lookById(deal.lookId);
  if (!look) return null;
  const status = lookStoreStatus(look, shopper);
  const isSelected = view.selected === look.id;
  const card = makeElement(
    'button',
    {
      type: 'button',
      class: `store-deal tier-${look.tier}${isSelected ? ' selected' : ''}`,
      testid: 'store-deal',
      'aria-pressed': isSelected,
    },
    makeElement(
      'span',
      { class: 'sd-top' },
      makeIcon('tag', 'ic ic-sm'),
      'Deal of the day',
      showsNewFlag(look, status.kind, shopper.now) && newFlag(),
      makeElement(
        'span',
        { class: 'sd-time', testid: 'store-deal-countdown' },
        dealTimeText(deal.endsAt - shopper.now),
      ),
    ),
    makeElement('span', { class: 'look-art' }, lookArt(look)),
    makeElement('span', { class: 'look-tier' }, `${tierLabels[look.tier]} ${typeLabels[look.type].one}`),
    makeElement('span', { class: 'look-name' }, look.name),
    makeElement(
      'span',
      { class: 'sd-price' },
      ...(status.kind === 'buy'
        ? [largePrice(status.price, status.fullPrice), dealFlag(deal)]
        : ticked('Owned')),
    ),
  );
  card.addEventListener('click', () => desk.pick(look.id));
  return card;
}

function setCard(desk: StoreDesk, set: string, { name, price, fullPrice, missing }: SetOffer): HTMLElement {
  const key = setKey(set);
  const looks = missing.map(lookById).filter((look) => look !== null);
  const isSelected = desk.view.selected === key;
  const card = makeElement(
    'button',
    {
      type: 'button',
      class: `store-set${isSelected ? ' selected' : ''}`,
      testid: `store-set-${set}`,
      'aria-pressed': isSelected,
    },
    makeElement('span', { class: 'look-name' }, makeIcon('tornado', 'ic ic-sm'), `${name} set`),
    makeElement(
      'span',
      { class: 'ss-line' },
      `${looksText(looks.length)} · save ${percentOff(price, fullPrice)}%`,
    ),
    makeElement(
      'span',
      { class: 'ss-looks' },
      ...looks.map((look) =>
        makeElement('span', { class: `ss-art look-art tier-${look.tier}` }, lookArt(look)),
      ),
    ),
    largePrice(price, fullPrice),
  );
  card.addEventListener('click', () => desk.pick(key));
  return card;
}

function howToEarn(store: StoreState): HTMLElement {
  return makeElement(
    'div',
    { class: 'store-earn', testid: 'store-earn' },
    makeElement('h3', {}, 'How to earn'),
    makeElement(
      'ul',
      {},
      ...earningRuleLines(store).map(({ rule, text }) =>
        makeElement('li', {}, makeIcon(ruleIcons[rule], 'ic ic-sm'), text),
      ),
    ),
  );
}
