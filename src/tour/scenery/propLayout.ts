/**
 * Where a city's props stand.
 *
 * Metres. Most stand along the round wall behind the table, by the places of `surroundPoint`; none hides the table or
 * the flight of the ball. Chance is keyed by the city, so that a place looks the same at every visit: the order of the
 * random numbers that the items take is part of the picture. What stands left and right of the table comes in pairs.
 */
import { clientConfig } from '#clientConfig';
import type { CityScene, SceneProp } from '#core/tour/tourTypes';
import { type Random, seededRandom } from '#paint/seeds';
import { surroundPoint } from '#view/surround';

/** A stretch of the wall. */
interface WallRun {
  readonly from: number; // arc lengths
  readonly to: number;
  readonly inset: number;
}

export interface PropItem {
  readonly kind: SceneProp;
  readonly x: number; // the middle of its box
  readonly y: number;
  readonly z: number;
  readonly w: number;
  readonly h: number;
  readonly d: number;
  readonly variant: number; // bunting: the rope's sag in cm; others: which of the kind's pictures or colours
  readonly yaw?: number; // turned to the middle of the circle
  readonly run?: WallRun; // bent along the wall
  readonly part?: readonly [from: number, to: number]; // crowd: of the row's picture, 0 to 1 from the far end
}

type Unkind = Omit<PropItem, 'kind'>;

const { camera } = clientConfig;
const { keepClear, lowPropShare, mat, surround } = clientConfig.visuals.tour;

/** Each place on both sides, the left one first. */
const mirrored = (places: readonly number[]): number[] => places.flatMap((place) => [-place, place]);

const box = (x: number, y: number, z: number, w: number, h: number, d: number, variant = 0): Unkind => ({
  x,
  y,
  z,
  w,
  h,
  d,
  variant,
});

const onWall = (at: number, inset: number, y: number, w: number, h: number, variant = 0): Unkind => ({
  ...surroundPoint(at, inset),
  y,
  w,
  h,
  d: w,
  variant,
});

function alongWall(run: WallRun, y: number, h: number, variant = 0): Unkind {
  const { from, to, inset } = run;
  const points = [from, (from + to) / 2, to].map((at) => surroundPoint(at, inset));
  const span = (values: readonly number[]) => [Math.min(...values), Math.max(...values)];
  const [left, right] = span(points.map(({ x }) => x));
  const [far, near] = span(points.map(({ z }) => z));
  return { ...box((left + right) / 2, y, (far + near) / 2, right - left, h, near - far, variant), run };
}

