/*
 * Checks how the backdrop is fitted to two fields of view and where things stand on the round
 * wall, using the configured circle, so retuning it can shift the expected metres.
 */
import { expect, it } from 'vitest';
import { backdropSizing, surroundPoint, surroundSpan } from './surround';

const { arc, farZ } = surroundSpan();
/**
 * The land fills 162 degrees of a circle of radius 4.7, about 13.29 m, which is the picture's full
 * width on the wide screen.
 */
const wall = { planeZ: farZ, planeW: arc, planeH: 16, landWidth: 0.9 * Math.PI * 4.7 };

it.each([
  ['a wide screen', 60, { height: 8.86, width: 13.29, bottom: -3.99 }],
  ['a screen held upright', 95, { height: 6.51, width: 9.76, bottom: -1.73 }],
])('the backdrop on %s', (_, fovDeg, size) => {
  const painting = backdropSizing({ ...wall, fovDeg });
  for (const [key, metres] of Object.entries(size)) {
    expect(painting[key as keyof typeof size], key).toBeCloseTo(metres, 1);
  }
  // The wall's foot shows the picture where its bottom edge says.
  expect(painting.offset[1]).toBeCloseTo(-painting.bottom / painting.height);
  // The middle of the wall must show the middle of the picture, whatever its width.
  expect(painting.offset[0] + painting.repeat[0] / 2).toBeCloseTo(0.5);
});

it('what stands on the wall faces the middle of the circle', () => {
  // The yaw is a negated zero, and toEqual tells -0 from 0.
  expect(surroundPoint(0)).toEqual({ x: 0, z: -4.5, yaw: -0 });
  // A quarter turn with an inset of 0.7 leaves a radius of 4.
  const quarter = surroundPoint((4.7 * Math.PI) / 2, 0.7);
  expect(quarter.x).toBeCloseTo(4);
  expect(quarter.z).toBeCloseTo(0.2);
  expect(quarter.yaw).toBeCloseTo(-Math.PI / 2);
});
