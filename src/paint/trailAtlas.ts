/** Four white sprites for each kind of particle trail, two by two; the trail tints every particle. */
import type { Texture } from 'three';
import type { TrailKind } from '#core/catalogue/lookTypes';
import {
  fillDisc,
  linearGradient,
  makeCanvas,
  radialGradient,
  type Stops,
  spriteCanvasTexture,
} from './canvas';
import { white } from './colours';
import { paintRandom, type Random } from './seeds';

/** Paints one of the four sprites on a cell of 64 px, clipped to it. */
type SpritePainter = (context: CanvasRenderingContext2D, sprite: number, random: Random) => void;

const size = 64;
const half = size / 2;

export function paintTrailAtlas(kind: TrailKind): Texture {
  return spriteCanvasTexture(() => paintAtlas(kind));
}

function paintAtlas(kind: TrailKind): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(2 * size, 2 * size);
  const random = paintRandom(kind.length * 31 + 7);
  for (let sprite = 0; sprite < 4; sprite++) {
    context.save();
    context.translate(size * (sprite % 2), size * Math.floor(sprite / 2));
    context.beginPath();
    context.rect(0, 0, size, size);
    context.clip();
    painters[kind]?.(context, sprite, random);
    context.restore();
  }
  return canvas;
}

const painters: Partial<Record<TrailKind, SpritePainter>> = { bubbles, sparks, wind, flames, lightning };

/** A soft disc about the cell's centre that fills the cell. */
function glow(context: CanvasRenderingContext2D, radius: number, stops: Stops): void {
  context.fillStyle = radialGradient(context, [half, half, 0, half, half, radius], stops);
  context.fillRect(0, 0, size, size);
}

function bubbles(context: CanvasRenderingContext2D): void {
  const radius = 0.4 * size;
  const film: Stops = [
    [0, white(0.08)],
    [1, white(0.35)],
  ];
  context.fillStyle = radialGradient(context, [half, half, 0.5 * radius, half, half, radius], film);
  fillDisc(context, half, half, radius);
  context.strokeStyle = white(0.95);
  context.lineWidth = 3.5;
  context.stroke();
  context.fillStyle = white(1);
  context.beginPath();
  const [x, y] = [half - 0.4 * radius, half - 0.45 * radius];
  context.ellipse(x, y, 0.22 * radius, 0.13 * radius, -0.7, 0, 2 * Math.PI);
  context.fill();
}

function sparks(context: CanvasRenderingContext2D, sprite: number): void {
  glow(context, 0.22 * size, [
    [0, white(1)],
    [1, white(0)],
  ]);
  const reach = size * (0.3 + 0.05 * sprite);
  context.fillStyle = white(0.95);
  context.beginPath();
  context.moveTo(half, half - reach);
  context.quadraticCurveTo(half + 2, half - 2, half + reach, half);
  context.quadraticCurveTo(half + 2, half + 2, half, half + reach);
  context.quadraticCurveTo(half - 2, half + 2, half - reach, half);
  context.quadraticCurveTo(half - 2, half - 2, half, half - reach);
  context.fill();
}

/** Two bundles of streaks, a puff and a scrap. */
function wind(context: CanvasRenderingContext2D, sprite: number, random: Random): void {
  if (sprite === 3) {
    context.fillStyle = white(1);
    context.beginPath();
    for (let i = 0; i < 6; i++) {
      const angle = (i / 6) * 2 * Math.PI;
      const radius = size * (0.16 + random() * 0.12);
      context.lineTo(half + radius * Math.cos(angle), half + 0.7 * radius * Math.sin(angle));
    }
    context.fill();
    return;
  }
  if (sprite === 2) {
    glow(context, 0.95 * half, [
      [0, white(0.75)],
      [0.55, white(0.35)],
      [1, white(0)],
    ]);
    return;
  }
  const reach = 0.47 * size;
  const offset = (sprite - 0.5) * 0.05 * size;
  const streaks = [
    [0.13 * size, 0.4],
    [0.075 * size, 0.65],
    [0.035 * size, 1],
  ] as const;
  for (const [thickness, opacity] of streaks) {
    context.fillStyle = linearGradient(
      context,
      [half - reach, 0, half + reach, 0],
      [
        [0, white(0)],
        [0.3, white(opacity)],
        [0.7, white(opacity)],
        [1, white(0)],
      ],
    );
    context.beginPath();
    context.moveTo(half - reach, half + offset);
    context.quadraticCurveTo(half, half - 2 * thickness - offset, half + reach, half + offset);
    context.quadraticCurveTo(half, half + 2 * thickness - offset, half - reach, half + offset);
    context.fill();
  }
}

function flames(context: CanvasRenderingContext2D, sprite: number, random: Random): void {
  const lean = (sprite - 1.5) * 3;
  const base = half + 0.38 * size;
  const flame = (width: number, tip: number) => {
    context.beginPath();
    context.moveTo(half, base);
    context.bezierCurveTo(
      half - width,
      half + 0.3 * size,
      half - 0.7 * width,
      half - 0.1 * tip,
      half + lean,
      half - tip,
    );
    context.bezierCurveTo(half + 0.7 * width, half - 0.1 * tip, half + width, half + 0.3 * size, half, base);
    context.fill();
  };
  context.fillStyle = linearGradient(
    context,
    [0, half + 0.4 * size, 0, half - 0.45 * size],
    [
      [0, white(0.95)],
      [1, white(0.05)],
    ],
  );
  flame(0.3 * size, size * (0.4 + random() * 0.06));
  context.fillStyle = white(0.9);
  flame(0.14 * size, 0.12 * size);
}

function lightning(context: CanvasRenderingContext2D, _sprite: number, random: Random): void {
  const bolt = new Path2D();
  let x = 0.1 * size;
  let y = half + (random() - 0.5) * 0.3 * size;
  bolt.moveTo(x, y);
  while (x < 0.9 * size) {
    x += size * (0.1 + random() * 0.08);
    y = Math.min(0.85 * size, Math.max(0.15 * size, y + (random() - 0.5) * 0.45 * size));
    bolt.lineTo(x, y);
  }
  context.lineJoin = 'round';
  context.lineCap = 'round';
  const strokes = [
    [0.18, 12],
    [0.4, 6],
    [1, 2.4],
  ] as const;
  for (const [opacity, width] of strokes) {
    context.strokeStyle = white(opacity);
    context.lineWidth = width;
    context.stroke(bolt);
  }
}
