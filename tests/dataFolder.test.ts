import { execFile } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it, onTestFinished } from 'vitest';
import { startSite } from './site';

function newFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-one-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}

it('a second server on a folder is refused, as is a move, a copy is not, and a killed server leaves no lock', async () => {
  const dataDir = newFolder();
  const run = (settings: NodeJS.ProcessEnv, ...command: string[]) => {
    const env = { ...process.env, DATA_DIR: dataDir, PORT: '0', ...settings };
    return promisify(execFile)(process.execPath, ['dist/server/main.js', ...command], { env });
  };
  const killed = await startSite({ DATA_DIR: dataDir });
  const refused = [run({}), run({ DATABASE_URL: 'postgres://localhost:9' }, 'move')];
  await Promise.all(refused.map((it) => expect(it).rejects.toThrow(`A server runs on ${dataDir}`)));
  expect((await run({}, 'backup')).stdout).toContain('holds all players');
  await killed.stop('SIGKILL');
  const next = await startSite({ DATA_DIR: dataDir });
  await next.stop();
});

it('a server says so where no players are: their disk may be missing', async () => {
  const dataDir = newFolder();
  const player = { username: 'Anna', password: 'correct horse', country: 'GB' };
  for (const isEmpty of [true, false]) {
    const { address, log, stop } = await startSite({ DATA_DIR: dataDir });
    const headers = { 'content-type': 'application/json' };
    await fetch(`${address}/api/auth/register`, { method: 'POST', headers, body: JSON.stringify(player) });
    await stop();
    expect(log.join().includes(`no players in ${dataDir} yet`)).toBe(isEmpty);
  }
});
