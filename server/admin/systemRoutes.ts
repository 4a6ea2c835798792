import { stat } from 'node:fs/promises';
import { basename } from 'node:path';
import { setImmediate as letOthersIn } from 'node:timers/promises';
import type { SystemStatus } from '#wire/admin/reports';
import { backUp, backupFolder, DiskFull, latestBackup } from '../database/backup';
import { databaseSize } from '../database/databaseSize';
import { migrationsFor } from '../database/migrations';
import { isPostgres, type Queries } from '../database/openDatabase';
import type { Tables } from '../database/tables';
import { conflict, invalid } from '../http/Refusal';
import { matchTotals } from '../reports/dayFigures';
import type { Services } from '../services';
import { sweepInTime } from '../sweep';
import { dayMs, utcDay } from '../utcDay';
import type { Desk } from './Desk';
import { machine } from './machine';

/** The machine: how it is, a copy of its database, the clean-up, and the way to sign everybody out. */
export function systemRoutes(desk: Desk, services: Services): void {
  const { database, published, settings, world } = services;
  const isOnFile = !isPostgres(settings.database);

  desk.read('/system', 'superadmin', async ({ db, now }): Promise<SystemStatus> => {
    const server = machine(now);
    return {
      server: { ...server, startedAt: Math.round(now - server.processUptimeS * 1000) },
      db: {
        tables: await countTables(db, now),
        sizeBytes: await databaseSize(db, settings.database),
        walBytes: isOnFile ? await fileSize(`${settings.database}-wal`) : null,
        userVersion: Object.keys(migrationsFor('file')).length, // the server brought it up to date
      },
      mail: { today: await mailsToday(db, now), cap: null },
      sessions: await countSessions(db),
      backups: isOnFile ? await backupsOf(settings.database) : { dir: null, latest: null },
      flags: { count: await countRows(db, 'flags'), revision: published.revisionOf('flags') || null },
      errors: { open: await countOpenErrors(db) },
    };
  });

  let isCopying = false;
  desk.run(
    '/system/backup',
    'superadmin',
    async () => {
      if (!isOnFile) {
        throw conflict('This database is backed up with its own tools.');
      }
      if (isCopying) throw conflict('A copy is being made right now.');
      isCopying = true;
      try {
        const { file, bytes } = await backUp(settings.database);
        return { file: basename(file), bytes };
      } catch (error) {
        throw error instanceof DiskFull ? conflict(error.message) : error;
      } finally {
        isCopying = false;
      }
    },
    'system.backup',
  );

  desk.run('/system/sweep', 'superadmin', () => sweepInTime(services), 'system.sweep');

  desk.run(
    '/system/sessions/revoke-all',
    'owner',
    async ({ sessionId, reason }) => {
      if (!reason) throw invalid('Give a reason.');
      return { revoked: await endOtherSessions(database.db, sessionId, world.now()) };
    },
    'system.revoke-all',
  );
}

const sliceRows = 1000;

/** A slice at a time, so that nobody has to wait for all of them. Who signs in meanwhile stays signed in. */
async function endOtherSessions(db: Queries, ownId: string, now: number): Promise<number> {
  const others = db
    .selectFrom('sessions')
    .where('id', '!=', ownId)
    .where('createdAt', '<=', now)
    .limit(sliceRows)
    .select('id');
  for (let ended = 0; ; ) {
    const { numDeletedRows } = await db
      .deleteFrom('sessions')
      .where('id', 'in', others)
      .executeTakeFirstOrThrow();
    ended += Number(numDeletedRows);
    if (numDeletedRows < sliceRows) return ended;
    await letOthersIn();
  }
}

type Table = keyof Tables;

const counted = [
  'accounts',
  'sessions',
  'bans',
  'messages',
  'wallets',
  'ownedLooks',
  'tourStages',
  'rooms',
  'errors',
  'audit',
  'dayFigures',
] as const satisfies readonly Table[];

async function countTables(db: Queries, now: number): Promise<SystemStatus['db']['tables']> {
  const { online, friend, single } = await matchTotals(db, now);
  const tables = [
    { name: 'matches', rows: online + friend + single },
    { name: 'ledger', rows: await idSpan(db, 'ledger') },
    { name: 'events', rows: await idSpan(db, 'events') },
  ];
  for (const name of counted) {
    tables.push({ name, rows: await countRows(db, name) });
    await letOthersIn();
  }
  return tables.toSorted((a, b) => b.rows - a.rows);
}

async function countRows(db: Queries, table: Table): Promise<number> {
  const { count } = await db
    .selectFrom(table)
    .select((row) => row.fn.countAll<number>().as('count'))
    .executeTakeFirstOrThrow();
  return count;
}

/** Of tables that only grow at the end and shrink at the start: to count millions of rows would hold everybody up. */
async function idSpan(db: Queries, table: 'ledger' | 'events'): Promise<number> {
  const { first, last } = await db
    .selectNoFrom((from) => [
      from
        .selectFrom(table)
        .select((row) => row.fn.min('id').as('id'))
        .as('first'),
      from
        .selectFrom(table)
        .select((row) => row.fn.max('id').as('id'))
        .as('last'),
    ])
    .executeTakeFirstOrThrow();
  return first === null || last === null ? 0 : last - first + 1;
}

async function mailsToday(db: Queries, now: number): Promise<SystemStatus['mail']['today']> {
  const rows = await db
    .selectFrom('mails')
    .where('createdAt', '>=', utcDay(now) * dayMs)
    .groupBy('status')
    .select((mail) => ['status', mail.fn.countAll<number>().as('count')])
    .execute();
  const countOf = (status: string) => rows.find((row) => row.status === status)?.count ?? 0;
  return { sent: countOf('sent'), failed: countOf('failed'), queued: countOf('queued'), dropped: 0 };
}

/** All of them: the clean-up of every hour ends those that ran out. */
async function countSessions(db: Queries): Promise<SystemStatus['sessions']> {
  return db
    .selectFrom('sessions')
    .select(({ fn }) => [
      fn.countAll<number>().as('active'),
      fn.count<number>('accountId').distinct().as('users'),
    ])
    .executeTakeFirstOrThrow();
}

async function countOpenErrors(db: Queries): Promise<number> {
  const { open } = await db
    .selectFrom('errors')
    .where('resolvedAt', 'is', null)
    .select((error) => error.fn.countAll<number>().as('open'))
    .executeTakeFirstOrThrow();
  return open;
}

async function backupsOf(database: string): Promise<SystemStatus['backups']> {
  const latest = await latestBackup(database);
  return { dir: backupFolder(database), latest: latest && { ...latest, file: basename(latest.file) } };
}

/** Null where there is no such file. */
async function fileSize(path: string): Promise<number | null> {
  const found = await stat(path).catch(() => null);
  return found?.size ?? null;
}
