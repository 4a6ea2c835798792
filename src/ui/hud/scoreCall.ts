import { defaultMatchRules, type MatchRules } from '#core/match/matchRules';
import { gameWinner } from '#core/match/scoring';
import type { Side } from '#core/physics/physicsConfig';

type Pair = readonly [number, number];

type ScoreCall =
  { readonly kind: 'match' | 'game'; readonly side: Side } | { readonly kind: 'deuce'; readonly side: null };

export const scoreCallLabels: Readonly<Record<ScoreCall['kind'], string>> = {
  match: 'Match point',
  game: 'Game point',
  deuce: 'Deuce',
};

/** What an umpire would call before the next serve; null when there is nothing to call. */
export function scoreCall(
  points: Pair,
  games: Pair = [0, 0],
  rules: Readonly<MatchRules> = defaultMatchRules,
): ScoreCall | null {
  if (gameWinner(points, rules) !== null) return null;
  const [a, b] = points;
  if (gameWinner([a + 1, b], rules) === 0) return pointFor(0, games, rules);
  if (gameWinner([a, b + 1], rules) === 1) return pointFor(1, games, rules);
  return a === b && a >= rules.pointsToWin - 1 ? { kind: 'deuce', side: null } : null;
}

function pointFor(side: Side, games: Pair, { gamesToWin }: Readonly<MatchRules>): ScoreCall {
  return { kind: games[side] + 1 >= gamesToWin ? 'match' : 'game', side };
}
