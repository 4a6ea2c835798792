import { expect, it } from 'vitest';
import type { CityScene } from '#core/tour/tourTypes';
import { darken } from './colours';
import { seededRandom } from './seeds';
import { parseColor, tourPalette } from './tourColours';

it.each([
  [' #ABC ', 0xaabbcc],
  ['#12aBcD', 0x12abcd],
  ['rgb(300, 0 ,12)', 0xff000c],
  ['rgba(1,2,3,0.5)', 0x010203],
  ['rgb(1.5,2,3)', 0x808080],
  ['rgb(1,2,3.5)', 0x808080],
  ['#12345678', 0x808080],
  ['red', 0x808080],
])('%s is read as a colour', (text, colour) => {
  expect(parseColor(text)).toBe(colour);
});

const scene: CityScene = {
  palette: { primary: '#ff0000', accent: '#00ff00', light: '#000000', floor: '#ffffff' },
  backdrop: '',
  props: [],
  timeOfDay: 'night',
  crowd: 0,
};

it('a city tints the room toward its own colour, and night dims it', () => {
  const { wall, floor, fog, standIn, brightness } = tourPalette(scene, 0);
  expect(brightness).toBe(0.78);
  expect(wall[0]).toBeCloseTo(0.78);
  expect(wall[1]).toBeCloseTo(0.78 * 0.45);
  expect(floor).toEqual([0.78 * 0.8, 0.78 * 0.8, 0.78 * 0.8]);
  expect(fog[0]).toBeCloseTo(0.65 * 0.78);
  expect(standIn.bottom).toBe(darken(0xff0000, 0.45 * 0.78));
});

it('a text always gives the same chances', () => {
  const draw = (text: string) => Array.from({ length: 3 }, seededRandom(text));
  expect(draw('rio:plants')).toEqual(draw('rio:plants'));
  expect(draw('rio:plants')).not.toEqual(draw('rio:crowd'));
  expect(draw('abc')[0]).toBeCloseTo(((440920331 * 1664525 + 1013904223) % 2 ** 32) / 2 ** 32, 5);
});
