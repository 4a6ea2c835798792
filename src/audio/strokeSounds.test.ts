/*
 * Pins the borders between the stroke classes, where speed and backspin compete, and the muffling
 * from the middle of the blade to its edge.
 */
import { expect, it } from 'vitest';
import { muffleAtRim, paddleSoundClass } from './strokeSounds';

it.each([
  [4.9, 0, 'paddle-soft'],
  [5, 0, 'paddle-medium'],
  [7.5, 200, 'paddle-hard'],
  [7.4, 190, 'paddle-chop'],
  [2, 200, 'paddle-chop'],
  [9.6, 300, 'paddle-smash'],
])('a stroke of %f m/s with backspin %f sounds as %s', (speed, backspin, group) => {
  expect(paddleSoundClass(speed, backspin)).toBe(group);
});

it('is duller the nearer the ball is to the rim', () => {
  expect(muffleAtRim(0.3)).toEqual({ rate: 1, gain: 1, lowpassHz: 0 });
  // The share is only 0.01 / 0.7, so the least share counts: 1800 / 0.35 = 5142.9.
  expect(muffleAtRim(0.31).lowpassHz).toBeCloseTo(5142.9, 1);
  const edge = muffleAtRim(1);
  expect([edge.rate, edge.gain, edge.lowpassHz]).toEqual([0.8, 0.75, 1800]);
});
