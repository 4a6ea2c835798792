/** What a drill keeps of a player's returns in a row, and what it says to a miss. */
import type { Drill, MissKind } from './drillTypes';

const returnsToClear = 10;

export interface DrillStreak {
  streak: number;
  best: number;
}

/**
 * `cleared` is true only on the step that makes exactly ten: 9 to 10 clears, 10 to 11 doesn't.
 * After a reset, a new run to ten clears again.
 */
export function advanceStreak({ streak, best }: DrillStreak): DrillStreak & { cleared: boolean } {
  const next = streak + 1;
  return { streak: next, best: Math.max(best, next), cleared: next === returnsToClear };
}

/**
 * A miss ends the run but never lowers the best.
 */
export function resetStreak({ best }: DrillStreak): DrillStreak {
  return { streak: 0, best };
}

export interface DrillFeedback {
  title: string;
  line: string;
}

/**
 * `Record` demands a text for each `MissKind`, so `drillFeedback` has a line to fall back on.
 */
const faultTexts: Readonly<Record<MissKind, DrillFeedback>> = {
  net: { title: 'Into the net', line: 'Open the blade and lift it over' },
  long: { title: 'Long', line: 'Close the blade and keep it down' },
  wide: { title: 'Wide', line: 'Aim back toward the middle' },
  missed: { title: 'Missed it', line: 'Watch the bounce and meet the ball' },
  late: { title: 'Too late', line: 'It bounced twice: step in sooner' },
  shape: { title: 'Not that shot', line: 'It landed, but play the shot the drill asks for' },
};

/**
 * The tip goes first, even if `coach` also has a line for that miss.
 */
export function drillFeedback(drill: Drill, miss: MissKind): DrillFeedback {
  const { title, line } = faultTexts[miss];
  return { title, line: miss === drill.fault ? drill.tip : (drill.coach?.[miss] ?? line) };
}
