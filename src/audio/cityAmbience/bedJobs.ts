/** Which loops a city needs, and what names a venue bed: a change of any part of its key is another bed. */
import type { CityAmbienceOptions } from '#audio/ambienceHost';
import { audioConfig } from '#clientConfig';
import type { RenderJob } from './AmbienceBufferStore';
import {
  type CityRecipe,
  isScatterKind,
  layersFor,
  recipeFor,
  rhythmFor,
  type ScatterKind,
} from './cityRecipe';
import { renderApplause, renderMurmur, renderRhythm } from './renderLoops';
import { renderScatterLayer } from './renderScatterLayer';
import type { RhythmPattern } from './rhythmPatterns';
import { ambienceSeed } from './soundEvents';

const { ambience, crowd: crowdConfig } = audioConfig;

/**
 * One murmur serves all cities; the crowd's size is set by a gain in the bed, not in the loop.
 */
export const murmurKey = 'shared:murmur';

export function applauseKey(dense: boolean): string {
  return `shared:applause:${dense ? 'dense' : 'sparse'}`;
}

/**
 * The city is part of the key because its seed is: the same kind of layer is rendered anew for
 * another city.
 */
export function cityKey(city: string, loop: ScatterKind | 'rhythm'): string {
  return `city:${city}:${loop}`;
}

/**
 * Always 0 to 1. NaN and both infinities count as 0 before the boss's boost is added, so a bad
 * value gives an empty venue and not a full one.
 */
export function crowdLevel({ crowd, boss }: Readonly<CityAmbienceOptions>): number {
  const level = (Number.isFinite(crowd) ? crowd : 0) + (boss ? ambience.bossCrowdBoost : 0);
  return Math.min(1, Math.max(0, level));
}

/**
 * Two decimals keep tiny changes from starting another bed: 0.701 and 0.704 both give
 * "rio|0.70|night|0". The boss has a part of its own, since a full crowd is cut to 1 with or
 * without the boost, yet a bossOnly rhythm depends on it.
 */
export function bedKey(city: string, options: Readonly<CityAmbienceOptions>): string {
  return [city, crowdLevel(options).toFixed(2), options.timeOfDay, options.boss ? 1 : 0].join('|');
}

/** Without options, all that the city may need at any time of day, against anyone. */
export function bedJobs(city: string, options?: Readonly<CityAmbienceOptions>): RenderJob[] {
  const recipe = recipeFor(city);
  // Without options the boss counts as present, so that a bossOnly rhythm is among the jobs.
  const rhythm = rhythmFor(recipe, options?.boss ?? true);
  return [
    murmurJob,
    ...(rhythm ? [rhythmJob(city, rhythm.spec)] : []),
    ...scatterKinds(recipe, options).map((kind) => scatterJob(city, kind)),
  ];
}

/**
 * Without options `when` is ignored and layers of all times of day are taken. Noise layers and the
 * hum need no job, as the bed makes them from white noise and an oscillator.
 */
function scatterKinds(recipe: CityRecipe, options?: Readonly<CityAmbienceOptions>): ScatterKind[] {
  const layers = options ? layersFor(recipe, options.timeOfDay) : recipe.layers;
  return layers.map(({ kind }) => kind).filter(isScatterKind);
}

const murmurJob: RenderJob = {
  key: murmurKey,
  rate: ambience.murmurRate,
  render: () => renderMurmur(ambience.murmurRate, ambience.murmurSeconds, ambience.murmurTalkers, 11),
};

function rhythmJob(city: string, pattern: RhythmPattern): RenderJob {
  const { textureRate: rate, rhythmPasses } = ambience;
  // Only a closure: the loop is computed when `render` is called, so listing jobs costs next to
  // nothing.
  const render = () => renderRhythm(pattern, rate, ambienceSeed(city), rhythmPasses);
  return { key: cityKey(city, 'rhythm'), rate, render };
}

function scatterJob(city: string, kind: ScatterKind): RenderJob {
  const { textureRate: rate } = ambience;
  const render = () => renderScatterLayer(kind, rate, ambienceSeed(`${city}:${kind}`));
  return { key: cityKey(city, kind), rate, render };
}

export function applauseJob(dense: boolean): RenderJob {
  const { textureRate: rate } = ambience;
  const { applauseSeconds, denseClappers, sparseClappers } = crowdConfig;
  // The seeds are fixed, so each of the two applause loops comes out the same every time.
  const [clappers, seed] = dense ? [denseClappers, 21] : [sparseClappers, 23];
  return {
    key: applauseKey(dense),
    rate,
    render: () => renderApplause(rate, applauseSeconds, clappers, seed),
  };
}

export const applauseJobs: readonly RenderJob[] = [applauseJob(false), applauseJob(true)];
