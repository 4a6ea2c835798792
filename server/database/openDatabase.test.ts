import { createHash } from 'node:crypto';
import { mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { DatabaseSync } from '@photostructure/sqlite';
import { Kysely, type Migration, Migrator, sql } from 'kysely';
import { afterAll, describe, expect, onTestFinished, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { backUp } from './backup';
import { additions, migrationsFor } from './migrations';
import { moveToPostgres } from './moveToPostgres';
import {
  holdAccounts,
  isDuplicate,
  isPostgres,
  NewerDatabase,
  openDatabase,
  type Queries,
} from './openDatabase';
import { postgresDialect } from './postgresDialect';
import { sqliteDialect } from './sqliteDialect';

onBothDatabases((startServer) => {
  test('what two players win from each other at the same time is all counted', async () => {
    const server = await startServer();
    const { database } = server.services;
    const [anna, bela] = [await server.signUp('Anna'), await server.signUp('Bela')];
    const play = (winner: string, loser: string) =>
      database.transaction(async (tx) => {
        const [won, lost] = await holdAccounts(tx, winner, loser);
        expect([won.id, lost.id]).toEqual([winner, loser]);
        await tx
          .updateTable('accounts')
          .set({ wins: won.wins + 1 })
          .where('id', '=', winner)
          .execute();
        await tx
          .updateTable('accounts')
          .set({ losses: lost.losses + 1 })
          .where('id', '=', loser)
          .execute();
      });
    await Promise.all(
      Array.from({ length: 40 }, (_, round) => (round % 2 ? play(anna.id, bela.id) : play(bela.id, anna.id))),
    );
    const counts = await database.db.selectFrom('accounts').select(['wins', 'losses']).execute();
    expect(counts).toEqual([
      { wins: 20, losses: 20 },
      { wins: 20, losses: 20 },
    ]);
  });

  test('a transaction that fails leaves nothing', async () => {
    const server = await startServer();
    const { database } = server.services;
    const anna = await server.signUp('Anna');
    const failing = database.transaction(async (tx) => {
      await tx.updateTable('accounts').set({ xp: 100 }).where('id', '=', anna.id).execute();
      throw new Error('half way');
    });
    await expect(failing).rejects.toThrow('half way');
    expect(await database.db.selectFrom('accounts').select('xp').execute()).toEqual([{ xp: 0 }]);
  });

  test('a purchase or a result that fails at its last step leaves nothing', async () => {
    const server = await startServer();
    const { db } = server.services.database;
    const win = { mode: 'quick', difficulty: 'pro', won: true, scoreFor: 11, scoreAgainst: 3, durationS: 60 };
    const play = async ({ token }: { token: string }) => [
      (await server.call('POST', '/api/store/buy', { lookId: 'paddle-mint' }, token)).status,
      (await server.call('POST', '/api/me/results', win, token)).status,
    ];
    const [anna, bela] = [await server.signUp('Anna'), await server.signUp('Bela')];
    expect(await play(anna)).toEqual([200, 200]);
    await sql`create unique index "oneOwner" on "ownedLooks" ("lookId")`.execute(db);
    await sql`create unique index "oneMatch" on matches (mode)`.execute(db);
    expect(await play(bela)).toEqual([500, 500]);
    const { user } = (await server.call('GET', '/api/me', undefined, bela.token)).body;
    const { bolts } = (await server.call('GET', '/api/store', undefined, bela.token)).body;
    expect([user.xp, bolts]).toEqual([0, 100]);
  });

  test('names that older releases wrote beside no id are gone', async () => {
    const server = await startServer();
    const { db } = server.services.database;
    const entries: [action: string, before: object | null, after: object | null][] = [
      ['room.close', { players: ['Pia', 'Guest'] }, null],
      ['room.close', null, null],
      ['room.disconnect', { player: 'Pia', room: 'ABCD' }, null],
      ['user.csv', null, { filter: { q: 'pia@', role: 'player' }, rows: 3 }],
      ['user.rename', { username: 'Pia' }, { username: 'Piotr' }],
    ];
    const written = (members: object | null) => members && JSON.stringify(members);
    const rows = entries.map(([action, before, after]) => ({
      ...{ action, before: written(before), after: written(after) },
      ...{ targetType: 'x', targetId: null, adminId: null, reason: null, createdAt: 0 },
    }));
    await db.insertInto('audit').values(rows).execute();
    await migrationsFor('file')['003 forgotten names'].up(db);
    const kept = await db.selectFrom('audit').orderBy('id').select(['before', 'after']).execute();
    expect(kept.map(({ before, after }) => before ?? after)).toEqual([
      '{}',
      null,
      '{"room":"ABCD"}',
      '{"filter":{"role":"player"},"rows":3}',
      '{"username":"Pia"}',
    ]);
  });

  test('older releases go on with a database that this one has opened, and this one after them', async () => {
    const { settings } = (await startServer()).services;
    const address = isPostgres(settings.database) ? settings.database : join(newFolder(), 'kestrova.db');
    const open = async () => (await openDatabase(address, console.error)).close();
    const steps = migrationsFor(isPostgres(address) ? 'postgres' : 'file');
    const addIndex: Migration = {
      up: (db) =>
        db.schema.createIndex('accountsBypendingEmailemail').on('accounts').column('email').execute(),
    };
    const releases: [name: string, steps: Record<string, Migration>][] = [
      ['0.2.2', steps],
      ['0.3.0', { ...steps, '004 waiting addresses': addIndex }],
      ['0.2.2', steps],
    ];
    for (const [release, known] of releases) {
      await open();
      const dialect = isPostgres(address)
        ? await postgresDialect(address, console.error, 0)
        : sqliteDialect(address);
      const db = new Kysely<unknown>({ dialect });
      const migrator = new Migrator({ db, provider: { getMigrations: async () => known } });
      expect((await migrator.migrateToLatest()).error, release).toBeUndefined();
      await db.destroy();
    }
    await Promise.all(isPostgres(address) ? [open(), open(), open()] : [open()]);
  });

  test('a restart of the database ends no process', async () => {
    const server = await startServer();
    const { database, settings } = server.services;
    if (!settings.database.startsWith('postgres')) return; // the file has no connections to lose
    await Promise.all(Array.from({ length: 4 }, () => sql`select pg_sleep(0.05)`.execute(database.db)));
    await sql`select pg_terminate_backend(pid) from pg_stat_activity
      where datname = current_database() and pid <> pg_backend_pid()`.execute(database.db);
    expect((await server.signUp('Anna')).user.username).toBe('Anna');
  });

  test('a game moves to PostgreSQL whole or not at all: each table, and numbers that go on', async () => {
    const { database, settings } = (await startServer()).services;
    if (!isPostgres(settings.database)) return;
    const file = await fullFile();
    const move = () => moveToPostgres(file.path, database.db, () => {});
    const tables = () => database.db.introspection.getTables({ withInternalKyselyTables: true });

    await sql`drop schema public cascade`.execute(database.db);
    await sql`create schema public`.execute(database.db);
    file.exec(`update "dayFigures" set day = 3000000000`); // too large for PostgreSQL
    await expect(move()).rejects.toThrow();
    expect(await tables()).toEqual([]);

    file.exec(`update "dayFigures" set day = 7`);
    await move();
    for (const { name, columns } of await tables()) {
      if (name.startsWith('kysely_')) continue;
      const { rows } = await sql`select * from ${sql.table(name)}`.execute(database.db);
      expect(rows, name).toEqual(file.read(name));
      if (!columns.some((column) => column.isAutoIncrementing)) continue;
      const next = sql<{ id: number }>`select nextval(pg_get_serial_sequence(${`"${name}"`}, 'id')) as id`;
      expect((await next.execute(database.db)).rows, name).toEqual([{ id: 10 }]);
    }
    await expect(move()).rejects.toThrow('has players already');
  });

  test('the file of an older release moves as this one would have it, and stays as it was', async () => {
    const { database, settings } = (await startServer()).services;
    if (!isPostgres(settings.database)) return;
    const file = await fullFile('002 operators');
    file.exec(`update audit set action = 'room.disconnect', before = '{"player":"Pia"}'`);
    const before = [file.read('audit'), file.read('kysely_migration')];
    await moveToPostgres(file.path, database.db, () => {});
    expect(await database.db.selectFrom('audit').select('before').execute()).toEqual([{ before: '{}' }]);
    expect([file.read('audit'), file.read('kysely_migration')]).toEqual(before);
  });
});

function newFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-database-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}

/** A row in each table. All name each other by the same word, and are number 7 of 9. `step` is the release's last one. */
async function fullFile(step?: string) {
  const path = join(newFolder(), 'kestrova.db');
  const db = new Kysely<unknown>({ dialect: sqliteDialect(path) });
  const steps = migrationsFor('file');
  const migrator = new Migrator({ db, provider: { getMigrations: async () => steps } });
  await migrator.migrateTo(step ?? Object.keys(steps).toSorted().at(-1) ?? '');
  const tables = await db.introspection.getTables();
  await db.destroy();
  const file = new DatabaseSync(path);
  file.exec('pragma foreign_keys = off');
  const values: Record<string, string | number> = { TEXT: `"Zoë's 🏓"`, INTEGER: 7, bigint: 2 ** 45 };
  for (const { name, columns } of tables) {
    const row = columns.map(({ dataType }) => values[dataType]);
    file.prepare(`insert into "${name}" values (${row.map(() => '?')})`).run(...row);
  }
  file.exec('update sqlite_sequence set seq = 9');
  return {
    path,
    exec: (text: string) => file.exec(text),
    read: (table: string) =>
      file
        .prepare(`select * from "${table}"`)
        .all()
        .map((row) => ({ ...row })),
  };
}

test('the steps that were released stay as they are', async () => {
  const db = new Kysely<unknown>({ dialect: sqliteDialect(':memory:') });
  const steps = migrationsFor('file');
  for (const released of ['001 players', '002 operators', '003 forgotten names'])
    await steps[released].up(db);
  await additions['001 waiting addresses'].up(db);
  const { rows } = await sql`
    select made.type, made.name, made.tbl_name, info.* from sqlite_schema made
    left join pragma_table_info(made.name) info order by made.name, info.cid`.execute(db);
  const made = createHash('sha256').update(JSON.stringify(rows)).digest('hex');
  expect(made, 'Add a new step instead.').toBe(
    'ba644e153db6d1aca96789791437d11ad4c9a879b245f0318fb86c8201f7ce53',
  );
  await db.destroy();
});

describe('the file', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-file-'));
  afterAll(() => rmSync(folder, { recursive: true }));
  const path = join(folder, 'kestrova.db');
  const open = () => openDatabase(path, console.error);
  const signUp = (db: Queries, id: string) =>
    db
      .insertInto('accounts')
      .values({ id, username: id, usernameKey: id, country: 'GB', createdAt: 0 })
      .returning('id')
      .execute();

  test('while another program writes to it, only who needs it waits', async () => {
    const { db, transaction, close } = await open();
    const tool = new DatabaseSync(path);
    tool.exec('begin immediate');
    const written = Promise.all([signUp(db, 'anna'), transaction((tx) => signUp(tx, 'bela'))]);
    const begun = performance.now();
    await wait(200);
    expect(performance.now() - begun).toBeLessThan(1000); // others were answered
    tool.exec('commit');
    tool.close();
    expect(await written).toEqual([[{ id: 'anna' }], [{ id: 'bela' }]]);
    expect(isDuplicate(await signUp(db, 'anna').catch((error) => error))).toBe(true);
    await close();
  });

  test('a copy is whole while players write', async () => {
    const { db, close } = await open();
    let players = 2;
    const busy = (async () => {
      for (; players < 200; players += 1) await signUp(db, `player ${players}`);
    })();
    const copies = [await backUp(path), await backUp(path)];
    await busy;
    copies.push(await backUp(path));
    await close();
    const counts = copies.map(({ file, bytes }) => {
      expect([statSync(file).size, statSync(file).mode & 0o777]).toEqual([bytes, 0o600]);
      const copy = new DatabaseSync(file);
      expect(copy.prepare('pragma integrity_check').get()).toEqual({ integrity_check: 'ok' });
      return Number(copy.prepare('select count(*) as n from accounts').get()?.n);
    });
    expect(counts[0]).toBeGreaterThanOrEqual(2);
    expect(counts[2]).toBe(200);
  });

  test('a newer release copies it before it changes anything, an older one leaves it alone', async () => {
    const copies = () => readdirSync(join(folder, 'backups')).filter((name) => name.endsWith('.db')).length;
    const before = copies();
    const file = new DatabaseSync(path);
    file.exec('delete from kysely_addition; drop index "accountsBywaiting"');
    for (const _ of ['updated', 'started again']) await (await open()).close();
    expect(copies()).toBe(before + 1);
    file.exec(`delete from kysely_migration where name > '002'`);
    await expect(open()).rejects.toThrow(); // the step finds its work done
    expect(copies()).toBe(before + 2);
    file.exec(`insert into kysely_migration values ('002 operators', '2026'), ('999 later', '2027')`);
    await expect(open()).rejects.toThrow(NewerDatabase);
    file.close();
  });
});
