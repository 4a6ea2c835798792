import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startCluster } from '../../server/database/testCluster';
import { findPostgres } from '../../tests/findPostgres.mjs';

export interface Place {
  name: string; // of the database
  dataDir: string;
  database: string; // its address
}

/** On a file, and on PostgreSQL where it is installed. Nothing of either stays. */
export async function onEachDatabase<T>(work: (place: Place) => Promise<T>): Promise<T[]> {
  const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-'));
  const programs = findPostgres();
  const cluster = programs ? await startCluster(programs) : null;
  try {
    const results = [await work({ name: 'file', dataDir, database: join(dataDir, 'kestrova.db') })];
    if (cluster) {
      results.push(await work({ name: 'PostgreSQL', dataDir, database: cluster.address('postgres') }));
    }
    return results;
  } finally {
    await cluster?.stop();
    rmSync(dataDir, { recursive: true });
  }
}
