/**
 * The end of a match of the tour.
 *
 * It stands at once with what the device knows, and tells the stars one by one. The server may correct it: its answer
 * comes through the handle.
 */

import './result.css';
import type { TourPersona } from '#core/tour/tourTypes';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { mainButton } from '#elements/panelScreen';
import { ROUND_LABELS, type TourCityContent, type TourRegion, tourCriteria } from '#tour/data/tourContent';
import type { RegionGate } from '#tour/progress/tourStates';
import { gateBar, regionMaxStars, starCount, tinted } from './pieces';

export type Marks = readonly [won: boolean, heldTo7: boolean, challenge: boolean];

interface TourResultInfo {
  readonly won: boolean;
  readonly score: readonly [number, number]; // the player's first
  readonly persona: TourPersona;
  readonly city: TourCityContent;
  readonly region: TourRegion | null;
  readonly met: Marks;
  readonly regionBefore: number; // stars
  readonly regionAfter: number;
  readonly gate: RegionGate | null;
  readonly gateText: string | null;
  readonly next: string | null; // "name · city"
}

export interface TourResultHandle {
  readonly el: HTMLElement;
  setMet(marks: Marks): void;
  note(text: string): void;
  refuse(text: string): void; // the server doesn't count the match, so nothing that it promised comes true
  askToSignIn(text: string): void;
  unlocked(regions: readonly string[]): void; // by name
}

interface ResultHandlers {
  primary(): void;
  city(): void;
  menu(): void;
}

const firstStarMs = 350;
const nextStarMs = 450;

const enters = (nth: number): string => `--d: ${firstStarMs + nth * nextStarMs}ms`;

/** `earned`: the lines of what the match brought, filled in by whoever hears from the server. */
export function buildTourResult(
  info: TourResultInfo,
  handlers: ResultHandlers,
  earned: readonly HTMLElement[],
): TourResultHandle {
  const { won, score, persona, city, region } = info;
  const { boss } = persona;
  const stars = starLine(won);
  const note = makeElement('p', {
    class: 'tr-note',
    testid: 'tour-result-note',
    role: 'status',
    hidden: '',
  });
  const unlockedText = makeElement('span', {});
  const unlocked = makeElement(
    'p',
    { class: 'tr-unlocked', testid: 'tour-region-unlocked', role: 'status', hidden: '' },
    makeIcon('globeHemisphereWest'),
    unlockedText,
  );
  const criteria = tourCriteria(persona.challenge).map(criterion);
  const toTour = makeButton('Tour', handlers.menu, 'btn', 'result-menu');
  const main = mainWay(info, handlers.primary);
  const el = makeElement(
    'div',
    {
      class: `screen panel overlay result tour-result ${won ? 'won' : 'lost'}${boss ? ' boss' : ''}`,
      testid: 'result',
      ...(region && tinted(region.color)),
    },
    makeElement(
      'div',
      { class: 'res-head' },
      makeElement('h2', {}, won ? 'You win!' : 'You lose'),
      makeElement('p', { class: 'final-score' }, `${score[0]} – ${score[1]}`),
    ),
    makeElement('p', { class: 'muted' }, `${city.title} · ${ROUND_LABELS[persona.round]} · ${persona.name}`),
    boss &&
      makeElement(
        'p',
        { class: 'tr-taunt', testid: 'tour-taunt' },
        makeElement('span', { class: 'tr-taunt-who' }, `${persona.name}:`),
        ` “${won ? boss.taunts.lose : boss.taunts.win}”`,
      ),
    stars.el,
    makeElement('ol', { class: 'tr-criteria' }, ...criteria.map((each) => each.el)),
    makeElement(
      'div',
      { class: 'tr-more' },
      note,
      boss && won && stamp(city),
      unlocked,
      regionBlock(info),
      ...earned,
      won && info.next !== null && makeElement('p', { class: 'tr-next' }, `Next: ${info.next}`),
    ),
    makeElement(
      'div',
      { class: 'row res-actions' },
      toTour,
      makeButton('City', handlers.city, 'btn', 'tour-result-city'),
      main.button,
    ),
  );
  el.addEventListener('click', ({ target }) => {
    if (target instanceof Element && !target.closest('button')) el.classList.add('tr-skip');
  });

  const setMet = (marks: Marks): void => {
    const lit = marks.map((met) => won && met);
    stars.light(lit);
    criteria.forEach(({ show }, nth) => {
      show(lit[nth]);
    });
  };
  setMet(info.met);
  const tell = (text: string): void => {
    note.textContent = text;
    note.hidden = false;
  };
  return {
    el,
    setMet,
    note: tell,
    refuse(text) {
      tell(text);
      setMet([false, false, false]);
      for (const promise of el.querySelectorAll('.tr-stamp, .tr-region, .tr-next')) promise.remove();
      if (!won) return;
      main.lead('Tour', handlers.menu);
      toTour.remove();
    },
    askToSignIn(text) {
      tell(text);
      main.lead('Sign in', handlers.menu);
    },
    unlocked(regions) {
      if (regions.length === 0) return;
      unlockedText.textContent = `${regions.join(', ')} unlocked!`;
      unlocked.hidden = false;
    },
  };
}

