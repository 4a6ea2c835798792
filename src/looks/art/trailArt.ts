/*
 * Draws a trail that runs from a ball at the upper right down to the lower left, with one drawing
 * function for each kind. Most kinds that repeat a mark share a helper, which walks along the way
 * and hands over the position and how far along it lies; the drawing then varies size, side or
 * opacity by that or by the index. Paths are made about the origin and moved into place by a
 * transform. The ball usually comes last, so that it covers the trail's start.
 */
import type { LookItem, TrailKind } from '#core/catalogue/lookTypes';
import { makeSvg } from '#elements/makeSvg';
import { cssColour } from '#paint/colours';
import { resolveTrailStyle } from '#paint/lookStyles';
import { area, disc, drawing, line, ring } from './svg';

const yellow = '#ffe14a';
const ink = '#111';

/** `a` and `b` are the look's first two colours, or its only one twice. */
type Draw = (a: string, b: string, colours: readonly string[]) => SVGElement[];

export function trailArt({ id }: LookItem): SVGElement {
  const style = resolveTrailStyle(id);
  // A look without a trail shows just the ball, larger and in the middle.
  if (!style) return drawing([disc(32, 32, 9, yellow)]);
  const colours = style.colors.map(cssColour);
  const [a, b = a] = colours;
  return drawing(drawings[style.kind](a, b, colours));
}

const ball = (): SVGElement => disc(52, 18, 8, yellow);

interface Place {
  readonly x: number;
  readonly y: number;
  readonly t: number; // 0 at the ball to 1 at the end of the trail
}

/** Marks on the way from the ball to the lower left. */
function marks(count: number, first: number, step: number, draw: (at: Place, i: number) => SVGElement) {
  return Array.from({ length: count }, (_, i) => {
    const t = first + step * i;
    // Half way along, t = 0.5 gives (26, 33.5). The way falls 25 for 40 to the left, a slope of
    // about 32 degrees, hence the -32 in several turns below.
    return draw({ x: 46 - 40 * t, y: 21 + 25 * t, t }, i);
  });
}
/**
 * The way's direction (-40, 25) turned by a right angle and cut to length 1: 25 / 47.2 and 40 /
 * 47.2. A new direction in marks needs new numbers here.
 */
const across = [0.53, 0.848] as const; // to one side of that way

/**
 * SVG applies these from right to left: the mark is scaled and turned about its own origin, then
 * moved. A text scale such as "-1 1" allows mirroring.
 */
const place = ({ x, y }: Pick<Place, 'x' | 'y'>, degrees: number, scale: number | string = 1): string =>
  `translate(${x} ${y}) rotate(${degrees}) scale(${scale})`;

/**
 * Runs from the tail to the ball: radius 3 and opacity 0.25 at (10, 44) grow to 6.6 and 0.77 at
 * (42, 24). Colours repeat when there are fewer than five.
 */
const puffs: Draw = (_a, _b, colours) => [
  ...[0, 1, 2, 3, 4].map((i) =>
    disc(10 + 8 * i, 44 - 5 * i, 3 + 0.9 * i, colours[i % colours.length], 0.25 + 0.13 * i),
  ),
  ball(),
];

