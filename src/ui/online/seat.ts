/** The place of the opponent: open while one is looked for, taken once one is there. */

import type { MatchKind } from '#core/match/matchRules';
import { flagElement } from '#elements/countryFlags';
import { type Child, makeElement } from '#elements/makeElement';
import { rankBadge, ratingChip } from '#elements/widgets';
import type { PlayerSummary } from '#wire/account';
import { showsRating } from './pairing';

/** A ball goes to and fro in it, so that the wait is seen to go on. */
export function openSeat(...call: readonly Child[]): HTMLElement {
  return makeElement(
    'div',
    { class: 'seat plate open' },
    makeElement('span', { class: 'seat-call', role: 'status' }, ...call),
    makeElement('span', { class: 'rally', 'aria-hidden': 'true' }),
  );
}

/** The same as a whole court: the player's own paddle at one end, and a place for another at the other. */
export function openCourt(call: Child): HTMLElement {
  const court = openSeat(call);
  court.classList.add('court');
  court
    .querySelector('.rally')
    ?.append(makeElement('span', { class: 'paddle' }), makeElement('span', { class: 'paddle awaited' }));
  return court;
}

export function takenSeat(
  intro: string,
  { country, name, rating, ...player }: PlayerSummary,
  kind?: MatchKind,
): HTMLElement {
  return makeElement(
    'div',
    { class: 'seat plate taken' },
    intro && makeElement('span', { class: 'seat-intro' }, intro),
    flagElement(country, 'flag-md'),
    makeElement('span', { class: 'seat-name', testid: 'paired-name' }, name),
    ...(kind && showsRating(kind, player)
      ? [ratingChip(rating, 'rating', 'paired-rating'), rankBadge(rating)]
      : []),
  );
}
