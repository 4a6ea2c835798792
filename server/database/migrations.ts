/** The steps from an empty database to `tables.ts`, in order of their names. One that was released is never changed. */

import { type ColumnBuilderCallback, type Kysely, type Migration, sql } from 'kysely';
import { recordOf } from '#wire/readFields';
import type { Engine, Queries } from './openDatabase';

const needed: ColumnBuilderCallback = (column) => column.notNull();
const zero: ColumnBuilderCallback = (column) => column.notNull().defaultTo(0);

export function migrationsFor(engine: Engine): Record<string, Migration> {
  return {
    '001 players': { up: (db) => createPlayers(db, engine) },
    '002 operators': { up: (db) => createOperators(db, engine) },
    '003 forgotten names': { up: forgetNames },
  };
}

/**
 * Steps that older releases can live with: an index, a table, a column with a default. They refuse a database with a
 * step that they don't know, so these are counted apart, where none looks, and operators can go back without a loss.
 * They follow all steps above, which never need them.
 */
export const additions: Record<string, Migration> = {
  // With both columns, or the file would look through all accounts without a confirmed address.
  '001 waiting addresses': {
    up: (db) =>
      db.schema.createIndex('accountsBywaiting').on('accounts').columns(['pendingEmail', 'email']).execute(),
  },
};

/**
 * Release 0.3.0 has that index as one of the steps above, under another name, and 0.2.2 refuses it. Whoever goes back to
 * 0.3.0 gets both anew.
 */
export async function forgetIndexStep(db: Queries): Promise<void> {
  await db.schema.dropIndex('accountsBypendingEmailemail').ifExists().execute();
  await sql`delete from kysely_migration where name = '004 waiting addresses'`.execute(db);
}

/** A table whose rows are numbered as they come. */
function numberedTable(db: Kysely<unknown>, engine: Engine, name: string) {
  const table = db.schema.createTable(name);
  return engine === 'postgres'
    ? table.addColumn('id', 'bigint', (column) => column.primaryKey().generatedByDefaultAsIdentity())
    : table.addColumn('id', 'integer', (column) => column.primaryKey().autoIncrement());
}

const ofAccount: ColumnBuilderCallback = (column) => column.notNull().references('accounts.id');

const addIndex = (db: Kysely<unknown>, on: string, ...columns: string[]) =>
  db.schema
    .createIndex(`${on}By${columns.join('')}`)
    .on(on)
    .columns(columns)
    .execute();

