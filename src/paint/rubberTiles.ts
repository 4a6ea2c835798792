/**
 * The fine structure of rubber and wood: small tiles, painted once a page and laid over a paddle with a single
 * fill. One tile pixel lands on one canvas pixel at every painting scale, so pips stay crisp.
 */
import type { RubberKind } from '#core/match/matchRules';
import { fillDisc, makeCanvas } from './canvas';
import { black, white } from './colours';
import { PADDLE_TEMPLATE } from './paddleOutline';
import { paintRandom } from './seeds';

/** The rubbers that look different from the ordinary, inverted one. */
export type RubberSurface = Exclude<RubberKind, 'inverted'>;

const tiles = new Map<string, HTMLCanvasElement>();

function cachedTile(key: string, paint: () => HTMLCanvasElement): HTMLCanvasElement {
  const known = tiles.get(key);
  if (known) return known;
  const tile = paint();
  tiles.set(key, tile);
  return tile;
}

export function noiseTile(size: number, amplitude: number, seed: number): HTMLCanvasElement {
  return cachedTile(`n${size}-${amplitude}-${seed}`, () => {
    const { canvas, context } = makeCanvas(size, size);
    const image = context.createImageData(size, size);
    const random = paintRandom(seed);
    for (let i = 0; i < image.data.length; i += 4) {
      image.data.fill(128 + (random() - 0.5) * 2 * amplitude, i, i + 3);
      image.data[i + 3] = 255;
    }
    context.putImageData(image, 0, 0);
    return canvas;
  });
}

const cellPx = (scale: number, pitch: number): number => Math.max(4, Math.round(pitch * scale));

/** Two staggered rows of dots, a cell apart, that continue across the tile's sides. */
function staggeredTile(
  cell: number,
  paintDot: (context: CanvasRenderingContext2D, x: number, y: number) => void,
) {
  const { canvas, context } = makeCanvas(cell, 2 * cell);
  for (const column of [-0.5, 0.5, 1.5]) paintDot(context, column * cell, 0.5 * cell);
  for (const column of [-1, 0, 1, 2]) paintDot(context, column * cell, 1.5 * cell);
  return canvas;
}

/** The pips that show through inverted rubber. */
function pipTile(scale: number, pitch: number): HTMLCanvasElement {
  const cell = cellPx(scale, pitch);
  return cachedTile(`p${cell}`, () => {
    const k = cell / pitch;
    return staggeredTile(cell, (context, x, y) => {
      context.fillStyle = black(0.075);
      fillDisc(context, x + 0.35 * k, y + 0.45 * k, 1.55 * k);
      context.fillStyle = white(0.045);
      fillDisc(context, x - 0.35 * k, y - 0.4 * k, 0.9 * 1.55 * k);
    });
  });
}

/** Pimples that stand out and throw a shadow. */
function pimpleTile(scale: number, pitch: number, radius: number, shadow: number): HTMLCanvasElement {
  const cell = cellPx(scale, pitch);
  return cachedTile(`o${cell}-${radius}-${shadow}`, () => {
    const k = cell / pitch;
    const u = radius * k;
    return staggeredTile(cell, (context, x, y) => {
      context.fillStyle = black(0.34);
      fillDisc(context, x + 0.6 * shadow * k, y + 0.75 * shadow * k, u);
      context.fillStyle = black(0.16);
      fillDisc(context, x, y, u);
      context.fillStyle = white(0.2);
      fillDisc(context, x - 0.2 * u, y - 0.25 * u, 0.72 * u);
      context.fillStyle = white(0.32);
      fillDisc(context, x - 0.38 * u, y - 0.42 * u, 0.3 * u);
    });
  });
}

function diamondTile(scale: number, pitch: number, light: boolean): HTMLCanvasElement {
  const cell = cellPx(scale, pitch);
  return cachedTile(`d${cell}-${light ? 1 : 0}`, () => {
    const { canvas, context } = makeCanvas(cell, cell);
    context.strokeStyle = light ? white(0.16) : black(0.22);
    context.lineWidth = Math.max(1, cell / 9);
    context.beginPath();
    context.moveTo(cell / 2, 0);
    context.lineTo(cell, cell / 2);
    context.lineTo(cell / 2, cell);
    context.lineTo(0, cell / 2);
    context.closePath();
    context.stroke();
    return canvas;
  });
}

/** Lays a tile over the whole template; the context draws in template pixels. */
export function fillTile(
  context: CanvasRenderingContext2D,
  tile: HTMLCanvasElement,
  scale: number,
  opacity: number,
  composite: GlobalCompositeOperation = 'source-over',
): void {
  const pattern = context.createPattern(tile, 'repeat');
  if (!pattern) return;
  pattern.setTransform(new DOMMatrix().scale(1 / scale));
  context.save();
  context.globalAlpha = opacity;
  context.globalCompositeOperation = composite;
  context.fillStyle = pattern;
  context.fillRect(0, 0, PADDLE_TEMPLATE.width, PADDLE_TEMPLATE.height);
  context.restore();
}

/** The face of a rubber; `dark` softens what would glare on a black one. */
export function paintRubberSurface(
  context: CanvasRenderingContext2D,
  surface: RubberSurface | undefined,
  scale: number,
  dark: boolean,
): void {
  switch (surface) {
    case 'shortPips':
      fillTile(context, noiseTile(96, 50, 7), scale, dark ? 0.08 : 0.12, 'overlay');
      fillTile(context, pimpleTile(scale, 6.5, 2.2, 0.9), scale, dark ? 1 : 0.9);
      return;
    case 'longPips':
      fillTile(context, noiseTile(96, 50, 7), scale, dark ? 0.08 : 0.12, 'overlay');
      fillTile(context, pimpleTile(scale, 12, 2.6, 2.4), scale, 1);
      return;
    case 'anti':
      fillTile(context, noiseTile(96, 70, 11), scale, dark ? 0.2 : 0.3, 'overlay');
      fillTile(context, diamondTile(scale, 9, dark), scale, dark ? 1 : 0.6);
      return;
    default:
      fillTile(context, noiseTile(96, 50, 7), scale, dark ? 0.1 : 0.16, 'overlay');
      fillTile(context, pipTile(scale, 6), scale, (dark ? 0.8 : 1) * Math.min(1, scale / 2));
  }
}
