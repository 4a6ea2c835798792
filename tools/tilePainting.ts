/** Pictures that tile in both directions, computed pixel by pixel, and their way into a file. */
import type { Browser } from 'playwright-core';
import type { Random } from '#paint/seeds';

/** A value at a place of the picture: both 0 to 1, from the upper left corner. */
export type Field = (u: number, v: number) => number;

/** Smooth noise of 0 to 1 that repeats at the edges, with this many bumps across and down. */
export function tileNoise(random: Random, across: number, down: number): Field {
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

/** The pixels of a square picture, RGBA, from what the painter gives as red, green and blue, 0 to 255. */
export function paintPixels(size: number, painter: (u: number, v: number) => readonly number[]): Uint8Array {
  const pixels = new Uint8Array(size * size * 4);
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++)
      pixels.set([...painter((x + 0.5) / size, (y + 0.5) / size), 255], (y * size + x) * 4);
  }
  return pixels;
}

/** Such pixels as a WebP file. Quality 1 loses nothing. */
export async function encodeWebp(browser: Browser, pixels: Uint8Array, quality: number): Promise<Buffer> {
  const page = await browser.newPage();
  const picture = await page.evaluate(
    ([text, kept]) => {
      const bytes = Uint8ClampedArray.from(atob(text), (letter) => letter.charCodeAt(0));
      const side = Math.sqrt(bytes.length / 4);
      const canvas = document.createElement('canvas');
      canvas.width = side;
      canvas.height = side;
      canvas.getContext('2d')?.putImageData(new ImageData(bytes, side, side), 0, 0);
      return canvas.toDataURL('image/webp', kept);
    },
    [Buffer.from(pixels).toString('base64'), quality] as const,
  );
  await page.close();
  return Buffer.from(picture.split(',')[1], 'base64');
}
