/** For parsers of records that came from outside: a field of the wrong type reads as the value given instead. */

import { isRecord } from '#core/maths/canonicalJson';

export const isText = (value: unknown): value is string => typeof value === 'string';

export const isNumber = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value);

export const isWhole = (value: unknown, least = 0, most = Number.MAX_SAFE_INTEGER): value is number =>
  Number.isSafeInteger(value) && Number(value) >= least && Number(value) <= most;

export const textOr = <T>(fallback: T, value: unknown): string | T => (isText(value) ? value : fallback);

export const numberOr = <T>(fallback: T, value: unknown): number | T => (isNumber(value) ? value : fallback);

export const recordOf = (value: unknown): Readonly<Record<string, unknown>> => (isRecord(value) ? value : {});

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

export const textsOf = (value: unknown): string[] => listOf(value).filter(isText);

/** The defaults, with the numbers of the record in their places. */
export function numbersOver<Key extends string>(
  defaults: Readonly<Record<Key, number>>,
  value: unknown,
): Record<Key, number> {
  const numbers: Record<Key, number> = { ...defaults };
  if (!isRecord(value)) return numbers;
  for (const key in numbers) numbers[key] = numberOr(numbers[key], value[key]);
  return numbers;
}
