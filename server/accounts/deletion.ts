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

/** For an account that is held. Gives what takes the player's names out of a text. */
export async function anonymize(tx: Queries, id: string, now: number): Promise<(text: string) => string> {
  for (const table of personal) await tx.deleteFrom(table).where('accountId', '=', id).execute();
  // What operators did stays, and why, without the names and addresses in it.
  const account = tx.selectFrom('accounts').where('id', '=', id).select('username');
  const { username } = await account.executeTakeFirstOrThrow();
  const audit = tx.selectFrom('audit').where('targetId', '=', id);
  const entries = await audit.select(['id', 'before', 'after', 'reason']).execute();
  const unnamed = withoutNames([username, ...entries.flatMap(namesIn)]);
  const bans = await tx.selectFrom('bans').where('accountId', '=', id).select(['id', 'reason']).execute();
  for (const ban of bans) {
    const kept = { note: null, reason: unnamed(ban.reason) };
    await tx.updateTable('bans').set(kept).where('id', '=', ban.id).execute();
  }
  for (const entry of entries) {
    const kept = { before: null, after: null, reason: entry.reason && unnamed(entry.reason) };
    await tx.updateTable('audit').set(kept).where('id', '=', entry.id).execute();
  }
  for (const { id: entry, reason } of await besideAccount(tx, id)) {
    await tx
      .updateTable('audit')
      .set({ reason: reason && unnamed(reason) })
      .where('id', '=', entry)
      .execute();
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
  return unnamed;
}

const withPlayers = ['room.close', 'flag.override', 'flag.override-clear']; // whose values are short to search

/** Where operators dealt with a match of the player, a room or a value of a flag, and said why. */
function besideAccount(tx: Queries, id: string) {
  const matches = tx.selectFrom('matches').where((match) => match.or({ a: id, b: id }));
  const inValues = `%"${id}"%`;
  return tx
    .selectFrom('audit')
    .where((entry) =>
      entry.or([
        entry('targetId', 'in', matches.select('id')),
        entry('action', 'in', withPlayers).and(
          entry.or([entry('before', 'like', inValues), entry('after', 'like', inValues)]),
        ),
      ]),
    )
    .select(['id', 'reason'])
    .execute();
}

/** What operators once called the player, or found. */
const namesIn = ({ before, after }: { before: string | null; after: string | null }): string[] =>
  [before, after].flatMap((values) => /"username":"(\w+)"/.exec(values ?? '')?.[1] ?? []);

/** "Zelda asked by mail". Names are of letters, digits and _; the words around them may be in any language. */
function withoutNames(names: readonly string[]): (text: string) => string {
  const inWord = '[\\p{L}\\p{M}\\p{N}_]';
  const name = new RegExp(`(?<!${inWord})(?:${names.join('|')})(?!${inWord})`, 'giu');
  return (text) => text.replace(name, 'the player');
}
