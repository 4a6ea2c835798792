import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';

export interface Site {
  address: string;
  log: readonly string[]; // its lines so far
  stop(signal?: NodeJS.Signals): Promise<void>;
}

/** Starts the built game on a free port, with a data folder of its own. `settings` are variables of the server. */
export async function startSite(settings: NodeJS.ProcessEnv = {}): Promise<Site> {
  const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-'));
  const server: ChildProcess = spawn(process.execPath, ['dist/server/main.js'], {
    env: { ...process.env, PORT: '0', HOST: '127.0.0.1', DATA_DIR: dataDir, ...settings },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = new Promise<void>((resolve) => server.once('exit', () => resolve()));
  const log: string[] = [];
  const address = await new Promise<string>((resolve, reject) => {
    if (server.stdout) {
      createInterface(server.stdout).on('line', (line) => {
        log.push(line);
        const found = /http:\/\/\S+/.exec(line);
        if (found) resolve(found[0]);
      });
    }
    void ended.then(() => reject(new Error('The server ended before it was ready.')));
  });
  return {
    address,
    log,
    async stop(signal = 'SIGTERM') {
      server.kill(signal);
      await ended;
      rmSync(dataDir, { recursive: true, force: true });
    },
  };
}
