/*
 * Turns flags into rows and back. `flags` holds the current state of each key, while
 * `flagVersions` gains a row with every save. What `flagBody` picks lies in a JSON body, and the
 * remaining members have columns of their own.
 */
import type { Selectable } from 'kysely';
import { type FlagBody, type FlagDefinition, flagBody } from '#wire/flagModel';
import type { Queries } from '../database/openDatabase';
import type { Tables } from '../database/tables';

export const flagOf = (row: Selectable<Tables['flags']>): FlagDefinition => {
  const { key, version, archivedAt, updatedAt, body } = row;
  return { key, version, archivedAt, updatedAt, ...JSON.parse(body) };
};

/**
 * Finds archived flags too; null means that no flag has this key.
 */
export async function findFlag(db: Queries, key: string): Promise<FlagDefinition | null> {
  const row = await db.selectFrom('flags').where('key', '=', key).selectAll().executeTakeFirst();
  return row ? flagOf(row) : null;
}

export async function findVersion(db: Queries, key: string, version: number): Promise<FlagBody | null> {
  const row = await db
    .selectFrom('flagVersions')
    .where('key', '=', key)
    .where('version', '=', version)
    .select('body')
    .executeTakeFirst();
  return row ? JSON.parse(row.body) : null;
}

/** Stores a flag that is new, or has a new version. The older ones stay. */
export async function saveFlag(
  tx: Queries,
  flag: FlagDefinition,
  note: string | null,
  by: string,
): Promise<void> {
  // `archivedAt` isn't among the stored columns, so saving over an existing flag leaves it as it
  // was, and `lastServedAt` too.
  const { key, version, updatedAt } = flag;
  const stored = { version, updatedAt, body: JSON.stringify(flagBody(flag)) };
  await tx
    .insertInto('flags')
    .values({ key, ...stored })
    .onConflict((conflict) => conflict.column('key').doUpdateSet(stored))
    .execute();
  // Both writes carry the same version, body and time. They stand or fall together only inside the
  // caller's transaction, as none is opened here.
  await tx
    .insertInto('flagVersions')
    .values({ key, version, body: stored.body, note, createdAt: updatedAt, createdBy: by })
    .execute();
}
