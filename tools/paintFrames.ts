/**
 * Paints what the table frames are made of: `npx tsx tools/paintFrames.ts`.
 *
 * Each picture covers 25 cm, tiles in both directions and has its grain along the height. The lit frames take their
 * whole colour from it.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { colourBytes } from '#paint/colours';
import { paintRandom, type Random } from '#paint/seeds';
import { findBrowser } from '../tests/findBrowser.mjs';

const size = 512;
const folder = new URL('../src/render/frames/', import.meta.url);

type Colour = readonly [r: number, g: number, b: number];
type Painter = (u: number, v: number) => Colour; // both 0 to 1, from the upper left corner

const mix = (from: Colour, to: Colour, t: number): Colour => [
  from[0] + (to[0] - from[0]) * t,
  from[1] + (to[1] - from[1]) * t,
  from[2] + (to[2] - from[2]) * t,
];
const lit = ([r, g, b]: Colour, factor: number): Colour => [r * factor, g * factor, b * factor];

/** Smooth noise of 0 to 1 that repeats at the edges, with this many bumps across and down. */
function noise(random: Random, across: number, down: number): (u: number, v: number) => number {
  const bumps = Float64Array.from({ length: across * down }, random);
  const bump = (x: number, y: number) =>
    bumps[(((y % down) + down) % down) * across + (((x % across) + across) % across)];
  const ease = (t: number) => t * t * (3 - 2 * t);
  return (u, v) => {
    const x = Math.floor(u * across);
    const y = Math.floor(v * down);
    const tx = ease(u * across - x);
    const ty = ease(v * down - y);
    const above = bump(x, y) + (bump(x + 1, y) - bump(x, y)) * tx;
    const below = bump(x, y + 1) + (bump(x + 1, y + 1) - bump(x, y + 1)) * tx;
    return above + (below - above) * ty;
  };
}

/** Straight-grained beech, oiled. */
function wood(random: Random): Painter {
  const pale = colourBytes(0xc38a4e);
  const deep = colourBytes(0x9a6230);
  const drift = noise(random, 3, 2);
  const rings = noise(random, 26, 2);
  const fibres = noise(random, 170, 5);
  const pores = noise(random, 256, 22);
  return (u, v) => {
    const across = u + 0.05 * drift(u, v);
    const grain = 0.62 * rings(across, v) + 0.38 * fibres(across, v);
    const pore = Math.max(0, pores(across, v) - 0.8) * 0.8;
    return lit(mix(pale, deep, grain), 1 - pore);
  };
}

/** Dark steel, brushed lengthways. */
function metal(random: Random): Painter {
  const pale = colourBytes(0x4a5056);
  const deep = colourBytes(0x2f353b);
  const strokes = noise(random, 256, 3);
  const finer = noise(random, 512, 9);
  const clouds = noise(random, 4, 3);
  return (u, v) => mix(deep, pale, 0.45 * strokes(u, v) + 0.3 * finer(u, v) + 0.25 * clouds(u, v));
}

/** Plates of a dark composite with thin grooves between them. */
function futuristic(random: Random): Painter {
  const pale = colourBytes(0x232e38);
  const deep = colourBytes(0x17212b);
  const groove = 0.006; // half its width
  const plates = Array.from({ length: 8 }, random);
  const speckle = noise(random, 256, 256);
  return (u, v) => {
    const column = u < 0.5 ? 0 : 1;
    const down = (v * 2 + column * 0.5) % 2; // every other column is half a plate lower
    const row = Math.floor(down);
    const toSide = Math.min(u % 0.5, 0.5 - (u % 0.5));
    const toEnd = Math.min(down % 1, 1 - (down % 1)) / 2;
    const edge = Math.min(toSide, toEnd);
    const plate = mix(deep, pale, 0.25 + 0.5 * plates[column * 2 + row] + 0.25 * speckle(u, v));
    if (edge < groove) return lit(deep, 0.45);
    return lit(plate, edge < groove * 1.7 ? 1.3 : 1);
  };
}

function paint(painter: Painter): number[] {
  const pixels: number[] = [];
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const [r, g, b] = painter((x + 0.5) / size, (y + 0.5) / size);
      pixels.push(Math.round(r), Math.round(g), Math.round(b), 255);
    }
  }
  return pixels;
}

const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage();
mkdirSync(folder, { recursive: true });
for (const [seed, painter] of [wood, metal, futuristic].entries()) {
  const picture = await page.evaluate(
    ([pixels, side]) => {
      const canvas = document.createElement('canvas');
      canvas.width = side;
      canvas.height = side;
      canvas.getContext('2d')?.putImageData(new ImageData(new Uint8ClampedArray(pixels), side, side), 0, 0);
      return canvas.toDataURL('image/webp', 0.95);
    },
    [paint(painter(paintRandom(seed + 1))), size] as const,
  );
  writeFileSync(
    new URL(`${painter.name}_basecolor.webp`, folder),
    Buffer.from(picture.split(',')[1], 'base64'),
  );
}
await browser.close();
