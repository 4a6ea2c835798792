/** What the player's progress in the Spin Lab says, and which drill comes next. */

import { visibleDrills } from '#core/practice/drills';
import type { Drill } from '#core/practice/drillTypes';
import type { LabProgress } from '#device/labProgress';

const isDone = (progress: LabProgress, drill: Drill): boolean => progress[drill.id]?.done === true;

export function labSummary(progress: LabProgress): string {
  const done = visibleDrills.filter((drill) => isDone(progress, drill)).length;
  return `${done} / ${visibleDrills.length} cleared`;
}

export function drillNote(progress: LabProgress, drill: string): string {
  const entry = progress[drill];
  if (entry?.done) return `Cleared · best ${entry.best}`;
  return entry && entry.best > 0 ? `Best ${entry.best} / 10` : 'New';
}

export function firstOpenDrill(progress: LabProgress): Drill | null {
  return visibleDrills.find((drill) => !isDone(progress, drill)) ?? null;
}

/** After a clear: the next drill still open, in list order and around its end; with all done, the very next one. */
export function nextDrill(current: string, progress: LabProgress): Drill | null {
  if (visibleDrills.length < 2) return null;
  const at = visibleDrills.findIndex(({ id }) => id === current);
  const others = [...visibleDrills.slice(at + 1), ...visibleDrills.slice(0, Math.max(at, 0))];
  return others.find((drill) => !isDone(progress, drill)) ?? others[0] ?? null;
}
