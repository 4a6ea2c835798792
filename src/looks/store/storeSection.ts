/** The Store's half of the screen: the tabs, the shelf or the offers of the open one, and what is on show. */

import { lookById } from '#core/catalogue/currentCatalogue';
import { type LookType, lookTypes } from '#core/catalogue/lookTypes';
import { makeElement } from '#elements/makeElement';
import { featuredBody } from './featured';
import { storeCard } from './lookCard';
import { lookDetail } from './lookDetail';
import { typeLabels } from './lookLabels';
import { comingSoonNote } from './notes';
import { ownedSetDetail, setDetail } from './setDetail';
import { lookOnShow, storeShelf } from './shelves';
import type { StoreDesk } from './storeDesk';
import { type StoreTab, setOfKey } from './storeView';
import { tabStrip } from './tabStrip';

/**
 * Featured comes first, then the look types in the catalogue's order. A new look type gets its tab
 * from here, and its label from `typeLabels`.
 */
const tabs: readonly StoreTab[] = ['featured', ...lookTypes];

export function storeSection(desk: StoreDesk): (HTMLElement | null)[] {
  const { tab } = desk.view;
  const strip = tabStrip(
    'Store: sections',
    tabs.map((name) => ({
      label: name === 'featured' ? 'Featured' : typeLabels[name].many,
      testId: `looks-tab-${name}`,
      isOpen: name === tab,
      open: () => desk.showTab(name),
    })),
    desk.scope,
  );
  return tab === 'featured' ? [strip, featuredBody(desk), featuredDetail(desk)] : shelf(desk, tab, strip);
}

/**
 * The selection may be a look or a set here: `set:neon` gives the set `neon`, while a plain `neon`
 * is looked up as a look. An id that the catalogue lacks shows no detail.
 */
function featuredDetail(desk: StoreDesk): HTMLElement | null {
  const { selected } = desk.view;
  if (selected === null) return null;
  const set = setOfKey(selected);
  if (set === null) {
    const look = lookById(selected);
    return look && lookDetail(desk, look);
  }
  const { store } = desk.shopper;
  // Asks for own keys only, so that a name inherited from `Object.prototype` can't pass for a set.
  if (store && Object.hasOwn(store.sets, set)) return setDetail(desk, set, store.sets[set]);
  // A set that the store doesn't list keeps its detail only while it is the one just got.
  return desk.got === selected ? ownedSetDetail(desk, set) : null;
}

function shelf(desk: StoreDesk, type: LookType, strip: HTMLElement): (HTMLElement | null)[] {
  const { selected, wanted } = desk.view;
  const looks = storeShelf(type, desk.shopper, wanted);
  // One choice serves both the marked card and the detail below. Cards are compared by identity,
  // so `lookOnShow` has to return an item of `looks` itself.
  const onShow = lookOnShow(looks, selected, desk.shopper);
  const cards = looks.map((look) => storeCard(desk, look, look === onShow));
  return [
    strip,
    makeElement(
      'div',
      { class: 'looks-grid store-body', testid: 'looks-grid', role: 'tabpanel' },
      ...(cards.length > 0 ? cards : [comingSoonNote(type)]),
    ),
    onShow && lookDetail(desk, onShow),
  ];
}
