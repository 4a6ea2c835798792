/*
 * Checks that a game point is judged by the score before the point: a won 11-9 came from 10-9, but
 * 11-10 came from 10-10, where one point decides nothing.
 */
import { expect, it } from 'vitest';
import { fillCrowdPointInfo, newCrowdPointInfo } from './crowdPointInfo';

it.each([
  ['to 10-8', true, 10, 8, false],
  ['to 11-9', true, 11, 9, true],
  ['from 10-10', true, 11, 10, false],
  ['lost, to 10-12', false, 10, 12, true],
  ["saves the opponent's game point", true, 1, 10, true],
])('knows a game point: %s', (_, won, scoreFor, scoreAgainst, gamePoint) => {
  const info = fillCrowdPointInfo(newCrowdPointInfo(), won, scoreFor, scoreAgainst, 4, false);
  expect(info).toEqual({ rallyHits: 4, scoreFor, scoreAgainst, gamePoint, boss: false });
});
