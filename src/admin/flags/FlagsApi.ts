import { isRecord } from '#core/maths/canonicalJson';
import type { ApiClient } from '#net/ApiClient';
import {
  type EvalSubject,
  type FlagBody,
  type FlagDefinition,
  type FlagDetail,
  type FlagList,
  type FlagOverride,
  type FlagTrace,
  flagBody,
} from '#wire/flagModel';
import { isNumber, listOf } from '#wire/readFields';

/** When each flag was last served to the game; null: never. */
export type FlagUsage = ReadonlyMap<string, number | null>;

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';
type WithFlag = { flag: FlagDefinition };

/** The console's calls about feature flags. */
export class FlagsApi {
  constructor(private readonly account: ApiClient) {}

  list(): Promise<FlagList> {
    return this.ask('GET', '');
  }

  /** Never fails: the list does without. */
  async usage(): Promise<FlagUsage> {
    const answer = await this.ask<unknown>('GET', '/usage').catch(() => null);
    const usage = new Map<string, number | null>();
    for (const row of listOf(isRecord(answer) && answer.keys)) {
      if (!isRecord(row) || typeof row.key !== 'string') continue;
      usage.set(row.key, isNumber(row.lastServedAt) ? row.lastServedAt : null);
    }
    return usage;
  }

  get(key: string): Promise<FlagDetail> {
    return this.ask('GET', pathOf(key));
  }

  async create(key: string, body: Readonly<FlagBody>, note: string): Promise<FlagDefinition> {
    return (await this.ask<WithFlag>('POST', '', { key, body, ...(note && { note }) })).flag;
  }

  /** Refused with status 409 when another version is stored by now. */
  async update(
    key: string,
    body: Readonly<FlagBody>,
    note: string,
    expectedVersion: number,
  ): Promise<FlagDefinition> {
    const change = { body: flagBody(body), ...(note && { note }), expectedVersion };
    return (await this.ask<WithFlag>('PUT', pathOf(key), change)).flag;
  }

  async archive(key: string, reason: string): Promise<void> {
    await this.ask('POST', `${pathOf(key)}/archive`, reason ? { reason } : {});
  }

  async unarchive(key: string): Promise<void> {
    await this.ask('POST', `${pathOf(key)}/unarchive`, {});
  }

  /** The body of an older version becomes a new one. */
  async restore(key: string, version: number): Promise<FlagDefinition> {
    return (await this.ask<WithFlag>('POST', `${pathOf(key)}/restore`, { version })).flag;
  }

  async version(key: string, version: number): Promise<FlagBody> {
    return (await this.ask<{ body: FlagBody }>('GET', `${pathOf(key)}/versions/${version}`)).body;
  }

  async setOverride(
    key: string,
    userId: string,
    { value, expiresAt, note }: Pick<FlagOverride, 'value' | 'expiresAt' | 'note'>,
  ): Promise<void> {
    await this.ask('PUT', overridePath(key, userId), { value, expiresAt, ...(note && { note }) });
  }

  async clearOverride(key: string, userId: string): Promise<void> {
    await this.ask('DELETE', overridePath(key, userId));
  }

  evaluate(key: string, subject: EvalSubject): Promise<FlagTrace> {
    return this.ask('POST', `${pathOf(key)}/evaluate`, subject);
  }

  private ask<Answer>(method: Method, path: string, body?: unknown): Promise<Answer> {
    return this.account.adminRequest(method, `/api/admin/flags${path}`, body) as Promise<Answer>;
  }
}

const pathOf = (key: string): string => `/${encodeURIComponent(key)}`;

const overridePath = (key: string, userId: string): string =>
  `${pathOf(key)}/overrides/${encodeURIComponent(userId)}`;
