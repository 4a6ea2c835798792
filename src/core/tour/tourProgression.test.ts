/*
 * Pins down the tour's schedule and its unlocking rules against the real city list. Star maps are
 * plain objects keyed by stage id, and the same map is put to the region, city and stage checks,
 * each of which builds on the one before. Many cases sit one star, one point or one boss short of
 * a limit, so a shifted threshold shows up here.
 */
import { expect, it } from 'vitest';
import { TOUR_PADDLE_COLOURS } from '#core/catalogue/tourPaddleColours';
import {
  citiesOfRegion,
  cityUnlocked,
  parseStageId,
  regionStars,
  regionUnlocked,
  stageId,
  stageStars,
  stageUnlocked,
  starsOf,
  tourCities,
  tourRounds,
} from './tourProgression';

/** The first `count` stars of a region, boss stages last. */
function starsIn(region: string, count: number): Record<string, number> {
  const stars: Record<string, number> = {};
  // Rounds form the outer loop, so each city's r1 fills before any r2. With five cities, 30 stars
  // fill r1 and r2 exactly and leave r3 and the bosses empty.
  for (const round of tourRounds) {
    for (const city of citiesOfRegion(region)) {
      const held = Math.min(3, count);
      if (held > 0) stars[stageId(city.id, round)] = held;
      count -= held;
    }
  }
  return stars;
}

it('thirty cities in six regions, each with its rewards', () => {
  expect(tourCities).toHaveLength(30);
  expect(tourCities.filter((city) => city.final).map((city) => city.id)).toEqual([
    'rio',
    'cairo',
    'stockholm',
    'dusseldorf',
    'mumbai',
    'beijing',
  ]);
  expect(tourCities[29].rewards).toEqual([
    'paddle-tour-beijing',
    'table-tour-east-asia',
    'ball-tour-champion',
    'trail-tour-champion',
  ]);
});

it('every boss gives a paddle, whose colours are known', () => {
  const paddles = tourCities.map((city) => city.rewards[0]);
  expect(paddles.toSorted()).toEqual(Object.keys(TOUR_PADDLE_COLOURS).toSorted());
});

it('a stage id splits at its last hyphen', () => {
  expect(parseStageId('buenos-aires-r3')).toMatchObject({
    city: { id: 'buenos-aires' },
    round: 'r3',
    index: 2,
    boss: false,
  });
  expect(parseStageId('beijing-boss')).toMatchObject({ index: 3, boss: true });
  // The values fail at different steps: 'new-york' splits into an unknown city 'new', '-r1' has no
  // city, 'rio-r4' names no round, 'rio' has no hyphen, and 65 characters exceed the length limit.
  for (const value of ['new-york', '-r1', 'atlantis-r1', 'rio-r4', 'rio', '', null, 'a'.repeat(65)]) {
    expect(parseStageId(value)).toBeNull();
  }
});

// At 12:10 the win counts but more than 7 points against cost a star; 13:10 scores nothing,
// because past 11 the lead must be exactly two.
it.each([
  [true, 11, 7, false, 2],
  [true, 11, 7, true, 3],
  [true, 11, 8, true, 2],
  [true, 12, 10, true, 2],
  [true, 12, 10, false, 1],
  [true, 11, 10, true, 0],
  [true, 13, 10, true, 0],
  [true, 10, 3, true, 0],
  [false, 11, 3, true, 0],
])('won %s at %i:%i, challenge %s: %i stars', (won, pointsFor, pointsAgainst, challenge, stars) => {
  expect(stageStars(won, pointsFor, pointsAgainst, challenge)).toBe(stars);
});

it('stored stars are read with care', () => {
  const stars = { a: 3.7, b: 5, c: 0.5, d: -1, e: '2', f: Number.NaN };
  // The name 'constructor' is inherited by plain objects, so it shows that only a map's own keys
  // count.
  expect(['a', 'b', 'c', 'd', 'e', 'f', 'constructor'].map((stage) => starsOf(stars, stage))).toEqual([
    3, 3, 0, 0, 0, 0, 0,
  ]);
});

it('a region opens with 30 stars in the one before it and its last boss beaten', () => {
  const thirty = starsIn('americas', 30);
  const boss = { 'rio-boss': 1 };
  expect(regionStars('americas', thirty)).toBe(30);
  expect(regionUnlocked('africa-mideast', thirty)).toBe(false);
  // The boss adds one star: 28 + 1 falls short of 30, while 29 + 1 just reaches it.
  expect(regionUnlocked('africa-mideast', { ...starsIn('americas', 28), ...boss })).toBe(false);
  expect(regionUnlocked('africa-mideast', { ...starsIn('americas', 29), ...boss })).toBe(true);
  expect(regionUnlocked('americas', {})).toBe(true);
  expect(regionUnlocked('atlantis', thirty)).toBe(false);
});

it('the final city opens when the four other bosses are beaten', () => {
  const [, , , , rio] = citiesOfRegion('americas');
  const three = { 'new-york-boss': 1, 'mexico-city-boss': 1, 'havana-boss': 1 };
  expect(cityUnlocked(rio, three)).toBe(false);
  expect(cityUnlocked(rio, { ...three, 'buenos-aires-boss': 1 })).toBe(true);
});

it('each round opens the next one of its city', () => {
  expect(stageUnlocked('havana-r1', {})).toBe(true);
  // Only the round directly before counts, so stars on r3 do not open r2.
  expect(stageUnlocked('havana-r2', { 'havana-r3': 3 })).toBe(false);
  expect(stageUnlocked('havana-r2', { 'havana-r1': 1 })).toBe(true);
  expect(stageUnlocked('lagos-r1', {})).toBe(false);
  expect(stageUnlocked('nowhere', {})).toBe(false);
});
