/*
 * Builds a city's screen as one element: a head with skyline, flag, titles and stars, then the
 * flavour text, a card for each opponent and a way back. It keeps no state and reads the progress
 * while building, so newly won stars need a new build. `play` goes unchanged to the cards, which
 * call it with the id of their stage. The region's colour is set on the root as a custom property,
 * which the blocks inside inherit.
 */
import './city.css';
import { flagElement } from '#elements/countryFlags';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow } from '#elements/panelScreen';
import type { TourCityContent } from '#tour/data/tourContent';
import { cityMaxStars, cityStars } from '#tour/progress/tourStates';
import { buildOpponentCard } from './opponentCard';
import { regionColour, starCount, tinted } from './pieces';
import { buildSkyline } from './skyline';
import type { TourDecor, TourView } from './tourView';

/** A city and the four who play there. */
export function buildTourCity(
  view: TourView,
  city: TourCityContent,
  { play, back }: { play(stage: string): void; back(): void },
  decor: TourDecor,
): HTMLElement {
  return makeElement(
    'div',
    {
      class: 'screen panel wide tour-city',
      testid: 'tour-city',
      ...tinted(regionColour(view, city.region)),
    },
    makeElement(
      'div',
      { class: 'tw-city-head' },
      buildSkyline(city.scene.backdrop),
      flagElement(city.country, 'flag-md', true),
      makeElement(
        'div',
        { class: 'tw-city-title' },
        makeElement('p', { class: 'tw-event' }, city.title),
        makeElement('h2', {}, city.name),
      ),
      starCount(cityStars(city.id, view.progress.best), cityMaxStars, 'tour-city-stars'),
    ),
    makeElement('p', { class: 'muted tw-flavour' }, city.flavour),
    makeElement(
      'div',
      { class: 'tw-opps' },
      ...city.opponents.map((persona) => buildOpponentCard(view, persona, city, play, decor)),
    ),
    buttonRow(backButton('tour-city-back', back)),
  );
}
