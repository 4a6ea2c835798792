import { existsSync } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { commands } from './commands';
import { createServer } from './createServer';
import { holdFile } from './database/holdFile';
import { movedMark, onFile } from './database/onFile';
import { hasPlayers } from './database/openDatabase';
import { openNamed } from './database/openNamed';
import { homeUrl } from './homeUrl';
import { openServices, type Services } from './services';
import { localAddress, readSettings, type ServerSettings } from './settings';
import { closedRelays } from './signalling/iceServers';

/** One line instead of a stack for what an operator can mend. */
const listenFaults: Readonly<Record<string, string>> = {
  EADDRINUSE: 'is taken by another program. Choose another with PORT.',
  EACCES: 'may not be opened by this user. Choose one above 1023 with PORT.',
  EADDRNOTAVAIL: 'is not an address of this machine. Check HOST.',
  ENOTFOUND: 'is not a known host. Check HOST.',
};

/** Serves the game, unless a command follows the program's name. */
async function main([name, argument]: readonly string[]): Promise<void> {
  process.umask(0o077); // what players entrust to the game is for its own user, whoever made the folder
  const settings = readSettings(process.env);
  const command = name === undefined ? null : commands.get(name);
  if (command === undefined) {
    throw new Error(`"${name}" is no command. There are: ${Array.from(commands.keys()).join(', ')}.`);
  }
  const work = async () => (command ? console.info(await command(settings, argument)) : serve(settings));
  await (isOwnFile(settings) ? onFile(settings.database, work) : work());
}

/** Else the operator has named a database. */
const isOwnFile = ({ database, dataDir }: ServerSettings): boolean => database.startsWith(dataDir);

async function serve(settings: ServerSettings): Promise<void> {
  const built = fileURLToPath(new URL('../site', import.meta.url));
  const site = existsSync(built) ? built : null;
  const services = await open(settings);
  const isEmpty = !(await hasPlayers(services.database.db));
  const app = await createServer(services, site);

  for (const signal of ['SIGTERM', 'SIGINT'] as const) {
    process.once(signal, () => {
      void app.close().then(() => process.exit(0));
    });
  }

  const { host } = settings;
  try {
    const listening = new URL(await app.listen({ host, port: settings.port }));
    const address = localAddress(host, Number(listening.port || 80));
    console.info(
      site
        ? `Kestrova is ready at ${address}`
        : `Kestrova’s server answers at ${address}, but the game itself is not built: npm start does that.`,
    );
    const home = homeUrl(settings);
    if (home) console.info(`Other devices in your home open ${home}`);
    if (isEmpty) console.info(emptyLine(settings));
    const closed = closedRelays(settings).join(', ');
    if (closed) {
      console.info(
        `Players can't use ${closed}: set TURN_SECRET to the secret that it shares with the game.`,
      );
    }
  } catch (error) {
    const reason = listenFaults[codeOf(error)];
    if (!reason) throw error;
    throw new Error(`${host}:${settings.port} ${reason}`);
  }
}

/** A disk that isn't mounted yet, or another working folder, looks like a new game. */
function emptyLine(settings: ServerSettings): string {
  const { dataDir, ownFile } = settings;
  if (isOwnFile(settings)) {
    return `There are no players in ${dataDir} yet. If there should be, end the server and check DATA_DIR.`;
  }
  const advice =
    existsSync(ownFile) && !existsSync(movedMark(ownFile))
      ? `To bring those of ${ownFile}, end the server and use its command "move".`
      : 'If there should be, end the server and check the address.';
  return `There are no players in the database that DATABASE_URL names yet. ${advice}`;
}

async function open(settings: ServerSettings): Promise<Services> {
  const { dataDir, database } = settings;
  if (!isOwnFile(settings)) return openNamed(() => openServices(settings));
  await mkdir(dataDir, { recursive: true, mode: 0o700 }).catch((error) => {
    throw new Error(`${dataDir} can't be made (${codeOf(error)}). Choose another folder with DATA_DIR.`);
  });
  holdFile(database);
  return openServices(settings);
}

const codeOf = (error: unknown): string =>
  error instanceof Error && 'code' in error ? String(error.code) : '';

const words = process.argv.slice(2);
main(words).catch((error: unknown) => {
  const failure = words.length > 0 ? 'That was not done' : 'Kestrova could not start';
  console.error(`${failure}: ${error instanceof Error ? error.message : error}`);
  process.exit(1);
});
