import { describe, expect, it } from 'vitest';
import { stageId, tourCities, tourRegions, tourRounds } from '#core/tour/tourProgression';
import type { OpponentTraits, TourPersona } from '#core/tour/tourTypes';
import { flagDesigns } from '#elements/flagDesigns';
import { TOUR, TOUR_REGIONS_DATA, tourCity, tourPersona } from './index';
import {
  CHALLENGE_TEXTS,
  fallbackRewardName,
  lookSlotOf,
  makeTourNames,
  tourEventProps,
  tourRubberLabel,
} from './tourContent';

const opponents = TOUR.flatMap((city) => city.opponents);
const bosses = opponents.flatMap(({ boss, ...persona }) => (boss ? [{ ...boss, persona }] : []));
const rivals = opponents.filter(({ boss }) => !boss);

function count(values: readonly string[]): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const value of values) counts[value] = (counts[value] ?? 0) + 1;
  return counts;
}

describe('the tour', () => {
  it('follows the schedule, city by city and round by round', () => {
    expect(TOUR_REGIONS_DATA.map(({ id }) => id)).toEqual(tourRegions);
    expect(TOUR.map(({ id, region }) => [region, id])).toEqual(
      tourCities.map(({ id, region }) => [region, id]),
    );
    expect(opponents.map(({ id, round }) => [id, round])).toEqual(
      tourCities.flatMap(({ id }) => tourRounds.map((round) => [stageId(id, round), round])),
    );
  });

  it('has a host boss with the city paddle and a signature of their own at the end of each city', () => {
    for (const { id, country, scene, opponents } of TOUR) {
      expect(scene.backdrop).toBe(id);
      expect(opponents.map(({ boss }) => boss !== undefined)).toEqual([false, false, false, true]);
      const [, , , { boss, paddle, traits, country: home }] = opponents;
      expect(home).toBe(country);
      expect(paddle).toEqual({ kind: 'look', id: `paddle-tour-${id}` });
      expect(boss && traits.shapes?.[boss.signature.shape], id).toBeGreaterThan(0);
    }
  });

  it("gives each rival a paddle in their own country's colours", () => {
    for (const { id, country, paddle } of rivals) {
      expect(paddle, id).toMatchObject({ kind: 'nation', country });
      expect(flagDesigns).toHaveProperty(country);
    }
    const visitors = TOUR.flatMap((city) => city.opponents.filter(({ country }) => country !== city.country));
    expect(visitors).toHaveLength(21);
  });

  it('mixes styles, rubbers, serves and challenges', () => {
    expect(count(opponents.map(({ style }) => style))).toEqual({
      balanced: 40,
      aggressive: 39,
      spin: 26,
      defensive: 15,
    });
    expect(count(opponents.map(({ rubber = 'inverted' }) => rubber))).toEqual({
      inverted: 111,
      longPips: 5,
      shortPips: 3,
      anti: 1,
    });
    expect(opponents.filter(({ serve }) => serve)).toHaveLength(5);
    expect(opponents.filter(({ traits }) => !traits.shapes)).toHaveLength(30);

    const challenges = count(opponents.map(({ challenge }) => challenge));
    expect(Object.keys(challenges).sort()).toEqual(Object.keys(CHALLENGE_TEXTS).sort());
    for (const times of Object.values(challenges)) expect([11, 12, 13, 14]).toContain(times);
    const kinds = TOUR.map((city) => new Set(city.opponents.map(({ challenge }) => challenge)).size);
    expect(count(kinds.map(String))).toEqual({ 3: 3, 4: 27 });
  });

  it('asks for a win against the clock only where rallies are short', () => {
    const hurried = opponents.filter(({ challenge }) => challenge === 'fast4');
    for (const { id, difficulty } of hurried) expect(['easy', 'medium'], id).toContain(difficulty);
  });
});

