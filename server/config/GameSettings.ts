import { defaultGameConfig, type GameConfig, parseGameConfig } from '#wire/gameSettings';
import { applyPatch, type SettingsPatch } from '#wire/settingsRules';
import type { Queries } from '../database/openDatabase';
import type { World } from '../World';

interface SettingsChange {
  before: GameConfig;
  after: GameConfig;
}

/** The settings that operators change while the game runs, as this process knows them. */
export class GameSettings {
  current: Readonly<GameConfig> = defaultGameConfig;
  private since = 0; // when they came into force

  constructor(
    private readonly db: Queries,
    private readonly world: World,
  ) {}

  /** What the game began with is a version too, so that the first change can be taken back. */
  async begin(): Promise<void> {
    await this.add(this.db, 1, defaultGameConfig, null, null);
  }

  async read(): Promise<void> {
    const { config, createdAt } = await newestSettings(this.db);
    this.current = config;
    this.since = createdAt;
  }

  /** What was in force at that time. */
  async at(db: Queries, time: number): Promise<Readonly<GameConfig>> {
    return this.since <= time ? this.current : (await newestSettings(db, time)).config;
  }

  /**
   * Makes a new version; the older ones stay. It is in force once the transaction is over, and here at once with
   * `Published.read`.
   */
  async change(
    tx: Queries,
    patch: SettingsPatch,
    note: string | null = null,
    by: string | null = null,
  ): Promise<SettingsChange> {
    const { version, config: before } = await newestSettings(tx);
    const after = applyPatch(before, patch);
    const isAdded = await this.add(tx, version + 1, after, note, by);
    return isAdded ? { before, after } : this.change(tx, patch, note, by); // another was faster: on top of that
  }

  /** False when there is such a version already. */
  private async add(
    db: Queries,
    version: number,
    config: Readonly<GameConfig>,
    note: string | null,
    createdBy: string | null,
  ): Promise<boolean> {
    const added = await db
      .insertInto('settingsVersions')
      .values({ version, config: JSON.stringify(config), note, createdBy, createdAt: this.world.now() })
      .onConflict((conflict) => conflict.doNothing())
      .returning('version')
      .executeTakeFirst();
    return added !== undefined;
  }
}

interface SettingsVersion {
  version: number;
  config: GameConfig;
  createdAt: number;
}

/** Of all versions, or of those up to a time. */
export async function newestSettings(db: Queries, until = Number.MAX_SAFE_INTEGER): Promise<SettingsVersion> {
  const row = await db
    .selectFrom('settingsVersions')
    .where('createdAt', '<=', until)
    .select(['version', 'config', 'createdAt'])
    .orderBy('version', 'desc')
    .limit(1)
    .executeTakeFirst();
  return row
    ? { ...row, config: parseGameConfig(JSON.parse(row.config)) }
    : { version: 0, config: defaultGameConfig, createdAt: 0 };
}
