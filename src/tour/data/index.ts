/** The World Tour's cities and opponents, in the order in which they open. */
import type { TourPersona } from '#core/tour/tourTypes';
import { africaMideast } from './africaMideast';
import { americas } from './americas';
import { centralEurope } from './centralEurope';
import { eastAsia } from './eastAsia';
import { indoPacific } from './indoPacific';
import type { TourCityContent, TourRegion } from './tourContent';
import { westEurope } from './westEurope';

/**
 * Some blurbs count or place their cities, such as five in the Americas and the last five in East
 * Asia, so adding a city or moving a region can make the text wrong.
 */
export const TOUR_REGIONS_DATA: readonly TourRegion[] = [
  {
    id: 'americas',
    name: 'Americas',
    blurb: 'Five cities from a basement to a beach, and nobody minds that you are new.',
    color: '#3fa66b',
  },
  {
    id: 'africa-mideast',
    name: 'Africa & Middle East',
    blurb: 'Courtyards and floodlights, and everybody has already met your next opponent.',
    color: '#d9a441',
  },
  {
    id: 'west-europe',
    name: 'Western Europe',
    blurb: 'Old halls and good coffee, and opponents who have practised through a great deal of rain.',
    color: '#4a7bd0',
  },
  {
    id: 'central-europe',
    name: 'Central Europe',
    blurb: 'Every school cellar here has a table, and somebody who never quite came back up.',
    color: '#8c5bb8',
  },
  {
    id: 'indo-pacific',
    name: 'Indo-Pacific',
    blurb: 'Warm evenings, long rallies, and a fan in every corner except yours.',
    color: '#2ba6a0',
  },
  {
    id: 'east-asia',
    name: 'East Asia',
    blurb: 'The last five cities, where half the crowd plays better than your coach and claps anyway.',
    color: '#d4483b',
  },
];

/**
 * The order of these lines is the order of the tour, and it matches that of the regions above.
 */
export const TOUR: readonly TourCityContent[] = [
  ...americas,
  ...africaMideast,
  ...westEurope,
  ...centralEurope,
  ...indoPacific,
  ...eastAsia,
];

/**
 * Built once at load. If two cities shared an id, the later one would win here while both stayed
 * in `TOUR`.
 */
const cityById: ReadonlyMap<string, TourCityContent> = new Map(TOUR.map((city) => [city.id, city]));
/**
 * flatMap flattens one level only, so the pairs of id and persona stay whole. Persona ids have to
 * be unique across all cities, not just within one.
 */
const personaById: ReadonlyMap<string, TourPersona> = new Map(
  TOUR.flatMap((city) => city.opponents.map((persona) => [persona.id, persona])),
);

export function tourCity(id: string): TourCityContent | null {
  return cityById.get(id) ?? null;
}

/**
 * `stage` is matched against the persona's own id, not the city's; an unknown one gives null.
 */
export function tourPersona(stage: string): TourPersona | null {
  return personaById.get(stage) ?? null;
}
