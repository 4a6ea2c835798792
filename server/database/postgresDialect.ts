import { Socket } from 'node:net';
import { PostgresDialect } from 'kysely';

/**
 * A line that goes dead without a word, as when a database host fails over, would be waited for until the system
 * notices: for hours. So a connection that says nothing for `silentMs` is cut, and the pool opens another. 0 waits for
 * ever, for work that takes long.
 */
export async function postgresDialect(
  address: string,
  report: (error: Error) => void,
  silentMs: number,
): Promise<PostgresDialect> {
  const { Pool, types } = await import('pg'); // most servers never need it
  const wholeNumber = types.builtins.INT8;
  const anyNumber = types.builtins.NUMERIC; // sums of whole numbers
  const pool = new Pool({
    connectionString: address,
    max: 10,
    connectionTimeoutMillis: 10_000,
    idleTimeoutMillis: silentMs / 2, // who is idle is silent, too
    stream: () => {
      const socket = new Socket();
      return socket.setTimeout(silentMs, () => socket.destroy(new Error('It fell silent.')));
    },
    // The other end may not know that the line is dead, and would keep the accounts held that were held then.
    onConnect: (connection) => connection.query(`set idle_in_transaction_session_timeout = ${silentMs}`),
    types: {
      getTypeParser: (oid: number) =>
        oid === wholeNumber || oid === anyNumber ? Number : types.getTypeParser(oid),
    },
  });
  // An unheard error of a connection ends the process; the pool replaces the connection.
  pool.on('error', report);
  pool.on('connect', (connection) => connection.on('error', report));
  return new PostgresDialect({ pool });
}
