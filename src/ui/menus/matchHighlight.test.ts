import { expect, it } from 'vitest';
import { matchHighlight } from './matchHighlight';

const quiet = { won: true, deficit: 1, longestRally: 5, fastestShot: 12.5 };

it.each([
  ['a comeback', { ...quiet, deficit: 5, longestRally: 20 }, 'You were 5 points down and turned it round.'],
  ['a long rally', { ...quiet, longestRally: 9 }, 'Your longest rally went on for 9 strokes.'],
  [
    'a lead that was never caught',
    { ...quiet, won: false, deficit: 6 },
    'Your fastest shot flew at 45 km/h.',
  ],
  ['a match that the player only watched', { ...quiet, fastestShot: 0 }, ''],
])('tells of %s', (_, figures, line) => {
  expect(matchHighlight(figures)).toBe(line);
});
