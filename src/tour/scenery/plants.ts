/** Plants, a painter a kind. Drawn upright in a cell `w` × `h`, whose lowest fifth is the pot's. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { black, type LinearColour, mixLight, scaleLight } from '#paint/colours';
import { type Random, seededRandom } from '#paint/seeds';
import type { AtlasCell } from './atlasCells';
import { ink } from './propColours';

type PlantKind = 'leafy' | 'fern' | 'cactus' | 'agave' | 'olive' | 'citrus' | 'palm' | 'bamboo';

interface PlantBrush {
  readonly context: CanvasRenderingContext2D;
  readonly w: number;
  readonly h: number;
  readonly ground: LinearColour; // the hall's floor, which tints the greens
  readonly random: Random;
  readonly variant: number; // 0 or 1: two palms in a hall differ
}

const { cos, sin, PI } = Math;
const leafGreen: LinearColour = [0.03, 0.09, 0.035];
const bark = ink([0.09, 0.06, 0.035]);

/** Where they stand, the landmarks stay in sight, and no fern grows out of the people before it. */
const cityPlants: Readonly<Record<string, readonly [PlantKind, PlantKind]>> = {
  'new-york': ['leafy', 'fern'],
  'mexico-city': ['cactus', 'agave'],
  havana: ['palm', 'palm'],
  'buenos-aires': ['leafy', 'palm'],
  rio: ['palm', 'palm'],
  lagos: ['palm', 'leafy'],
  johannesburg: ['agave', 'leafy'],
  casablanca: ['palm', 'citrus'],
  tehran: ['olive', 'citrus'],
  cairo: ['palm', 'palm'],
  lisbon: ['olive', 'citrus'],
  london: ['fern', 'leafy'],
  paris: ['leafy', 'citrus'],
  copenhagen: ['leafy', 'leafy'],
  stockholm: ['fern', 'leafy'],
  bucharest: ['leafy', 'fern'],
  zagreb: ['leafy', 'fern'],
  budapest: ['leafy', 'fern'],
  prague: ['fern', 'leafy'],
  dusseldorf: ['leafy', 'fern'],
  sydney: ['palm', 'palm'],
  bangkok: ['leafy', 'palm'],
  singapore: ['palm', 'palm'],
  chennai: ['palm', 'palm'],
  mumbai: ['palm', 'palm'],
  taipei: ['bamboo', 'fern'],
  'hong-kong': ['bamboo', 'leafy'],
  seoul: ['bamboo', 'fern'],
  tokyo: ['bamboo', 'bamboo'],
  beijing: ['bamboo', 'bamboo'],
};

export function paintPlant(
  context: CanvasRenderingContext2D,
  [, , w, h]: AtlasCell,
  cityId: string,
  variant: 0 | 1,
  ground: LinearColour,
): void {
  const kind = (cityPlants[cityId] ?? ['leafy', 'fern'])[variant];
  const random = seededRandom(`${cityId}:plant-${variant}`);
  context.lineCap = 'round';
  context.lineJoin = 'round';
  painters[kind]({ context, w, h, ground, random, variant });
}

/** Leaves take on some of the floor's colour, as they do in a real hall. */
const tinged = (colour: LinearColour, ground: LinearColour, share: number, strength = 0.5): LinearColour =>
  mixLight(colour, scaleLight(ground, strength), share);

