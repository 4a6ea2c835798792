/**
 * Whole copies of the database file, in a folder beside it, made while the game runs and from any process.
 *
 * To copy the file itself isn't enough: what was written last lies beside it until the server ends. A copy that was
 * cut off never has the name of a whole one. Copies hold addresses and password hashes, so only the server's user may
 * read them.
 */

import { mkdir, open, readdir, rename, rm, stat, statfs } from 'node:fs/promises';
import { dirname, join, parse } from 'node:path';
import { backup, DatabaseSync } from '@photostructure/sqlite';
import { requireRights } from './onFile';
import { correctCopy, sayWithoutLog } from './strayLog';

interface Backup {
  file: string; // its path
  bytes: number;
}

export const backupFolder = (database: string): string => join(dirname(database), 'backups');

export async function backUp(database: string): Promise<Backup> {
  const folder = backupFolder(database);
  await mkdir(folder, { recursive: true, mode: 0o700 });
  await requireRights(folder); // root may have made it
  await requireRoom(database, folder);
  await correctOlder(folder);
  const time = new Date().toISOString().replace(/[:.]/g, '-');
  const file = join(folder, `${parse(database).name}-${time}.db`);
  const unfinished = `${file}.part`;
  const handle = await open(unfinished, 'wx', 0o600);
  try {
    await copy(database, unfinished);
    await sayWithoutLog(handle);
    await handle.sync();
    const { size } = await handle.stat();
    await rename(unfinished, file);
    return { file, bytes: size };
  } catch (error) {
    await rm(unfinished, { force: true });
    throw error;
  } finally {
    await handle.close();
  }
}

async function correctOlder(folder: string): Promise<void> {
  const copies = (await readdir(folder)).filter((name) => name.endsWith('.db'));
  for (const name of copies) await correctCopy(join(folder, name)).catch(() => {}); // it may be for reading only
}

const cutAfterMs = 60 * 60 * 1000; // a copy that goes on is written to all the time

/** Deletes what is left of copies that were killed. */
export async function dropCutCopies(database: string): Promise<void> {
  const folder = backupFolder(database);
  const names = await readdir(folder).catch(() => []); // made with the first one
  for (const name of names.filter((name) => name.endsWith('.part'))) {
    const unfinished = join(folder, name);
    const found = await stat(unfinished).catch(() => null); // it may have become whole just now
    if (!found || Date.now() - found.mtimeMs < cutAfterMs) continue;
    await rm(unfinished, { force: true });
    await rm(`${unfinished}-journal`, { force: true }); // SQLite's own
  }
}

/** On a full disk nobody could sign up, play or buy. */
export class DiskFull extends Error {
  constructor() {
    super('The disk has no room for another copy of the database. Delete old ones, or make room.');
  }
}

/** For the copy, and for as much again that is written by and by. */
async function requireRoom(database: string, folder: string): Promise<void> {
  const { size } = await stat(database);
  const { bavail, bsize } = await statfs(folder);
  if (bavail * bsize < 2 * size) throw new DiskFull();
}

/** Null: there is none yet. */
export async function latestBackup(database: string): Promise<(Backup & { at: number }) | null> {
  const folder = backupFolder(database);
  const names = await readdir(folder).catch(() => []); // made with the first one
  const latest = names
    .filter((name) => name.startsWith(`${parse(database).name}-`) && name.endsWith('.db'))
    .toSorted()
    .at(-1);
  if (!latest) return null;
  const file = join(folder, latest);
  const { size, mtimeMs } = await stat(file);
  return { file, bytes: size, at: Math.round(mtimeMs) };
}

/** On a connection of its own, so that nobody waits for it, and in one transaction, so that no write makes it start anew. */
async function copy(from: string, to: string): Promise<void> {
  const source = new DatabaseSync(from, { readOnly: true, timeout: 5000 });
  try {
    source.exec('begin; select count(*) from sqlite_schema');
    await backup(source, to);
  } finally {
    source.close();
  }
}
