import { type DeleteResult, sql } from 'kysely';
import { eraseDeleted } from './accounts/deletion';
import { unusedSessionMs } from './accounts/Sessions';
import { dropCutCopies } from './database/backup';
import { isPostgres } from './database/openDatabase';
import { countFinishedDays, dropOldEvents, trustedTime } from './reports/dayFigures';
import { forgetErrors } from './reports/ErrorRows';
import type { Services } from './services';
import { dayMs } from './utcDay';

const operationKnownMs = 7 * dayMs;

/**
 * What it erases is gone for good. So it goes by a time that is surely over, while the clock may have jumped, as some do
 * until they hear of the network.
 */
export async function sweepInTime(services: Services): ReturnType<typeof sweep> {
  const { database, world } = services;
  const now = world.now();
  await countFinishedDays(database.db, now);
  const trusted = await trustedTime(database.db, now);
  return sweep({ ...services, world: { ...world, now: () => trusted } });
}

/** Counts the days that are over, deletes what has run out, and gives how much of each. */
export async function sweep(services: Services) {
  const { db } = services.database;
  const now = services.world.now();
  const count = async (deletion: { executeTakeFirst(): Promise<DeleteResult> }) =>
    Number((await deletion.executeTakeFirst()).numDeletedRows);
  await countFinishedDays(db, now);
  await forgetErrors(db, now);
  const counts = {
    sessions: await count(db.deleteFrom('sessions').where('lastUsedAt', '<=', now - unusedSessionMs)),
    pairings: await count(db.deleteFrom('rooms').where('updatedAt', '<=', now - dayMs)),
    links: await count(db.deleteFrom('mailTokens').where('expiresAt', '<=', now)),
    events: await dropOldEvents(db, now),
    operations: await count(db.deleteFrom('operations').where('createdAt', '<=', now - operationKnownMs)),
    anonymized: await eraseDeleted(services),
  };
  const { database } = services.settings;
  if (!isPostgres(database)) {
    await sql`pragma wal_checkpoint(truncate)`.execute(db); // until then, what was deleted can be read there
    await dropCutCopies(database);
  }
  return counts;
}