const painters: Record<PlantKind, (brush: PlantBrush) => void> = {
  leafy({ context, w, h, ground, random }) {
    stroke(context, bark, 8, [0.5 * w, 0.82 * h], [0.5 * w, 0.6 * h], [0.5 * w, 0.45 * h]);
    const spread = { x: 0.5 * w, y: 0.36 * h, radius: 0.34 * w, flat: 0.9 };
    paintCrown(context, random, 46, spread, [16, 9], tinged(leafGreen, ground, 0.2));
  },

  /** Every second frond lies behind, in the shade. */
  fern({ context, w, h, ground }) {
    const green = tinged([0.04, 0.12, 0.04], ground, 0.15);
    const root: Spot = [0.5 * w, 0.82 * h];
    for (const [first, shade] of [
      [0, 0.6],
      [1, 1],
    ]) {
      context.fillStyle = ink(green, shade);
      for (let frond = first; frond <= 12; frond += 2) {
        const angle = PI + (frond * PI) / 12;
        const length = w * (0.33 + 0.05 * sin(1.7 * frond));
        const tip: Spot = [root[0] + 1.1 * length * cos(angle), 0.64 * h + length * sin(angle)];
        const bend: Spot = [(root[0] + tip[0]) / 2, (root[1] + tip[1]) / 2 - 0.5 * length];
        for (let share = 0; share < 1; share += 0.07) {
          const [at, ahead] = [onCurve(root, bend, tip, share), onCurve(root, bend, tip, share + 0.07)];
          const along = Math.atan2(ahead[1] - at[1], ahead[0] - at[0]);
          for (const side of [-0.8, 0, 0.8]) paintBlade(context, at, along + side, 28 - 16 * share, 7);
        }
      }
    }
  },

  cactus({ context, w, h, ground }) {
    context.fillStyle = ink(tinged([0.05, 0.13, 0.06], ground, 0.15, 0.4));
    const capsule = (x: number, foot: number, width: number, height: number) => {
      context.beginPath();
      context.roundRect(x - width / 2, foot - height, width, height, width / 2);
      context.fill();
    };
    capsule(0.5 * w, 0.8 * h, 0.18 * w, 0.66 * h);
    capsule(0.3 * w, 0.5 * h, 0.11 * w, 0.22 * h);
    context.fillRect(0.3 * w, 0.44 * h, 0.2 * w, 0.1 * w);
    capsule(0.7 * w, 0.42 * h, 0.11 * w, 0.2 * h);
    context.fillRect(0.5 * w, 0.36 * h, 0.2 * w, 0.1 * w);
    context.fillStyle = black(0.3);
    for (const x of [0.46, 0.5, 0.54]) context.fillRect(x * w - 1, 0.18 * h, 2, 0.62 * h);
  },

  agave({ context, w, h, ground }) {
    const green = tinged([0.07, 0.13, 0.1], ground, 0.15, 0.4);
    for (let leaf = 0; leaf <= 12; leaf++) {
      const angle = PI * (1.08 + (0.84 * leaf) / 12);
      const length = h * (0.36 + 0.14 * sin(2.1 * leaf) ** 2);
      context.fillStyle = ink(green, 0.8 + 0.15 * (leaf % 3));
      context.beginPath();
      context.moveTo(0.5 * w - 10, 0.78 * h);
      context.lineTo(0.5 * w + length * cos(angle), 0.78 * h + length * sin(angle));
      context.lineTo(0.5 * w + 10, 0.78 * h);
      context.fill();
    }
  },

  olive: (brush) => paintTree(brush, [0.09, 0.11, 0.07]),

  citrus(brush) {
    const leaves = paintTree(brush, [0.025, 0.08, 0.03]);
    brush.context.fillStyle = ink([0.5, 0.2, 0.02]);
    for (const { x, y } of leaves.filter((_, i) => i % 10 === 5)) fillDisc(brush.context, x, y, 7);
  },

  palm({ context, w, h, ground, variant }) {
    const isLeaning = variant === 0;
    const [x, y] = isLeaning ? [0.52 * w, 0.28 * h] : [0.44 * w, 0.2 * h];
    stroke(context, bark, 12, [0.5 * w, 0.82 * h], [(isLeaning ? 0.42 : 0.58) * w, 0.5 * h], [x, y]);
    const green = tinged(leafGreen, ground, 0.25, 0.6);
    const [fronds, step] = isLeaning ? [9, 0.42] : [11, 0.36];
    for (let frond = 0; frond < fronds; frond++) {
      const angle = -PI / 2 + (frond - (fronds - 1) / 2) * step;
      const length = w * (0.42 + 0.06 * cos(1.3 * frond));
      const [dx, dy] = [length * cos(angle), length * sin(angle)];
      const tip = [x + dx, y + 0.75 * dy + 0.45 * length] as const;
      context.fillStyle = ink(green, 0.75 + 0.035 * ((37 * frond) % 10));
      context.beginPath();
      context.moveTo(x, y);
      context.quadraticCurveTo(x + 0.6 * dx, y + 0.9 * dy - 10, ...tip);
      context.quadraticCurveTo(x + 0.5 * dx, y + 0.5 * dy + 14, x, y);
      context.fill();
    }
  },

  bamboo({ context, w, h, ground, random }) {
    const stalk = tinged([0.12, 0.16, 0.05], ground, 0.2);
    const leaf = mixLight(leafGreen, stalk, 0.4);
    for (let i = 0; i < 5; i++) {
      const foot: Spot = [w * (0.42 + 0.04 * i), 0.82 * h];
      const top: Spot = [w * (0.3 + 0.1 * i), h * (0.04 + 0.16 * random())];
      const bend: Spot = [(foot[0] + top[0]) / 2, 0.4 * h];
      stroke(context, ink(stalk, 0.8 + 0.08 * i), 7, foot, bend, top);
      for (let share = 0.1; share < 1; share += 0.13) {
        const [x, y] = onCurve(foot, bend, top, share);
        context.fillStyle = black(0.35);
        context.fillRect(x - 4, y, 8, 3);
        if (share < 0.3) continue;
        context.fillStyle = ink(leaf, 0.7 + 0.5 * random());
        for (const turn of [0.1, 0.7, PI - 0.7, PI - 0.1])
          paintBlade(context, [x, y], turn + 0.4 * random(), 30 + 16 * random(), 6);
      }
    }
  },
};

