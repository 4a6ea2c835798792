/** Points into games, games into a match, and who serves next. */

import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { MatchRules } from './matchRules';
import type { MatchScore } from './matchState';

interface AwardedPoint {
  score: MatchScore;
  gameWon: Side | null;
  matchWon: Side | null;
}

export function newScore(firstServer: Side): MatchScore {
  return { points: [0, 0], games: [0, 0], firstServer, winner: null };
}

export function gameWinner(points: readonly [number, number], rules: Readonly<MatchRules>): Side | null {
  const [a, b] = points;
  if (a >= rules.pointsToWin && a - b >= rules.winBy) return 0;
  if (b >= rules.pointsToWin && b - a >= rules.winBy) return 1;
  return null;
}

/** The score after the point. The last game's points stay once the match is won. */
export function awardPoint(score: MatchScore, winner: Side, rules: Readonly<MatchRules>): AwardedPoint {
  if (score.winner !== null) return { score, gameWon: null, matchWon: null };

  const points = withOneMore(score.points, winner);
  const gameWon = gameWinner(points, rules);
  if (gameWon === null) return { score: { ...score, points }, gameWon, matchWon: null };

  const games = withOneMore(score.games, gameWon);
  if (games[gameWon] >= rules.gamesToWin) {
    return { score: { ...score, points, games, winner: gameWon }, gameWon, matchWon: gameWon };
  }
  const firstServer = otherSide(score.firstServer);
  return { score: { points: [0, 0], games, firstServer, winner: null }, gameWon, matchWon: null };
}

/** Service changes every few points, and after each one once both sides are a point from the game. */
export function serverFor(score: MatchScore, rules: Readonly<MatchRules>): Side {
  const played = score.points[0] + score.points[1];
  const deuceFrom = 2 * (rules.pointsToWin - 1);
  const turns =
    Math.floor(Math.min(played, deuceFrom) / rules.servesPerTurn) + Math.max(0, played - deuceFrom);
  return turns % 2 === 0 ? score.firstServer : otherSide(score.firstServer);
}

/** Whether either side would win the match with the next point. */
export function isMatchPoint(score: MatchScore, rules: Readonly<MatchRules>): boolean {
  if (score.winner !== null) return false;
  return winsMatchNext(score, 0, rules) || winsMatchNext(score, 1, rules);
}

function winsMatchNext(score: MatchScore, side: Side, rules: Readonly<MatchRules>): boolean {
  return (
    gameWinner(withOneMore(score.points, side), rules) === side && score.games[side] + 1 >= rules.gamesToWin
  );
}

export function withOneMore(counts: readonly [number, number], side: Side): [number, number] {
  return side === 0 ? [counts[0] + 1, counts[1]] : [counts[0], counts[1] + 1];
}
