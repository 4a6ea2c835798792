/**
 * What a player has reached on the World Tour, as the device keeps it.
 *
 * The server's word on stars stands in `best`; matches that it hasn't answered yet wait in `pending`. Changes take a
 * record and give a new one, or the very same when nothing changes, so that callers can skip saving.
 */

import { isRecord } from '#core/maths/canonicalJson';
import { parseStageId, starsOf, tourCities } from '#core/tour/tourProgression';
import { parseUnsentMatch, type UnsentMatch } from '#device/unsentMatches';
import { isNumber, isText, isWhole, listOf } from '#wire/readFields';
import type { TourResults } from '#wire/tourResults';

/** One finished match. */
export interface TourResultEntry extends UnsentMatch {
  readonly opponent: string; // stage id
  readonly challenge: boolean; // was met
  readonly stars: number; // 0 to 3
  readonly met: number; // star criteria as bits: 1 won, 2 held to 7, 4 challenge
}

type StageNumbers = Readonly<Record<string, number>>;

export interface TourProgress {
  readonly country: string; // '' until chosen
  readonly best: StageNumbers; // stars by stage, 1 to 3
  readonly wins: number;
  readonly losses: number;
  readonly lastCity?: string;
  readonly intros?: readonly string[]; // bosses whose card was shown
  readonly met?: StageNumbers; // criteria ever met, as the bits of an entry
  readonly pending?: readonly TourResultEntry[]; // oldest first
}

export type ProgressChange = (progress: TourProgress) => TourProgress;

export const emptyTourProgress = (): TourProgress => ({ country: '', best: {}, wins: 0, losses: 0 });

export const hasTourCountry = ({ country }: TourProgress): boolean => country !== '';

// Reading what was stored

/** Each field stands for itself: a damaged one takes no other with it. */
export function parseTourProgress(value: unknown): TourProgress | null {
  if (!isRecord(value)) return null;
  const intros = [...new Set(listOf(value.intros).filter(isBossStage))];
  const met = stageNumbers(value.met, (bits) => (isWhole(bits, 1, 7) ? bits : 0));
  const pending = pendingOf(value.pending);
  return {
    country: isCountry(value.country) ? value.country : '',
    best: stageNumbers(value.best, clampStars),
    wins: isWhole(value.wins) ? value.wins : 0,
    losses: isWhole(value.losses) ? value.losses : 0,
    ...(isCityId(value.lastCity) && { lastCity: value.lastCity }),
    ...(intros.length > 0 && { intros }),
    ...(Object.keys(met).length > 0 && { met }),
    ...(pending.length > 0 && { pending }),
  };
}

/** From before there were stars. */
export function parseLegacyTourProgress(value: unknown): TourProgress | null {
  if (!isRecord(value) || value.started !== true || !isCountry(value.country)) return null;
  return { ...emptyTourProgress(), country: value.country };
}

function pendingOf(value: unknown): TourResultEntry[] {
  const byId = new Map<string, TourResultEntry>();
  for (const item of listOf(value)) {
    const entry = parseTourPending(item);
    if (entry && !byId.has(entry.id)) byId.set(entry.id, entry);
  }
  return [...byId.values()];
}

function parseTourPending(value: unknown): TourResultEntry | null {
  const match = parseUnsentMatch(value);
  if (!match || !isRecord(value)) return null;
  const { opponent, challenge } = value;
  if (!isStage(opponent) || typeof challenge !== 'boolean') return null;
  const stars = match.won ? clampStars(value.stars) : 0;
  const met = match.won && isWhole(value.met) ? value.met & 7 : 0;
  return { ...match, opponent, challenge, stars, met };
}

function stageNumbers(value: unknown, read: (held: unknown) => number): Record<string, number> {
  const numbers: Record<string, number> = {};
  for (const [stage, held] of Object.entries(isRecord(value) ? value : {})) {
    const number = read(held);
    if (number > 0 && isStage(stage)) numbers[stage] = number;
  }
  return numbers;
}

function clampStars(value: unknown): number {
  return isNumber(value) ? Math.max(0, Math.min(3, Math.floor(value))) : 0;
}

const isCountry = (value: unknown): value is string => isText(value) && /^[A-Z]{2}$/.test(value);
const isCityId = (value: unknown): value is string => tourCities.some(({ id }) => id === value);
const isStage = (value: unknown): value is string => parseStageId(value) !== null;
const isBossStage = (value: unknown): value is string => parseStageId(value)?.boss === true;