function starLine(won: boolean): { readonly el: HTMLElement; light(lit: readonly boolean[]): void } {
  const stars = [0, 1, 2].map((nth) => makeElement('span', { class: 'tr-star', style: enters(nth) }, '★'));
  const el = makeElement(
    'div',
    { class: won ? 'tr-stars' : 'tr-stars none', testid: 'tour-result-stars', role: 'img' },
    ...stars,
  );
  const light = (lit: readonly boolean[]): void => {
    stars.forEach((star, nth) => {
      star.classList.toggle('on', lit[nth]);
    });
    const count = lit.filter(Boolean).length;
    el.dataset.stars = String(count);
    el.setAttribute('aria-label', `${count} of 3 stars`);
  };
  return { el, light };
}

function criterion(text: string, nth: number): { readonly el: HTMLElement; show(met: boolean): void } {
  const mark = makeElement('span', { class: 'tr-mark', role: 'img' });
  const el = makeElement('li', { testid: `tour-crit-${nth}`, style: enters(nth) }, mark, text);
  const show = (met: boolean): void => {
    el.className = met ? 'met' : 'missed';
    el.dataset.met = String(met);
    mark.setAttribute('aria-label', met ? 'Met' : 'Missed');
    mark.replaceChildren(met ? makeIcon('check', 'ic ic-sm') : makeElement('span', { class: 'tr-x' }, '✕'));
  };
  return { el, show };
}

function stamp({ name, title }: TourCityContent): HTMLElement {
  return makeElement(
    'div',
    { class: 'tr-stamp', testid: 'tour-stamp' },
    makeElement('span', { class: 'tr-stamp-city' }, name),
    makeElement('span', { class: 'tr-stamp-event' }, `${title} champion`),
  );
}

function regionBlock({ region, regionBefore, regionAfter, gate, gateText }: TourResultInfo): HTMLElement {
  return makeElement(
    'div',
    { class: 'tr-region', testid: 'tour-result-region' },
    makeElement('span', { class: 'tr-region-name' }, region?.name),
    starCount(regionAfter, regionMaxStars),
    gate && gateBar(gate, regionAfter, regionBefore),
    gateText !== null && makeElement('p', { class: 'tw-gate-text' }, gateText),
  );
}

/** The main button. It may come to lead elsewhere while the player looks at it. */
function mainWay(
  { won, next }: TourResultInfo,
  primary: () => void,
): { readonly button: HTMLButtonElement; lead(label: string, go: () => void): void } {
  let way = primary;
  const press = (): void => way();
  const wayOn = next === null ? 'Tour' : 'Continue';
  const button = won
    ? mainButton(wayOn, press, 'result-primary', 'caretRight')
    : mainButton('Try again', press, 'result-primary', 'arrowCounterClockwise');
  return {
    button,
    lead(label, go) {
      way = go;
      button.replaceChildren(makeIcon('caretRight', 'ic ic-sm'), label);
    },
  };
}
