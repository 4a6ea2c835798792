/** Plants, a painter a kind. Drawn upright in a cell `w` × `h`, whose lowest fifth is the pot's. */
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
  copenhagen: ['fern', 'leafy'],
  stockholm: ['fern', 'leafy'],
  bucharest: ['leafy', 'fern'],
  zagreb: ['leafy', 'fern'],
  budapest: ['leafy', 'fern'],
  prague: ['fern', 'leafy'],
  dusseldorf: ['leafy', 'fern'],
  sydney: ['palm', 'fern'],
  bangkok: ['palm', 'leafy'],
  singapore: ['palm', 'fern'],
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

  fern({ context, w, h, ground }) {
    context.strokeStyle = ink(tinged([0.04, 0.12, 0.04], ground, 0.15));
    for (let frond = 0; frond <= 10; frond++) {
      const angle = PI + (frond * PI) / 10;
      const length = w * (0.32 + 0.1 * sin(1.7 * frond));
      const [rootX, rootY] = [0.5 * w, 0.82 * h];
      const tipX = rootX + 1.25 * length * cos(angle);
      const tipY = 0.62 * h + 0.8 * length * sin(angle) + 0.35 * length;
      const lift = (share: number) => 0.35 * length * sin(share * PI);
      context.lineWidth = 3;
      context.beginPath();
      context.moveTo(rootX, rootY);
      context.quadraticCurveTo((rootX + tipX) / 2, (rootY + tipY) / 2 - 0.7 * length, tipX, tipY);
      context.stroke();
      context.lineWidth = 2;
      context.beginPath();
      for (let leaflet = 1; leaflet <= 7; leaflet++) {
        const share = leaflet / 8;
        const x = rootX + (tipX - rootX) * share;
        const y = rootY + (tipY - rootY) * share - lift(share);
        context.moveTo(x - 7, y + 6);
        context.lineTo(x, y);
        context.lineTo(x + 7, y + 6);
      }
      context.stroke();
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
    const { context, w, h, random } = brush;
    paintTree(brush, [0.025, 0.08, 0.03]);
    context.fillStyle = ink([0.5, 0.2, 0.02]);
    for (let fruit = 0; fruit < 9; fruit++) {
      const { x, y } = spotIn({ x: 0.5 * w, y: 0.3 * h, radius: 0.3 * w, flat: 0.75 }, random);
      context.beginPath();
      context.arc(x, y, 7, 0, 2 * PI);
      context.fill();
    }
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
    const leaf = ink(mixLight(leafGreen, stalk, 0.4), 0.9);
    for (let i = 0; i < 5; i++) {
      const x = w * (0.36 + 0.07 * i);
      const top = h * (0.04 + 0.16 * random());
      context.fillStyle = ink(stalk, 0.8 + 0.08 * i);
      context.fillRect(x - 5, top, 10, 0.8 * h - top);
      context.fillStyle = black(0.35);
      for (let y = top + 30; y < 0.78 * h; y += 38) context.fillRect(x - 6, y, 12, 3);
      context.fillStyle = leaf;
      for (let y = top + 20; y < 0.6 * h; y += 46) {
        const side = random() < 0.5 ? -1 : 1;
        context.beginPath();
        context.moveTo(x, y);
        context.quadraticCurveTo(x + 30 * side, y - 12, x + 62 * side, y + 8);
        context.quadraticCurveTo(x + 30 * side, y + 2, x, y + 6);
        context.fill();
      }
    }
  },
};

function paintTree({ context, w, h, ground, random }: PlantBrush, green: LinearColour): void {
  stroke(context, bark, 9, [0.5 * w, 0.82 * h], [0.44 * w, 0.55 * h], [0.52 * w, 0.38 * h]);
  const crown = { x: 0.5 * w, y: 0.3 * h, radius: 0.36 * w, flat: 0.75 };
  paintCrown(context, random, 70, crown, [11, 5], tinged(green, ground, 0.15));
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

interface Crown {
  readonly x: number;
  readonly y: number;
  readonly radius: number;
  readonly flat: number; // its height against its width
}

function spotIn({ x, y, radius, flat }: Crown, random: Random): { x: number; y: number; angle: number } {
  const angle = 2 * PI * random();
  const distance = radius * Math.sqrt(random());
  return { x: x + distance * cos(angle), y: y + flat * distance * sin(angle), angle };
}

/** Each leaf hangs on a twig; larger and darker ones behind them close the crown. */
function paintCrown(
  context: CanvasRenderingContext2D,
  random: Random,
  count: number,
  crown: Crown,
  [length, breadth]: readonly [number, number],
  green: LinearColour,
): void {
  const leaves = Array.from({ length: count }, () => ({
    ...spotIn(crown, random),
    light: 0.75 + 0.6 * random(),
  }));
  const fork: Spot = [crown.x, crown.y + 0.6 * crown.radius];
  for (const { x, y } of leaves)
    stroke(context, bark, 3, fork, [(x + crown.x) / 2, (y + fork[1]) / 2], [x, y]);
  for (const [size, shade] of [
    [1.5, 0.55],
    [1, 1],
  ]) {
    for (const { x, y, angle, light } of leaves) {
      context.fillStyle = ink(green, shade * light);
      context.beginPath();
      context.ellipse(x, y, size * length, size * breadth, angle, 0, 2 * PI);
      context.fill();
    }
  }
}
