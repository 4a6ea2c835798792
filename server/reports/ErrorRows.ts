/**
 * The errors that operators read, one row for each message.
 *
 * Anybody can make up errors of pages, and must not hide the real ones. So each household brings few new ones a day, and
 * when there is no room left, one that was met only once makes way. What finds no place is counted in a row of its own.
 */

import type { Database, Queries } from '../database/openDatabase';
import { HouseholdLimiter } from '../HouseholdLimiter';
import { shared } from '../limits';
import { dayMs } from '../utcDay';
import type { World } from '../World';

const mostOfPages = 2000; // that are open
const forgottenMs = 30 * dayMs; // without being met
const others = 'Other errors';

export interface ErrorReport {
  source: 'client' | 'server';
  from?: string; // address of the page
  message: string;
  detail: string; // JSON
  release: string;
  at: number;
}

export class ErrorRows {
  private readonly mayBeNew: HouseholdLimiter;

  constructor(
    private readonly database: Database,
    world: World,
  ) {
    this.mayBeNew = new HouseholdLimiter(...shared.newErrors, world);
  }

  /** Makes room for them, and gives each under the message by which it is written. */
  async place(errors: readonly ErrorReport[]): Promise<readonly ErrorReport[]> {
    if (errors.every(({ source }) => source === 'server')) return errors;
    const open = await this.database.db
      .selectFrom('errors')
      .where('source', '=', 'client')
      .where('resolvedAt', 'is', null)
      .where('message', '!=', others)
      .orderBy('lastSeen')
      .select(['id', 'message', 'count'])
      .execute();
    const known = new Set(open.map(({ message }) => message));
    const metOnce = open.filter(({ count }) => count === 1);
    const gone: number[] = [];
    const makeRoom = (): boolean => {
      if (known.size < mostOfPages) return true;
      const oldest = metOnce.shift();
      if (!oldest) return false;
      known.delete(oldest.message);
      gone.push(oldest.id);
      return true;
    };
    const placed = errors.map((error) => {
      if (error.source === 'server' || known.has(error.message)) return error;
      if (!this.mayBeNew.take(error.from) || !makeRoom()) return { ...error, message: others };
      known.add(error.message);
      return error;
    });
    if (gone.length > 0) {
      await this.database.transaction((tx) => tx.deleteFrom('errors').where('id', 'in', gone).execute());
    }
    return placed;
  }
}

export async function writeErrors(tx: Queries, errors: readonly ErrorReport[]): Promise<void> {
  // In one order everywhere, so that two processes never wait for each other.
  for (const { source, message, detail, release, at } of errors.toSorted(byMessage)) {
    await tx
      .insertInto('errors')
      .values({
        source,
        message,
        count: 1,
        firstSeen: at,
        lastSeen: at,
        lastDetail: detail,
        lastRelease: release,
      })
      .onConflict((conflict) =>
        conflict.columns(['source', 'message']).doUpdateSet((row) => ({
          count: row('errors.count', '+', 1),
          lastSeen: at,
          lastDetail: detail,
          lastRelease: release,
          resolvedAt: null, // it is back
        })),
      )
      .execute();
  }
}

function byMessage(a: ErrorReport, b: ErrorReport): number {
  if (a.message === b.message) return a.at - b.at;
  return a.message < b.message ? -1 : 1;
}

/** Errors of pages that nobody meets any more. Those of the server stay until operators delete them. */
export async function forgetErrors(db: Queries, now: number): Promise<void> {
  await db
    .deleteFrom('errors')
    .where('source', '=', 'client')
    .where('lastSeen', '<=', now - forgottenMs)
    .execute();
}
