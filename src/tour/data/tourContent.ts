/** The forms that the tour's content is written in, and the words that several of its screens share. */
import { type LookType, lookTypes } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';
import {
  parseStageId,
  stageId,
  type TourRegionId,
  type TourRound,
  tourRounds,
} from '#core/tour/tourProgression';
import type { ChallengeId, CityScene, TourPaddleSpec, TourPersona } from '#core/tour/tourTypes';

export interface TourRegion {
  readonly id: TourRegionId;
  readonly name: string;
  readonly blurb: string;
  readonly color: string; // "#rrggbb"
}

type FourRounds<T> = readonly [r1: T, r2: T, r3: T, boss: T];

export interface TourCityContent {
  readonly id: string;
  readonly region: TourRegionId;
  readonly name: string;
  readonly country: string;
  readonly title: string; // of the event held there
  readonly lon: number; // degrees east
  readonly lat: number; // degrees north
  readonly flavour: string;
  readonly scene: CityScene;
  readonly opponents: FourRounds<TourPersona>;
}

/** What the region files write. */
type OpponentSpec = Omit<TourPersona, 'id' | 'round'>;

export function cityOpponents(cityId: string, specs: FourRounds<OpponentSpec>): FourRounds<TourPersona> {
  const persona = (index: number): TourPersona => {
    const round = tourRounds[index];
    return { id: stageId(cityId, round), round, ...specs[index] };
  };
  return [persona(0), persona(1), persona(2), persona(3)];
}

export function nationPaddle(country: string, colors: readonly string[]): TourPaddleSpec {
  return { kind: 'nation', country, colors };
}

/** The paddle that the city's boss plays with, and gives to whoever wins. */
export function tourLookPaddle(cityId: string): TourPaddleSpec {
  return { kind: 'look', id: `paddle-tour-${cityId}` };
}

/** Names by id. An id that nothing answers to stands for itself. */
export interface TourNames {
  region(id: string): string;
  city(id: string): string;
  opponent(stage: string): string;
}

export function makeTourNames(
  regions: readonly TourRegion[],
  city: (id: string) => TourCityContent | null,
  persona: (stage: string) => TourPersona | null,
): TourNames {
  return {
    region(id) {
      const name = regions.find((region) => region.id === id)?.name ?? id;
      return name === 'Americas' ? 'the Americas' : name;
    },
    city: (id) => city(id)?.name ?? id,
    opponent: (stage) => persona(stage)?.name ?? stage,
  };
}

export const ROUND_LABELS: Readonly<Record<TourRound, string>> = {
  r1: 'Round 1',
  r2: 'Round 2',
  r3: 'Round 3',
  boss: 'Boss',
};

export const CHALLENGE_TEXTS: Readonly<Record<ChallengeId, string>> = {
  margin5: 'Win with them on 5 or fewer',
  noTrail3: 'Never trail by 3 or more',
  comeback3: 'Win after trailing by 3',
  streak4: 'Win 4 points in a row',
  serveFirst3: 'Win your first 3 serves',
  longRally8: 'Win a rally of 8+ hits',
  neverBehind: 'Never fall behind',
  receive5: 'Win 5 points on their serve',
  fast4: 'Win in under 4 minutes',
};

/** What each of a stage's three stars is for. */
export function tourCriteria(challenge: ChallengeId): readonly [string, string, string] {
  return ['Win', 'Hold them to 7 or fewer', CHALLENGE_TEXTS[challenge]];
}

const rubberLabels: Readonly<Record<RubberKind, string>> = {
  inverted: 'Spin paddle',
  anti: 'Control paddle · anti',
  longPips: 'Control paddle · long pips',
  shortPips: 'Control paddle · short pips',
};

export function tourRubberLabel(rubber: RubberKind = 'inverted'): string {
  return rubberLabels[rubber];
}

/** For a reward that this device's catalogue doesn't hold. */
export function fallbackRewardName(lookId: string, owner: string): string {
  if (lookId.startsWith('paddle-')) return `${owner}'s paddle`;
  if (lookId.startsWith('table-')) return 'Region champion table';
  if (lookId.startsWith('ball-')) return 'Champion ball';
  if (lookId.startsWith('trail-')) return 'Champion trail';
  return lookId;
}

export function lookSlotOf(lookId: string): LookType | null {
  return lookTypes.find((type) => lookId.startsWith(`${type}-`)) ?? null;
}

/** What usage events tell of a stage. */
export function tourEventProps(stage: string): { opponent: string; round: string; boss: boolean } {
  const ref = parseStageId(stage);
  return { opponent: stage, round: ref?.round ?? 'unknown', boss: ref?.boss ?? false };
}
