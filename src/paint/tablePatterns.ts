/** What lies on the surface of patterned tables, and the ribbons that drift over the aurora table. */
import type { Texture } from 'three';
import type { TablePattern } from '#core/catalogue/lookTypes';
import { canvasTexture, fillDisc, linearGradient, makeCanvas, radialGradient } from './canvas';
import { black, cssFaded, white } from './colours';
import type { TableStyle } from './lookStyles';
import { paintRandom, type Random } from './seeds';

/** The drawing is in table units: 512 across. */
export interface TableBrush {
  context: CanvasRenderingContext2D;
  style: TableStyle;
  length: number; // of the table
  perM: number; // units a metre
  fine: boolean; // large enough for the finest lines to show
  random: Random;
}

const across = 512;

const patterns: Partial<Record<TablePattern, (brush: TableBrush) => void>> = { wood, grid, aurora };

export function paintTablePattern(brush: TableBrush): void {
  patterns[brush.style.pattern]?.(brush);
}

/** Planks with grain and knots. */
function wood({ context, style, length, perM, fine, random }: TableBrush): void {
  const light = style.accents?.[0] ?? style.highlight;
  const dark = style.accents?.[1] ?? 0x34200f;
  const plank = 0.127 * perM;
  for (let x = 0; x < across; x += plank) {
    context.fillStyle = cssFaded(random() < 0.5 ? light : dark, 0.12 + random() * 0.2);
    context.fillRect(x, 0, plank, length);
    context.fillStyle = black(0.35);
    context.fillRect(x, 0, 1.5, length);
    for (let i = 0; i < 9; i++) {
      const grainX = x + 3 + random() * (plank - 6);
      const amplitude = 2 + random() * 4;
      const frequency = 0.004 + random() * 0.006;
      const phase = random() * 6;
      context.strokeStyle = cssFaded(random() < 0.6 ? dark : light, 0.25 + random() * 0.3);
      context.lineWidth = 0.8 + random() * 1.6;
      context.beginPath();
      for (let y = 0; y <= length; y += 12) {
        context.lineTo(grainX + Math.sin(y * frequency + phase) * amplitude, y);
      }
      context.stroke();
    }
    if (random() < 0.5) {
      const knotX = x + plank * (0.3 + random() * 0.4);
      const knotY = random() * length;
      context.strokeStyle = cssFaded(dark, 0.35);
      context.lineWidth = 1.2;
      for (let ring = 4; ring >= 1; ring--) {
        context.beginPath();
        context.ellipse(knotX, knotY, 2.4 * ring, 6 * ring, 0, 0, 2 * Math.PI);
        context.stroke();
      }
    }
  }
  if (fine) fineGrain(context, length, dark, light);
}

function fineGrain(context: CanvasRenderingContext2D, length: number, dark: number, light: number): void {
  const random = paintRandom(41);
  context.lineWidth = 0.45;
  for (let i = 0; i < 520; i++) {
    const x = random() * across;
    const y = random() * length;
    const reach = 40 + random() * 160;
    const amplitude = 0.5 + random() * 1.5;
    context.strokeStyle = cssFaded(random() < 0.7 ? dark : light, 0.18 + random() * 0.22);
    context.beginPath();
    for (let t = 0; t <= reach; t += 10) {
      context.lineTo(x + Math.sin((y + t) * 0.01 + i) * amplitude, y + t);
    }
    context.stroke();
  }
}

/** Neon lines 15 cm apart, the ends aglow. */
function grid({ context, style, length, perM }: TableBrush): void {
  const lines = style.accents?.[0] ?? 0xff3fbf;
  const glow = style.accents?.[2] ?? 0x3a1e5c;
  for (const end of [0, length]) {
    context.fillStyle = linearGradient(
      context,
      [0, end, 0, length / 2],
      [
        [0, cssFaded(glow, 0.95)],
        [1, cssFaded(glow, 0)],
      ],
    );
    context.fillRect(0, 0, across, length);
  }
  const pitch = 0.15 * perM;
  const net = new Path2D();
  for (let x = pitch / 2; x < across; x += pitch) {
    net.moveTo(x, 0);
    net.lineTo(x, length);
  }
  for (let y = pitch / 2; y < length; y += pitch) {
    net.moveTo(0, y);
    net.lineTo(across, y);
  }
  const strokes = [
    [0.14, 7],
    [0.45, 1.6],
  ] as const;
  for (const [opacity, width] of strokes) {
    context.strokeStyle = cssFaded(lines, opacity);
    context.lineWidth = width;
    context.stroke(net);
  }
}

/** A night sky. */
function aurora({ context, style, length, random }: TableBrush): void {
  context.fillStyle = linearGradient(
    context,
    [0, 0, across, length],
    [
      [0, cssFaded(0x14304a, 0.8)],
      [0.5, cssFaded(style.surface, 0)],
      [1, cssFaded(0x1a1440, 0.8)],
    ],
  );
  context.fillRect(0, 0, across, length);
  for (let i = 0; i < 260; i++) {
    const opacity = 0.2 + random() * 0.6;
    const big = random() < 0.1;
    const x = random() * across;
    const y = random() * length;
    if (big) {
      context.fillStyle = radialGradient(
        context,
        [x, y, 0, x, y, 4],
        [
          [0, white(0.5 * opacity)],
          [1, white(0)],
        ],
      );
      context.fillRect(x - 4, y - 4, 8, 8);
    }
    context.fillStyle = white(opacity);
    fillDisc(context, x, y, big ? 1.25 : 0.7);
  }
}

/** Tiles in both directions, to drift over the table. */
export function auroraOverlayTexture(accents: readonly number[]): Texture {
  return canvasTexture(() => paintRibbons(accents.length > 0 ? accents : [0x3dffb0]), [1, 1]);
}

function paintRibbons(colours: readonly number[]): HTMLCanvasElement {
  const [width, height] = [256, 512];
  const { canvas, context } = makeCanvas(width, height);
  const random = paintRandom(23);
  const ribbons = 5;
  for (let ribbon = 0; ribbon < ribbons; ribbon++) {
    const colour = colours[ribbon % colours.length];
    const from = (ribbon / ribbons) * width + random() * 20;
    const amplitude = 30 + random() * 30;
    const phase = random() * 6;
    for (let y = 0; y < height; y += 4) {
      const turn = (2 * Math.PI * y) / height;
      const middle = from + amplitude * Math.sin(2 * turn + phase);
      const half = 26 + 12 * Math.sin(3 * turn + phase);
      for (const x of [middle - width, middle, middle + width]) {
        context.fillStyle = linearGradient(
          context,
          [x - half, 0, x + half, 0],
          [
            [0, cssFaded(colour, 0)],
            [0.5, cssFaded(colour, 0.5)],
            [1, cssFaded(colour, 0)],
          ],
        );
        context.fillRect(x - half, y, 2 * half, 4);
      }
    }
  }
  return canvas;
}
