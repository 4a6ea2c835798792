import { existsSync } from 'node:fs';
import { nameOwner } from './admin/nameOwner';
import { backUp } from './database/backup';
import { isPostgres, openDatabase } from './database/openDatabase';
import type { ServerSettings } from './settings';
import { realWorld } from './World';

type Command = (settings: ServerSettings, argument?: string) => Promise<string>;

/** What operators do on the machine itself, while the game runs or not. Each gives a line that tells what was done. */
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
    'owner',
    async ({ database }, username) => {
      if (!username) throw new Error('Say who: owner NAME.');
      requirePlayers(database);
      const opened = await openDatabase(database, console.error);
      try {
        const isNamed = await nameOwner({ database: opened, world: realWorld }, username);
        if (!isNamed) throw new Error(`No player is called "${username}". Sign up in the game first.`);
        return `${username} owns the game now.`;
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
