import { levelFromXp } from '#core/match/levelCurve';
import type { LeaderboardPlayer } from '#wire/leaderboard';
import type { Queries } from '../database/openDatabase';
import { bansInForce } from './bans';
import { shownName } from './names';

const places = 100;

/** Who has played ranked, the best first. Without the deleted, the hidden and the fully banned. */
export async function leaderboard(db: Queries, now: number): Promise<LeaderboardPlayer[]> {
  const accounts = await db
    .selectFrom('accounts')
    .where((account) => account(account('wins', '+', account.ref('losses')), '>', 0))
    .where('deletedAt', 'is', null)
    .where('leaderboardHidden', '=', 0)
    .where('id', 'not in', bansInForce(db, now).where('kind', '=', 'full').select('accountId'))
    .orderBy('rating', 'desc')
    .orderBy('wins', 'desc')
    .orderBy('id')
    .limit(places)
    .selectAll()
    .execute();
  return accounts.map((account) => ({
    id: account.id,
    username: shownName(account),
    country: account.country,
    level: levelFromXp(account.xp).level,
    resets: account.resets,
    stats: { rating: account.rating, online: { wins: account.wins, losses: account.losses } },
  }));
}
