import { sql } from 'kysely';
import { isPostgres, type Queries } from './openDatabase';

/** In bytes. `address` as for `openDatabase`. */
export async function databaseSize(db: Queries, address: string): Promise<number> {
  const size = isPostgres(address)
    ? sql<{ bytes: number }>`select pg_database_size(current_database()) as bytes`
    : sql<{
        bytes: number;
      }>`select page_count * page_size as bytes from pragma_page_count(), pragma_page_size()`;
  const { rows } = await size.execute(db);
  return rows[0].bytes;
}
