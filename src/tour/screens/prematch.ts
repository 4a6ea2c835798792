/*
 * Builds the last screen before a match: the event, the opponent with flag, round and stars, the
 * challenge, the criteria, the caller's own controls and the buttons. Stars and criteria are read
 * from `view.progress` while building, so the element is a snapshot. The values chosen in `extras`
 * are never read here, and `play` is given no stage: the caller has to know both when it is
 * called.
 */
import './prematch.css';
import { starsOf } from '#core/tour/tourProgression';
import type { TourPersona } from '#core/tour/tourTypes';
import { flagElement } from '#elements/countryFlags';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, mainButton } from '#elements/panelScreen';
import { CHALLENGE_TEXTS, ROUND_LABELS, type TourCityContent, tourRubberLabel } from '#tour/data/tourContent';
import { criteriaList, regionColour, starRow, tinted } from './pieces';
import { buildSkyline } from './skyline';
import type { TourView } from './tourView';

/** The opponent once more, what to win, and what the player chooses for the match (`extras`). */
export function buildTourPrematch(
  view: TourView,
  persona: TourPersona,
  city: TourCityContent,
  extras: readonly HTMLElement[],
  { play, back }: { play(): void; back(): void },
): HTMLElement {
  // No lock is tested here, so whoever opens this screen decides that the stage may be played. The
  // challenge line and the criteria both draw on `challenge` of the same persona, which keeps them
  // in agreement.
  const { archetype, boss, challenge, country, id, name, round, rubber } = persona;
  return makeElement(
    'div',
    {
      class: boss ? 'screen panel tour-prematch boss' : 'screen panel tour-prematch',
      testid: 'tour-prematch',
      ...tinted(regionColour(view, city.region)),
    },
    makeElement('p', { class: 'tw-event' }, `${city.title} · ${city.name}`),
    makeElement(
      'div',
      { class: 'tw-versus' },
      buildSkyline(city.scene.backdrop),
      flagElement(country, 'flag-md', true),
      makeElement('span', { class: 'tw-round' }, ROUND_LABELS[round]),
      starRow(starsOf(view.progress.best, id)),
      makeElement('h2', {}, name),
      boss && makeElement('p', { class: 'tw-nick' }, `“${boss.nickname}”`),
      makeElement('p', { class: 'tw-opp-meta' }, `${archetype} · ${tourRubberLabel(rubber)}`),
    ),
    makeElement(
      'p',
      { class: 'tw-challenge', testid: 'tour-prematch-challenge' },
      makeElement('span', { class: 'tw-star-ic', 'aria-hidden': 'true' }, '★'),
      `Challenge: ${CHALLENGE_TEXTS[challenge]}`,
    ),
    criteriaList(view, persona),
    ...extras,
    buttonRow(backButton('tour-prematch-back', back), mainButton('Play', play, 'tour-play', 'lightning')),
  );
}
