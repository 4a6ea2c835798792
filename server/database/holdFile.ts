/**
 * One server for each database file: a second one would take over the matches that run on the first.
 *
 * The lock is a transaction on an empty file beside it. The system ends it with the process, however that ends, so a
 * killed server is in nobody's way. Commands don't ask for it, and work while a server runs.
 */

import { DatabaseSync } from '@photostructure/sqlite';

const endingMs = 5000; // a server that was told to end may still be at it when the next one starts

/** Until this process ends. */
export function holdFile(database: string): void {
  const lock = new DatabaseSync(`${database}.lock`, { timeout: endingMs });
  try {
    lock.exec('pragma journal_mode = memory; begin exclusive');
  } catch (error) {
    if (!(error instanceof Error) || error.message !== 'database is locked') throw error;
    throw new Error(
      `A server runs on ${database} already. End that one first, or name another folder with DATA_DIR.`,
    );
  }
  process.once('exit', () => lock.close()); // who is known to nobody is closed at the next tidying of the memory
}
