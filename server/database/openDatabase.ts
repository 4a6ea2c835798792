/**
 * One database, on either engine: a file in the data folder, or PostgreSQL when several machines share it.
 *
 * In a transaction only its own handle speaks to the database (on the file, another would wait for ever), nothing
 * slow waits there, and nothing in it may happen twice: after a collision with another transaction it runs again.
 */

import { setTimeout as wait } from 'node:timers/promises';
import { Kysely, Migrator, PostgresDialect } from 'kysely';
import { migrationsFor } from './migrations';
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

const tries = 10;
const collisions = ['40001', '40P01']; // could not serialise, deadlock

/** `address` is a `postgres:` address, or the path of a file. */
export async function openDatabase(address: string, report: (error: Error) => void): Promise<Database> {
  const engine: Engine = /^postgres(ql)?:/.test(address) ? 'postgres' : 'file';
  const dialect = engine === 'postgres' ? await postgresDialect(address, report) : sqliteDialect(address);
  const db = new Kysely<Tables>({ dialect });
  try {
    await migrate(db, engine);
  } catch (error) {
    await db.destroy();
    throw error;
  }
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

function isCollision(error: unknown): boolean {
  if (!(error instanceof Error)) return false;
  const isLockedFile = 'errcode' in error && error.errcode === 5;
  return isLockedFile || ('code' in error && collisions.includes(String(error.code)));
}

const duplicates = [2067, 1555]; // of the file: a unique index, a key

/** Whether it failed because another row has that name or key. Asked outside of the transaction, which is over. */
export function isDuplicate(error: unknown): boolean {
  if (!(error instanceof Error)) return false;
  const inFile = 'sqliteExtendedCode' in error && duplicates.includes(Number(error.sqliteExtendedCode));
  return inFile || ('code' in error && error.code === '23505');
}

async function migrate(db: Queries, engine: Engine): Promise<void> {
  const provider = { getMigrations: async () => migrationsFor(engine) };
  const { error } = await new Migrator({ db, provider }).migrateToLatest();
  if (error) throw error;
}

async function postgresDialect(address: string, report: (error: Error) => void): Promise<PostgresDialect> {
  const { Pool, types } = await import('pg'); // most servers never need it
  const wholeNumber = types.builtins.INT8;
  const anyNumber = types.builtins.NUMERIC; // sums of whole numbers
  const pool = new Pool({
    connectionString: address,
    max: 10,
    connectionTimeoutMillis: 10_000,
    types: {
      getTypeParser: (oid: number) =>
        oid === wholeNumber || oid === anyNumber ? Number : types.getTypeParser(oid),
    },
  });
  // An unheard error of a connection ends the process; the pool replaces the connection.
  pool.on('error', report);
  pool.on('connect', (connection) => connection.on('error', report));
  return new PostgresDialect({ pool });
}
