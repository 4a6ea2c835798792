/** The tour's home: how far the player has come, who is next, and a region with its cities. */

import './home.css';
import {
  citiesOfRegion,
  parseStageId,
  regionStars,
  regionUnlocked,
  type TourCity,
  type TourRegionId,
  tourRegions,
} from '#core/tour/tourProgression';
import { countryName, flagElement } from '#elements/countryFlags';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { backButton, buttonRow } from '#elements/panelScreen';
import { tabKeyboardNav } from '#elements/stripKeys';
import { ROUND_LABELS } from '#tour/data/tourContent';
import {
  cityLockText,
  cityMaxStars,
  cityStars,
  cityState,
  regionLockText,
  TOUR_MAX_STARS,
  totalStars,
} from '#tour/progress/tourStates';
import { buildMapBlock } from './mapBlock';
import { buildRegionGate, lockLine, regionColour, regionMaxStars, starCount, tinted } from './pieces';
import type { TourView } from './tourView';
import type { MapDot } from './worldMap';

/**
 * The last resort for the current city, when there is neither a stage to offer nor a city played
 * before.
 */
const firstCity = 'new-york';

interface HomeHandlers {
  readonly next: string | null; // the stage to offer
  city(id: string): void;
  play(stage: string): void;
  region(id: TourRegionId): void;
  changeCountry(): void;
  back(): void;
}

interface TourHome {
  readonly el: HTMLElement;
  mounted(): void; // once it is in the page
}

/**
 * Draws a snapshot of `view`: nothing here redraws after a choice, so a new region or new stars
 * need another call. `region` is the one being looked at, which may differ from the region of the
 * current city.
 */
export function buildTourHome(view: TourView, region: TourRegionId, handlers: HomeHandlers): TourHome {
  const { progress } = view;
  const colour = regionColour(view, region);
  // The city of the offered stage goes first, then the last one visited. With no stage and 'rio'
  // as `lastCity`, 'rio' is current. The id decides both where the map's pin stands and which city
  // button is marked; the pin is hidden while another region is shown, since the dots cover the
  // shown region only.
  const current = parseStageId(handlers.next)?.city.id ?? progress.lastCity ?? firstCity;
  const map = buildMapBlock(
    mapDots(view, region),
    { id: current, name: view.names.city(current) },
    handlers.city,
  );
  const el = makeElement(
    'div',
    { class: 'screen panel wide tour-home', testid: 'tour-menu', ...tinted(colour) },
    makeElement(
      'div',
      { class: 'tw-head' },
      makeElement('h2', {}, 'World Tour'),
      starCount(totalStars(progress.best), TOUR_MAX_STARS, 'tour-total-stars'),
      countryButton(progress.country, handlers.changeCountry),
    ),
    continueButton(view, handlers),
    map.el,
    regionTabs(view, region, handlers.region),
    regionBox(view, region, current, handlers.city),
    buttonRow(backButton('tour-back', handlers.back)),
  );
  // `mounted` has to be called after `el` is in the page: the map is painted at its canvas's
  // laid-out width, which is 0 before that.
  return { el, mounted: map.mounted };
}

function countryButton(country: string, change: () => void): HTMLButtonElement {
  const button = makeButton(flagElement(country), change, 'plate tw-country', 'tour-country');
  button.append(makeElement('span', {}, 'Change'));
  // The label replaces the button's content for those who listen, so it has to name both the
  // country and the action.
  button.setAttribute('aria-label', `${countryName(country)}: change country`);
  return button;
}

function continueButton(view: TourView, { next, play }: HomeHandlers): HTMLButtonElement | null {
  const persona = next && view.persona(next);
  const stage = parseStageId(next);
  // Both are needed: the persona gives name and round, the stage gives the city. With no `next`,
  // or one that either lookup doesn't know, there is no button at all.
  if (!persona || !stage) return null;
  const text = makeElement(
    'span',
    { class: 'tw-continue-text' },
    makeElement('span', { class: 'tw-continue-t' }, 'Continue'),
    makeElement(
      'span',
      { class: 'tw-continue-s' },
      `${persona.name} · ${view.names.city(stage.city.id)} ${ROUND_LABELS[persona.round]}`,
    ),
  );
  const button = makeButton(text, () => play(persona.id), 'btn btn-primary tw-continue', 'tour-continue');
  button.prepend(makeIcon('lightning'));
  return button;
}

/**
 * Position comes from the city's content, state from the progression and the stars won. A city
 * without content has no coordinates, so its empty list makes `flatMap` drop it from the map.
 */
function mapDots(view: TourView, region: TourRegionId): MapDot[] {
  const color = regionColour(view, region);
  return citiesOfRegion(region).flatMap((city) => {
    const content = view.city(city.id);
    if (!content) return [];
    const { id, lon, lat } = content;
    return [{ id, lon, lat, color, state: cityState(city, view.progress.best) }];
  });
}

