/** The flat shapes that trails are made of, as triangles. */

type Place = readonly [x: number, y: number, z: number];

interface Corner {
  readonly at: Place;
  readonly shade: number; // brightness
  readonly tone?: number; // share of the second colour
  readonly bentTo?: Place; // where it lies in the shape's second form
}

/** Every three corners are a triangle. */
export type Shape = readonly Corner[];

const corner = (x: number, y: number, shade: number, tone = 0): Corner => ({ at: [x, y, 0], shade, tone });

/** Triangles that share their first corner. */
const fan = ([first, ...others]: readonly Corner[]): Corner[] =>
  others.slice(1).flatMap((to, i) => [first, others[i], to]);

/** Its tip, narrower than its base, points along x. */
export const tooth: Shape = fan([
  corner(-0.5, -0.5, 0.85),
  corner(0.5, -0.27, 1),
  corner(0.5, 0.27, 1),
  corner(-0.5, 0.5, 0.85),
]);

/** Flies along z; every fold catches the light in its own way. Seen from above it is a dart with a dark keel. */
export const paperPlane: Shape = [
  { at: [0, 0, 0.72], shade: 1 },
  { at: [-0.42, 0.07, -0.48], shade: 1 },
  { at: [-0.07, 0, -0.34], shade: 0.9 },
  { at: [0, 0, 0.72], shade: 0.35 },
  { at: [-0.07, 0, -0.34], shade: 0.35 },
  { at: [0.07, 0, -0.34], shade: 0.35 },
  { at: [0, 0, 0.72], shade: 0.85 },
  { at: [0.07, 0, -0.34], shade: 0.75 },
  { at: [0.42, 0.07, -0.48], shade: 0.8 },
];

/** Six teeth and a round hole. */
export const gear: Shape = Array.from({ length: 24 }, (_, k) => {
  const at = (i: number, radius: number) => {
    const angle = (i / 24) * 2 * Math.PI;
    return corner(radius * Math.cos(angle), radius * Math.sin(angle), radius > 0.4 ? 0.8 : 1);
  };
  const rim = (i: number) => at(i, i % 4 === 1 || i % 4 === 2 ? 0.5 : 0.38);
  return fan([at(k, 0.2), rim(k), rim(k + 1), at(k + 1, 0.2)]);
}).flat();

/** Of a clock: a needle of length 1 along y, with a short tail. */
export const clockHand: Shape = [
  corner(-0.06, 0, 1),
  corner(0.06, 0, 1),
  corner(0, 1, 0.75),
  corner(-0.06, 0, 1),
  corner(0, -0.18, 0.8),
  corner(0.06, 0, 1),
];

/** The anchor that lets a clock's wheel go tooth by tooth: two arms and a stem. */
export const pallet: Shape = [
  corner(-0.5, -0.3, 0.8),
  corner(-0.43, -0.3, 0.8),
  corner(0, 0.1, 1),
  corner(0.5, -0.3, 0.8),
  corner(0, 0.1, 1),
  corner(0.43, -0.3, 0.8),
  corner(-0.035, 0.05, 1),
  corner(0.035, 0.05, 1),
  corner(0, 0.5, 0.9),
];

/** One strip of peel, straight and curled open. */
function peelStrip(side: -1 | 0 | 1): Corner[] {
  const isMiddle = side === 0;
  const middle = (edge: number): Corner => ({
    at: [0.06 * side + edge, -0.03, 0],
    shade: 0.95,
    bentTo: [0.15 * side + edge, isMiddle ? -0.05 : 0.02, isMiddle ? -0.01 : -0.012],
  });
  const tip: Corner = {
    at: [0.09 * side, -0.16, 0],
    shade: 0.9,
    tone: 0.8,
    bentTo: [0.27 * side, isMiddle ? -0.2 : -0.12, isMiddle ? -0.03 : -0.04],
  };
  const base = 0.05 * side;
  return fan([
    middle(-0.05),
    corner(base - 0.03, 0.08, 0.8 + 0.2 * Math.abs(side)),
    corner(base + 0.03, 0.08, 0.8 + 0.2 * Math.abs(side)),
    middle(0.05),
    tip,
  ]);
}

/** A dark stem and three strips. */
export const peel: Shape = [
  ...fan([
    corner(-0.08, 0.08, 0.9),
    corner(0.08, 0.08, 0.9),
    corner(0.022, 0.19, 0.35),
    corner(-0.022, 0.19, 0.35),
  ]),
  ...([-1, 1, 0] as const).flatMap(peelStrip),
];

/** A line of a scale, from its left end. */
export const tick: Shape = fan([
  corner(0, -0.5, 1),
  corner(1, -0.5, 0.82),
  corner(1, 0.5, 0.82),
  corner(0, 0.5, 1),
]);

/** Of a left shoe, the toe along y. */
export const sole: Shape = [
  ...fan([
    corner(-0.05, -0.14, 0.86, 1),
    corner(0.05, -0.14, 0.86, 1),
    corner(0.05, -0.055, 0.86, 1),
    corner(-0.05, -0.055, 0.86, 1),
  ]),
  ...fan([
    corner(-0.05, -0.055, 0.9),
    corner(0, -0.055, 0.9),
    corner(0, -0.02, 0.9),
    corner(-0.05, -0.02, 0.9),
  ]),
  ...fan([
    corner(-0.06, -0.02, 1),
    corner(0.06, -0.02, 1),
    corner(0.06, 0.06, 0.96),
    corner(0.012, 0.14, 0.88),
    corner(-0.045, 0.14, 0.88),
    corner(-0.06, 0.07, 0.96),
  ]),
];

/** A thin ring of radius 1. */
export const hoop: Shape = Array.from({ length: 64 }, (_, k) => {
  const at = (i: number, radius: number) => {
    const angle = (i / 64) * 2 * Math.PI;
    return corner(radius * Math.cos(angle), radius * Math.sin(angle), 1);
  };
  return fan([at(k, 0.93), at(k, 1), at(k + 1, 1), at(k + 1, 0.93)]);
}).flat();
