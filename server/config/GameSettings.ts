import { defaultGameConfig, type GameConfig, parseGameConfig } from '#wire/gameSettings';
import type { Database, Queries } from '../database/openDatabase';
import type { World } from '../World';

const readAgainMs = 4000;

/** The settings that operators change while the game runs. Each process reads them again every few seconds. */
export class GameSettings {
  current: Readonly<GameConfig> = defaultGameConfig;
  private version = 0;
  private timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly database: Database,
    private readonly world: World,
  ) {}

  async start(report: (error: unknown) => void): Promise<void> {
    await this.read();
    this.timer = setInterval(() => this.read().catch(report), readAgainMs);
    this.timer.unref();
  }

  stop(): void {
    clearInterval(this.timer);
  }

  /** The members that change, each whole. Makes a new version; the older ones stay. */
  async change(
    changes: Partial<GameConfig>,
    note: string | null = null,
    by: string | null = null,
  ): Promise<void> {
    const { version, config } = await newest(this.database.db);
    const saved = await this.database.db
      .insertInto('settingsVersions')
      .values({
        version: version + 1,
        config: JSON.stringify({ ...config, ...changes }),
        note,
        createdBy: by,
        createdAt: this.world.now(),
      })
      .onConflict((conflict) => conflict.doNothing())
      .returning('version')
      .executeTakeFirst();
    if (!saved) return this.change(changes, note, by); // another operator was faster: on top of that
    await this.read();
  }

  async read(): Promise<void> {
    const latest = await newest(this.database.db);
    if (latest.version === this.version) return;
    this.version = latest.version;
    this.current = latest.config;
  }
}

async function newest(db: Queries): Promise<{ version: number; config: GameConfig }> {
  const row = await db
    .selectFrom('settingsVersions')
    .select(['version', 'config'])
    .orderBy('version', 'desc')
    .limit(1)
    .executeTakeFirst();
  return row
    ? { version: row.version, config: parseGameConfig(JSON.parse(row.config)) }
    : { version: 0, config: defaultGameConfig };
}
