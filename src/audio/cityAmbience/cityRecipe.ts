/** How the venue of a city sounds, as a recipe that the ambience cooks from noise, loops and a small reverb. */
import type { TimeOfDay } from '#audio/ambienceHost';
import { ambienceRecipes } from './ambienceRecipes';
import type { RhythmPattern } from './rhythmPatterns';

export type HallKind = 'club' | 'hall' | 'arena' | 'open';
export type ScatterKind = 'rain' | 'drips' | 'birds' | 'insects';
type Temper = 'hushed' | 'polite' | 'warm' | 'loud' | 'wild';

export interface AmbienceLayer {
  readonly kind: 'sea' | 'water' | 'wind' | 'traffic' | 'hum' | ScatterKind;
  readonly level: number;
  readonly param?: number; // sea: s from swell to swell; hum: Hz
  readonly when?: readonly TimeOfDay[]; // absent: always
}

export interface RecipeRhythm {
  readonly spec: RhythmPattern;
  readonly level: number;
  readonly mode: 'between' | 'celebrate'; // between the points, or once the player has won the match
  readonly bossOnly?: boolean;
}

export interface CityRecipe {
  readonly hall: HallKind;
  readonly tone: number; // level of the room itself
  readonly murmur: number; // level of a full crowd
  readonly layers: readonly AmbienceLayer[];
  readonly rhythm?: RecipeRhythm;
  readonly temper: Temper;
  readonly whistles?: boolean;
}

/** How strongly a full crowd takes part. */
export const TEMPER_ENERGY: Readonly<Record<Temper, number>> = {
  hushed: 0.3,
  polite: 0.45,
  warm: 0.65,
  loud: 0.85,
  wild: 1,
};

/** What brings the parts of a venue to one loudness, so that the levels of recipes compare. */
export const LAYER_GAINS = {
  tone: 1.1,
  murmur: 1.1,
  sea: 0.5,
  water: 0.33,
  wind: 0.85,
  traffic: 1.4,
  hum: 0.18,
  scatter: 1,
  rhythm: 1,
} as const;

const DEFAULT_RECIPE: CityRecipe = {
  hall: 'hall',
  tone: 0.4,
  murmur: 0.45,
  layers: [],
  temper: 'polite',
};

export function recipeFor(city: string): CityRecipe {
  return ambienceRecipes.get(city) ?? DEFAULT_RECIPE;
}

export function layersFor(recipe: CityRecipe, timeOfDay: TimeOfDay): AmbienceLayer[] {
  return recipe.layers.filter(({ when }) => !when || when.includes(timeOfDay));
}

export function rhythmFor({ rhythm }: CityRecipe, boss: boolean): RecipeRhythm | null {
  return rhythm && (boss || !rhythm.bossOnly) ? rhythm : null;
}

export function isScatterKind(kind: AmbienceLayer['kind']): kind is ScatterKind {
  return kind === 'rain' || kind === 'drips' || kind === 'birds' || kind === 'insects';
}
