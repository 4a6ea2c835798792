import { chmodSync, mkdirSync, mkdtempSync, rmSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { onFile } from './onFile';
import { openDatabase } from './openDatabase';

const faults: [what: string, words: string, spoil: (path: string) => void][] = [
  ['cut short', 'is damaged', (path) => truncateSync(path, 50_000)],
  ['something else', 'is damaged', (path) => writeFileSync(path, 'packed'.repeat(1000))],
  ['a folder', 'is a folder', (path) => [rmSync(path), mkdirSync(path)]],
];
const isRoot = process.getuid?.() === 0; // who may read everything
if (!isRoot) faults.push(['somebody else’s', 'Check its owner', (path) => chmodSync(path, 0)]);

test.each(faults)('a restored database that is %s is named, with what to check', async (_, words, spoil) => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-restored-'));
  const path = join(folder, 'kestrova.db');
  const open = () => onFile(path, async () => (await openDatabase(path, console.error)).close());
  await open();
  spoil(path);
  const fault = await open().catch((error) => error.message);
  expect(fault).toContain(path);
  expect(fault).toContain(words);
  rmSync(folder, { recursive: true });
});