describe('its texts', () => {
  const fits = (texts: readonly string[], shortest: number, longest: number): void => {
    for (const text of texts) {
      expect(text.length, text).toBeGreaterThanOrEqual(shortest);
      expect(text.length, text).toBeLessThanOrEqual(longest);
      expect(text, "the game's font has no other letters").toMatch(/^[ -~¡-ÿ]+$/);
    }
    expect(new Set(texts).size).toBe(texts.length);
  };

  it.each([
    ['titles', TOUR.map(({ title }) => title), 15, 28],
    ['flavour lines', TOUR.map(({ flavour }) => flavour), 81, 137],
    ['names', opponents.map(({ name }) => name), 9, 19],
    ['archetypes', opponents.map(({ archetype }) => archetype), 11, 27],
    ['blurbs', opponents.map(({ blurb }) => blurb), 60, 104],
    ['nicknames', bosses.map(({ nickname }) => nickname), 7, 17],
    ['lore', bosses.map(({ lore }) => lore), 106, 154],
    ['signatures', bosses.map(({ signature }) => signature.name), 8, 17],
    ['weaknesses', bosses.map(({ weakness }) => weakness), 57, 98],
    ['taunts', bosses.flatMap(({ taunts }) => Object.values(taunts)), 5, 60],
  ])('%s fit their place on the screen, and none comes twice', (_, texts, shortest, longest) =>
    fits(texts, shortest, longest),
  );
});

it('traits stay within what was tried', () => {
  const ranges: Readonly<Partial<Record<keyof OpponentTraits, readonly [number, number]>>> = {
    pace: [0.85, 1.35],
    errors: [0.7, 1.4],
    read: [0.8, 1.25],
    reaction: [0.8, 1.15],
    footwork: [0.85, 1.35],
    aim: [0.75, 1.2],
    nerves: [0.7, 1.3],
    spin: [0.6, 1.25],
    width: [0.9, 1.3],
    placement: [0.8, 0.95],
    serveShort: [0.3, 0.7],
    tossHeight: [0.7, 0.9],
  };
  const outside = ({ id, traits }: TourPersona): string[] =>
    Object.entries(ranges).flatMap(([trait, [least, most]]) => {
      const value = traits[trait as keyof OpponentTraits];
      return typeof value === 'number' && (value < least || value > most) ? [`${id} ${trait} ${value}`] : [];
    });
  expect(opponents.flatMap(outside)).toEqual([]);
  const shares = opponents.map(({ traits }) => Object.values(traits.shapes ?? {}));
  expect(Math.max(...shares.map(({ length }) => length))).toBeLessThanOrEqual(4);
  expect(Math.max(...shares.flat())).toBeLessThanOrEqual(0.95);
});

it('answers for cities and stages, and for nothing else', () => {
  expect(tourCity('rio')?.name).toBe('Rio de Janeiro');
  expect(tourPersona('new-york-r1')).toBe(TOUR[0].opponents[0]);
  for (const id of ['', 'new-york', 'atlantis-r1']) expect(tourPersona(id)).toBeNull();

  const names = makeTourNames(TOUR_REGIONS_DATA, tourCity, tourPersona);
  expect([names.region('americas'), names.region('east-asia'), names.region('moon')]).toEqual([
    'the Americas',
    'East Asia',
    'moon',
  ]);
  expect([names.city('rio'), names.city('atlantis')]).toEqual(['Rio de Janeiro', 'atlantis']);
  expect(names.opponent('nobody')).toBe('nobody');
});

it('names rewards and paddles that the catalogue leaves open', () => {
  expect(fallbackRewardName('paddle-tour-rio', 'Ann')).toBe("Ann's paddle");
  expect(fallbackRewardName('table-tour-americas', 'Ann')).toBe('Region champion table');
  expect([lookSlotOf('trail-tour-champion'), lookSlotOf('hat-x'), lookSlotOf('paddle')]).toEqual([
    'trail',
    null,
    null,
  ]);
  expect(tourRubberLabel()).toBe('Spin paddle');
  expect(tourEventProps('rio-boss')).toEqual({ opponent: 'rio-boss', round: 'boss', boss: true });
  expect(tourEventProps('rio')).toEqual({ opponent: 'rio', round: 'unknown', boss: false });
});
