/** The settings that operators change while the game runs. Players read the part in `publicConfig`; the rest is the server's. */

import { parseServiceSettings, type ServiceSettings } from './publicConfig';
import { numbersOver, recordOf, textsOf } from './readFields';

/** Who meets whom in the queue. Windows are differences in rating. */
interface MatchmakingSettings {
  baseWindow: number;
  windowPerSecond: number; // of waiting
  openAfterMs: number; // then anybody from anywhere
  offerComputerAfterMs: number;
  guestOfferComputerAfterMs: number;
}

export interface XpSettings {
  onlineWin: number;
  onlineLoss: number;
  streakBonusPct: number; // for each win in a row
  streakBonusMax: number; // wins that count
  aiDailyCap: number;
  friendDailyCap: number;
  sameOpponentDailyLimit: number; // ranked matches of a pair that bring XP
  minMatchMs: number; // a shorter match brings no XP, and online no rating
  minHits: number;
}

export interface GameConfig extends ServiceSettings {
  matchmaking: MatchmakingSettings;
  xp: XpSettings;
  bannedWords: string[]; // lower case; no username may hold one
}

export const defaultGameConfig: Readonly<GameConfig> = {
  ...parseServiceSettings({}),
  matchmaking: {
    baseWindow: 100,
    windowPerSecond: 10,
    openAfterMs: 30_000,
    offerComputerAfterMs: 20_000,
    guestOfferComputerAfterMs: 10_000,
  },
  xp: {
    onlineWin: 100,
    onlineLoss: 40,
    streakBonusPct: 10,
    streakBonusMax: 5,
    aiDailyCap: 150,
    friendDailyCap: 300,
    sameOpponentDailyLimit: 3,
    minMatchMs: 45_000,
    minHits: 10,
  },
  bannedWords: [],
};

/** A stored record. What it lacks, or holds in another form, is as on a fresh server. */
export function parseGameConfig(value: unknown): GameConfig {
  const source = recordOf(value);
  return {
    ...parseServiceSettings(source),
    matchmaking: numbersOver(defaultGameConfig.matchmaking, source.matchmaking),
    xp: numbersOver(defaultGameConfig.xp, source.xp),
    bannedWords: textsOf(source.bannedWords),
  };
}
