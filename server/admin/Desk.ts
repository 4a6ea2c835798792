/**
 * Where operators' requests arrive: who asks, whether they may, once only, and what is kept of it.
 *
 * A change, its audit entry and its operation id are one transaction, which holds the operator and every account that
 * the change is about. So writes of one operator stand in line, a demotion can't slip in between test and write, and
 * nobody's rank is what it was a moment ago.
 */

import { createHash } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { canonicalJson } from '#core/maths/canonicalJson';
import type { AuditAction } from '#wire/admin/auditActions';
import { longest } from '#wire/admin/formLimits';
import { recordOf } from '#wire/readFields';
import { holdAccounts, isDuplicate, type Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { Fields } from '../http/Fields';
import { badRequest, conflict, invalid, Refusal } from '../http/Refusal';
import { Limiter } from '../Limiter';
import type { Services } from '../services';
import type { Lobby } from '../signalling/Lobby';
import { dayMs } from '../utcDay';
import { isAtLeast, mayEdit, type Need } from './ranks';
import { readPlayer } from './readPlayer';

interface AuditEntry {
  action: AuditAction;
  target: string | null;
  before?: object; // of both only the members that changed
  after?: object;
  reason?: string | null; // in place of the one that came with the request
}

/** What follows "?" in an address. */
export type Query = Readonly<Partial<Record<string, string>>>;

export interface Reading {
  db: Queries;
  operator: Account;
  params: Readonly<Record<string, string>>;
  query: Query;
  now: number;
  log(entry: AuditEntry): Promise<void>; // for what carries data away
  request: FastifyRequest;
}

interface Rules<Ready> {
  need: Need;
  /** The accounts that the change is about, found before they are held. By itself the player in the path. */
  about?(db: Queries, params: Readonly<Record<string, string>>, fields: Fields): Promise<readonly string[]>;
  /** Slow work that no transaction may wait for. */
  prepare?(fields: Fields): Promise<Ready>;
  anyRank?: true; // the accounts may stand above the operator, or be anonymized
  reason?: 'required';
  once?: true; // the same change sent twice happens once
  bodyLimit?: number; // bytes
}

export interface Work<Ready = undefined> {
  tx: Queries;
  operator: Account;
  player: Account; // the first account that the change is about, the operator's own when it is about none
  players: readonly Account[];
  params: Readonly<Record<string, string>>;
  fields: Fields;
  reason: string;
  ready: Ready;
  now: number;
}

export interface Done {
  /** Null: nothing to tell. What is told of a player in the path has the account, read anew, with it. */
  answer: object | null;
  log: AuditEntry;
  after?: () => unknown; // once it is kept: mails, sockets, other processes
}

type Method = 'POST' | 'PUT' | 'DELETE';

const playerPath = '/players/:id';

const kbADay = 20_000; // that one operator sends with changes, or could fill the disk

export class Desk {
  private readonly allowed: Limiter;

  constructor(
    private readonly app: FastifyInstance,
    private readonly services: Services,
    private readonly lobby: Pick<Lobby, 'areRivals'>,
  ) {
    this.allowed = new Limiter(kbADay, dayMs, services.world);
  }

  /** POST is for questions that need a body. */
  read(
    path: string,
    need: Need,
    answer: (reading: Reading) => Promise<unknown>,
    method: 'GET' | 'POST' = 'GET',
  ): void {
    const { database, sessions, world } = this.services;
    const handler = async (request: FastifyRequest) => {
      const { account: operator } = await sessions.require(request);
      if (!isAtLeast(operator, need)) throw forbidden();
      const now = world.now();
      return answer({
        db: database.db,
        operator,
        params: paramsOf(request),
        query: textsOf(request.query),
        now,
        log: (entry) => writeAudit(database.db, operator, entry, '', now),
        request,
      });
    };
    this.app.route({ method, url: `/api/admin${path}`, handler });
  }

  change<Ready = undefined>(
    method: Method,
    path: string,
    rules: Rules<Ready>,
    act: (work: Work<Ready>) => Promise<Done>,
  ): void {
    this.app.route({
      method,
      url: `/api/admin${path}`,
      ...(rules.bodyLimit && { bodyLimit: rules.bodyLimit }),
      handler: async (request, reply) => {
        const carryOut = () => this.carryOut(request, path, rules, act);
        const answer = await carryOut().catch((error: unknown) => {
          // Somebody took the same name or address at the same moment. Now that is seen, and refused as taken.
          if (isDuplicate(error)) return carryOut();
          throw error;
        });
        return answer ?? reply.code(204).send();
      },
    });
  }

  /** Work on the machine that no transaction may hold up. Its entry follows once it is done. */
  run(
    path: string,
    need: Need,
    work: (by: { sessionId: string; reason: string }) => Promise<object>,
    action: AuditAction,
  ): void {
    const { database, sessions, world } = this.services;
    this.app.post(`/api/admin${path}`, async (request) => {
      const { account: operator, sessionId } = await sessions.require(request);
      if (!isAtLeast(operator, need)) throw forbidden();
      const reason = reasonOf(new Fields(request.body ?? {}));
      const answer = await work({ sessionId, reason });
      await writeAudit(database.db, operator, { action, target: null, after: answer }, reason, world.now());
      return answer;
    });
  }

  private async carryOut<Ready>(
    request: FastifyRequest,
    path: string,
    rules: Rules<Ready>,
    act: (work: Work<Ready>) => Promise<Done>,
  ): Promise<object | null> {
    const { database, errands, sessions, world } = this.services;
    const { account, sessionId } = await sessions.require(request);
    if (!isAtLeast(account, rules.need)) throw forbidden();
    this.spend(account, request);
    const fields = new Fields(request.body ?? {});
    const params = paramsOf(request);
    const isOnPlayer = path.startsWith(playerPath);
    const about = rules.about
      ? await rules.about(database.db, params, fields)
      : isOnPlayer
        ? [params.id]
        : [];
    await this.checkTargets(account, about, rules);
    const reason = reasonOf(fields);
    if (rules.reason && !reason) throw invalid('Give a reason.');
    const ready = (await rules.prepare?.(fields)) as Ready;

    let after: Done['after'];
    const answer = await database.transaction(async (tx) => {
      after = undefined; // of an attempt that collided with another transaction
      const held = await holdAccounts(tx, ...new Set([account.id, ...about]));
      const byId = new Map(held.map((each) => [each.id, each]));
      const operator = byId.get(account.id) ?? account;
      const players = about.flatMap((id) => byId.get(id) ?? []);
      await stillSignedIn(tx, sessionId);
      if (!isAtLeast(operator, rules.need)) throw forbidden();
      if (!rules.anyRank) {
        if (!players.every((player) => mayEdit(operator, player))) throw outranked();
        if (players.some(({ anonymizedAt }) => anonymizedAt !== null)) throw erased();
      }

      const opId = rules.once ? fields.text('opId', 64) : null;
      const digest = opId === null ? '' : digestOf(request);
      const known = opId === null ? null : await knownAnswer(tx, operator.id, opId, digest);
      if (known) return known.answer;
      const rival = players.find(({ id }) => this.lobby.areRivals(operator.id, id));
      if (rival && operator.isOwner === 0) throw playingAgainst(rival);

      const [player = operator] = players;
      const now = world.now();
      const done = await act({ tx, operator, player, players, params, fields, reason, ready, now });
      after = done.after;
      await writeAudit(tx, operator, done.log, reason, now);
      if (opId !== null) {
        const row = { adminId: operator.id, opId, request: digest, answer: JSON.stringify(done.answer) };
        await tx
          .insertInto('operations')
          .values({ ...row, createdAt: now })
          .execute();
      }
      return done.answer;
    });
    // A mail that fails must not make the change look failed.
    if (after) errands.begin(async () => void (await after?.()));
    return answer && isOnPlayer ? { ...answer, player: await this.playerNow(account, params.id) } : answer;
  }

  /** What operators write is kept for good, and twice: in its place and in the audit log. */
  private spend({ id }: Account, { body }: FastifyRequest): void {
    const kb = Math.ceil(written(recordOf(body)).length / 1024);
    if (!this.allowed.take(id, kb)) {
      throw new Refusal(429, 'rate-limited', 'That was a lot of changes for one day. Go on later.');
    }
  }

  /** Before anything slow begins. It is tested again on the held rows. */
  private async checkTargets(
    operator: Account,
    ids: readonly string[],
    { anyRank }: Pick<Rules<unknown>, 'anyRank'>,
  ): Promise<void> {
    if (ids.length === 0) return;
    const found = await this.services.database.db
      .selectFrom('accounts')
      .where('id', 'in', ids)
      .select(['id', 'role', 'isOwner'])
      .execute();
    if (found.length < new Set(ids).size) throw noSuch('player');
    if (!anyRank && !found.every((target) => mayEdit(operator, target))) throw outranked();
  }

  private async playerNow(operator: Account, id: string) {
    const { database, world } = this.services;
    const account = await database.db
      .selectFrom('accounts')
      .where('id', '=', id)
      .selectAll()
      .executeTakeFirstOrThrow();
    return readPlayer(database.db, account, operator, world.now());
  }
}

type Missing =
  'player' | 'match' | 'flag' | 'version' | 'ban' | 'message' | 'error report' | 'connection' | 'room';

export const noSuch = (what: Missing): Refusal => new Refusal(404, 'not-found', `No such ${what}.`);

/** The number of a row that a path names. Nine digits fit into every column. */
export function rowIn(text: string, what: Missing): number {
  if (!/^\d{1,9}$/.test(text)) throw noSuch(what);
  return Number(text);
}

export const forbidden = (): Refusal => new Refusal(403, 'forbidden', 'Your role does not allow this.');

const outranked = (): Refusal =>
  new Refusal(403, 'rank', 'Only a higher-ranked admin can change this account.');

/** Whoever is thrown out of a match loses it: no operator wins one that way. */
const playingAgainst = ({ username }: Account): Refusal =>
  new Refusal(
    403,
    'own-match',
    `You are playing against ${username}. Wait for the end of the match, or ask another operator.`,
  );

const erased = (): Refusal => conflict('Nothing of an anonymized account can be changed.');

const reasonOf = (fields: Fields): string =>
  fields.has('reason') ? fields.text('reason', longest.reason).trim() : '';

async function stillSignedIn(tx: Queries, sessionId: string): Promise<void> {
  const session = await tx.selectFrom('sessions').where('id', '=', sessionId).select('id').executeTakeFirst();
  if (!session) throw new Refusal(401, 'signed-out', 'You are signed out. Sign in again.');
}

async function knownAnswer(
  tx: Queries,
  adminId: string,
  opId: string,
  digest: string,
): Promise<{ answer: object | null } | null> {
  const known = await tx
    .selectFrom('operations')
    .where('adminId', '=', adminId)
    .where('opId', '=', opId)
    .select(['request', 'answer'])
    .executeTakeFirst();
  if (!known) return null;
  if (known.request !== digest) {
    throw conflict('That change was sent before with other figures.');
  }
  return { answer: JSON.parse(known.answer) };
}

/** Without an operator it was done on the machine. */
export async function writeAudit(
  db: Queries,
  operator: Account | null,
  { action, target, before, after, reason }: AuditEntry,
  given: string,
  now: number,
): Promise<void> {
  await db
    .insertInto('audit')
    .values({
      adminId: operator?.id ?? null,
      action,
      targetType: action.slice(0, action.indexOf('.')),
      targetId: target,
      before: before ? JSON.stringify(before) : null,
      after: after ? JSON.stringify(after) : null,
      reason: reason || given || null,
      createdAt: now,
    })
    .execute();
}

/** What was asked for, whatever the reason given: that may be worded anew with the next try. */
function digestOf(request: FastifyRequest): string {
  const { reason: _, ...change } = recordOf(request.body);
  return createHash('sha256')
    .update(`${request.method} ${request.url} ${written(change)}`)
    .digest('hex');
}

function written(change: object): string {
  try {
    return canonicalJson(change);
  } catch {
    throw badRequest(); // lists in lists in lists: what can be read can't always be written
  }
}

/** What the path names. PostgreSQL takes no NUL, not even to look for it. */
function paramsOf(request: FastifyRequest): Readonly<Record<string, string>> {
  const params = request.params as Record<string, string>;
  if (Object.values(params).some((value) => value.includes('\0'))) throw badRequest();
  return params;
}

/** A member that is given twice, or in another form, counts as absent. */
function textsOf(query: unknown): Query {
  const isText = (entry: [string, unknown]): entry is [string, string] =>
    typeof entry[1] === 'string' && !entry[1].includes('\0');
  return Object.fromEntries(Object.entries(recordOf(query)).filter(isText));
}
