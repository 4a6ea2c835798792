import { isRecord } from '#core/maths/canonicalJson';
import { readJson, writeStore } from './store';

interface DrillProgress {
  best: number; // longest streak
  done: boolean;
}

/** By drill id. */
export type LabProgress = Record<string, DrillProgress>;

const labKey = 'brimvale.spinlab.v1';
const drillId = /^[a-z][a-z0-9-]{0,39}$/;
const mostStored = 9999;

export function loadLabProgress(): LabProgress {
  const stored = readJson(labKey);
  if (!isRecord(stored)) return {};
  const progress: LabProgress = {};
  for (const [id, entry] of Object.entries(stored)) {
    if (!drillId.test(id) || !isRecord(entry)) continue;
    progress[id] = { best: countUpTo(mostStored, entry.best), done: entry.done === true };
  }
  return progress;
}

/** Another tab may have stored better results meanwhile: of each drill the better one stays. */
export function saveLabProgress(progress: Readonly<LabProgress>): void {
  let stored = loadLabProgress();
  for (const [id, { best, done }] of Object.entries(progress)) stored = recordLabBest(stored, id, best, done);
  writeStore(labKey, stored);
}

export function recordLabBest(
  progress: Readonly<LabProgress>,
  id: string,
  best: number,
  done: boolean,
): LabProgress {
  const before = Object.hasOwn(progress, id) ? progress[id] : { best: 0, done: false };
  return { ...progress, [id]: { best: Math.max(before.best, best), done: before.done || done } };
}

/** A stored count, whole and within 0 to `most`. */
export function countUpTo(most: number, value: unknown): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return 0;
  return Math.min(most, Math.max(0, Math.floor(value)));
}
