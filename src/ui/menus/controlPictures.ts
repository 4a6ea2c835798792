/**
 * What the two ways to play by finger look like: a thumb on a pad below the table moves the paddle, or the finger
 * holds the paddle itself.
 */

const namespace = 'http://www.w3.org/2000/svg';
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
  const picture = draw('svg', { viewBox: '0 0 48 60', class: 'control-picture', 'aria-hidden': 'true' });
  picture.append(
    draw('path', { class: 'cp-table', d: table }),
    draw('path', { d: net + lines }),
    draw('path', { class: 'cp-handle', d: 'M24 30V36' }),
    draw('circle', { class: 'cp-paddle', cx: 24, cy: 27, r: 5.5 }),
    draw('circle', { class: 'cp-finger', cx: 24, cy: finger, r: 5 }),
  );
  return picture;
}

function draw<Tag extends keyof SVGElementTagNameMap>(
  tag: Tag,
  attributes: Readonly<Record<string, string | number>>,
): SVGElementTagNameMap[Tag] {
  const element = document.createElementNS(namespace, tag);
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value));
  return element;
}
