import { execFile } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it } from 'vitest';
import { startSite } from './site';

it('a second server on a folder is refused, a command is not, and a killed server leaves no lock', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-one-'));
  const env = { ...process.env, DATA_DIR: dataDir, PORT: '0' };
  const run = (...command: string[]) =>
    promisify(execFile)(process.execPath, ['dist/server/main.js', ...command], { env });
  const killed = await startSite({ DATA_DIR: dataDir });
  await expect(run()).rejects.toThrow(`Another server runs on ${dataDir}`);
  expect((await run('backup')).stdout).toContain('holds all players');
  await killed.stop('SIGKILL');
  const next = await startSite({ DATA_DIR: dataDir });
  await next.stop();
  rmSync(dataDir, { recursive: true });
});
