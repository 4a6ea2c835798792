/**
 * The World Tour's schedule, and what a set of stars opens.
 *
 * A stage is one opponent: a round of a city. Its id, such as `rio-boss`, keys the stars that the player holds.
 */

/** In the order in which they open. */
export const tourRegions = [
  'americas',
  'africa-mideast',
  'west-europe',
  'central-europe',
  'indo-pacific',
  'east-asia',
] as const;
export type TourRegionId = (typeof tourRegions)[number];

export const tourRounds = ['r1', 'r2', 'r3', 'boss'] as const;
export type TourRound = (typeof tourRounds)[number];

export interface TourCity {
  id: string;
  region: TourRegionId;
  final: boolean; // opens last in its region
  rewards: readonly string[]; // looks that the boss gives
}

interface StageRef {
  city: TourCity;
  round: TourRound;
  index: number; // of the round, 0 to 3
  boss: boolean;
}

/** Best result by stage id. It may come from storage or the server, so `starsOf` reads it with care. */
export type StarMap = Readonly<Record<string, unknown>>;

export const regionStarsToGoOn = 30;

const cityIds: Readonly<Record<TourRegionId, readonly string[]>> = {
  americas: ['new-york', 'mexico-city', 'havana', 'buenos-aires', 'rio'],
  'africa-mideast': ['lagos', 'johannesburg', 'casablanca', 'tehran', 'cairo'],
  'west-europe': ['lisbon', 'london', 'paris', 'copenhagen', 'stockholm'],
  'central-europe': ['bucharest', 'zagreb', 'budapest', 'prague', 'dusseldorf'],
  'indo-pacific': ['sydney', 'bangkok', 'singapore', 'chennai', 'mumbai'],
  'east-asia': ['taipei', 'hong-kong', 'seoul', 'tokyo', 'beijing'],
};

const championRewards = ['ball-tour-champion', 'trail-tour-champion'];

/** Region by region; the last city of each region is its final. */
export const tourCities: readonly TourCity[] = tourRegions.flatMap((region) =>
  cityIds[region].map((id, index, cities) => {
    const final = index === cities.length - 1;
    const rewards = [`paddle-tour-${id}`];
    if (final) rewards.push(`table-tour-${region}`);
    if (final && region === tourRegions[tourRegions.length - 1]) rewards.push(...championRewards);
    return { id, region, final, rewards };
  }),
);

const cityById: ReadonlyMap<string, TourCity> = new Map(tourCities.map((city) => [city.id, city]));

export function stageId(cityId: string, round: TourRound): string {
  return `${cityId}-${round}`;
}

export function parseStageId(value: unknown): StageRef | null {
  if (typeof value !== 'string' || value.length > 64) return null;
  // City ids hold hyphens of their own.
  const hyphen = value.lastIndexOf('-');
  if (hyphen < 1) return null;
  const city = cityById.get(value.slice(0, hyphen));
  const index = tourRounds.findIndex((round) => round === value.slice(hyphen + 1));
  if (!city || index < 0) return null;
  const round = tourRounds[index];
  return { city, round, index, boss: round === 'boss' };
}

/** Whether this is a final score of a game to 11 with a margin of two. */
export function isWonGameScore(pointsFor: number, pointsAgainst: number): boolean {
  const lead = pointsFor - pointsAgainst;
  return (
    Number.isInteger(pointsFor) &&
    Number.isInteger(pointsAgainst) &&
    pointsAgainst >= 0 &&
    pointsFor >= 11 &&
    lead >= 2 &&
    (pointsFor === 11 || lead === 2)
  );
}

/** One star for the win, one for holding the opponent to 7 points, one for the challenge. */
export function stageStars(
  won: boolean,
  pointsFor: number,
  pointsAgainst: number,
  challengeMet: boolean,
): number {
  if (!won || !isWonGameScore(pointsFor, pointsAgainst)) return 0;
  return 1 + (pointsAgainst <= 7 ? 1 : 0) + (challengeMet ? 1 : 0);
}

/** The stars held on a stage, 0 to 3. */
export function starsOf(stars: StarMap, stage: string): number {
  const held = Object.hasOwn(stars, stage) ? stars[stage] : 0;
  return typeof held === 'number' && held > 0 ? Math.min(3, Math.floor(held)) : 0;
}

export function citiesOfRegion(region: string): TourCity[] {
  return tourCities.filter((city) => city.region === region);
}

export function regionStars(region: string, stars: StarMap): number {
  let sum = 0;
  for (const city of citiesOfRegion(region)) {
    for (const round of tourRounds) sum += starsOf(stars, stageId(city.id, round));
  }
  return sum;
}

export function bossBeaten(cityId: string, stars: StarMap): boolean {
  return starsOf(stars, stageId(cityId, 'boss')) > 0;
}

export function regionUnlocked(region: string, stars: StarMap): boolean {
  const order: readonly string[] = tourRegions;
  const index = order.indexOf(region);
  if (index <= 0) return index === 0;
  const before = tourRegions[index - 1];
  const finalWon = citiesOfRegion(before).some((city) => city.final && bossBeaten(city.id, stars));
  return finalWon && regionStars(before, stars) >= regionStarsToGoOn;
}

export function cityUnlocked(city: TourCity, stars: StarMap): boolean {
  if (!regionUnlocked(city.region, stars)) return false;
  return (
    !city.final || citiesOfRegion(city.region).every((other) => other.final || bossBeaten(other.id, stars))
  );
}

export function stageUnlocked(stage: string, stars: StarMap): boolean {
  const ref = parseStageId(stage);
  if (!ref || !cityUnlocked(ref.city, stars)) return false;
  return ref.index === 0 || starsOf(stars, stageId(ref.city.id, tourRounds[ref.index - 1])) > 0;
}