const layouts: Record<SceneProp, (random: Random, scene: CityScene) => Unkind[]> = {
  lanterns: () => [
    ...mirrored([1, 2.2, 3.4, 4.6, 5.8, 7]).map((at) => onWall(at, 0.45, 2.8, 0.4, 0.54)),
    ...mirrored([1.6, 4, 6.4]).map((at) => onWall(at, 0.6, 3.4, 0.5, 0.66)),
    ...[
      [2.75, 1.78, 0.6],
      [3.35, 1.7, -0.3],
      [3.9, 1.95, -1.3],
    ].flatMap(([beside, y, z]) => mirrored([beside]).map((x) => box(x, y, z, 0.36, 0.48, 0.36, 1))),
  ],

  bunting: () => [
    alongWall({ from: -7.4, to: -2.6, inset: 0.35 }, 1.95, 0.6, 22),
    alongWall({ from: 2.6, to: 7.4, inset: 0.35 }, 1.95, 0.6, 22),
    alongWall({ from: -7.4, to: -1.4, inset: 0.4 }, 3.1, 0.7, 25),
    alongWall({ from: 1.4, to: 7.4, inset: 0.4 }, 3.1, 0.7, 25),
    ...mirrored([2.8]).map((x) => box(x, 1.72, -0.6, 2.4, 0.56, 0.05, 18)),
    box(0, 3.4, -1.6, 7, 0.75, 0.05, 40),
  ],

  neon: () => {
    const tubes = (y: number) =>
      [-1, 1].map((side) => alongWall({ from: 7.6 * side, to: 3.65 * side, inset: 0.12 }, y, 0.04));
    const joints = (at: number) => mirrored([at]).map((place) => onWall(place, 0.12, 0.72, 0.04, 1.16));
    return [...tubes(0.14), ...joints(3.65), ...tubes(1.3), ...joints(4.5), ...joints(6)];
  },

  /** Where people sit, behind them. */
  plants: (random, { props }) =>
    mirrored([4.4, 5.4, 6.4]).map((at) => {
      const height = 1.6 + 0.6 * random();
      const variant = random() < 0.5 ? 0 : 1;
      if (props.includes('crowd')) return onWall(at, 0.12, height / 2, 0.62 * height, height, variant);
      const { x, z } = surroundPoint(at, 0.7);
      return box(x, height / 2, z, 0.62 * height, height, 0.1, variant);
    }),

  banners: () => [-4.3, 4.3, -6.3, 6.3].map((at, i) => onWall(at, 0.08, 2.55, 0.95, 2.9, i % 2)),

  spotlights: () =>
    mirrored([4.6, 6.6]).map((at) => {
      const { x, z } = surroundPoint(at, 1);
      return box(x, 3.25, z, 1.3, 6.5, 1.3);
    }),

  confetti: (random) => {
    const items: Unkind[] = [];
    for (let i = 0; i < 180; i++) {
      const angle = ((2 * random() - 1) * surround.arcDeg * Math.PI) / 360;
      const distance = surround.radius * (0.55 + 0.4 * random());
      const x = distance * Math.sin(angle);
      const z = surround.centerZ - distance * Math.cos(angle);
      const isOnMat = Math.abs(x) < mat.halfWidth + 0.15 && z > mat.far - 0.15;
      if (!isOnMat) items.push(box(x, 0.004, z, 0.06, 0.004, 0.04, Math.floor(4 * random())));
    }
    return items;
  },

  crowd: (_, { crowd }) => {
    if (crowd <= 0) return [];
    const [inset, width] = [0.2, 1.02];
    // Flat cards on a round wall cut into each other: both show the same people where they meet.
    const apart = 2 * (surround.radius - inset) * Math.tan(0.5 / surround.radius);
    const whole = 3 * apart + width;
    return [0, 1, 2, 3].flatMap((card) =>
      [-1, 1].map((side, row) => ({
        ...onWall(side * (card + 4.1), inset, 0.5, width, 1, row),
        part: [(card * apart) / whole, (card * apart + width) / whole] as const,
      })),
    );
  },
};

/** Whether it would stand before the table or the space over it, seen from the player's place. */
export function hidesTable({ x, y, z, w, h, d }: Omit<Unkind, 'variant'>): boolean {
  const planeZ = -8.95; // the far wall of the plain room, onto which the corners are thrown
  let [left, right, lowest] = [Infinity, -Infinity, Infinity];
  for (const cornerZ of [z - d / 2, z + d / 2]) {
    const depth = camera.distance - cornerZ;
    if (depth <= 0.05) continue;
    const scale = (camera.distance - planeZ) / depth;
    left = Math.min(left, (x - w / 2) * scale);
    right = Math.max(right, (x + w / 2) * scale);
    lowest = Math.min(lowest, camera.height + (y - h / 2 - camera.height) * scale);
  }
  return left < keepClear.halfWidth && right > -keepClear.halfWidth && lowest < keepClear.top;
}

/** All props of a city. A device that must be spared gets no lamps, and of the others every second pair. */
export function cityPropLayout(scene: CityScene, cityId: string, lowCost: boolean): PropItem[] {
  const thinned = Math.max(1, Math.round(1 / lowPropShare));
  return [...new Set(scene.props)]
    .filter((kind) => !(lowCost && kind === 'spotlights'))
    .flatMap((kind) => {
      const step = lowCost && kind !== 'crowd' ? thinned : 1; // gaps would cut people in half
      return layouts[kind](seededRandom(`${cityId}:${kind}`), scene)
        .filter((item) => !hidesTable(item))
        .filter((_, i) => Math.floor(i / 2) % step === 0)
        .map((item) => ({ ...item, kind }));
    });
}
