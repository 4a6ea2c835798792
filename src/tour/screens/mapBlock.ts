/** The world map on the tour's home: it leads to its cities, and a pin shows where the player is. */

import './mapBlock.css';
import { makeElement } from '#elements/makeElement';
import { labelSide, type MapDot, paintTourMap, pickMapCity, projectMap } from './worldMap';

const fingerPx = 18;
const leastRadius = 0.025; // in map widths

interface MapBlock {
  readonly el: HTMLElement;
  mounted(): void; // once it is in the page
}

/** The keyboard and those who listen have the list of cities. */
export function buildMapBlock(
  dots: readonly MapDot[],
  current: { readonly id: string; readonly name: string },
  open: (city: string) => void,
): MapBlock {
  const canvas = makeElement('canvas', { class: 'tw-map-canvas', 'aria-hidden': 'true' });
  const el = makeElement('div', { class: 'tw-map', testid: 'tour-map' }, canvas, pin(dots, current));

  el.addEventListener('click', ({ clientX, clientY }) => {
    const { left, top, width, height } = canvas.getBoundingClientRect();
    if (width === 0) return;
    const point = { x: (clientX - left) / width, y: (clientY - top) / height };
    const dot = pickMapCity(dots, point, Math.max(leastRadius, fingerPx / width));
    if (dot && dot.state !== 'locked') open(dot.id);
  });

  const mounted = (): void => {
    let painted = 0; // px
    const sizes = new ResizeObserver(() => {
      if (!canvas.isConnected) sizes.disconnect();
      else if (canvas.clientWidth !== painted) paint();
    });
    const paint = (): void => {
      painted = canvas.clientWidth;
      paintTourMap(canvas, dots);
    };
    paint();
    sizes.observe(canvas);
  };
  return { el, mounted };
}

function pin(dots: readonly MapDot[], current: { readonly id: string; readonly name: string }): HTMLElement {
  const dot = dots.find(({ id }) => id === current.id);
  const pin = makeElement(
    'span',
    { class: 'tw-pin', testid: 'tour-map-current', 'aria-hidden': 'true' },
    makeElement('span', { class: 'tw-pin-label' }, current.name),
  );
  pin.hidden = !dot;
  if (!dot) return pin;
  const { x, y } = projectMap(dot.lon, dot.lat);
  pin.style.left = `${(100 * x).toFixed(2)}%`;
  pin.style.top = `${(100 * y).toFixed(2)}%`;
  pin.classList.add(labelSide(dot, dots));
  return pin;
}
