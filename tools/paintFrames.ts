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
import { encodeWebp, paintPixels, tileNoise } from './tilePainting';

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

/** Straight-grained beech, oiled. */
function wood(random: Random): Painter {
  const pale = colourBytes(0xc38a4e);
  const deep = colourBytes(0x9a6230);
  const drift = tileNoise(random, 3, 2);
  const rings = tileNoise(random, 26, 2);
  const fibres = tileNoise(random, 170, 5);
  const pores = tileNoise(random, 256, 22);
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
  const strokes = tileNoise(random, 256, 3);
  const finer = tileNoise(random, 512, 9);
  const clouds = tileNoise(random, 4, 3);
  return (u, v) => mix(deep, pale, 0.45 * strokes(u, v) + 0.3 * finer(u, v) + 0.25 * clouds(u, v));
}

/** Plates of a dark composite with thin grooves between them. */
function futuristic(random: Random): Painter {
  const pale = colourBytes(0x232e38);
  const deep = colourBytes(0x17212b);
  const groove = 0.006; // half its width
  const plates = Array.from({ length: 8 }, random);
  const speckle = tileNoise(random, 256, 256);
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

mkdirSync(folder, { recursive: true });
const browser = await chromium.launch({ executablePath: findBrowser() });
for (const [seed, material] of [wood, metal, futuristic].entries()) {
  const painter = material(paintRandom(seed + 1));
  const pixels = paintPixels(size, (u, v) => painter(u, v).map(Math.round));
  writeFileSync(new URL(`${material.name}_basecolor.webp`, folder), await encodeWebp(browser, pixels, 0.95));
}
await browser.close();
