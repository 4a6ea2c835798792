/** What the player owns, and what of it is on. */

import { type LookType, lookTypes } from '#core/catalogue/lookTypes';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { choice } from '#elements/widgets';
import { normalizeTableFrame, type TableFrameId, tableFrameIds } from '#view/tableFrames';
import { inventoryCard } from './lookCard';
import { ownedDetail } from './lookDetail';
import { typeLabels } from './lookLabels';
import { comingSoonNote, signInNudge, silenceNote, unsupportedNote } from './notes';
import { hasLooksOnSale, lookOnShow, ownedShelf } from './shelves';
import type { StoreActions } from './storeActions';
import type { StoreDesk } from './storeDesk';
import { tabStrip } from './tabStrip';

/**
 * The returned list has fixed places: tabs, body, frame picker, detail. Null fills a place that
 * does not apply, so the frame picker comes only with the table tab and the detail only when the
 * shelf has a look to show.
 */
export function inventorySection(desk: StoreDesk): (HTMLElement | null)[] {
  const { tab, selected } = desk.view.inventory;
  const looks = ownedShelf(tab, desk.shopper.owned);
  // Has to be picked from this same `looks` array, because the grid marks the selected card by
  // object identity and not by id.
  const onShow = lookOnShow(looks, selected, desk.shopper);
  return [
    tabStrip(
      'Inventory: look types',
      lookTypes.map((type) => ({
        label: typeLabels[type].many,
        testId: `inv-tab-${type}`,
        isOpen: type === tab,
        open: () => desk.showOwned(type),
      })),
      desk.scope,
    ),
    makeElement(
      'div',
      { class: 'inv-body store-body', testid: 'inv-body', role: 'tabpanel' },
      makeElement(
        'div',
        { class: 'looks-grid', testid: 'inv-grid' },
        ...looks.map((look) => inventoryCard(desk, look, look === onShow)),
      ),
      moreNote(desk, tab, looks.length),
    ),
    tab === 'table' ? framePicker(desk.actions.frame) : null,
    onShow && ownedDetail(desk, onShow),
  ];
}

/** Where there is little to see: how to get more. */
function moreNote(desk: StoreDesk, type: LookType, owned: number): HTMLElement | null {
  // The checks run from the broadest obstacle to the narrowest: not signed in, then no support on
  // the server, then a shelf that is merely short.
  const { player, shopper } = desk;
  if (!player.signedIn) {
    const text = 'Sign in to earn Bolts from every match and collect looks.';
    // `silenceNote` answers first while the server is out of reach or still being asked. It gives
    // null for a plain guest, and only then does the nudge to sign in appear.
    return silenceNote(desk) ?? signInNudge(desk, 'Your looks live here', text, 'inv-signin-nudge');
  }
  if (!player.supported) return unsupportedNote();
  // The count includes the classic look that everyone owns, so 1 means nothing was collected for
  // this type and 2 is enough to drop the note.
  if (owned > 1) return null;
  // With no trail on sale, a button to the Store would lead to nothing worth buying, so this note
  // replaces it.
  if (type === 'trail' && !hasLooksOnSale(type, shopper.now)) return comingSoonNote(type);
  return makeElement(
    'div',
    { class: 'inv-empty', testid: 'inv-empty' },
    'Only the classic so far',
    makeButton('Browse the Store', () => desk.browse(type), 'btn btn-small', 'inv-browse'),
  );
}

/**
 * Typed as a full Record, so a new frame id fails to compile until it has a label here.
 */
const frameLabels: Readonly<Record<TableFrameId, string>> = {
  classic: 'Classic',
  wood: 'Wood',
  metal: 'Metal',
  futuristic: 'Futuristic',
};

function framePicker(frame: StoreActions['frame']): HTMLElement {
  // A function and not a value: `pick` must compare with the frame in force at the time of the
  // click, not with the one at the time of drawing. The stored string is normalized to a known id
  // on each read.
  const current = (): TableFrameId => normalizeTableFrame(frame.current());
  const options = tableFrameIds.map((id) => ({ value: id, label: frameLabels[id], testid: `frame-${id}` }));
  const pick = (id: TableFrameId): void => {
    // Picking the frame that is already on does not reach `choose`.
    if (id !== current()) frame.choose(id);
  };
  return makeElement(
    'div',
    { class: 'frame-row', testid: 'frame-row' },
    makeElement('span', { class: 'frame-row-label' }, 'Table frame'),
    choice(options, current(), pick, 'frame-seg seg-small', 'Table frame'),
  );
}
