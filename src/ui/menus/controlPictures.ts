/**
 * What the two ways to play by finger look like: a thumb on a pad below the table moves the paddle, or the finger
 * holds the paddle itself.
 */

import { makeSvg } from '#elements/makeSvg';

const table = 'M16 4H32L41 27H7Z';
const net = 'M9 14H39';
const pad = 'M6 39H42V58H6Z';
const sideways = (y: number): string => `M13 ${y - 3}L9.5 ${y}L13 ${y + 3}M35 ${y - 3}L38.5 ${y}L35 ${y + 3}`;

interface Picture {
  readonly lines: string;
  readonly finger: number; // its height; the paddle is always in the same place
}

const pictures: Readonly<Record<'pad' | 'drag', Picture>> = {
  pad: { lines: pad + sideways(48.5), finger: 48.5 },
  drag: { lines: sideways(41), finger: 41 },
};

export function controlPicture(control: 'pad' | 'drag'): SVGSVGElement {
  const { lines, finger } = pictures[control];
  return makeSvg(
    'svg',
    { viewBox: '0 0 48 60', class: 'control-picture', 'aria-hidden': 'true' },
    makeSvg('path', { class: 'cp-table', d: table }),
    makeSvg('path', { d: net + lines }),
    makeSvg('path', { class: 'cp-handle', d: 'M24 30V36' }),
    makeSvg('circle', { class: 'cp-paddle', cx: 24, cy: 27, r: 5.5 }),
    makeSvg('circle', { class: 'cp-finger', cx: 24, cy: finger, r: 5 }),
  );
}