async function createPlayers(db: Kysely<unknown>, engine: Engine): Promise<void> {
  const table = (name: string) => db.schema.createTable(name);
  const numbered = (name: string) => numberedTable(db, engine, name);
  const index = (on: string, ...columns: string[]) => addIndex(db, on, ...columns);

  await table('accounts')
    .addColumn('id', 'text', (column) => column.primaryKey())
    .addColumn('username', 'text', needed)
    .addColumn('usernameKey', 'text', (column) => column.notNull().unique())
    .addColumn('country', 'text', needed)
    .addColumn('role', 'text', (column) => column.notNull().defaultTo('player'))
    .addColumn('isOwner', 'integer', zero)
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('lastPlayedAt', 'bigint')
    .addColumn('passwordHash', 'text')
    .addColumn('email', 'text', (column) => column.unique())
    .addColumn('pendingEmail', 'text')
    .addColumn('emailExempt', 'integer', zero)
    .addColumn('newsOptIn', 'integer', zero)
    .addColumn('renames', 'integer', zero)
    .addColumn('renamedAt', 'bigint')
    .addColumn('mustRename', 'integer', zero)
    .addColumn('statsPanel', 'integer', zero)
    .addColumn('leaderboardHidden', 'integer', zero)
    .addColumn('deletedAt', 'bigint')
    .addColumn('deletedBy', 'text')
    .addColumn('anonymizedAt', 'bigint')
    .addColumn('rating', 'integer', (column) => column.notNull().defaultTo(1000))
    .addColumn('wins', 'integer', zero)
    .addColumn('losses', 'integer', zero)
    .addColumn('pointsWon', 'integer', zero)
    .addColumn('pointsLost', 'integer', zero)
    .addColumn('friendWins', 'integer', zero)
    .addColumn('friendLosses', 'integer', zero)
    .addColumn('singlePlayed', 'integer', zero)
    .addColumn('singleWon', 'integer', zero)
    .addColumn('xp', 'integer', zero)
    .addColumn('resets', 'integer', zero)
    .addColumn('winStreak', 'integer', zero)
    .addColumn('xpDay', 'integer', zero)
    .addColumn('aiXpToday', 'integer', zero)
    .addColumn('friendXpToday', 'integer', zero)
    .addColumn('toldUntil', 'bigint')
    .addColumn('rubber', 'text', (column) => column.notNull().defaultTo('inverted'))
    .addColumn('equipped', 'text', (column) => column.notNull().defaultTo('{}'))
    .execute();
  await index('accounts', 'rating');
  await index('accounts', 'deletedAt');

  await table('identities')
    .addColumn('provider', 'text', needed)
    .addColumn('subject', 'text', needed)
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('email', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .addPrimaryKeyConstraint('identitiesKey', ['provider', 'subject'])
    .execute();
  await index('identities', 'accountId');

  await table('sessions')
    .addColumn('id', 'text', (column) => column.primaryKey())
    .addColumn('tokenHash', 'text', (column) => column.notNull().unique())
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('userAgent', 'text', needed)
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('lastUsedAt', 'bigint', needed)
    .execute();
  await index('sessions', 'accountId');

  await table('mailTokens')
    .addColumn('tokenHash', 'text', (column) => column.primaryKey())
    .addColumn('kind', 'text', needed)
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('email', 'text', needed)
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('expiresAt', 'bigint', needed)
    .execute();
  await index('mailTokens', 'accountId');

  await numbered('mails')
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('kind', 'text', needed)
    .addColumn('status', 'text', needed)
    .addColumn('createdAt', 'bigint', needed)
    .execute();
  await index('mails', 'accountId');

  await numbered('bans')
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('kind', 'text', needed)
    .addColumn('reason', 'text', needed)
    .addColumn('note', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('createdBy', 'text')
    .addColumn('endsAt', 'bigint')
    .addColumn('liftedAt', 'bigint')
    .addColumn('liftedBy', 'text')
    .execute();
  await index('bans', 'accountId');

  await numbered('messages')
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('kind', 'text', needed)
    .addColumn('title', 'text', needed)
    .addColumn('body', 'text', needed)
    .addColumn('bolts', 'integer', needed)
    .addColumn('looks', 'text', needed)
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('createdBy', 'text')
    .addColumn('seenAt', 'bigint')
    .execute();
  await index('messages', 'accountId');

  await table('matches')
    .addColumn('id', 'text', (column) => column.primaryKey())
    .addColumn('mode', 'text', needed)
    .addColumn('detail', 'text')
    .addColumn('a', 'text', (column) => column.references('accounts.id'))
    .addColumn('b', 'text', (column) => column.references('accounts.id'))
    .addColumn('winner', 'text')
    .addColumn('scoreA', 'integer')
    .addColumn('scoreB', 'integer')
    .addColumn('ratingADelta', 'integer')
    .addColumn('ratingBDelta', 'integer')
    .addColumn('xpA', 'integer')
    .addColumn('xpB', 'integer')
    .addColumn('forfeit', 'integer', zero)
    .addColumn('notCounted', 'text')
    .addColumn('durationMs', 'bigint')
    .addColumn('hits', 'integer')
    .addColumn('waitMs', 'bigint')
    .addColumn('ratingGap', 'integer')
    .addColumn('answer', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('voidedAt', 'bigint')
    .addColumn('voidedBy', 'text')
    .execute();
  await index('matches', 'a', 'createdAt');
  await index('matches', 'b', 'createdAt');
  await index('matches', 'createdAt');

  await table('wallets')
    .addColumn('accountId', 'text', (column) => column.primaryKey().references('accounts.id'))
    .addColumn('bolts', 'integer', (column) => column.notNull().check(sql`bolts >= 0`))
    .addColumn('xpCarry', 'integer', zero)
    .addColumn('day', 'integer', zero)
    .addColumn('earnedToday', 'integer', zero)
    .addColumn('friendEarnedToday', 'integer', zero)
    .addColumn('levelBonusToday', 'integer', zero)
    .addColumn('firstWinDone', 'integer', zero)
    .addColumn('levelBonusOwed', 'integer', zero)
    .addColumn('lastEarn', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .execute();

  await numbered('ledger')
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('delta', 'integer', needed)
    .addColumn('balanceAfter', 'integer', needed)
    .addColumn('reason', 'text', needed)
    .addColumn('ref', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .execute();
  await index('ledger', 'accountId');
  await index('ledger', 'createdAt');

  await table('ownedLooks')
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('lookId', 'text', needed)
    .addColumn('source', 'text', needed)
    .addColumn('paid', 'integer', needed)
    .addColumn('createdAt', 'bigint', needed)
    .addPrimaryKeyConstraint('ownedLooksKey', ['accountId', 'lookId'])
    .execute();

  await table('tourStages')
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('stageId', 'text', needed)
    .addColumn('best', 'integer', needed)
    .addColumn('wins', 'integer', needed)
    .addColumn('paidStars', 'integer', needed)
    .addColumn('paidBoss', 'integer', needed)
    .addPrimaryKeyConstraint('tourStagesKey', ['accountId', 'stageId'])
    .execute();

  await table('catalogueVersions')
    .addColumn('version', 'integer', (column) => column.primaryKey())
    .addColumn('hash', 'text', needed)
    .addColumn('catalogue', 'text', needed)
    .addColumn('source', 'text', needed)
    .addColumn('note', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .execute();

  await table('settingsVersions')
    .addColumn('version', 'integer', (column) => column.primaryKey())
    .addColumn('config', 'text', needed)
    .addColumn('note', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('createdBy', 'text')
    .execute();

  await numbered('events')
    .addColumn('sid', 'text', needed)
    .addColumn('accountId', 'text')
    .addColumn('name', 'text', needed)
    .addColumn('props', 'text', needed)
    .addColumn('createdAt', 'bigint', needed)
    .execute();
  await index('events', 'createdAt');

  await numbered('errors')
    .addColumn('source', 'text', needed)
    .addColumn('message', 'text', needed)
    .addColumn('count', 'integer', needed)
    .addColumn('firstSeen', 'bigint', needed)
    .addColumn('lastSeen', 'bigint', needed)
    .addColumn('lastDetail', 'text', needed)
    .addColumn('lastRelease', 'text', needed)
    .addColumn('resolvedAt', 'bigint')
    .addUniqueConstraint('errorsKey', ['source', 'message'])
    .execute();

  await table('rooms')
    .addColumn('code', 'text', (column) => column.primaryKey())
    .addColumn('room', 'text', needed)
    .addColumn('updatedAt', 'bigint', needed)
    .execute();
}

/** What the operators' console keeps, and the indexes under its lists and the leaderboard. */
async function createOperators(db: Kysely<unknown>, engine: Engine): Promise<void> {
  const table = (name: string) => db.schema.createTable(name);
  const numbered = (name: string) => numberedTable(db, engine, name);
  const index = (on: string, ...columns: string[]) => addIndex(db, on, ...columns);

  await numbered('notes')
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('text', 'text', needed)
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('createdBy', 'text', needed)
    .execute();
  await index('notes', 'accountId');

  await numbered('audit')
    .addColumn('adminId', 'text')
    .addColumn('action', 'text', needed)
    .addColumn('targetType', 'text', needed)
    .addColumn('targetId', 'text')
    .addColumn('before', 'text')
    .addColumn('after', 'text')
    .addColumn('reason', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .execute();
  await index('audit', 'targetId');
  await index('audit', 'adminId');
  await index('audit', 'createdAt');

  await table('operations')
    .addColumn('adminId', 'text', ofAccount)
    .addColumn('opId', 'text', needed)
    .addColumn('request', 'text', needed)
    .addColumn('answer', 'text', needed)
    .addColumn('createdAt', 'bigint', needed)
    .addPrimaryKeyConstraint('operationsKey', ['adminId', 'opId'])
    .execute();
  await index('operations', 'createdAt');

  await table('flags')
    .addColumn('key', 'text', (column) => column.primaryKey())
    .addColumn('version', 'integer', needed)
    .addColumn('body', 'text', needed)
    .addColumn('archivedAt', 'bigint')
    .addColumn('updatedAt', 'bigint', needed)
    .addColumn('lastServedAt', 'bigint')
    .execute();

  await table('flagVersions')
    .addColumn('key', 'text', (column) => column.notNull().references('flags.key'))
    .addColumn('version', 'integer', needed)
    .addColumn('body', 'text', needed)
    .addColumn('note', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .addColumn('createdBy', 'text')
    .addPrimaryKeyConstraint('flagVersionsKey', ['key', 'version'])
    .execute();

  await table('flagOverrides')
    .addColumn('key', 'text', (column) => column.notNull().references('flags.key'))
    .addColumn('accountId', 'text', ofAccount)
    .addColumn('value', 'text', needed)
    .addColumn('expiresAt', 'bigint')
    .addColumn('note', 'text')
    .addColumn('createdAt', 'bigint', needed)
    .addPrimaryKeyConstraint('flagOverridesKey', ['key', 'accountId'])
    .execute();
  await index('flagOverrides', 'accountId');

  await table('revisions')
    .addColumn('name', 'text', (column) => column.primaryKey())
    .addColumn('revision', 'bigint', needed)
    .execute();

  await table('dayFigures')
    .addColumn('day', 'integer', (column) => column.primaryKey())
    .addColumn('figures', 'text', needed)
    .execute();

  await db.schema
    .alterTable('accounts')
    .addColumn('emailProven', 'integer', (column) => column.notNull().defaultTo(1))
    .execute();

  // Over all accounts it would be taken for "not deleted", which is nearly every row.
  await db.schema.dropIndex('accountsBydeletedAt').execute();
  await db.schema
    .createIndex('accountsBydeletedAt')
    .on('accounts')
    .column('deletedAt')
    .where(sql.ref('deletedAt'), 'is not', null)
    .execute();
  await db.schema.dropIndex('accountsByrating').execute();
  await db.schema
    .createIndex('accountsByrating')
    .on('accounts')
    .columns(['rating desc', 'wins desc', 'id'])
    .execute();
  await index('accounts', 'createdAt', 'id');
  await index('accounts', 'xp', 'id');
  await sql`create index "accountsByplayed" on accounts ((coalesce("lastPlayedAt", 0)), id)`.execute(db);
  await index('wallets', 'bolts', 'accountId');
  await index('matches', 'mode', 'createdAt', 'id');
  await db.schema
    .createIndex('matchesByvoided')
    .on('matches')
    .columns(['createdAt', 'id'])
    .where(sql.ref('voidedAt'), 'is not', null)
    .execute();
  await index('ledger', 'reason', 'id');
  await index('mails', 'createdAt');
  await index('errors', 'lastSeen', 'id');
}

interface WithNames {
  accounts: { id: string; anonymizedAt: number | null };
  audit: { id: number; action: string; before: string | null; after: string | null };
  bans: { accountId: string; note: string | null };
}

type Members = Readonly<Record<string, unknown>>;

/** What names players in the audit log, where no id tells whom, outlived their accounts. So did notes on their bans. */
async function forgetNames(db: Kysely<WithNames>): Promise<void> {
  const rewrite = async (action: string, column: 'before' | 'after', keep: (members: Members) => Members) => {
    const entries = await db
      .selectFrom('audit')
      .where('action', '=', action)
      .select(['id', `${column} as json`])
      .execute();
    for (const { id, json } of entries) {
      if (json === null) continue;
      const kept = JSON.stringify(keep(recordOf(JSON.parse(json))));
      await db
        .updateTable('audit')
        .set({ [column]: kept })
        .where('id', '=', id)
        .execute();
    }
  };
  await rewrite('room.close', 'before', ({ players: _, ...kept }) => kept);
  await rewrite('room.disconnect', 'before', ({ player: _, ...kept }) => kept);
  await rewrite('user.csv', 'after', ({ filter, ...kept }) => {
    const { q: _, ...others } = recordOf(filter);
    return { filter: others, ...kept };
  });
  const anonymized = db.selectFrom('accounts').where('anonymizedAt', 'is not', null).select('id');
  await db.updateTable('bans').set({ note: null }).where('accountId', 'in', anonymized).execute();
}
