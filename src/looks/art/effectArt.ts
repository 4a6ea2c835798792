/**
 * What moves over a picture look, as a few still marks. Looks may share a picture: these tell which weather, or which
 * light on the table, one gets.
 */
import type { BackgroundFx, LookItem, TableFx } from '#core/catalogue/lookTypes';
import { makeSvg } from '#elements/makeSvg';
import { cssColour } from '#paint/colours';
import { drawing } from './svg';

interface Marks {
  readonly d: string; // about the origin, some 10 units across
  readonly stroke?: number; // width; absent: filled
  readonly count?: number; // 12 at most
  readonly colours?: readonly string[]; // in place of the look's accent
  readonly opacity?: number;
  readonly upright?: true;
  readonly low?: true; // side by side along the foot
}

const disc = (r: number) => `M${-r} 0a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`;
const glint = 'M0 -5Q.6 -.6 5 0 .6 .6 0 5 -.6 .6 -5 0 -.6 -.6 0 -5Z';
const flame = 'M0 5C-4 5 -5 1 -3 -2 -2 -1 -1 -1 -1 -2 -2 -6 0 -9 2 -10 1 -6 5 -4 4 1 4 4 2 5 0 5Z';
const curl = 'M0 5C-4 2 -4 -1 0 -3S4 -8 0 -11';

const kinds: Readonly<Record<BackgroundFx | TableFx, Marks>> = {
  // Weather
  snow: { d: disc(1.4) },
  rain: { d: 'M1.5 -5L-1.5 5', stroke: 0.9, upright: true },
  embers: { d: disc(1) },
  petals: { d: 'M0 -3C3 -2 3 2 0 3 -2 1 -2 -1 0 -3Z' },
  leaves: { d: 'M0 -4C4 -2 3 3 0 4 -3 3 -4 -2 0 -4ZM0 4V6' },
  motes: { d: disc(1.5), opacity: 0.6 },
  bats: {
    d: 'M0 -1L1 -2 1.5 -.5C3 -3 6 -3 8 -1 6 -1 5.5 0 5 1.5 4 .5 2.5 1 0 3 -2.5 1 -4 .5 -5 1.5 -5.5 0 -6 -1 -8 -1 -6 -3 -3 -3 -1.5 -.5L-1 -2Z',
    count: 5,
    upright: true,
    colours: ['#120c1c'],
  },
  bubbles: { d: disc(2.6), stroke: 0.8 },
  confetti: { d: 'M-2 -1H2V1H-2Z', colours: ['#ff5a6e', '#ffd23f', '#4fd6ff', '#8cf07a'] },
  stars: { d: 'M0 -3Q.4 -.4 3 0 .4 .4 0 3 -.4 .4 -3 0 -.4 -.4 0 -3Z', upright: true },
  lanterns: { d: 'M-2 -3H2C4 -1 4 1 2 3H-2C-4 1 -4 -1 -2 -3ZM0 3V5', count: 7, upright: true },
  fog: { d: 'M-9 0H7M-6 3.4H9', stroke: 2.4, opacity: 0.4, count: 5, upright: true },
  fireworks: {
    d: 'M0 -3V-8M0 3V8M3 0H8M-3 0H-8M2 -2L6 -6M-2 2L-6 6M2 2L6 6M-2 -2L-6 -6',
    stroke: 1,
    count: 3,
  },

  // Light on the table
  pulse: { d: disc(4.5), opacity: 0.55, count: 4 },
  flow: { d: 'M-5 2L0 -2 5 2', stroke: 1.4, count: 5, upright: true },
  ripple: { d: disc(3) + disc(6), stroke: 0.9, count: 3 },
  sweep: { d: 'M-14 6H48', stroke: 5, opacity: 0.6, count: 1, upright: true },
  sparkle: { d: glint, count: 8, upright: true },

  // Either
  smoke: { d: curl, stroke: 2.6, opacity: 0.65, low: true },
  fire: { d: flame, low: true },
  steam: { d: curl, stroke: 1.4, opacity: 0.9, low: true },
};

/** Spread so that no prefix of the list leaves a corner empty. */
const spots = [
  [19, 17],
  [46, 30],
  [42, 13],
  [17, 34],
  [31, 24],
  [55, 20],
  [9, 24],
  [33, 37],
  [29, 11],
  [56, 37],
  [8, 12],
  [41, 22],
] as const;

const isKind = (fx: string): fx is keyof typeof kinds => Object.hasOwn(kinds, fx);

/** Nothing for an effect that only newer games know. */
export function effectArt({ type, art }: LookItem): SVGElement[] {
  if (art.kind !== 'image') return [];
  const { fx, accent } = art;
  if (fx === undefined || !isKind(fx)) return [];
  const {
    d,
    stroke,
    count = 12,
    colours = [cssColour(accent ?? 0xffffff)],
    opacity = 1,
    upright,
    low,
  } = kinds[fx];
  const places = low ? [10, 21, 32, 43, 54].map((x) => [x, 38] as const) : spots.slice(0, count);
  const marks = places.map(([x, y], i) => {
    const colour = colours[i % colours.length];
    return makeSvg('path', {
      d,
      transform: `translate(${x} ${y}) rotate(${upright || low ? 0 : 77 * i}) scale(${0.75 + 0.1 * (i % 4)})`,
      opacity,
      ...(stroke
        ? { fill: 'none', stroke: colour, 'stroke-width': stroke, 'stroke-linecap': 'round' }
        : { fill: colour }),
    });
  });
  if (type !== 'table') return [drawing(marks)];
  // Flat on the table, or rising behind it.
  const transform = low ? 'translate(9 -17) scale(.72 .8)' : 'translate(8 9) scale(.75 .8)';
  return [drawing([makeSvg('g', { transform }, ...marks)])];
}
