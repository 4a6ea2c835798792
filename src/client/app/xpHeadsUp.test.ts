import { expect, it } from 'vitest';
import { xpHeadsUp } from './xpHeadsUp';

it.each([
  [20, 100, "Heads-up: 50 of today's 150 computer XP left (about 3 more games like this one)"],
  [20, 130, "Heads-up: 20 of today's 150 computer XP left (about 1 more game like this one)"],
  [20, 60, ''],
  [20, 150, ''],
  [0, 140, ''],
  [20, undefined, ''],
])('after %i XP with %s XP today: "%s"', (gained, today, text) => {
  expect(xpHeadsUp(gained, today, 150)).toBe(text);
});
