/** Whether every account adds up: what it has against the ledger and the records of its matches. */

import type { Queries } from '../../server/database/openDatabase';
import type { Account } from '../../server/database/tables';
import { utcDay } from '../../server/utcDay';

const startRating = 1000;

/** Gives a line for each thing that doesn't. */
export async function faultsIn(db: Queries): Promise<string[]> {
  const accounts = await db.selectFrom('accounts').selectAll().execute();
  const faults = await Promise.all(accounts.map((account) => faultsOf(db, account)));
  return faults.flat();
}

async function faultsOf(db: Queries, account: Account): Promise<string[]> {
  const { id, username } = account;
  const ledger = await db
    .selectFrom('ledger')
    .where('accountId', '=', id)
    .selectAll()
    .orderBy('id')
    .execute();
  const wallet = await db
    .selectFrom('wallets')
    .where('accountId', '=', id)
    .select('bolts')
    .executeTakeFirst();
  const looks = await db.selectFrom('ownedLooks').where('accountId', '=', id).selectAll().execute();
  const matches = await db
    .selectFrom('matches')
    .where((match) => match.or([match('a', '=', id), match('b', '=', id)]))
    .selectAll()
    .execute();

  const faults: string[] = [];
  const claim = (what: string, kept: unknown, told: unknown): void => {
    if (kept !== told) faults.push(`${username}: ${what} ${kept}, but ${told} by the records`);
  };

  let balance = 0;
  for (const { delta, balanceAfter } of ledger) {
    balance += delta;
    claim('balance after a move', balanceAfter, balance);
  }
  claim('Bolts', wallet?.bolts ?? 0, balance);

  const sold = ledger.filter(({ reason }) => reason === 'buy').map(({ ref }) => ref);
  const bought = looks.filter(({ source }) => source === 'store').map(({ lookId }) => lookId);
  claim('looks bought', bought.toSorted().join(), sold.toSorted().join());

  const gains = ledger.filter(({ reason }) => ['match', 'first-win', 'tour', 'level'].includes(reason));
  claim('gains', gains.length, new Set(gains.map(({ reason, ref }) => `${reason} ${ref}`)).size);
  const firstWins = gains.filter(({ reason }) => reason === 'first-win');
  claim('first wins', firstWins.length, new Set(firstWins.map((row) => utcDay(row.createdAt))).size);

  const shares = matches.map(({ mode, a, winner, notCounted, ...match }) => {
    const [xp, ratingDelta] = a === id ? [match.xpA, match.ratingADelta] : [match.xpB, match.ratingBDelta];
    const won = (winner === 'a') === (a === id);
    return { mode, won, isCounted: !notCounted, xp: xp ?? 0, ratingDelta: ratingDelta ?? 0 };
  });
  const count = (mode: string, won: boolean): number =>
    shares.filter((share) => share.isCounted && share.mode === mode && share.won === won).length;
  const sum = (figure: 'xp' | 'ratingDelta'): number =>
    shares.reduce((total, share) => total + share[figure], 0);
  claim('XP', account.xp, sum('xp'));
  claim('rating', account.rating, startRating + sum('ratingDelta'));
  claim('wins', account.wins, count('online', true));
  claim('losses', account.losses, count('online', false));
  claim('wins among friends', account.friendWins, count('friend', true));
  claim('matches alone', account.singlePlayed, count('single', true) + count('single', false));
  return faults;
}
