/** A PostgreSQL server of the tests' own: made in a second, gone when they end. */

import { execFile } from 'node:child_process';
import { chownSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';

const run = promisify(execFile);

export interface TestCluster {
  address(database: string): string;
  stop(): Promise<void>;
}

/** `programs` is the folder that holds PostgreSQL's. */
export async function startCluster(programs: string): Promise<TestCluster> {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-pg-'));
  const data = join(folder, 'data');
  // PostgreSQL refuses to run as root: there it runs as nobody.
  const user = process.getuid?.() === 0 ? { uid: 65_534, gid: 65_534 } : {};
  if (user.uid) chownSync(folder, user.uid, user.gid);
  const call = (program: string, ...options: string[]) =>
    run(join(programs, program), options, { ...user, cwd: folder });

  await call('initdb', '-D', data, '-U', 'tests', '-A', 'trust', '-E', 'UTF8', '--locale=C', '--no-sync');
  const settings = `-c listen_addresses= -c unix_socket_directories=${folder} -c fsync=off`;
  await call('pg_ctl', '-D', data, '-w', '-l', join(folder, 'log'), '-o', settings, 'start');
  return {
    address: (database) => `postgres://tests@localhost/${database}?host=${encodeURIComponent(folder)}`,
    async stop() {
      await call('pg_ctl', '-D', data, '-w', '-m', 'immediate', 'stop');
      rmSync(folder, { recursive: true, force: true });
    },
  };
}
