import { expect, it } from 'vitest';
import { citiesOfRegion, stageId, tourCities, tourRounds } from '#core/tour/tourProgression';
import { TOUR_REGIONS_DATA, tourCity, tourPersona } from '#tour/data/index';
import { makeTourNames } from '#tour/data/tourContent';
import {
  cityLockText,
  cityState,
  nextOpponent,
  nextRegionGate,
  opponentLockText,
  regionGateText,
  regionLockText,
  regionsOpened,
} from './tourStates';

const names = makeTourNames(TOUR_REGIONS_DATA, tourCity, tourPersona);
const americas = citiesOfRegion('americas').map(({ id }) => id);

/** Every stage of these cities at the same count of stars. */
const all = (cities: readonly string[], stars: number): Record<string, number> =>
  Object.fromEntries(cities.flatMap((city) => tourRounds.map((round) => [stageId(city, round), stars])));
const bosses = (cities: readonly string[]) => Object.fromEntries(cities.map((city) => [`${city}-boss`, 1]));

it.each([
  ['a new player', {}, 'Beat 4 more bosses in the Americas', '30★ and beat Rio de Janeiro to open'],
  ['one boss short', bosses(americas.slice(0, 3)), 'Beat 1 more boss in the Americas', '27★ and beat Rio'],
  ['stars without the final', all(americas.slice(0, 4), 2), null, 'Beat Rio de Janeiro to open'],
  ['the final without stars', bosses(americas), null, '25★ to Africa & Middle East'],
  ['both', all(americas, 2), null, 'Africa & Middle East is open'],
])('what %s reads about Rio and the gate behind it', (_, best, rio, gateText) => {
  const gate = nextRegionGate('americas', best);
  const final = tourCities.find(({ id }) => id === 'rio');
  expect(final && cityLockText(final, best, names)).toBe(rio);
  expect(gate && regionGateText(gate, 'americas', names)).toContain(gateText);
});

it('a region says what is missing in the one before it', () => {
  const read = (best: Record<string, number>) =>
    (['africa-mideast', 'west-europe'] as const).map((region) => regionLockText(region, best, names));
  expect(read({})).toEqual([
    'Beat Rio de Janeiro and hold 30★ in the Americas (0/30)',
    'Open Africa & Middle East first',
  ]);
  expect(read(all(americas.slice(0, 4), 2))[0]).toBe('Beat Rio de Janeiro');
  expect(read(bosses(americas))[0]).toBe('Hold 30★ in the Americas (5/30)');
  expect(read(all(americas, 2))).toEqual([null, 'Beat Cairo and hold 30★ in Africa & Middle East (0/30)']);
  expect(opponentLockText('new-york-r2', {}, names)).toBe(`Beat ${names.opponent('new-york-r1')} first`);
});

it('offers the city at hand first, then whatever is open and starless, then missing stars', () => {
  expect(nextOpponent({})).toBe('new-york-r1');
  expect(nextOpponent({ 'havana-r1': 1 }, 'havana')).toBe('havana-r2');
  expect(nextOpponent(all(['havana'], 1), 'havana')).toBe('new-york-r1');
  expect(nextOpponent(all(americas, 1), 'rio')).toBe('new-york-r1'); // 20★ open no other region
  const everywhere = all(
    tourCities.map(({ id }) => id),
    3,
  );
  expect(nextOpponent({ ...everywhere, 'seoul-r2': 2 })).toBe('seoul-r2');
  expect(nextOpponent(everywhere)).toBeNull();
});

it('the win that opens a region names it once, and a city shines only with all its stars', () => {
  const before = { ...all(americas, 2), 'rio-boss': 0 };
  const after = { ...before, 'rio-boss': 1 };
  expect([regionsOpened(before, after), regionsOpened(after, after)]).toEqual([['africa-mideast'], []]);
  const [newYork] = tourCities;
  const states = [{}, all(['new-york'], 2), all(['new-york'], 3)].map((best) => cityState(newYork, best));
  expect(states).toEqual(['open', 'won', 'starred']);
});