// With the matches that wait

/** The stars that the player has seen, whether or not the server knows of them yet. */
export function mergedBest({ best, pending }: TourProgress): StageNumbers {
  return pending ? raised(best, pending) : best;
}

function raised(best: StageNumbers, entries: readonly TourResultEntry[]): StageNumbers {
  const merged: Record<string, number> = { ...best };
  for (const { opponent, stars } of entries) {
    if (stars > starsOf(merged, opponent)) merged[opponent] = stars;
  }
  return merged;
}

export function mergedMet({ met, pending = [] }: TourProgress): StageNumbers {
  return pending.reduce<StageNumbers>(withMet, met ?? {});
}

const withMet = (met: StageNumbers, entry: TourResultEntry): StageNumbers =>
  entry.met === 0 ? met : { ...met, [entry.opponent]: (met[entry.opponent] ?? 0) | entry.met };

export const metBits = (marks: readonly [boolean, boolean, boolean]): number =>
  marks.reduce((bits, isMet, index) => (isMet ? bits | (1 << index) : bits), 0);

/** The criteria that the player is known to have met, as bits. Of stars won on another device only the number is. */
export function metBitsAt({ best, met }: Pick<TourProgress, 'best' | 'met'>, stage: string): number {
  const stars = starsOf(best, stage);
  if (stars === 0) return 0;
  return stars === 3 ? 7 : 1 | (met?.[stage] ?? 0);
}

export const hasMetBit = (bits: number, index: number): boolean => (bits & (1 << index)) !== 0;

// Changes

export function markBossIntroSeen(progress: TourProgress, stage: string): TourProgress {
  const { intros = [] } = progress;
  return intros.includes(stage) ? progress : { ...progress, intros: [...intros, stage] };
}

/**
 * A match has ended. Where too many wait, those go that bring no star. The others stay, since later ones build on their
 * stars: of each stage there are three at most.
 */
export function addPendingResult(
  progress: TourProgress,
  entry: TourResultEntry,
  most = Number.POSITIVE_INFINITY,
): TourProgress {
  const stage = parseStageId(entry.opponent);
  if (!stage) return progress;
  const { pending = [], wins, losses } = progress;
  const waiting = [...pending.filter(({ id }) => id !== entry.id), entry];
  while (waiting.length > most) {
    const starless = firstStarless(progress.best, waiting);
    if (starless < 0) break;
    waiting.splice(starless, 1);
  }
  return {
    ...progress,
    wins: entry.won ? wins + 1 : wins,
    losses: entry.won ? losses : losses + 1,
    lastCity: stage.city.id,
    pending: waiting,
  };
}

/** The newest stays: its player is looking at it. */
function firstStarless(best: StageNumbers, waiting: readonly TourResultEntry[]): number {
  return waiting
    .slice(0, -1)
    .findIndex(
      ({ opponent, stars }, index) => stars <= starsOf(raised(best, waiting.slice(0, index)), opponent),
    );
}

export function removePendingResult(progress: TourProgress, id: string): TourProgress {
  const { pending = [], ...rest } = progress;
  const left = pending.filter((entry) => entry.id !== id);
  if (left.length === pending.length) return progress;
  return left.length > 0 ? { ...rest, pending: left } : rest;
}

/** The server has counted a match. Its word on the stage's best replaces ours, also when it is lower. */
export function applyTourAnswer(
  progress: TourProgress,
  id: string,
  answer: Readonly<Record<'best' | 'stars', number>>,
): TourProgress {
  const entry = progress.pending?.find((waiting) => waiting.id === id);
  if (!entry) return progress;
  const { [entry.opponent]: _, ...others } = progress.best;
  const stars = clampStars(answer.best);
  const isMet = clampStars(answer.stars) > 0 && entry.met > 0;
  return {
    ...removePendingResult(progress, id),
    best: stars > 0 ? { ...others, [entry.opponent]: stars } : others,
    ...(isMet && { met: withMet(progress.met ?? {}, entry) }),
  };
}

export function replaceBestFromServer(progress: TourProgress, results: TourResults): TourProgress {
  const best = stageNumbers(results, (result) => (isRecord(result) ? clampStars(result.best) : 0));
  return { ...progress, best };
}
