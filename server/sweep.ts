import type { DeleteResult } from 'kysely';
import { eraseDeleted } from './accounts/deletion';
import { unusedSessionMs } from './accounts/Sessions';
import { countFinishedDays, dropOldEvents } from './reports/dayFigures';
import { forgetErrors } from './reports/ErrorRows';
import type { Services } from './services';
import { dayMs } from './utcDay';

const operationKnownMs = 7 * dayMs;

/** Counts the days that are over, deletes what has run out, and gives how much of each. */
export async function sweep(services: Services) {
  const { db } = services.database;
  const now = services.world.now();
  const count = async (deletion: { executeTakeFirst(): Promise<DeleteResult> }) =>
    Number((await deletion.executeTakeFirst()).numDeletedRows);
  await countFinishedDays(db, now);
  await forgetErrors(db, now);
  return {
    sessions: await count(db.deleteFrom('sessions').where('lastUsedAt', '<=', now - unusedSessionMs)),
    pairings: await count(db.deleteFrom('rooms').where('updatedAt', '<=', now - dayMs)),
    links: await count(db.deleteFrom('mailTokens').where('expiresAt', '<=', now)),
    events: await dropOldEvents(db, now),
    operations: await count(db.deleteFrom('operations').where('createdAt', '<=', now - operationKnownMs)),
    anonymized: await eraseDeleted(services),
  };
}
