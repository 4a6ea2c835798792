/*
 * Checks the hues that `weatherColours` derives from an accent, read back in sRGB.
 */
import { SRGBColorSpace } from 'three';
import { expect, test } from 'vitest';
import type { BackgroundFx } from '#core/catalogue/lookTypes';
import { weatherColours } from './weatherColours';

// Hues are shares of a circle, so 0.94 and 0.06 lie equally far from red.
test.each<[BackgroundFx, number, number[]]>([
  ['confetti', 0x808080, [0, 0.14, 0.55, 0.8]], // grey: a party all the same
  ['confetti', 0xff0000, [0, 0.25, 0.5, 0.75]],
  ['fireworks', 0xff0000, [0.94, 0.98, 0.02, 0.06]],
])('%s in #%s has four colours', (fx, accent, hues) => {
  const found = weatherColours(fx, accent).map(
    (colour) => colour.getHSL({ h: 0, s: 0, l: 0 }, SRGBColorSpace).h,
  );
  // Order and number count too; each hue may be off by less than 0.005.
  expect(found).toEqual(hues.map((hue) => expect.closeTo(hue, 2)));
});
