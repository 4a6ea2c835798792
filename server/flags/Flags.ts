import type { FlagDefinition, FlagOverride, FlagSubject } from '#wire/flagModel';
import type { FlagValue } from '#wire/flagsAnswer';
import type { Queries } from '../database/openDatabase';
import { evaluateFlag } from './evaluateFlag';
import { flagOf } from './storedFlags';

type Override = Pick<FlagOverride, 'value' | 'expiresAt'>;

const hour = 60 * 60 * 1000;

/** The flags that the game may see, in memory: every page asks for them once a minute. */
export class Flags {
  private flags: readonly FlagDefinition[] = [];
  private overrides: ReadonlyMap<string, Override> = new Map();
  private servedAt = new Map<string, number | null>(); // by key, to the hour

  constructor(private readonly db: Queries) {}

  async read(): Promise<void> {
    const rows = await this.db.selectFrom('flags').where('archivedAt', 'is', null).selectAll().execute();
    const overrides = await this.db
      .selectFrom('flagOverrides')
      .select(['key', 'accountId', 'value', 'expiresAt'])
      .execute();
    this.flags = rows.map(flagOf).filter(({ serverOnly }) => !serverOnly);
    this.servedAt = new Map(rows.map(({ key, lastServedAt }) => [key, lastServedAt]));
    this.overrides = new Map(
      overrides.map(({ key, accountId, value, expiresAt }) => [
        `${key} ${accountId}`,
        { value: JSON.parse(value), expiresAt },
      ]),
    );
  }

  valuesFor(subject: Readonly<FlagSubject>, now: number): Record<string, FlagValue> {
    const values: Record<string, FlagValue> = {};
    for (const flag of this.flags) {
      const override = this.overrides.get(`${flag.key} ${subject.userId}`);
      values[flag.key] = evaluateFlag(flag, override, subject, now).value;
    }
    return values;
  }

  /** So that operators see which flags are still in use. One row at a time: other processes do the same. */
  async noteServed(now: number): Promise<void> {
    for (const { key } of this.flags) {
      if (now - (this.servedAt.get(key) ?? 0) < hour) continue;
      this.servedAt.set(key, now);
      await this.db.updateTable('flags').set({ lastServedAt: now }).where('key', '=', key).execute();
    }
  }
}
