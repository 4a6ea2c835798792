import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { closeServices, openServices } from './services';
import { readSettings } from './settings';
import { sweep } from './sweep';

const folder = mkdtempSync(join(tmpdir(), 'kestrova-sweep-'));
afterAll(() => rmSync(folder, { recursive: true }));

test('who was erased can’t be read in the files either', async () => {
  const services = await openServices(readSettings({ DATA_DIR: folder }));
  const { db } = services.database;
  const isInFiles = (name: string) =>
    readdirSync(folder).some((file) => readFileSync(join(folder, file)).includes(name));
  const players = ['Zerafina', 'Anna'].map((username, index) => ({
    id: `player ${index}`,
    username,
    usernameKey: username.toLowerCase(),
    country: 'GB',
    createdAt: Date.now(),
  }));
  await db.insertInto('accounts').values(players).execute();
  await sweep(services);
  expect(isInFiles('erafina')).toBe(true);
  await db.updateTable('accounts').set({ deletedAt: 1 }).where('username', '=', 'Zerafina').execute();
  await sweep(services);
  expect(isInFiles('erafina')).toBe(false);
  await closeServices(services);
});

test('what a killed copy left is deleted, but no copy that is being made', async () => {
  const backups = join(folder, 'backups');
  mkdirSync(backups);
  const hoursAgo = (hours: number) => new Date(Date.now() - hours * 60 * 60 * 1000);
  const files = [
    ['cut.db.part', 2],
    ['cut.db.part-journal', 3],
    ['going-on.db.part', 0],
    ['going-on.db.part-journal', 3],
    ['whole.db', 2],
  ] as const;
  for (const [name, hours] of files) {
    writeFileSync(join(backups, name), '');
    utimesSync(join(backups, name), hoursAgo(hours), hoursAgo(hours));
  }
  const services = await openServices(readSettings({ DATA_DIR: folder }));
  await sweep(services);
  await closeServices(services);
  expect(readdirSync(backups)).toEqual(['going-on.db.part', 'going-on.db.part-journal', 'whole.db']);
});
