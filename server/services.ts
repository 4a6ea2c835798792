import { Passwords } from './accounts/Passwords';
import { Sessions } from './accounts/Sessions';
import { GameSettings } from './config/GameSettings';
import { Published } from './config/Published';
import { DiskShares } from './DiskShares';
import { type Database, openDatabase } from './database/openDatabase';
import { Errands } from './Errands';
import { Mailer } from './mail/Mailer';
import { faultTeller, type TellFault } from './reports/faults';
import { Presence } from './reports/Presence';
import { Reports } from './reports/Reports';
import type { ServerSettings } from './settings';
import { realWorld, type World } from './World';

/** What routes share. */
export interface Services {
  settings: ServerSettings;
  world: World;
  log: (line: string) => void; // for the operator; never a secret
  tellFault: TellFault;
  database: Database;
  disk: DiskShares;
  published: Published;
  gameSettings: GameSettings;
  passwords: Passwords;
  sessions: Sessions;
  errands: Errands;
  mailer: Mailer;
  reports: Reports;
  presence: Presence;
}

export async function openServices(
  settings: ServerSettings,
  world: World = realWorld,
  log: Services['log'] = console.error,
): Promise<Services> {
  // What ails the database can't be written there.
  const logFault = (error: unknown) =>
    log(`The database: ${error instanceof Error ? error.message : String(error)}`);
  const database = await openDatabase(settings.database, logFault);
  const reports = new Reports(database, world, log, logFault);
  const tellFault = faultTeller(world, reports, log);

  const disk = new DiskShares(world);
  const published = new Published(database.db);
  const gameSettings = new GameSettings(database.db, world);
  await gameSettings.begin();
  await published.follow('settings', () => gameSettings.read());
  published.start((error) => tellFault(error, 'published settings'));
  const errands = new Errands((error) => tellFault(error, 'errand'));
  return {
    settings,
    world,
    log,
    tellFault,
    database,
    disk,
    published,
    gameSettings,
    passwords: new Passwords(settings.passwordCost, world),
    sessions: new Sessions(database.db, world, disk),
    errands,
    mailer: new Mailer(settings, database, world, errands, tellFault),
    reports,
    presence: new Presence(world),
  };
}

export async function closeServices(services: Services): Promise<void> {
  await services.published.stop();
  await services.errands.settle();
  await services.reports.write();
  await services.database.close();
}
