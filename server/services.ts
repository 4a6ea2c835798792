import { Passwords } from './accounts/Passwords';
import { Sessions } from './accounts/Sessions';
import { GameSettings } from './config/GameSettings';
import { type Database, openDatabase } from './database/openDatabase';
import { Errands } from './Errands';
import { Mailer } from './mail/Mailer';
import { Presence } from './reports/Presence';
import { Reports } from './reports/Reports';
import type { ServerSettings } from './settings';
import { realWorld, type World } from './World';

/** What routes share. */
export interface Services {
  settings: ServerSettings;
  world: World;
  log(line: string): void; // for the operator; never a secret
  database: Database;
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
  const report = (error: unknown) => log(error instanceof Error ? error.message : String(error));
  const database = await openDatabase(settings.database, report);
  const gameSettings = new GameSettings(database, world);
  await gameSettings.start(report);
  const errands = new Errands(report);
  return {
    settings,
    world,
    log,
    database,
    gameSettings,
    passwords: new Passwords(settings.passwordCost),
    sessions: new Sessions(database.db, world),
    errands,
    mailer: new Mailer(settings, database, world, errands, report),
    reports: new Reports(database, report),
    presence: new Presence(world),
  };
}

export async function closeServices(services: Services): Promise<void> {
  services.gameSettings.stop();
  await services.errands.settle();
  await services.reports.write();
  await services.database.close();
}