function regionTabs(view: TourView, shown: TourRegionId, show: (region: TourRegionId) => void): HTMLElement {
  const { best } = view.progress;
  const tabs = tourRegions.map((id) => {
    // A locked region only looks different. Its tab still calls `show`, so the player can see
    // which cities wait there and what opens them.
    const isOpen = regionUnlocked(id, best);
    const name = makeElement(
      'span',
      { class: 'tw-region-name' },
      view.regions.find((region) => region.id === id)?.name ?? id,
    );
    const tab = makeButton(name, () => show(id), 'plate tw-region', `tour-region-${id}`);
    tab.setAttribute('role', 'tab');
    tab.setAttribute('aria-selected', String(id === shown));
    tab.classList.toggle('active', id === shown);
    tab.classList.toggle('locked', !isOpen);
    tab.dataset.locked = String(!isOpen);
    // Each tab sets its own colour, overriding the one it would inherit from the root, which
    // belongs to the shown region.
    tab.style.setProperty('--region', regionColour(view, id));
    if (isOpen) tab.append(makeElement('span', { class: 'tw-region-stars' }, `★ ${regionStars(id, best)}`));
    else tab.append(makeIcon('lockSimple', 'ic ic-xs'), makeElement('span', { class: 'unseen' }, 'locked'));
    return tab;
  });
  const strip = makeElement('div', { class: 'tw-regions', testid: 'tour-regions' }, ...tabs);
  tabKeyboardNav(strip, document); // a choice draws the whole screen anew
  return strip;
}

/**
 * Null from `regionLockText` means open, and that one value picks both the class and the line
 * under the head: the way to the next region, or the reason for the lock. The cities are listed
 * either way. If `view.regions` lacks the region, its id serves as heading and the blurb is left
 * out.
 */
function regionBox(
  view: TourView,
  id: TourRegionId,
  current: string,
  open: (city: string) => void,
): HTMLElement {
  const { names, progress, regions } = view;
  const region = regions.find((each) => each.id === id);
  const lock = regionLockText(id, progress.best, names);
  return makeElement(
    'section',
    { class: lock === null ? 'tw-region-box' : 'tw-region-box locked', testid: 'tour-region' },
    makeElement(
      'div',
      { class: 'tw-region-head' },
      makeElement('h3', {}, region?.name ?? id),
      starCount(regionStars(id, progress.best), regionMaxStars, 'tour-region-stars'),
    ),
    region && makeElement('p', { class: 'muted tw-blurb' }, region.blurb),
    lock === null ? buildRegionGate(view, id) : lockLine('tour-region-lock', lock),
    makeElement(
      'div',
      { class: 'tw-cities' },
      ...citiesOfRegion(id).map((city) => cityButton(view, city, city.id === current, open)),
    ),
  );
}

/**
 * `city` of the view is renamed, as the parameter `city` is the progression's entry. It is called
 * here detached from the view, so an implementation of it mustn't rely on `this`.
 */
function cityButton(
  { city: contentOf, names, progress: { best } }: TourView,
  city: TourCity,
  isCurrent: boolean,
  open: (city: string) => void,
): HTMLButtonElement {
  const content = contentOf(city.id);
  // The one source for the class, `data-state`, the icon and whether a press does anything, so
  // these can't disagree.
  const state = cityState(city, best);
  const isLocked = state === 'locked';
  // The second line gives the reason for a lock if there is one, otherwise the title of the event.
  // The space after the name keeps it apart from 'Final' when the text is read as a whole.
  const text = makeElement(
    'span',
    { class: 'tw-city-text' },
    makeElement(
      'span',
      { class: 'tw-city-name' },
      `${names.city(city.id)} `,
      city.final && makeElement('span', { class: 'tw-final' }, 'Final'),
    ),
    makeElement('span', { class: 'tw-city-sub' }, cityLockText(city, best, names) ?? content?.title),
  );
  // `aria-disabled` only announces the lock and doesn't stop clicks, so the press has to test it.
  // The button can still take the focus, which lets the reason for the lock be read.
  const press = (): void => {
    if (!isLocked) open(city.id);
  };
  const button = makeButton(text, press, `plate tw-city ${state}`, `tour-city-${city.id}`);
  // Without content the country is unknown, and an empty span takes the flag's place.
  button.prepend(content ? flagElement(content.country) : makeElement('span', { class: 'flag-sm' }));
  button.append(
    isLocked ? makeIcon('lockSimple', 'ic ic-sm') : starCount(cityStars(city.id, best), cityMaxStars),
  );
  button.classList.toggle('current', isCurrent);
  button.classList.toggle('final', city.final);
  button.dataset.state = state;
  if (isLocked) button.setAttribute('aria-disabled', 'true');
  if (isCurrent) button.setAttribute('aria-current', 'location');
  return button;
}
