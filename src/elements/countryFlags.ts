/**
 * Country flags as elements.
 *
 * A flag costs little, a menu full of them delays the first picture. So start-up turns deferred drawing on:
 * flags show a grey field until the browser has time to spare.
 */

import { flagDesigns } from './flagDesigns';
import { makeSvg } from './makeSvg';
import { flagDesign, renderFlagSvg } from './renderFlagSvg';

const placeholder = '<rect width="120" height="80" fill="#3a4250"/>';

const markupByCode = new Map<string, string>();
const waiting = new Map<SVGSVGElement, { readonly code: string; readonly title: boolean }>();
let deferring = false;

export function countryName(code: string): string {
  return flagDesign(code)?.name ?? code;
}

/** The codes of all countries, by name. In plain order: the rules of a language take 20 ms to load. */
export const countryCodes: readonly string[] = Object.keys(flagDesigns).sort((a, b) =>
  countryName(a) < countryName(b) ? -1 : 1,
);

/** A flag element without a country, for `drawFlag`. The style keeps its box at 3:2. */
export function newFlagSvg(className: string): SVGSVGElement {
  return makeSvg('svg', {
    viewBox: '0 0 120 80',
    preserveAspectRatio: 'none',
    role: 'img',
    class: `${className} flag-art`,
  });
}

function paint(flag: SVGSVGElement, code: string, title: boolean, markup: string): void {
  const name = countryName(code);
  flag.setAttribute('aria-label', name);
  const tooltip = `<title>${name.replaceAll('&', '&amp;').replaceAll('<', '&lt;')}</title>`;
  flag.innerHTML = title ? tooltip + markup : markup;
}

/** Draws a country into a flag element; with `title` the player sees the name as a tooltip. */
export function drawFlag(flag: SVGSVGElement, code: string, title = false): void {
  let markup = markupByCode.get(code);
  if (markup === undefined && deferring) {
    waiting.set(flag, { code, title });
    paint(flag, code, title, placeholder);
    return;
  }
  waiting.delete(flag);
  if (markup === undefined) {
    markup = renderFlagSvg(code);
    markupByCode.set(code, markup);
  }
  paint(flag, code, title, markup);
}

export function flagElement(code: string, className = 'flag-sm', title = false): SVGSVGElement {
  const flag = newFlagSvg(className);
  drawFlag(flag, code, title);
  return flag;
}

export function deferFlags(): void {
  deferring = true;
}

function paintDeferredFlags(): void {
  deferring = false;
  const flags = [...waiting];
  waiting.clear();
  for (const [flag, { code, title }] of flags) drawFlag(flag, code, title);
}

type Schedule = (paint: () => void, timeoutMs: number) => void;

const whenIdle: Schedule = (paint, timeoutMs) => {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(paint, { timeout: timeoutMs });
  else setTimeout(paint, 50);
};

/** Ends the deferral as soon as the browser is idle, at the latest after the time-out. */
export function schedulePaintDeferredFlags(timeoutMs = 1000, schedule: Schedule = whenIdle): void {
  if (deferring) schedule(paintDeferredFlags, timeoutMs);
}
