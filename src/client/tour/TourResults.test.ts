import { expect, it } from 'vitest';
import { tourCity, tourPersona } from '#tour/data/index';
import { emptyTourProgress } from '#tour/progress/tourProgress';
import { TourResults } from './TourResults';

const notYet = (): never => {
  throw new Error('The result is kept before it is shown.');
};
const results = new TourResults({
  answers: { shown: notYet, waits: notYet },
  host: { city: notYet, home: notYet, prematch: notYet },
  menus: { earned: null, show: notYet },
  progress: { view: emptyTourProgress, add: () => {}, deliver: notYet },
  sessions: { backTo: notYet },
  venue: { preload: notYet },
  view: notYet,
});
const persona = tourPersona('new-york-r1');
const city = tourCity('new-york');

it.each([
  { score: [11, 7], challenge: false, stars: 2 },
  { score: [11, 8], challenge: true, stars: 2 },
  { score: [11, 0], challenge: true, stars: 3 },
  { score: [7, 11], challenge: true, stars: 0 },
] as const)('$score with challenge $challenge shows the $stars stars that it brings', (played) => {
  if (!persona || !city) throw new Error('New York is closed.');
  const won = played.score[0] > played.score[1];
  const { entry, marks } = results.keep({ persona, city, owner: 'ann', durationS: 90, won, ...played });
  expect([entry.stars, marks.filter(Boolean).length]).toEqual([played.stars, played.stars]);
});
