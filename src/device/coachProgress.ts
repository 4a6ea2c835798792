import { isRecord } from '#core/maths/canonicalJson';
import { countUpTo } from './labProgress';
import { readJson, writeStore } from './store';

/** What the player has already managed with the coach beside the table. */
export interface CoachProgress {
  serves: number;
  returns: number;
}

const coachKey = 'brimvale.coach.v1';
const mostStored = 99;

export function loadCoachProgress(): CoachProgress {
  const stored = readJson(coachKey);
  const { serves, returns } = isRecord(stored) ? stored : {};
  return { serves: countUpTo(mostStored, serves), returns: countUpTo(mostStored, returns) };
}

export function saveCoachProgress(progress: CoachProgress): void {
  writeStore(coachKey, progress);
}
