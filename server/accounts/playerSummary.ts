import { levelFromXp } from '#core/match/levelCurve';
import type { PlayerSummary } from '#wire/account';
import type { Account } from '../database/tables';
import { shownName } from './names';
import { readEquipped } from './readUser';

/** The account as the opponent sees it, and the player over the table. */
export function playerSummary(account: Account): PlayerSummary {
  return {
    id: account.id,
    name: shownName(account),
    country: account.country,
    rating: account.rating,
    level: levelFromXp(account.xp).level,
    resets: account.resets,
    looks: readEquipped(account),
  };
}
