import { expect, it } from 'vitest';
import { matchHighlight } from './matchHighlight';

const quiet = {
  won: true,
  points: 11,
  deficit: 1,
  run: 3,
  returns: 12,
  averageRally: 3,
  longestRally: 8,
  fastestShot: 4,
};
const lost = { ...quiet, won: false, points: 5, deficit: 6 };

it.each([
  ['a comeback', { ...quiet, deficit: 5, longestRally: 20 }, 'You were 5 points down and turned it round.'],
  ['a run of points', { ...quiet, run: 7, longestRally: 17 }, 'You won 7 points in a row.'],
  ['a long rally', { ...quiet, longestRally: 24 }, 'Your longest rally went on for 24 strokes.'],
  ['a fast shot', { ...lost, fastestShot: 20 }, 'Your fastest shot flew at 72 km/h.'],
  ['the balls that came back, where nothing else stood out', quiet, 'You returned 12 balls.'],
  [
    'what wins points, to who kept up and lost',
    { ...lost, returns: 44, averageRally: 11 },
    'You returned 44 balls. Now swipe faster: it is fast balls that win points.',
  ],
  [
    'where to learn the stroke, to who was run over',
    { ...lost, points: 0, returns: 1, fastestShot: 20 },
    'How to play shows the stroke in two minutes.',
  ],
  ['nothing of a match that the player only watched', { ...quiet, returns: 0 }, ''],
])('tells of %s', (_, figures, line) => {
  expect(matchHighlight(figures, false)).toBe(line);
});

it('sends nobody back to the lesson that they have just finished', () => {
  expect(matchHighlight({ ...lost, points: 0, returns: 1 }, true)).toContain('Practice');
});
