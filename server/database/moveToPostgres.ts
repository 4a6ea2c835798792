/**
 * Takes a whole game from its file into an empty PostgreSQL database.
 *
 * All of it arrives in one transaction, so that a cut leaves that database as it was. What there is to take, the file
 * itself says: no list has to be kept.
 */

import { sql } from 'kysely';
import { fillPostgres, hasPlayers, type Queries, readUnchanged } from './openDatabase';
import type { Tables } from './tables';

type Table = keyof Tables;

const rowsAtOnce = 1000;
const tellAgainMs = 5000;

/** Gives how many rows each table has. `tell` hears how far it is, if it lasts. */
export function moveToPostgres(
  file: string,
  database: Queries,
  tell: (line: string) => void,
): Promise<ReadonlyMap<Table, number>> {
  return readUnchanged(file, async (from) => {
    const counts = await countRows(from);
    if (!counts.get('accounts')) throw new Error(`${file} has no players. Name its folder with DATA_DIR.`);
    const all = Array.from(counts.values()).reduce((sum, count) => sum + count);
    await fillPostgres(database, async (to) => {
      await makeRoom(to, [...counts.keys()]);
      let [moved, toldAt] = [0, performance.now()];
      for (const table of counts.keys()) {
        const target = sql.table(table);
        for await (const rows of readRows(from, table)) {
          await sql`insert into ${target}
            select * from json_populate_recordset(null::${target}, ${JSON.stringify(rows)})`.execute(to);
          moved += rows.length;
          if (performance.now() - toldAt < tellAgainMs) continue;
          toldAt = performance.now();
          tell(`${moved.toLocaleString('en')} of ${all.toLocaleString('en')} rows are there.`);
        }
      }
      await goOnNumbering(from, to);
    });
    return counts;
  });
}

/** Of all tables, those first that others name. */
async function countRows(file: Queries): Promise<Map<Table, number>> {
  const { rows } = await sql<{ name: Table }>`
    with recursive needed(name, depth) as (
      select name, 0 from sqlite_schema
      where type = 'table' and name not like 'sqlite_%' and name not like 'kysely_%'
      union all
      select key."table", depth + 1 from needed join pragma_foreign_key_list(needed.name) key
    )
    select name from needed group by name order by max(depth) desc`.execute(file);
  const counts = new Map<Table, number>();
  for (const { name } of rows) {
    const { count } = await file
      .selectFrom(name)
      .select((row) => row.fn.countAll<number>().as('count'))
      .executeTakeFirstOrThrow();
    counts.set(name, count);
  }
  return counts;
}

async function* readRows(file: Queries, table: Table): AsyncGenerator<readonly object[]> {
  let rows: object[] = [];
  for await (const row of file.selectFrom(table).selectAll().stream()) {
    rows.push(row);
    if (rows.length < rowsAtOnce) continue;
    yield rows;
    rows = [];
  }
  if (rows.length > 0) yield rows;
}

/** A server that was started there has left its first settings, and what guests did. */
async function makeRoom(database: Queries, tables: readonly Table[]): Promise<void> {
  await sql`lock table accounts in exclusive mode`.execute(database); // nobody signs up now
  if (await hasPlayers(database)) {
    throw new Error('The database that DATABASE_URL names has players already. Name an empty one.');
  }
  await sql`truncate ${sql.join(tables.map((table) => sql.table(table)))} restart identity`.execute(database);
}

/** No number is given twice, not even that of a row that was deleted. */
async function goOnNumbering(file: Queries, database: Queries): Promise<void> {
  const { rows } = await sql<{ name: string; seq: number }>`select name, seq from sqlite_sequence`.execute(
    file,
  );
  for (const { name, seq } of rows) {
    await sql`select setval(pg_get_serial_sequence(${`"${name}"`}, 'id'), ${seq + 1}, false)`.execute(
      database,
    );
  }
}
