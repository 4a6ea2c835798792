/**
 * Tells an operator what is wrong with the database's file, and what to check. Mostly that is after a restore: then
 * players are better off with a server that doesn't start than with an empty game from another folder.
 */

import { existsSync } from 'node:fs';
import { access, constants, stat } from 'node:fs/promises';
import { dirname } from 'node:path';
import { refuseStrayLog } from './strayLog';

/** By what SQLite says. */
const faults: readonly (readonly [said: RegExp, toCheck: string])[] = [
  [
    /disk image is malformed|file is not a database/,
    'is damaged, or is no database. Check that it was copied whole, and that no "-wal" of an older one lies beside it. Else restore another copy.',
  ],
  [/disk is full|disk I\/O error/, "can't be written. Check that its disk has room, and is sound."],
];

/** Lies beside the file once its game has moved: nothing goes on from there by mistake. */
export const movedMark = (path: string): string => `${path}.moved`;

/** Does what needs the file. There may be none yet. */
export async function onFile<T>(path: string, work: () => Promise<T>): Promise<T> {
  for (const used of [dirname(path), path, `${path}-wal`, `${path}-shm`, `${path}.lock`])
    await requireRights(used);
  const found = await stat(path).catch(() => null);
  if (found?.isDirectory()) throw new Error(`${path} is a folder. Put the database itself there.`);
  if (existsSync(movedMark(path))) {
    throw new Error(
      `The game has moved into PostgreSQL: name that database with DATABASE_URL. To go on from ${path}, as it was then, delete ${movedMark(path)}.`,
    );
  }
  await refuseStrayLog(path);
  try {
    return await work();
  } catch (error) {
    const fault = faults.find(([said]) => error instanceof Error && said.test(error.message));
    throw fault ? new Error(`${path} ${fault[1]}`) : error;
  }
}

export async function requireRights(path: string): Promise<void> {
  try {
    await access(path, constants.R_OK | constants.W_OK);
  } catch (error) {
    const code = error instanceof Error && 'code' in error ? error.code : null;
    if (code === 'ENOENT' || code === 'ENOTDIR') return;
    throw new Error(
      `${path} can't be read and written by this user (${code}). Check its owner and its rights.`,
    );
  }
}
