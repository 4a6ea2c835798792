import type { AuditAction } from '#wire/admin/auditActions';
import { longest } from '#wire/admin/formLimits';
import {
  checkFlagBody,
  type FlagBody,
  type FlagDefinition,
  type FlagKind,
  type FlagSubject,
  type FlagTrace,
  flagBody,
  flagKeyProblem,
  longestFlagText,
} from '#wire/flagModel';
import type { FlagValue } from '#wire/flagsAnswer';
import { numberOr, recordOf } from '#wire/readFields';
import { newRevision } from '../config/Published';
import type { Queries } from '../database/openDatabase';
import { evaluateFlag } from '../flags/evaluateFlag';
import { guestSubject, playerSubject, readPlatform, textOrNull } from '../flags/flagSubject';
import { listFlags, readFlagDetail } from '../flags/listFlags';
import { parseFlagBody } from '../flags/parseFlagBody';
import { findFlag, findVersion, saveFlag } from '../flags/storedFlags';
import type { Fields } from '../http/Fields';
import { badRequest, conflict, invalid, Refusal } from '../http/Refusal';
import type { Services } from '../services';
import { type Desk, type Done, noSuch, type Reading, rowIn, type Work } from './Desk';
import { findAccount } from './findAccount';

const need = 'superadmin';
const bodyLimit = 512 * 1024; // 20 rules of 500 players are 230 KB
const shortestSid = 8;

/** The feature flags: what each serves to whom, every change of it, and players' own values. */
export function flagRoutes(desk: Desk, { published, world }: Services): void {
  const after = () => published.read();

  desk.read('/flags', need, ({ db, now }) => listFlags(db, now));

  desk.read('/flags/usage', need, async ({ db }) => ({
    keys: await db.selectFrom('flags').select(['key', 'lastServedAt']).orderBy('key').execute(),
  }));

  desk.read('/flags/:key', need, async ({ db, params }) =>
    readFlagDetail(db, await flagNamed(db, params.key)),
  );

  desk.read('/flags/:key/versions/:version', need, async ({ db, params }) => ({
    body: await bodyOf(db, params.key, params.version),
  }));

  // Changes. `newRevision` comes first: whoever else changes a flag waits until this is done.

  const nextVersion = async (
    action: AuditAction,
    { tx, operator, now }: Work,
    old: FlagDefinition,
    body: FlagBody,
    note: string | null,
  ): Promise<Done> => {
    const flag = { ...old, ...body, version: old.version + 1, updatedAt: now };
    await saveFlag(tx, flag, note, operator.id);
    const log = { action, target: flag.key, ...changed(old, flag), reason: note };
    return { answer: { flag }, log, after };
  };

  desk.change('POST', '/flags', { need, bodyLimit }, async ({ tx, operator, fields, now }) => {
    const key = fields.text('key', 1000);
    const problem = flagKeyProblem(key);
    if (problem) throw invalid(problem);
    const body = readBody(fields);
    await newRevision(tx, world, 'flags');
    if (await findFlag(tx, key)) throw conflict('A flag with this key exists.');
    const flag = { ...body, key, version: 1, archivedAt: null, updatedAt: now };
    const note = readNote(fields);
    await saveFlag(tx, flag, note, operator.id);
    return {
      answer: { flag },
      log: { action: 'flag.create', target: key, after: body, reason: note },
      after,
    };
  });

  desk.change('PUT', '/flags/:key', { need, bodyLimit }, async (work) => {
    const { tx, params, fields } = work;
    await newRevision(tx, world, 'flags');
    const old = await flagNamed(tx, params.key);
    const body = readBody(fields);
    if (fields.wholeNumber('expectedVersion', 1, Number.MAX_SAFE_INTEGER) !== old.version) {
      throw conflict('Someone saved this flag meanwhile.');
    }
    if (body.kind !== old.kind) throw invalid('The kind of a flag never changes.');
    return nextVersion('flag.update', work, old, body, readNote(fields));
  });

  desk.change('POST', '/flags/:key/restore', { need }, async (work) => {
    const { tx, params, fields } = work;
    await newRevision(tx, world, 'flags');
    const old = await flagNamed(tx, params.key);
    const version = fields.wholeNumber('version', 1, Number.MAX_SAFE_INTEGER);
    const body = await bodyOf(tx, old.key, String(version));
    return nextVersion('flag.restore', work, old, body, `Restored v${version}`);
  });

  for (const isArchived of [true, false]) {
    const name = isArchived ? 'archive' : 'unarchive';
    desk.change('POST', `/flags/:key/${name}`, { need }, async ({ tx, params, now }) => {
      await newRevision(tx, world, 'flags');
      const { key, archivedAt } = await flagNamed(tx, params.key);
      if ((archivedAt !== null) === isArchived) {
        throw conflict(`This flag is ${isArchived ? 'archived already' : 'not archived'}.`);
      }
      await tx
        .updateTable('flags')
        .set({ archivedAt: isArchived ? now : null, updatedAt: now })
        .where('key', '=', key)
        .execute();
      return { answer: null, log: { action: `flag.${name}`, target: key }, after };
    });
  }

  // One player's own value

  const ofPlayer = '/flags/:key/overrides/:player';
  const onPlayer = {
    need,
    anyRank: true, // it changes the game, not the account
    about: async (_: Queries, { player }: Readonly<Record<string, string>>) => [player],
  } as const;

  desk.change('PUT', ofPlayer, onPlayer, async ({ tx, params, player, fields, now }) => {
    await newRevision(tx, world, 'flags');
    const { key, kind } = await flagNamed(tx, params.key);
    const value = readValue(fields, kind);
    const expiresAt = fields.has('expiresAt')
      ? fields.wholeNumber('expiresAt', 0, Number.MAX_SAFE_INTEGER)
      : null;
    const stored = {
      value: JSON.stringify(value),
      expiresAt,
      note: readNote(fields, longest.overrideNote),
      createdAt: now,
    };
    await tx
      .insertInto('flagOverrides')
      .values({ key, accountId: player.id, ...stored })
      .onConflict((conflict) => conflict.columns(['key', 'accountId']).doUpdateSet(stored))
      .execute();
    const set = { userId: player.id, value, expiresAt };
    return { answer: null, log: { action: 'flag.override', target: key, after: set }, after };
  });

  desk.change('DELETE', ofPlayer, onPlayer, async ({ tx, params, player }) => {
    await newRevision(tx, world, 'flags');
    const removed = await tx
      .deleteFrom('flagOverrides')
      .where('key', '=', params.key)
      .where('accountId', '=', player.id)
      .returning(['key', 'value'])
      .executeTakeFirst();
    if (!removed) throw new Refusal(404, 'not-found', 'This player has no override.');
    const before = { userId: player.id, value: JSON.parse(removed.value) };
    return { answer: null, log: { action: 'flag.override-clear', target: removed.key, before }, after };
  });

  /** What the saved flag gives somebody. It changes nothing, and leaves no trace. */
  const evaluate = async ({ db, now, params, request }: Reading): Promise<FlagTrace> => {
    const ctx = await readSubject(db, request.body);
    const flag = await findFlag(db, params.key);
    if (!flag) return { trace: { value: null, reason: 'unknown-key' }, ctx };
    const override = await db
      .selectFrom('flagOverrides')
      .where('key', '=', flag.key)
      .where('accountId', '=', ctx.userId ?? '')
      .select(['value', 'expiresAt'])
      .executeTakeFirst();
    const own = override && { ...override, value: JSON.parse(override.value) };
    return { trace: evaluateFlag(flag, own, ctx, now), ctx };
  };
  desk.read('/flags/:key/evaluate', need, evaluate, 'POST');
}

