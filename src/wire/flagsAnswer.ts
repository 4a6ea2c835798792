/** The feature flags as the server has set them for one player. */

import { isRecord } from '#core/maths/canonicalJson';
import { isNumber, isText, numberOr } from './readFields';

export type FlagValue = boolean | string | number;

export interface FlagsAnswer {
  revision: number; // rises with every change by the operators; 0 while there are no flags
  values: Record<string, FlagValue>;
}

export const isFlagValue = (value: unknown): value is FlagValue =>
  typeof value === 'boolean' || isText(value) || isNumber(value);

export function parseFlagsAnswer(value: unknown): FlagsAnswer {
  const reply = isRecord(value) ? value : {};
  const values: Record<string, FlagValue> = {};
  for (const [key, flag] of Object.entries(isRecord(reply.values) ? reply.values : {})) {
    if (isFlagValue(flag)) values[key] = flag;
  }
  return { revision: numberOr(0, reply.revision), values };
}
