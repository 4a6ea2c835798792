/** What several of the tour's screens show: stars, what they are for, the way to the next region, a boss's paddle. */

import './pieces.css';
import { lookById } from '#core/catalogue/currentCatalogue';
import { type TourRegionId, tourRegions } from '#core/tour/tourProgression';
import type { TourPersona } from '#core/tour/tourTypes';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { makeSvg } from '#elements/makeSvg';
import { fallbackRewardName, tourCriteria } from '#tour/data/tourContent';
import { hasMetBit, metBitsAt } from '#tour/progress/tourProgress';
import { nextRegionGate, type RegionGate, regionGateText, TOUR_MAX_STARS } from '#tour/progress/tourStates';
import type { TourDecor, TourView } from './tourView';

export const regionMaxStars = TOUR_MAX_STARS / tourRegions.length;
const unknownRegion = '#8db3d9';

export function regionColour({ regions }: TourView, id: string): string {
  return regions.find((region) => region.id === id)?.color ?? unknownRegion;
}

/** The attribute by which a block takes on its region's colour. */
export const tinted = (colour: string): { style: string } => ({ style: `--region: ${colour}` });

export function starCount(stars: number, total: number, testId = ''): HTMLElement {
  return makeElement(
    'span',
    {
      class: 'tw-stars',
      role: 'img',
      'aria-label': `${stars} of ${total} stars`,
      ...(testId && { testid: testId }),
    },
    makeElement('span', { class: 'tw-star-ic' }, '★'),
    `${stars}/${total}`,
  );
}

export function starRow(stars: number, className = 'tw-starrow'): HTMLElement {
  return makeElement(
    'span',
    { class: className, role: 'img', 'aria-label': `${stars} of 3 stars` },
    ...[1, 2, 3].map((nth) => makeElement('span', { class: nth <= stars ? 'on' : 'off' }, '★')),
  );
}

/** What each star of a stage is for, and which of them the player has won. */
export function criteriaList({ progress }: TourView, { id, challenge }: TourPersona): HTMLElement {
  const bits = metBitsAt(progress, id);
  return makeElement(
    'ol',
    { class: 'tw-criteria' },
    ...tourCriteria(challenge).map((text, index) => {
      const met = hasMetBit(bits, index);
      return makeElement(
        'li',
        { class: met ? 'on' : '', testid: `tour-crit-${id}-${index}`, 'data-met': met },
        makeElement('span', { class: 'tw-crit-star', role: 'img', 'aria-label': met ? 'Won' : 'Open' }, '★'),
        text,
      );
    }),
  );
}

export function lockLine(testId: string, text: string): HTMLElement {
  return makeElement('p', { class: 'tw-lock', testid: testId }, makeIcon('lockSimple', 'ic ic-sm'), text);
}

/** How far a region's stars have filled the way to the next one. */
export function gateBar({ need }: RegionGate, stars: number, before = stars): HTMLElement {
  const share = (held: number): string => `${Math.round(Math.min(1, held / need) * 100)}%`;
  return makeElement(
    'div',
    { class: 'tw-gate-bar' },
    makeElement('div', { class: 'tw-gate-fill', style: `width: ${share(stars)}; --from: ${share(before)}` }),
  );
}

/** Null for the last region: nothing comes after it. */
export function buildRegionGate({ progress, names }: TourView, region: TourRegionId): HTMLElement | null {
  const gate = nextRegionGate(region, progress.best);
  if (!gate) return null;
  return makeElement(
    'div',
    { class: gate.open ? 'tw-gate open' : 'tw-gate', testid: 'tour-gate' },
    gateBar(gate, gate.stars),
    makeElement(
      'p',
      { class: 'tw-gate-text', testid: 'tour-gate-text' },
      makeIcon(gate.open ? 'check' : 'lockSimple', 'ic ic-sm'),
      regionGateText(gate, region, names),
    ),
  );
}

/** A reward's picture and name. A look that this device's catalogue doesn't hold yet is a silhouette. */
export function rewardArt(
  lookId: string,
  owner: string,
  decor: TourDecor,
): { readonly art: Element; readonly name: string } {
  const look = lookById(lookId);
  if (look) return { art: decor.art(look), name: look.name };
  return { art: silhouette(), name: fallbackRewardName(lookId, owner) };
}

function silhouette(): SVGSVGElement {
  // A round blade on its handle.
  const d =
    'M10 26a22 22 0 1 1 44 0a22 22 0 1 1-44 0M27.5 44h9v15.5a3.5 3.5 0 0 1-3.5 3.5h-2a3.5 3.5 0 0 1-3.5-3.5z';
  const look = { viewBox: '0 0 64 64', class: 'tw-silhouette', 'aria-hidden': 'true' };
  return makeSvg('svg', look, makeSvg('path', { d }));
}
