/*
 * Checks levelFromXp at its edges: negative and fractional XP, level steps and the top level.
 */
import { expect, it } from 'vitest';
import { levelFromXp } from './levelCurve';

// 600.5 is floored to 600; less 250 and 300, that leaves 50 inside level 3.
it.each([
  [-5, 1, 0, 250],
  [249, 1, 249, 250],
  [250, 2, 0, 300],
  [600.5, 3, 50, 350],
  [71049, 49, 2649, 2650],
  [71050, 50, 0, 0],
  [100000, 50, 28950, 0],
])('%d XP is level %i', (xp, level, into, need) => {
  expect(levelFromXp(xp)).toEqual({ level, into, need });
});
