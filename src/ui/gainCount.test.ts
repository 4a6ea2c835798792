import { expect, it } from 'vitest';
import { countUp, parseGainText } from './gainCount';

it.each([
  [0, 0],
  [300, 84],
  [899, 120],
  [5000, 120],
  [Number.NaN, 0],
])('after %d ms of 900, a gain of 120 shows %i', (elapsed, shown) => {
  expect(countUp(0, 120, elapsed, 900)).toBe(shown);
});

it.each([
  ['+120 XP', { before: '+', amount: 120, after: ' XP' }],
  ['A + B: +45 XP · limit reached', { before: 'A + B: +', amount: 45, after: ' XP · limit reached' }],
  ['No XP', null],
  ['+', null],
])('reads the gain in "%s"', (text, gain) => {
  expect(parseGainText(text)).toEqual(gain);
});
