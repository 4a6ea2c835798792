/** What the Store says where it has nothing to sell or to show. */

import type { LookType } from '#core/catalogue/lookTypes';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { typeLabels } from './lookLabels';
import type { StorePlayer } from './storeActions';
import type { StoreDesk } from './storeDesk';

/**
 * The test id is required, since the notes otherwise share one class and element.
 */
export const note = (text: string, testId: string): HTMLElement =>
  makeElement('p', { class: 'store-note', testid: testId }, text);

export const unsupportedNote = (): HTMLElement =>
  note('Collecting looks is not available on this server yet.', 'looks-unsupported');

/**
 * Makes the plural by adding an s to the singular label, as in "New trails are coming soon".
 */
export function comingSoonNote(type: LookType): HTMLElement {
  return makeElement(
    'div',
    { class: 'inv-empty looks-empty', testid: 'looks-coming-soon' },
    `New ${typeLabels[type].one}s are coming soon`,
  );
}

/**
 * `desk.retry` is handed over as it is, so it has to work without being called on the desk.
 */
export function retryNote(desk: StoreDesk, text: string): HTMLElement {
  return makeElement(
    'div',
    { class: 'inv-empty', testid: 'store-error' },
    text,
    makeButton('Try again', desk.retry, 'btn btn-small', 'store-retry'),
  );
}

/** What to say in place of the player's own things, when the server has said nothing of them. Null for a guest. */
export function silence({ offline, expected }: StorePlayer): string | null {
  // Being offline wins over being expected: when both hold, waiting would be the wrong thing to
  // promise.
  if (offline) return 'The game’s server can’t be reached.';
  return expected ? 'Loading your looks' : null;
}

/**
 * Only the offline case gets a button to try again. While loading, an answer is still due and a
 * plain note is enough.
 */
export function silenceNote(desk: StoreDesk): HTMLElement | null {
  const text = silence(desk.player);
  if (text === null) return null;
  return desk.player.offline ? retryNote(desk, text) : note(text, 'store-loading');
}

/**
 * Title, text and test id come from the caller; the icon and the button are the same wherever it
 * is used.
 */
export function signInNudge(desk: StoreDesk, title: string, text: string, testId: string): HTMLElement {
  return makeElement(
    'div',
    { class: 'store-nudge', testid: testId },
    makeIcon('storefront'),
    makeElement('b', {}, title),
    makeElement('p', {}, text),
    signInButton(desk, 'Sign in'),
  );
}

/**
 * The action is looked up on click, not when the button is made.
 */
export function signInButton({ actions }: StoreDesk, label: string): HTMLElement {
  return makeButton(label, () => actions.signIn(), 'btn btn-primary', 'looks-signin');
}
