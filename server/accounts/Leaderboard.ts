import { levelFromXp } from '#core/match/levelCurve';
import type { LeaderboardPlayer } from '#wire/leaderboard';
import type { Queries } from '../database/openDatabase';
import type { World } from '../World';
import { bansInForce } from './bans';
import { shownName } from './names';

const places = 100;
const keptMs = 5000;

/** The same answer for everybody, for some seconds: however many ask, others needn't wait for it. */
export class Leaderboard {
  private kept: Promise<LeaderboardPlayer[]> | null = null;
  private keptUntil = 0;

  constructor(
    private readonly db: Queries,
    private readonly world: World,
  ) {}

  players(): Promise<LeaderboardPlayer[]> {
    const now = this.world.now();
    if (this.kept && now < this.keptUntil) return this.kept;
    const read = readBest(this.db, now);
    this.kept = read;
    this.keptUntil = now + keptMs;
    read.catch(() => {
      this.kept = null;
    });
    return read;
  }
}

/** Who has played ranked, the best first. Without the deleted, the hidden and the fully banned. */
async function readBest(db: Queries, now: number): Promise<LeaderboardPlayer[]> {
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
