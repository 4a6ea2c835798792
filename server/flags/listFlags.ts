/*
 * Reads flags for the operators' console straight from the database, not from the memory that
 * serves players. The list joins each flag with its number of overrides and singles out those that
 * seem to be out of use; the detail adds the overrides and versions of one flag.
 */
import type { FlagDefinition, FlagDetail, FlagList } from '#wire/flagModel';
import type { Queries } from '../database/openDatabase';
import { dayMs } from '../utcDay';
import { flagOf } from './storedFlags';

const unusedDays = 30;
const versionsListed = 200;

/** All flags, archived ones too, as operators see them. */
export async function listFlags(db: Queries, now: number): Promise<FlagList> {
  const rows = await db.selectFrom('flags').selectAll().orderBy('key').execute();
  const overrides = await db
    .selectFrom('flagOverrides')
    .groupBy('key')
    .select((row) => ['key', row.fn.countAll().as('count')])
    .execute();
  const published = await db
    .selectFrom('revisions')
    .where('name', '=', 'flags')
    .select('revision')
    .executeTakeFirst();
  // PostgreSQL's driver gives counts as text, hence `Number`. Flags without overrides have no
  // group here and get 0 below.
  const counts = new Map(overrides.map(({ key, count }) => [key, Number(count)]));
  const flags = rows.map((row) => ({ ...flagOf(row), overrideCount: counts.get(row.key) ?? 0 }));
  // `flags` keeps the order of `rows`, so one index fits both. The row is needed because `flagOf`
  // drops `lastServedAt`.
  const stale = flags.flatMap((flag, index) => {
    const why = staleReason(flag, rows[index].lastServedAt, now);
    return why ? [{ key: flag.key, why }] : [];
  });
  return { flags, revision: published?.revision ?? 0, stale };
}

/**
 * The order matters: an archived flag is never stale, and a server-only one can be stale only by
 * expiring.
 */
function staleReason(flag: FlagDefinition, lastServedAt: number | null, now: number): string | null {
  const { archivedAt, expiresAt, serverOnly, updatedAt } = flag;
  if (archivedAt !== null) return null;
  if (expiresAt !== null && expiresAt <= now) return 'expired';
  if (serverOnly) return null; // which the game never asks for
  // A change counts like a use, so a new flag gets its full 30 days. One never served but changed
  // 10 days ago has been idle for 10 days and isn't listed; at 31 days it is.
  const unusedMs = now - Math.max(lastServedAt ?? 0, updatedAt);
  return unusedMs > unusedDays * dayMs ? `not served for ${unusedDays} days` : null;
}

/** What belongs to one flag. */
export async function readFlagDetail(db: Queries, flag: FlagDefinition): Promise<FlagDetail> {
  // The inner join leaves out overrides whose account has no row, as there would be no name to
  // show.
  const overrides = await db
    .selectFrom('flagOverrides')
    .innerJoin('accounts', 'accounts.id', 'accountId')
    .where('key', '=', flag.key)
    .select(['accountId as userId', 'username', 'value', 'expiresAt', 'note'])
    .select('flagOverrides.createdAt as ts')
    .orderBy('ts', 'desc')
    .orderBy('accountId')
    .execute();
  // A left join, since `createdBy` may be null: such a version still shows, without a name.
  const versions = await db
    .selectFrom('flagVersions')
    .leftJoin('accounts', 'accounts.id', 'createdBy')
    .where('key', '=', flag.key)
    .select(['version', 'flagVersions.createdAt as ts', 'note'])
    .select(['createdBy as adminId', 'username as adminName'])
    .orderBy('version', 'desc')
    .limit(versionsListed)
    .execute();
  return {
    flag,
    overrides: overrides.map((override) => ({ ...override, value: JSON.parse(override.value) })),
    versions,
  };
}
