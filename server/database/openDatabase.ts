/**
 * One database, on either engine: a file in the data folder, or PostgreSQL when several machines share it.
 *
 * In a transaction only its own handle speaks to the database (on the file, another would wait for ever), nothing
 * slow waits there, and nothing in it may happen twice: after a collision with another transaction it runs again.
 */

import { setTimeout as wait } from 'node:timers/promises';
import { Kysely, type Migration, type MigrationInfo, Migrator, type MigratorProps, sql } from 'kysely';
import { backUp } from './backup';
import { additions, forgetIndexStep, migrationsFor } from './migrations';
import { postgresDialect } from './postgresDialect';
import { sqliteDialect } from './sqliteDialect';
import type { Account, Tables } from './tables';

export type Engine = 'file' | 'postgres';

/** Speaks to the database: the open one, or a transaction. */
export type Queries = Kysely<Tables>;

export interface Database {
  readonly db: Queries;
  transaction<T>(work: (tx: Queries) => Promise<T>): Promise<T>;
  close(): Promise<void>;
}

const silentMs = 10_000; // far more than any statement of the running game takes
const tries = 10;
const collisions = ['40001', '40P01']; // could not serialise, deadlock

export const isPostgres = (address: string): boolean => /^postgres(ql)?:/.test(address);

/** `address` is a `postgres:` address, or the path of a file. */
export async function openDatabase(address: string, report: (error: Error) => void): Promise<Database> {
  const db = await (isPostgres(address) ? openPostgres(address, report) : openFile(address));
  return {
    db,
    close: () => db.destroy(),
    async transaction(work) {
      for (let attempt = 1; ; attempt += 1) {
        try {
          return await db.transaction().execute(work);
        } catch (error) {
          if (attempt === tries || !isCollision(error)) throw error;
          await wait(attempt * 5);
        }
      }
    },
  };
}

async function openPostgres(address: string, report: (error: Error) => void): Promise<Queries> {
  const migrating = await reachPostgres(address, report, 0);
  try {
    await migrate(migrating, 'postgres');
  } finally {
    await migrating.destroy();
  }
  return reachPostgres(address, report, silentMs);
}

/**
 * The database as it is, whatever release has written to it. `patientMs` is how long a statement may take; 0 sets no
 * end.
 */
export const reachPostgres = async (
  address: string,
  report: (error: Error) => void,
  patientMs: number,
): Promise<Queries> => new Kysely<Tables>({ dialect: await postgresDialect(address, report, patientMs) });

async function openFile(path: string): Promise<Queries> {
  const db = new Kysely<Tables>({ dialect: sqliteDialect(path) });
  try {
    await migrate(db, 'file', { copy: () => backUp(path) });
  } catch (error) {
    await db.destroy();
    throw error;
  }
  return db;
}

/** All that the file holds, as this release would have it. The file stays as it is; nobody writes to it meanwhile. */
export async function readUnchanged<T>(path: string, read: (db: Queries) => Promise<T>): Promise<T> {
  const file = new Kysely<Tables>({ dialect: sqliteDialect(path) });
  try {
    return await file.connection().execute(async (db) => {
      await sql`begin immediate`.execute(db);
      try {
        await migrate(db, 'file', { disableTransactions: true });
        return await read(db);
      } finally {
        await sql`rollback`.execute(db).catch(() => {}); // after some errors SQLite has done so itself
      }
    });
  } finally {
    await file.destroy();
  }
}

/** Brings a PostgreSQL database up to this release and fills it, or leaves it as it was. */
export function fillPostgres(database: Queries, fill: (db: Queries) => Promise<void>): Promise<void> {
  return database.connection().execute(async (db) => {
    await sql`begin`.execute(db);
    try {
      await migrate(db, 'postgres', { disableTransactions: true });
      await fill(db);
      await sql`commit`.execute(db);
    } catch (error) {
      await sql`rollback`.execute(db).catch(() => {}); // a line that broke has done so itself
      throw error;
    }
  });
}

export const hasPlayers = async (db: Queries): Promise<boolean> =>
  (await db.selectFrom('accounts').select('id').limit(1).executeTakeFirst()) !== undefined;

/**
 * The accounts, held for this transaction: whoever else wants to hold one waits. What is read after it, of the
 * accounts and of all that belongs to them, stays as read until the end. Always held in the same order, so that two
 * transactions over two players never wait for each other.
 */
export async function holdAccounts(tx: Queries, ...ids: string[]): Promise<Account[]> {
  const held = new Map<string, Account>();
  for (const id of ids.toSorted()) {
    const hold = tx.updateTable('accounts').set({ id }).where('id', '=', id).returningAll();
    held.set(id, await hold.executeTakeFirstOrThrow());
  }
  return ids.flatMap((id) => held.get(id) ?? []);
}

const isCollision = (error: unknown): boolean =>
  error instanceof Error && 'code' in error && collisions.includes(String(error.code));

const duplicates = [2067, 1555]; // of the file: a unique index, a key

/** Whether it failed because another row has that name or key. Asked outside of the transaction, which is over. */
export function isDuplicate(error: unknown): boolean {
  if (!(error instanceof Error)) return false;
  const inFile = 'errcode' in error && duplicates.includes(Number(error.errcode));
  return inFile || ('code' in error && error.code === '23505');
}

interface MigrateOptions extends Pick<MigratorProps, 'disableTransactions'> {
  copy?: () => Promise<unknown>; // before anything is changed that holds players already
}

/** Brings the database up to this release. */
async function migrate(
  db: Queries,
  engine: Engine,
  { copy, ...options }: MigrateOptions = {},
): Promise<void> {
  const migratorOf = (steps: Record<string, Migration>, migrationTableName?: string) =>
    new Migrator({ db, provider: { getMigrations: async () => steps }, migrationTableName, ...options });
  const isDone = ({ executedAt }: MigrationInfo) => executedAt !== undefined;
  const migrator = migratorOf(migrationsFor(engine));
  const adder = migratorOf(additions, 'kysely_addition');
  const steps = await migrator.getMigrations();
  const isComplete = (await adder.getMigrations()).every(isDone);

  if (steps.some(isDone)) {
    if (!isComplete || !steps.every(isDone)) await copy?.();
    await forgetIndexStep(db);
  }
  const { error } = await migrator.migrateToLatest();
  if (error instanceof Error && /previously executed migration .* is missing/.test(error.message)) {
    throw new NewerDatabase(engine);
  }
  if (error) throw error;
  if (isComplete) return; // maybe with more, of a newer release
  const added = await adder.migrateToLatest();
  if (added.error) throw added.error;
}

export class NewerDatabase extends Error {
  constructor(engine: Engine) {
    const database = engine === 'file' ? 'the file in DATA_DIR' : 'the database that DATABASE_URL names';
    super(`A newer release has written to ${database}. Start that one, or restore a copy from before.`);
  }
}