const drawings: Readonly<Record<TrailKind, Draw>> = {
  bubbles: puffs,
  sparks: puffs,
  wind: puffs,
  flames: puffs,
  lightning: (a, b, colours) => [...puffs(a, b, colours), line('M8 50L20 38 22 44 34 30 36 36 45 24', b, 2)],

  silk: (a) => [
    area('M46 12C34 16 36 29 25 33 14 37 9 46 4 60 14 50 22 49 31 44 42 38 42 30 54 25Z', a, 0.75),
    line('M45 17C36 23 38 32 27 38 17 43 12 48 6 57', 'white', 0.8, { opacity: 0.9 }),
    ball(),
  ],

  fireflies: (a) => [
    line('M46 18C36 16 32 30 22 32S12 42 6 44', a, 1, { opacity: 0.7 }),
    line('M48 23C40 30 36 26 28 36S18 48 10 52', a, 1, { opacity: 0.55 }),
    line('M51 26C48 38 36 38 32 46S22 54 16 58', a, 1, { opacity: 0.45 }),
    ball(),
    ...[
      [40, 14],
      [61, 23],
      [44, 28],
    ].flatMap(([x, y]) => [disc(x, y, 2.2, 'white'), disc(x, y, 4, a, 0.35)]),
  ],

  // Each streak is laid twice, first in ink and 2.4 wider, which leaves an outline of 1.2 on
  // either side.
  toon: (a) => [
    ...(
      [
        ['M40 19C28 22 16 30 7 42', 4.5],
        ['M43 26C32 31 24 38 17 49', 3.5],
        ['M48 30C41 35 35 42 31 51', 3],
      ] as const
    ).flatMap(([way, width]) => [line(way, ink, width + 2.4), line(way, a, width)]),
    makeSvg('ellipse', {
      rx: 10,
      ry: 7,
      fill: yellow,
      stroke: ink,
      'stroke-width': 2,
      transform: place({ x: 50, y: 20 }, -28),
    }),
    makeSvg('path', {
      d: round(10, (i) => (i % 2 === 0 ? 8 : 3.8), -Math.PI / 2),
      fill: '#ffd23f',
      stroke: ink,
      'stroke-width': 1.4,
      transform: place({ x: 49, y: 48 }, 10),
    }),
  ],

  zip: (a, b) => [
    ...marks(9, 0.12, 0.1, ({ x, y, t }, i) => {
      const isBelow = i % 2 === 1;
      // The two rows stand 5.5 from the way at t = 0.12 and close in until t = 0.6, from where 1.5
      // remains.
      const open = 1.5 + 5 * Math.max(0, 1 - t / 0.6);
      // Full size up to t = 0.6, then shrinking to 0.36 at the last tooth, t = 0.92. More teeth or
      // a longer step could bring it to zero.
      const size = 1 - Math.max(0, (t - 0.6) / 0.5);
      return makeSvg('rect', {
        x: -2 * size,
        y: -1.5 * size,
        width: 4 * size,
        height: 3 * size,
        fill: isBelow ? a : b,
        transform: place({ x, y: isBelow ? y + open : y - open }, -32),
      });
    }),
    ball(),
  ],

  sonar: (a) => [
    ...marks(4, 0.18, 0.22, ({ x, y }, i) => {
      // Radii run 3, 5.6, 8.2, 10.8. Dash and gap together take 3.1 r of a circumference of 6.28
      // r, so a ring shows as two arcs at any size.
      const r = 3 + 2.6 * i;
      return ring(x, y, r, a, 1.4, {
        'stroke-dasharray': `${2.2 * r} ${0.9 * r}`,
        opacity: 0.95 - 0.2 * i,
      });
    }),
    ball(),
  ],

  squadron: (a, b) => [
    ...marks(4, 0.22, 0.22, ({ x, y }, i) => {
      // Besides the side, this sets the heading: 3 · 6 - 32 is -14 degrees and 3 · -6 - 32 is -50,
      // so neighbours point 18 degrees to either side of the way.
      const off = i % 2 === 1 ? 6 : -6;
      return makeSvg('path', {
        d: 'M8 0L-6 -5 -3 0 -6 5Z',
        fill: i % 2 === 1 ? b : a,
        stroke: ink,
        'stroke-opacity': 0.4,
        'stroke-width': 0.6,
        transform: place({ x: x + 0.4 * off, y: y + off }, 3 * off - 32, 1 - 0.16 * i),
      });
    }),
    ball(),
  ],

  ink: (a, b) => [
    area('M42 18C30 22 14 34 5 53 16 44 24 43 31 38 38 33 43 31 48 26Z', a),
    line('M40 25C30 29 20 36 12 46', b, 0.9),
    disc(30, 21, 1.8, a),
    disc(23, 24, 1.2, a),
    makeSvg('path', {
      d: 'M47 41C49 37 52 42 54 43S60 41 59 45 61 49 59 51 57 57 54 54 49 59 48 55 42 56 44 51 39 47 43 46 45 44 47 41Z',
      fill: a,
      stroke: b,
      'stroke-width': 0.9,
    }),
    ball(),
  ],

  clockwork: (a, b) => [
    ...marks(2, 0.22, 0.23, (at, i) => {
      const r = i === 0 ? 5.5 : 5;
      // Two corners out and two in, over 24 corners, make six teeth. The hole is a second outline
      // in the same path and runs the same way round, so it stays open only under the even-odd
      // rule.
      const rim = round(24, (k) => (k % 4 === 1 || k % 4 === 2 ? r : 0.76 * r), 0.3 * i);
      return makeSvg('path', {
        d: rim + round(24, () => 0.4 * r),
        fill: a,
        'fill-rule': 'evenodd',
        transform: place(at, 0),
      });
    }),
    ...(
      [
        [0.7, -40, 7],
        [0.72, 70, 5],
        [0.9, 20, 6],
        [0.92, 150, 4],
      ] as const
    ).flatMap(([at, degrees, length]) =>
      marks(1, at, 0, (here) =>
        line(`M1.5 0h${length}`, b, 1.3, { opacity: Math.min(1, 1.6 - at), transform: place(here, degrees) }),
      ),
    ),
    ball(),
  ],

  soap: (a, b) => [
    ...marks(6, 0.16, 0.15, ({ x, y }, i) => {
      const isOdd = i % 2 === 1;
      // Radii go 2.6, 4.5, 2.6, 6, 2.6, 4.5: the fourth is the one large bubble.
      const r = i === 3 ? 6 : isOdd ? 4.5 : 2.6;
      const colour = isOdd ? b : a;
      return ring(x, y - 0.8 * i, r, colour, 1.1, {
        fill: colour,
        'fill-opacity': 0.2,
        'stroke-dasharray': `${3.6 * r} ${1.2 * r}`,
        opacity: 1 - 0.12 * i,
      });
    }),
    ball(),
  ],

  peel: (a, b) => [
    ...marks(4, 0.2, 0.22, (at, i) => {
      // Grows faster than the scale below shrinks: 1.6 at full size first, 4.3 at 0.7 last, so the
      // marks still spread towards the end.
      const wide = 1.6 + 0.9 * i;
      // Replaces the round ends and joins that line gives by default.
      const sharp = { 'stroke-linecap': 'butt', 'stroke-linejoin': 'miter' };
      return makeSvg(
        'g',
        { transform: place(at, i % 2 === 1 ? 50 : 66, 1 - 0.1 * i), opacity: 1 - 0.18 * i },
        line(`M0 -4V4M0 -1Q${-wide} -1 ${-wide} 3M0 -1Q${wide} -1 ${wide} 3`, a, 1.6, sharp),
        line('M-1.6 -4H1.6', b, 1.6, sharp),
      );
    }),
    ball(),
  ],

  ruler: (a, b) => [
    ...marks(9, 0.14, 0.09, ({ x, y }, i) => {
      const isShort = i % 2 === 1;
      // Ticks start 4 units to one side of the way. Long ones, 8, end as far on the other side;
      // short ones, 4, stop on the way itself.
      const [dx, dy] = across;
      const length = isShort ? 4 : 8;
      return line(`M${x - 4 * dx} ${y - 4 * dy}l${length * dx} ${length * dy}`, isShort ? b : a, 1.3, {
        opacity: 1 - 0.08 * i,
      });
    }),
    ball(),
  ],

  footrace: (a, b) => [
    ...marks(5, 0.16, 0.17, ({ x, y }, i) => {
      // One sign does two jobs: it puts the print 2.6 units to its side of the way and mirrors the
      // shape, so left and right alternate. The shape points up, and 58 degrees, 90 less 32, turns
      // it towards the ball.
      const foot = i % 2 === 1 ? 1 : -1;
      const [dx, dy] = across;
      return makeSvg('path', {
        d: 'M-1.6 1.4C-2.6 -1 -2.4 -5 0 -5.2S2.4 -2 1.6 1.4ZM-1.5 2.3H1.5C2 4.8 1 5.4 0 5.4S-2 4.8 -1.5 2.3Z',
        fill: a,
        stroke: b,
        'stroke-width': 0.6,
        opacity: 1 - 0.13 * i,
        transform: place({ x: x + 2.6 * foot * dx, y: y + 2.6 * foot * dy }, 58, `${foot} 1`),
      });
    }),
    ball(),
  ],
};

/** Corners about the origin, closed. */
function round(count: number, radius: (i: number) => number, turn = 0): string {
  const corners = Array.from({ length: count }, (_, i) => {
    // Angles start at the right and go clockwise, as y points down. The star's quarter turn back
    // puts its first corner on top; its ten corners, alternately 8 and 3.8 out, give five points.
    const angle = turn + (2 * Math.PI * i) / count;
    return `${radius(i) * Math.cos(angle)} ${radius(i) * Math.sin(angle)}`;
  });
  return `M${corners.join('L')}Z`;
}
