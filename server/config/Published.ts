/**
 * What operators change while the game runs, the same in every process.
 *
 * Settings, flags and the catalogue are kept in memory. Each has a revision in the database that grows with every
 * change; every few seconds a process asks for all three at once, and reads again what has a new one.
 */

import { setTimeout as wait } from 'node:timers/promises';
import { sql } from 'kysely';
import type { Queries } from '../database/openDatabase';
import type { World } from '../World';

type Topic = 'settings' | 'flags' | 'catalogue';

const readAgainMs = 4000;

export class Published {
  private readonly readers = new Map<Topic, () => Promise<void>>();
  private readonly revisions = new Map<Topic, number>(); // as read last
  private reading: Promise<void> = Promise.resolve();
  private timer: NodeJS.Timeout | undefined;

  constructor(private readonly db: Queries) {}

  start(report: (error: unknown) => void): void {
    this.timer = setInterval(() => this.read().catch(report), readAgainMs);
    this.timer.unref();
  }

  async stop(): Promise<void> {
    clearInterval(this.timer);
    await this.reading;
  }

  /** `read` is called now, and whenever the topic has changed. */
  follow(topic: Topic, read: () => Promise<void>): Promise<void> {
    this.readers.set(topic, read);
    this.revisions.delete(topic);
    return this.read();
  }

  revisionOf(topic: Topic): number {
    return this.revisions.get(topic) ?? 0;
  }

  /** After a change of one's own: players needn't wait for the next round. */
  read(): Promise<void> {
    const next = this.reading.then(() => this.readChanged());
    this.reading = next.catch(() => {}); // told to whoever asked
    return next;
  }

  private async readChanged(): Promise<void> {
    const newest = await newestRevisions(this.db);
    for (const topic of ['settings', 'flags', 'catalogue'] as const) {
      const revision = newest[topic] ?? 0;
      if (this.revisions.get(topic) === revision) continue;
      await this.readers.get(topic)?.();
      this.revisions.set(topic, revision);
    }
  }
}

/** Whether a server runs on this PostgreSQL database: within one round it asks for the settings, and finds them held. */
export async function isFollowed(db: Queries): Promise<boolean> {
  const tables = await db.introspection.getTables();
  if (!tables.some(({ name }) => name === 'settingsVersions')) return false;
  return db.transaction().execute(async (tx) => {
    await sql`lock table "settingsVersions"`.execute(tx);
    const until = performance.now() + readAgainMs + 1000;
    while (performance.now() < until) {
      const { rows } = await sql`select pid from pg_locks
        where relation = '"settingsVersions"'::regclass and not granted`.execute(tx);
      if (rows.length > 0) return true;
      await wait(100);
    }
    return false;
  });
}

/** Null for what was never changed. */
function newestRevisions(db: Queries): Promise<Record<Topic, number | null>> {
  const revisionOf = (name: 'flags' | 'catalogue') =>
    db.selectFrom('revisions').where('name', '=', name).select('revision');
  return db
    .selectNoFrom([
      db
        .selectFrom('settingsVersions')
        .select((row) => row.fn.max('version').as('version'))
        .as('settings'),
      revisionOf('flags').as('flags'),
      revisionOf('catalogue').as('catalogue'),
    ])
    .executeTakeFirstOrThrow();
}

/**
 * The first step of each change to flags or catalogue, in its transaction: whoever else changes them waits. Gives the
 * new revision. `Published.read` follows once the transaction is over.
 */
export async function newRevision(tx: Queries, world: World, name: 'flags' | 'catalogue'): Promise<number> {
  const { revision } = await tx
    .insertInto('revisions')
    .values({ name, revision: world.now() })
    .onConflict((conflict) =>
      conflict.column('name').doUpdateSet((row) => ({
        revision: row
          .case()
          .when('excluded.revision', '>', row.ref('revisions.revision'))
          .then(row.ref('excluded.revision'))
          .else(row('revisions.revision', '+', 1)) // two changes within one ms, or a clock that was set back
          .end(),
      })),
    )
    .returning('revision')
    .executeTakeFirstOrThrow();
  return revision;
}
