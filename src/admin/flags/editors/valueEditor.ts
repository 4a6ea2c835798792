import { parseNumber } from '#admin/kit/formats';
import { type FlagKind, longestFlagText } from '#wire/flagModel';
import type { FlagValue } from '#wire/flagsAnswer';
import { numberInput, selectOf, textInput } from './fields';

const truths = [
  ['true', 'true'],
  ['false', 'false'],
] as const;

/** One value of a flag. What is no number yet is not reported. */
export function valueEditor(
  kind: FlagKind,
  value: FlagValue,
  onChange: (value: FlagValue) => void,
  testid: string,
  label = 'Value',
): HTMLInputElement | HTMLSelectElement {
  if (kind === 'boolean') {
    return selectOf(truths, String(value === true), label, testid, (chosen) => onChange(chosen === 'true'));
  }
  if (kind === 'string') {
    return textInput({ testid, label, longest: longestFlagText }, String(value), onChange);
  }
  return numberInput({ testid, label, step: 'any' }, Number(value), (text) => {
    const number = parseNumber(text);
    if (number !== undefined) onChange(number);
  });
}
