/** Pieces of the drawings of looks, on a square of 64 × 64 units. */
import type { Attributes } from '#elements/makeElement';
import { makeSvg } from '#elements/makeSvg';
import { colourBytes, colourFromBytes, cssColour } from '#paint/colours';

export const view = 64;

export function drawing(parts: readonly Element[]): SVGElement {
  return makeSvg('svg', { viewBox: `0 0 ${view} ${view}`, 'aria-hidden': 'true' }, ...parts);
}

export const disc = (cx: number, cy: number, r: number, fill: string, opacity = 1): SVGElement =>
  makeSvg('circle', { cx, cy, r, fill, opacity });

export const ring = (
  cx: number,
  cy: number,
  r: number,
  stroke: string,
  width: number,
  more: Attributes = {},
): SVGElement => makeSvg('circle', { cx, cy, r, fill: 'none', stroke, 'stroke-width': width, ...more });

export const area = (d: string, fill: string, opacity = 1): SVGElement =>
  makeSvg('path', { d, fill, opacity });

export const box = (x: number, y: number, width: number, height: number, fill: string): SVGElement =>
  makeSvg('rect', { x, y, width, height, fill });

/** A stroke with round ends, unless told otherwise. */
export const line = (d: string, stroke: string, width: number, more: Attributes = {}): SVGElement =>
  makeSvg('path', {
    d,
    fill: 'none',
    stroke,
    'stroke-width': width,
    'stroke-linecap': 'round',
    'stroke-linejoin': 'round',
    ...more,
  });

/** A look's colour on a material that has one of its own. */
export function tinted(colour: number, material: number): string {
  const own = colourBytes(material);
  const [r, g, b] = colourBytes(colour).map((channel, i) => Math.round((channel * own[i]) / 255));
  return cssColour(colourFromBytes(r, g, b));
}
