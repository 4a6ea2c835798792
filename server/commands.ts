import { existsSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { nameOwner } from './admin/nameOwner';
import { isFollowed } from './config/Published';
import { backUp } from './database/backup';
import { holdFile } from './database/holdFile';
import { moveToPostgres } from './database/moveToPostgres';
import { movedMark, onFile } from './database/onFile';
import { isPostgres, openDatabase, reachPostgres } from './database/openDatabase';
import { openNamed } from './database/openNamed';
import type { ServerSettings } from './settings';
import { realWorld } from './World';

type Command = (settings: ServerSettings, argument?: string) => Promise<string>;

/**
 * What operators do on the machine itself, while the game runs or not; only `move` needs it ended. Each gives a line
 * that tells what was done.
 */
export const commands: ReadonlyMap<string, Command> = new Map<string, Command>([
  [
    'backup',
    async ({ database }) => {
      if (isPostgres(database)) throw new Error('PostgreSQL is copied with its own tool, pg_dump.');
      requirePlayers(database);
      const { file, bytes } = await backUp(database);
      return `${file} holds all players (${(bytes / 1e6).toFixed(1)} MB).`;
    },
  ],
  [
    'move',
    async ({ database, ownFile }) => {
      if (!isPostgres(database)) {
        throw new Error(
          'Name an empty PostgreSQL database with DATABASE_URL: postgres://name:password@host/database.',
        );
      }
      return onFile(ownFile, async () => {
        if (!existsSync(ownFile)) throw new Error(`There is no ${ownFile}. Name its folder with DATA_DIR.`);
        holdFile(ownFile);
        const named = await reachPostgres(database, () => {}, 0); // who waits for it hears of errors
        try {
          if (await openNamed(() => isFollowed(named))) {
            throw new Error('A server runs on the database that DATABASE_URL names. End that one first.');
          }
          const rows = await moveToPostgres(ownFile, named, console.info);
          await writeFile(movedMark(ownFile), '');
          const of = (table: 'accounts' | 'matches') => rows.get(table)?.toLocaleString('en');
          return `${of('accounts')} players, ${of('matches')} matches and all else of ${ownFile} are in PostgreSQL now: leave DATABASE_URL set. The file stays as it was.`;
        } finally {
          await named.destroy();
        }
      });
    },
  ],
  [
    'owner',
    async ({ database }, username) => {
      if (!username) throw new Error('Say who: owner NAME.');
      requirePlayers(database);
      const opened = await openDatabase(database, console.error);
      try {
        const others = await nameOwner({ database: opened, world: realWorld }, username);
        if (!others) throw new Error(`No player is called "${username}". Sign up in the game first.`);
        const also = `Superadmins are also: ${others.join(', ')}. Remove who shouldn't be one in the console, under Team.`;
        return `${username} owns the game now.${others.length > 0 ? ` ${also}` : ''}`;
      } finally {
        await opened.close();
      }
    },
  ],
]);

function requirePlayers(database: string): void {
  if (isPostgres(database) || existsSync(database)) return;
  throw new Error(
    `There is no ${database}. Name its folder with DATA_DIR, or its address with DATABASE_URL.`,
  );
}
