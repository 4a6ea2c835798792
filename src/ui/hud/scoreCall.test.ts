import { expect, it } from 'vitest';
import { defaultMatchRules } from '#core/match/matchRules';
import { scoreCall } from './scoreCall';

const bestOfFive = { ...defaultMatchRules, gamesToWin: 3 };

it.each([
  [[10, 9], { kind: 'match', side: 0 }],
  [[9, 10], { kind: 'match', side: 1 }],
  [[10, 10], { kind: 'deuce', side: null }],
  [[11, 11], { kind: 'deuce', side: null }],
  [[11, 10], { kind: 'match', side: 0 }],
  [[11, 9], null],
  [[9, 9], null],
  [[5, 3], null],
] as const)('calls %j', (points, call) => {
  expect(scoreCall(points)).toEqual(call);
});

it('calls a game point until the game would win the match', () => {
  expect(scoreCall([10, 8], [0, 2], bestOfFive)).toEqual({ kind: 'game', side: 0 });
  expect(scoreCall([8, 10], [0, 2], bestOfFive)).toEqual({ kind: 'match', side: 1 });
});
