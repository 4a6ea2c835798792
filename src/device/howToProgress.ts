import { isRecord } from '#core/maths/canonicalJson';
import { tutorialSteps } from '#core/practice/tutorialSteps';
import { readJson, writeStore } from './store';

export interface HowToProgress {
  done: boolean; // finished once
  step: string | null; // the furthest one reached
}

const howToKey = 'brimvale.howto.v1';

const placeOf = (step: unknown): number => tutorialSteps.findIndex(({ id }) => id === step);

export function loadHowToProgress(): HowToProgress {
  const stored = readJson(howToKey);
  if (!isRecord(stored)) return { done: false, step: null };
  return { done: stored.done === true, step: tutorialSteps[placeOf(stored.step)]?.id ?? null };
}

export function saveHowToProgress(progress: HowToProgress): void {
  writeStore(howToKey, progress);
}

/** Never goes back: keeps the later of the two steps. */
export function advanceHowToProgress(
  progress: Readonly<HowToProgress>,
  step: string | null,
  done = false,
): HowToProgress {
  const furthest = placeOf(step) > placeOf(progress.step) ? step : progress.step;
  return { done: progress.done || done, step: furthest };
}
