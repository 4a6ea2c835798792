/**
 * Kysely over the interface of Node's own `node:sqlite`: when Node 20 is left behind, only the import changes.
 *
 * The file answers on the server's only thread. So nothing waits there while another program writes to the file: the
 * statement is tried again a moment later, and who needs no database is answered meanwhile.
 */

import { setTimeout as wait } from 'node:timers/promises';
import { DatabaseSync } from '@photostructure/sqlite';
import {
  CompiledQuery,
  type DatabaseConnection,
  type QueryResult,
  SqliteAdapter,
  SqliteDialect,
  type SqliteDialectConfig,
  SqliteDriver,
  type SqliteStatement,
} from 'kysely';

const keptStatements = 400; // preparing one takes ten times as long as running it
const copiedLongestMs = 60_000; // while nobody has the file open, a copy holds it
const lockedAgainMs = 20;
const lockedLongestMs = 10_000;
const codes = { locked: 5, duplicate: 2067 } as const;

export function sqliteDialect(path: string): SqliteDialect {
  const file = new DatabaseSync(path, { timeout: copiedLongestMs });
  file.exec(
    'pragma journal_mode = wal; pragma synchronous = full; pragma foreign_keys = on; pragma secure_delete = on',
  );
  file.exec('pragma busy_timeout = 0');

  const statements = new Map<string, SqliteStatement>();
  const prepare = (text: string): SqliteStatement => {
    const known = statements.get(text);
    if (known) return known;
    if (statements.size >= keptStatements) statements.clear();
    const prepared = file.prepare(text);
    const statement: SqliteStatement = {
      reader: prepared.columns().length > 0,
      all(values) {
        try {
          return prepared.all(...values);
        } catch (error) {
          throw withCode(error);
        }
      },
      run: (values) => prepared.run(...values),
      iterate: (values) => prepared.iterate(...values),
    };
    statements.set(text, statement);
    return statement;
  };
  const close = () => {
    statements.clear();
    file.exec('pragma wal_checkpoint(truncate)'); // the whole database in its one file
    try {
      file.exec('pragma journal_mode = delete'); // which says so: see `strayLog.ts`
    } catch {
      // Another process has it open, and goes on with the log.
    }
    file.close();
  };
  const database = {
    prepare,
    close,
    get inTransaction() {
      return file.isTransaction;
    },
  };
  return new FileDialect({ database });
}

/** The package forgets the code where rows are returned, which Node's own database doesn't. */
function withCode(error: unknown): unknown {
  if (!(error instanceof Error) || 'errcode' in error) return error;
  if (error.message === 'database is locked') return Object.assign(error, { errcode: codes.locked });
  const isDuplicate = error.message.startsWith('UNIQUE constraint');
  return isDuplicate ? Object.assign(error, { errcode: codes.duplicate }) : error;
}

class FileDialect extends SqliteDialect {
  constructor(private readonly config: SqliteDialectConfig) {
    super(config);
  }

  override createDriver(): SqliteDriver {
    return new PatientDriver(this.config);
  }

  /** A migration that is cut off leaves nothing behind. */
  override createAdapter(): SqliteAdapter {
    return new (class extends SqliteAdapter {
      override get supportsTransactionalDdl(): boolean {
        return true;
      }
    })();
  }
}

class PatientDriver extends SqliteDriver {
  override async acquireConnection(): Promise<DatabaseConnection> {
    return new PatientConnection(await super.acquireConnection());
  }

  /** Takes the file for writing at once: later in a transaction it would be too late to wait. */
  override async beginTransaction(connection: DatabaseConnection): Promise<void> {
    await connection.executeQuery(CompiledQuery.raw('begin immediate'));
  }
}

class PatientConnection implements DatabaseConnection {
  constructor(private readonly connection: DatabaseConnection) {}

  async executeQuery<Row>(query: CompiledQuery): Promise<QueryResult<Row>> {
    const until = performance.now() + lockedLongestMs;
    for (;;) {
      try {
        return await this.connection.executeQuery<Row>(query);
      } catch (error) {
        const isLocked = error instanceof Error && 'errcode' in error && error.errcode === codes.locked;
        if (!isLocked || performance.now() > until) throw error;
        await wait(lockedAgainMs);
      }
    }
  }

  streamQuery<Row>(query: CompiledQuery, chunkSize?: number): AsyncIterableIterator<QueryResult<Row>> {
    return this.connection.streamQuery<Row>(query, chunkSize);
  }
}
