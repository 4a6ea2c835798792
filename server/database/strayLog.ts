/**
 * What was written last lies in a log beside the database's file, until the server ends. SQLite adds to the file whatever
 * log it finds there, even that of another one: a copy put back after a crash would be damaged, or undone. Beside no file
 * it deletes the log.
 *
 * A file says itself whether it has a log, before there is anything in it. Copies say that they have none, as does the
 * file of a server that has ended. So a log beside them is a stray one.
 */

import { existsSync } from 'node:fs';
import { type FileHandle, open, stat } from 'node:fs/promises';

const place = 18; // in the file: how it is written, and then how it is read
const [withoutLog, withLog] = [1, 2];

/** For a copy that nobody has opened. */
export async function sayWithoutLog(copy: FileHandle): Promise<void> {
  await copy.write(Uint8Array.of(withoutLog, withoutLog), 0, 2, place);
}

/** Copies that older releases made say that they have one. They keep their time, by which operators delete them. */
export async function correctCopy(path: string): Promise<void> {
  if (existsSync(`${path}-wal`) || !(await saysWithLog(path))) return; // somebody looks into it, or it is correct
  const copy = await open(path, 'r+');
  try {
    const { atime, mtime } = await copy.stat();
    await sayWithoutLog(copy);
    await copy.utimes(atime, mtime);
  } finally {
    await copy.close();
  }
}

/** Before this process opens the database: closing the file here would end its locks on it. */
export async function refuseStrayLog(path: string): Promise<void> {
  if (!(await hasLog(path)) || (await saysWithLog(path))) return;
  if (!(await hasLog(path))) return; // a server has just ended
  throw new Error(
    `${path}-wal belongs to another database than ${path}, and would damage it. Move it to where that one is now, and try again.`,
  );
}

async function hasLog(path: string): Promise<boolean> {
  const log = await stat(`${path}-wal`).catch(() => null);
  return log !== null && log.size > 0;
}

async function saysWithLog(path: string): Promise<boolean> {
  const file = await open(path).catch(() => null); // it was moved away without its log
  if (!file) return false;
  const { buffer } = await file.read(Buffer.alloc(1), 0, 1, place);
  await file.close();
  return buffer[0] === withLog;
}
