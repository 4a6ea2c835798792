/*
 * Draws balls into plain byte arrays and compares single pixels with what the geometry predicts,
 * so no canvas is needed. The seam's parser and shapes come first, then the textures and icons
 * that carry them, and last the sprites with a ring.
 */
import { expect, it } from 'vitest';
import { ballContrast, leastBallContrast } from './ballContrast';
import {
  fillBallTexture,
  onePixelImage,
  type PixelImage,
  renderBallIcon,
  renderBallSprite,
} from './ballPictures';
import { ballSeamShapes, parseCssRgba, seamCoverage } from './ballSeam';
import { ballRingExtent, ballRingRotation } from './ballShading';
import { builtInBallStyles } from './builtInStyles';

const pixel = (pixels: Uint8Array, width: number, x: number, y: number) => [
  ...pixels.subarray((y * width + x) * 4, (y * width + x) * 4 + 4),
];

// Spaces are stripped before matching, so `rgb(1 2 3)` becomes `rgb(123)` and falls back to grey,
// as a colour name does.
it.each([
  ['rgba(150, 90, 0, 0.55)', [150, 90, 0, 0.55]],
  ['rgb(1,2.5,3)', [1, 2.5, 3, 1]],
  ['rgb(1 2 3)', [128, 128, 128, 0.5]],
  ['gold', [128, 128, 128, 0.5]],
])('the seam colour %s', (text, colour) => {
  expect(parseCssRgba(text)).toEqual(colour);
});

it('a twister has a dot in the middle, the classic seam has not', () => {
  expect(seamCoverage(ballSeamShapes('twister'), 0, 0, 0.02)).toBe(1);
  expect(seamCoverage(ballSeamShapes('arc'), 0, 0, 0.02)).toBe(0);
  // The right-hand arc's centre line runs at 21 / 30 = 0.7 ball radii.
  expect(seamCoverage(ballSeamShapes('arc'), 0.7, 0, 0.02)).toBe(1);
});

it('the face of a ball lies a quarter of the way across its texture', () => {
  const pixels = new Uint8Array(256 * 128 * 4);
  fillBallTexture(builtInBallStyles['ball-tornado'], 256, 128, pixels);
  const [r, g, b, alpha] = pixel(pixels, 256, 64, 64);
  expect(alpha).toBe(255);
  expect(r).toBeLessThan(80);
  expect(g).toBeLessThan(80);
  expect(b).toBeLessThan(80);
  // Near the top pole y is about 0.99 and z 0.03, clear of drawing, band and spot, so the ball's
  // own colour comes out unmixed.
  expect(pixel(pixels, 256, 10, 5)).toEqual([0xff, 0xf2, 0x3c, 255]);
});

it('an icon is a round ball with clear corners, lit from the upper left', () => {
  // Filled with 9s to show that clear corners are written, not skipped.
  const pixels = new Uint8Array(64 * 64 * 4).fill(9);
  renderBallIcon(builtInBallStyles['ball-classic'], 64, pixels);
  expect(pixel(pixels, 64, 0, 0)).toEqual([0, 0, 0, 0]);
  expect(pixel(pixels, 64, 32, 32)[3]).toBe(255);
  expect(pixel(pixels, 64, 20, 16)[2]).toBeGreaterThan(pixel(pixels, 64, 44, 48)[2] + 60);
});

it.each(Object.keys(builtInBallStyles))('%s stands out on the classic table', (id) => {
  const pixels = new Uint8ClampedArray(32 * 32 * 4);
  renderBallIcon(builtInBallStyles[id], 32, pixels);
  expect(ballContrast(pixels)).toBeGreaterThan(leastBallContrast);
});

it("a ring passes before the ball's lower half and behind its upper half", () => {
  const ring: PixelImage = { width: 1, height: 1, data: [0, 0, 255], channels: 3 };
  const pixels = new Uint8Array(40 * 40 * 4);
  const render = (viewDeg: number) =>
    renderBallSprite(onePixelImage(0xff0000), 40, 'emissive', pixels, 0, 0, 2, {
      map: ring,
      outer: 2,
      viewDeg,
    });
  render(30);
  // A pixel is 2 × 2 / 40 = 0.1 ball radii. Here y is -0.65, which puts the ring 0.65 / tan 30° =
  // 1.13 toward the viewer, before the ball's surface at 0.76; in row 13 it lies as far behind.
  expect(pixel(pixels, 40, 20, 26)[2]).toBe(255);
  expect(pixel(pixels, 40, 20, 13)[2]).toBe(0);
  expect(pixel(pixels, 40, 3, 20)).toEqual([0, 0, 255, 255]);
  expect(pixel(pixels, 40, 3, 3)).toEqual([0, 0, 0, 0]);
  // sin 1° = 0.017 is within the 0.02 that counts as edge-on, so no ring is drawn and the earlier
  // blue is overwritten.
  render(1);
  expect(pixel(pixels, 40, 3, 20)).toEqual([0, 0, 0, 0]);
});

it('a ring widens the picture only when it is wider than the ball', () => {
  expect([ballRingExtent(null), ballRingExtent({ outer: 0.8 }), ballRingExtent({ outer: 2 })]).toEqual([
    1, 1, 2,
  ]);
  expect(ballRingRotation(10, 1)).toEqual({ x: (-80 * Math.PI) / 180, y: Math.PI });
});
