/** What a player's stars open on the World Tour, and in which words the screens say what is still shut. */

import {
  bossBeaten,
  citiesOfRegion,
  cityUnlocked,
  parseStageId,
  regionStars,
  regionStarsToGoOn,
  regionUnlocked,
  type StarMap,
  stageId,
  stageUnlocked,
  starsOf,
  type TourCity,
  type TourRegionId,
  tourCities,
  tourRegions,
  tourRounds,
} from '#core/tour/tourProgression';
import type { TourNames } from '#tour/data/tourContent';

export const cityMaxStars = tourRounds.length * 3;
export const TOUR_MAX_STARS = tourCities.length * cityMaxStars;

export function totalStars(best: StarMap): number {
  return tourRegions.reduce((sum, region) => sum + regionStars(region, best), 0);
}

export function cityStars(cityId: string, best: StarMap): number {
  return tourRounds.reduce((sum, round) => sum + starsOf(best, stageId(cityId, round)), 0);
}

export type CityState = 'locked' | 'open' | 'won' | 'starred';

export function cityState(city: TourCity, best: StarMap): CityState {
  if (!cityUnlocked(city, best)) return 'locked';
  if (!bossBeaten(city.id, best)) return 'open';
  return cityStars(city.id, best) < cityMaxStars ? 'won' : 'starred';
}

/** From a region toward the next one. */
export interface RegionGate {
  readonly to: TourRegionId;
  readonly stars: number; // held in the region
  readonly need: number;
  readonly finalWon: boolean;
  readonly open: boolean;
}

export function nextRegionGate(region: TourRegionId, best: StarMap): RegionGate | null {
  const to = neighbour(region, 1);
  if (!to) return null;
  return {
    to,
    stars: regionStars(region, best),
    need: regionStarsToGoOn,
    finalWon: bossBeaten(finalOf(region), best),
    open: regionUnlocked(to, best),
  };
}

export function regionGateText(gate: RegionGate, region: TourRegionId, names: TourNames): string {
  const to = names.region(gate.to);
  const final = names.city(finalOf(region));
  const missing = Math.max(0, gate.need - gate.stars);
  if (gate.open) return `${to} is open`;
  if (missing === 0) return `Beat ${final} to open ${to}`;
  return gate.finalWon ? `${missing}★ to ${to}` : `${missing}★ and beat ${final} to open ${to}`;
}

/** Null when the region is open, as for the other two. */
export function regionLockText(region: TourRegionId, best: StarMap, names: TourNames): string | null {
  const before = neighbour(region, -1);
  if (!before || regionUnlocked(region, best)) return null;
  if (!regionUnlocked(before, best)) return `Open ${names.region(before)} first`;
  const stars = regionStars(before, best);
  const where = `${regionStarsToGoOn}★ in ${names.region(before)} (${stars}/${regionStarsToGoOn})`;
  if (bossBeaten(finalOf(before), best)) return `Hold ${where}`;
  const beat = `Beat ${names.city(finalOf(before))}`;
  return stars < regionStarsToGoOn ? `${beat} and hold ${where}` : beat;
}

export function cityLockText(city: TourCity, best: StarMap, names: TourNames): string | null {
  if (cityUnlocked(city, best)) return null;
  const regionText = regionLockText(city.region, best, names);
  if (regionText) return regionText;
  const left = citiesOfRegion(city.region).filter(({ id, final }) => !final && !bossBeaten(id, best)).length;
  return `Beat ${left} more ${left === 1 ? 'boss' : 'bosses'} in ${names.region(city.region)}`;
}

export function opponentLockText(stage: string, best: StarMap, names: TourNames): string | null {
  if (stageUnlocked(stage, best)) return null;
  const ref = parseStageId(stage);
  if (!ref) return 'Unknown opponent';
  const before = stageId(ref.city.id, tourRounds[ref.index - 1]);
  return cityLockText(ref.city, best, names) ?? `Beat ${names.opponent(before)} first`;
}

/** The opponent to offer next, if possible in the given city. None when every open stage has all its stars. */
export function nextOpponent(best: StarMap, cityId?: string): string | null {
  const open = tourCities
    .flatMap(({ id }) => tourRounds.map((round) => stageId(id, round)))
    .filter((stage) => stageUnlocked(stage, best));
  const starless = open.filter((stage) => starsOf(best, stage) === 0);
  return (
    starless.find((stage) => parseStageId(stage)?.city.id === cityId) ??
    starless[0] ??
    open.find((stage) => starsOf(best, stage) < 3) ??
    null
  );
}

export function regionsOpened(before: StarMap, after: StarMap): TourRegionId[] {
  return tourRegions.filter((region) => regionUnlocked(region, after) && !regionUnlocked(region, before));
}

function neighbour(region: TourRegionId, step: 1 | -1): TourRegionId | undefined {
  return tourRegions[tourRegions.indexOf(region) + step];
}

const finalOf = (region: TourRegionId): string =>
  citiesOfRegion(region).find(({ final }) => final)?.id ?? region;
