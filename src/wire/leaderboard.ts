import { isRecord } from '#core/maths/canonicalJson';
import { isWinsAndLosses, type WinsAndLosses } from './account';
import { isNumber, isText, listOf, numberOr, textOr } from './readFields';

export interface LeaderboardPlayer {
  id: string;
  username: string;
  country: string;
  level: number;
  resets: number;
  stats: { rating: number; online: WinsAndLosses };
}

/** In rank order. */
export function parseLeaderboard(value: unknown): LeaderboardPlayer[] {
  return listOf(value)
    .map(parsePlayer)
    .filter((player) => player !== null);
}

function parsePlayer(value: unknown): LeaderboardPlayer | null {
  if (!isRecord(value) || !isRecord(value.stats)) return null;
  const { id, username, country, level, resets } = value;
  const { rating, online } = value.stats;
  if (!isText(id) || !isText(username) || !isNumber(rating) || !isWinsAndLosses(online)) return null;
  return {
    id,
    username,
    country: textOr('', country),
    level: numberOr(1, level),
    resets: numberOr(0, resets),
    stats: { rating, online },
  };
}
