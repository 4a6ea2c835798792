/** The feature flags as the server has set them for one player. */

import { isNumber, isText, numberOr, recordOf } from './readFields';

export type FlagValue = boolean | string | number;

export interface FlagsAnswer {
  revision: number; // rises with every change by the operators; 0 while there are no flags
  values: Record<string, FlagValue>;
}

export const isFlagValue = (value: unknown): value is FlagValue =>
  typeof value === 'boolean' || isText(value) || isNumber(value);

export function parseFlagsAnswer(value: unknown): FlagsAnswer {
  const reply = recordOf(value);
  const values: Record<string, FlagValue> = {};
  for (const [key, flag] of Object.entries(recordOf(reply.values))) {
    if (isFlagValue(flag)) values[key] = flag;
  }
  return { revision: numberOr(0, reply.revision), values };
}
