/** Kysely over the interface of Node's own `node:sqlite`: when Node 20 is left behind, only the import changes. */

import { DatabaseSync } from '@photostructure/sqlite';
import { SqliteAdapter, SqliteDialect, type SqliteStatement } from 'kysely';

const keptStatements = 400; // preparing one takes ten times as long as running it

export function sqliteDialect(path: string): SqliteDialect {
  const file = new DatabaseSync(path, { timeout: 5000 });
  file.exec('pragma journal_mode = wal; pragma synchronous = full; pragma foreign_keys = on');

  const statements = new Map<string, SqliteStatement>();
  const prepare = (text: string): SqliteStatement => {
    const known = statements.get(text);
    if (known) return known;
    if (statements.size >= keptStatements) statements.clear();
    const prepared = file.prepare(text);
    const statement: SqliteStatement = {
      reader: prepared.columns().length > 0,
      all: (values) => prepared.all(...values),
      run: (values) => prepared.run(...values),
      iterate: (values) => prepared.iterate(...values),
    };
    statements.set(text, statement);
    return statement;
  };
  const close = () => {
    statements.clear();
    file.exec('pragma wal_checkpoint(truncate)'); // the whole database in its one file
    file.close();
  };
  return new TransactionalDialect({ database: { prepare, close } });
}

/** A migration that is cut off leaves nothing behind. */
class TransactionalDialect extends SqliteDialect {
  override createAdapter(): SqliteAdapter {
    return new (class extends SqliteAdapter {
      override get supportsTransactionalDdl(): boolean {
        return true;
      }
    })();
  }
}
