import {
  chmodSync,
  copyFileSync,
  mkdirSync,
  mkdtempSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';
import { backUp } from './backup';
import { movedMark, onFile } from './onFile';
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

test('after a crash the game goes on, and the log that it left is added to no other file', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-crashed-'));
  const path = join(folder, 'kestrova.db');
  const [used, ended, log] = [join(folder, 'used.db'), join(folder, 'ended.db'), join(folder, 'used.db-wal')];
  const open = () => onFile(path, () => openDatabase(path, console.error));
  await (await open()).close();
  copyFileSync(path, ended);
  const running = await open();
  const { file: copy } = await backUp(path);
  const older = join(dirname(copy), 'older.db'); // as other releases made them: it says that it has a log
  copyFileSync(path, older);
  await backUp(path);
  const player = { id: 'anna', username: 'Anna', usernameKey: 'anna', country: 'GB', createdAt: 0 };
  await running.db.insertInto('accounts').values(player).execute();
  copyFileSync(path, used);
  copyFileSync(`${path}-wal`, log);
  await running.close();

  copyFileSync(log, `${path}-wal`);
  for (const other of [copy, older, ended, null]) {
    if (other) copyFileSync(other, path);
    else rmSync(path);
    await expect(open(), other ?? 'no file').rejects.toThrow(`${path}-wal belongs to another database`);
  }
  copyFileSync(used, path);
  const found = await open();
  expect(await found.db.selectFrom('accounts').select('id').execute()).toEqual([{ id: 'anna' }]);
  await found.close();
  rmSync(folder, { recursive: true });
});

test('a game that has moved into PostgreSQL goes on from its file only when somebody says so', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-moved-'));
  const path = join(folder, 'kestrova.db');
  writeFileSync(movedMark(path), '');
  const open = () => onFile(path, async () => 'open');
  await expect(open()).rejects.toThrow(/name that database with DATABASE_URL.* delete .*kestrova\.db\.moved/);
  rmSync(movedMark(path));
  expect(await open()).toBe('open');
  rmSync(folder, { recursive: true });
});