async function flagNamed(db: Queries, key: string): Promise<FlagDefinition> {
  const flag = await findFlag(db, key);
  if (!flag) throw noSuch('flag');
  return flag;
}

async function bodyOf(db: Queries, key: string, version: string): Promise<FlagBody> {
  const body = await findVersion(db, key, rowIn(version, 'version'));
  if (!body) throw noSuch('version');
  return body;
}

function readBody(fields: Fields): FlagBody {
  const body = parseFlagBody(JSON.parse(fields.json('body', bodyLimit)));
  if (!body) throw badRequest();
  const [problem] = checkFlagBody(body);
  if (problem) throw invalid(problem);
  return body;
}

const readNote = (fields: Fields, mostCharacters: number = longest.versionNote): string | null =>
  (fields.has('note') && fields.text('note', mostCharacters).trim()) || null;

function readValue(fields: Fields, kind: FlagKind): FlagValue {
  if (kind === 'boolean') return fields.flag('value');
  if (kind === 'string') return fields.text('value', longestFlagText);
  return fields.number('value');
}

async function readSubject(db: Queries, body: unknown): Promise<FlagSubject> {
  const asked = recordOf(body);
  const device = {
    platform: readPlatform(asked.platform),
    clientVersion: textOrNull(asked.clientVersion),
  };
  const sid = textOrNull(asked.sid);
  if (sid !== null && sid.length < shortestSid) {
    throw invalid(`A guest’s sid has ${shortestSid} characters or more.`);
  }
  const userId = textOrNull(asked.userId);
  if (userId !== null) return playerSubject(await findAccount(db, userId), device);
  return guestSubject(sid, device, { country: textOrNull(asked.country), level: numberOr(1, asked.level) });
}

/** For the audit log: the members that differ. */
function changed(old: FlagDefinition, flag: FlagDefinition): { before: object; after: object } {
  const without = (some: FlagDefinition, others: FlagDefinition) => {
    const other = new Map<string, unknown>(Object.entries(flagBody(others)));
    const differs = ([name, value]: [string, unknown]) =>
      JSON.stringify(value) !== JSON.stringify(other.get(name));
    return { version: some.version, ...Object.fromEntries(Object.entries(flagBody(some)).filter(differs)) };
  };
  return { before: without(old, flag), after: without(flag, old) };
}
