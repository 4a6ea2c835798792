/**
 * A deleted account is hidden at once and can be taken back for 30 days. Then the name, the addresses, the sign-ins
 * and the progress go for good; matches stay in the opponents' history, and the Bolts ledger as the law requires.
 */

import { type Database, holdAccounts, type Queries } from '../database/openDatabase';
import type { Services } from '../services';
import { dayMs } from '../utcDay';

const graceMs = 30 * dayMs;
const lateWritesMs = 2 * 60 * 60 * 1000; // the clean-up comes every hour

export const eraseTime = (deletedAt: number): number => deletedAt + graceMs;

/** Erases whose time has come. Gives how many. */
export async function eraseDeleted({ database, world }: Services): Promise<number> {
  const now = world.now();
  const isDue = (db: Queries) =>
    db
      .selectFrom('accounts')
      .where('deletedAt', '<=', now - graceMs)
      .where('anonymizedAt', 'is', null);
  const due = await isDue(database.db).select('id').execute();
  for (const { id } of due) {
    await database.transaction(async (tx) => {
      await holdAccounts(tx, id);
      const isStillDue = await isDue(tx).where('id', '=', id).select('id').executeTakeFirst();
      if (isStillDue) await anonymize(tx, id, now);
    });
  }
  await eraseAgain(database, now - lateWritesMs);
  return due.length;
}

/** Who was erased while playing: a request that was under way may have written to the account after that. */
async function eraseAgain({ db, transaction }: Database, since: number): Promise<void> {
  const erased = await db
    .selectFrom('accounts')
    .where('deletedAt', 'is not', null) // which has an index
    .where('anonymizedAt', '>', since)
    .select(['id', 'anonymizedAt'])
    .execute();
  for (const { id, anonymizedAt } of erased) {
    await transaction(async (tx) => {
      await holdAccounts(tx, id);
      await anonymize(tx, id, anonymizedAt ?? since);
    });
  }
}

const personal = [
  'identities',
  'sessions',
  'mailTokens',
  'mails',
  'messages',
  'wallets',
  'ownedLooks',
  'tourStages',
  'notes',
  'flagOverrides',
] as const;

const noProgress = {
  rating: 1000,
  wins: 0,
  losses: 0,
  pointsWon: 0,
  pointsLost: 0,
  friendWins: 0,
  friendLosses: 0,
  singlePlayed: 0,
  singleWon: 0,
  xp: 0,
  resets: 0,
  winStreak: 0,
  equipped: '{}',
};

/** For an account that is held. */
export async function anonymize(tx: Queries, id: string, now: number): Promise<void> {
  for (const table of personal) await tx.deleteFrom(table).where('accountId', '=', id).execute();
  // What operators did stays, and why, without the names and addresses in it.
  const account = tx.selectFrom('accounts').where('id', '=', id).select('username');
  const { username: name } = await account.executeTakeFirstOrThrow();
  const bans = await tx.selectFrom('bans').where('accountId', '=', id).select(['id', 'reason']).execute();
  for (const ban of bans) {
    const unnamed = { note: null, reason: withoutName(ban.reason, name) };
    await tx.updateTable('bans').set(unnamed).where('id', '=', ban.id).execute();
  }
  const entries = await tx.selectFrom('audit').where('targetId', '=', id).select(['id', 'reason']).execute();
  for (const entry of entries) {
    const reason = entry.reason && withoutName(entry.reason, name);
    const unnamed = { before: null, after: null, reason };
    await tx.updateTable('audit').set(unnamed).where('id', '=', entry.id).execute();
  }
  await tx
    .updateTable('accounts')
    .set((account) => ({
      username: 'Deleted player',
      usernameKey: `deleted ${id}`, // no player's name holds a space
      country: '',
      role: 'player',
      isOwner: 0,
      passwordHash: null,
      email: null,
      pendingEmail: null,
      newsOptIn: 0,
      ...noProgress,
      deletedAt: account.fn.coalesce('deletedAt', account.val(now)),
      anonymizedAt: now,
    }))
    .where('id', '=', id)
    .execute();
}

/** "Zelda asked by mail" */
export const withoutName = (text: string, name: string): string =>
  text.replace(new RegExp(`\\b${name}\\b`, 'gi'), 'the player');
