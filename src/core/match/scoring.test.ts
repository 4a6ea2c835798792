/*
 * Checks the counting of points, games and service with small scores built by hand. Most cases use
 * the default rules, where one game decides the match; a best-of-three variant shows what happens
 * when a match goes on after a game.
 */
import { expect, it } from 'vitest';
import { defaultMatchRules as rules } from './matchRules';
import type { MatchScore } from './matchState';
import { awardPoint, isMatchPoint, newScore, serverFor } from './scoring';

const at = (a: number, b: number): MatchScore => ({ ...newScore(0), points: [a, b] });
const bestOfThree = { ...rules, gamesToWin: 2 };

it('changes service every two points, and every point from 10-10', () => {
  // Raises only side 0's points, which is enough because the server depends on the sum of both.
  const servers = (from: MatchScore, count: number) =>
    Array.from({ length: count }, (_, i) => serverFor(at(from.points[0] + i, from.points[1]), rules));
  expect(servers(at(0, 0), 8)).toEqual([0, 0, 1, 1, 0, 0, 1, 1]);
  // 18 points make nine turns, an odd number, so side 1 serves points 19 and 20. From 20 on each
  // point is a turn of its own.
  expect(servers(at(9, 9), 6)).toEqual([1, 1, 0, 1, 0, 1]);
});

it('wins a game by two, and keeps the last points on the board', () => {
  expect(awardPoint(at(10, 10), 0, rules).gameWon).toBeNull();
  expect(awardPoint(at(11, 10), 0, rules)).toEqual({
    score: { points: [12, 10], games: [1, 0], firstServer: 0, winner: 0 },
    gameWon: 0,
    matchWon: 0,
  });
});

it('starts the next game at nil, with the other side serving', () => {
  // 3-10 becomes 3-11 and ends the game, but one game of the two needed leaves the match open.
  expect(awardPoint(at(3, 10), 1, bestOfThree)).toEqual({
    score: { points: [0, 0], games: [0, 1], firstServer: 1, winner: null },
    gameWon: 1,
    matchWon: null,
  });
});

it('does not count after the match', () => {
  const { score } = awardPoint(at(10, 0), 0, rules);
  expect(awardPoint(score, 1, rules)).toEqual({ score, gameWon: null, matchWon: null });
});

// A match point needs both a game won by the next point and enough games with it: 10-9 counts in a
// best of three only for a side that already has a game.
it.each<[string, MatchScore, typeof rules, boolean]>([
  ['10-9', at(10, 9), rules, true],
  ['10-10', at(10, 10), rules, false],
  ['9-10', at(9, 10), rules, true],
  ['10-9 in the first of three', at(10, 9), bestOfThree, false],
  ['10-9 a game up', { ...at(10, 9), games: [1, 0] }, bestOfThree, true],
  ['a finished match', { ...at(11, 9), winner: 0 }, rules, false],
])('match point at %s: %#', (_, score, matchRules, expected) => {
  expect(isMatchPoint(score, matchRules)).toBe(expected);
});
