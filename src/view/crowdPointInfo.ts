/** What a World Tour crowd hears of the play. */

import { defaultMatchRules, type MatchRules } from '#core/match/matchRules';
import { gameWinner } from '#core/match/scoring';

export interface CrowdPointInfo {
  rallyHits: number;
  scoreFor: number; // the player's points after this one
  scoreAgainst: number;
  gamePoint: boolean; // either side could have won the game with it
  boss: boolean;
}

export interface CrowdSink {
  rally(hits: number): void; // after every hit; 0 after a let
  point(who: 'player' | 'opponent', info: Readonly<CrowdPointInfo>): void;
  matchEnd(won: boolean): void;
}

export function newCrowdPointInfo(): CrowdPointInfo {
  return { rallyHits: 0, scoreFor: 0, scoreAgainst: 0, gamePoint: false, boss: false };
}

function isGamePoint(a: number, b: number, rules: Readonly<MatchRules> = defaultMatchRules): boolean {
  return gameWinner([a + 1, b], rules) === 0 || gameWinner([a, b + 1], rules) === 1;
}

/** Takes the score after the point and refills the record. */
export function fillCrowdPointInfo(
  info: CrowdPointInfo,
  won: boolean,
  scoreFor: number,
  scoreAgainst: number,
  rallyHits: number,
  boss: boolean,
): CrowdPointInfo {
  info.rallyHits = rallyHits;
  info.scoreFor = scoreFor;
  info.scoreAgainst = scoreAgainst;
  info.gamePoint = isGamePoint(scoreFor - (won ? 1 : 0), scoreAgainst - (won ? 0 : 1));
  info.boss = boss;
  return info;
}
