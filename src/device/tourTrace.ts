import { isRecord } from '#core/maths/canonicalJson';
import { loadRecord } from './keptRecords';
import { readJson } from './store';

/** Progress is kept under one key an account; the bare keys are from before there were accounts. */
export const tourKeys = {
  account: 'brimvale.tour.v2:', // then the account's id
  device: 'brimvale.tour.v2',
  first: 'brimvale.tour.v1',
} as const;

/** Whether anybody has played the World Tour here. Answers without loading the tour. */
export function hasTourProgress(): boolean {
  try {
    const keys = Array.from({ length: localStorage.length }, (_, index) => localStorage.key(index));
    if (keys.some((key) => key?.startsWith(tourKeys.account))) return true;
  } catch {
    return false;
  }
  const device = readJson(tourKeys.device);
  const first = readJson(tourKeys.first);
  return (
    (isRecord(device) && isCountry(device.country)) ||
    (isRecord(first) && first.started === true && isCountry(first.country))
  );
}

/** Whether the server has still to hear of a match that this account has played here. */
export function hasUnsentTourResults(userId: string): boolean {
  const progress = loadRecord(tourKeys.account + userId);
  return isRecord(progress) && Array.isArray(progress.pending) && progress.pending.length > 0;
}

const isCountry = (value: unknown): boolean => typeof value === 'string' && /^[A-Z]{2}$/.test(value);