function paintTree({ context, w, h, ground, random }: PlantBrush, green: LinearColour): readonly Leaf[] {
  stroke(context, bark, 9, [0.5 * w, 0.82 * h], [0.44 * w, 0.55 * h], [0.52 * w, 0.38 * h]);
  const crown = { x: 0.5 * w, y: 0.3 * h, radius: 0.36 * w, flat: 0.75 };
  return paintCrown(context, random, 70, crown, [11, 5], tinged(green, ground, 0.15));
}

type Spot = readonly [x: number, y: number];

function stroke(
  context: CanvasRenderingContext2D,
  colour: string,
  width: number,
  from: Spot,
  bend: Spot,
  to: Spot,
): void {
  context.strokeStyle = colour;
  context.lineWidth = width;
  context.beginPath();
  context.moveTo(...from);
  context.quadraticCurveTo(...bend, ...to);
  context.stroke();
}

/** A point of what `stroke` draws. */
function onCurve(from: Spot, bend: Spot, to: Spot, share: number): Spot {
  const rest = 1 - share;
  const at = (axis: 0 | 1) =>
    rest * rest * from[axis] + 2 * rest * share * bend[axis] + share * share * to[axis];
  return [at(0), at(1)];
}

/** A pointed leaf. */
function paintBlade(
  context: CanvasRenderingContext2D,
  [x, y]: Spot,
  angle: number,
  length: number,
  breadth: number,
): void {
  aboutPoint(context, x, y, angle, () => {
    context.beginPath();
    context.moveTo(0, 0);
    context.quadraticCurveTo(length / 2, -breadth, length, 0);
    context.quadraticCurveTo(length / 2, breadth, 0, 0);
    context.fill();
  });
}

interface Crown {
  readonly x: number;
  readonly y: number;
  readonly radius: number;
  readonly flat: number; // its height against its width
}

interface Leaf {
  readonly x: number;
  readonly y: number;
  readonly angle: number;
  readonly light: number;
}

const goldenAngle = 2.4; // spreads leaves evenly, as in a sunflower

/** Each leaf hangs on a twig; larger and darker ones behind them close the crown. */
function paintCrown(
  context: CanvasRenderingContext2D,
  random: Random,
  count: number,
  { x, y, radius, flat }: Crown,
  [length, breadth]: readonly [number, number],
  green: LinearColour,
): readonly Leaf[] {
  const leaves = Array.from({ length: count }, (_, i) => {
    const angle = goldenAngle * i + 0.4 * random();
    const distance = radius * Math.sqrt(1 - i / count) * (0.85 + 0.2 * random());
    const light = 0.75 + 0.6 * random();
    return { x: x + distance * cos(angle), y: y + flat * distance * sin(angle), angle, light };
  });
  const fork: Spot = [x, y + 0.6 * radius];
  for (const leaf of leaves)
    stroke(context, bark, 3, fork, [(leaf.x + x) / 2, (leaf.y + fork[1]) / 2], [leaf.x, leaf.y]);
  for (const [size, shade] of [
    [1.5, 0.55],
    [1, 1],
  ]) {
    for (const leaf of leaves) {
      context.fillStyle = ink(green, shade * leaf.light);
      context.beginPath();
      context.ellipse(leaf.x, leaf.y, size * length, size * breadth, leaf.angle, 0, 2 * PI);
      context.fill();
    }
  }
  return leaves;
}
