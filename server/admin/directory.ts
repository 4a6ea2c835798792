/**
 * The list of all accounts: filtered, sorted, a page at a time.
 *
 * On the file nobody else is answered while a query runs, so its way matters. Where many accounts fit, a page is read
 * off the index of its order. Where few do, that would look up account after account until a page is full: there the
 * order is written so that no index fits it, and the accounts are gone through once.
 */

import { setImmediate as letOthersIn } from 'node:timers/promises';
import { type Expression, expressionBuilder, type SqlBool, sql } from 'kysely';
import { levelFromXp, maxLevel, xpForLevel } from '#core/match/levelCurve';
import { type PlayerRow, type PlayerSort, type PlayersPage, playerSorts } from '#wire/admin/players';
import { bansInForce } from '../accounts/bans';
import type { Queries } from '../database/openDatabase';
import type { Tables } from '../database/tables';
import type { Query } from './Desk';
import { literally } from './listFilters';

const pageSize = 50;
const manyShare = 0.1; // of all accounts
const rowsAtOnce = 1000;
const partsOfIds = ['04', '48', '8c', 'cg']; // from the one hex digit to before the other

type Condition = Expression<SqlBool>;
type Conditions = readonly Condition[];

interface Found {
  conditions: Conditions;
  total: number;
  areMany: boolean;
}

/** Past the end stands the last page. */
export async function playersPage(db: Queries, query: Query, now: number): Promise<PlayersPage> {
  const found = await find(db, query, now);
  const pages = Math.max(1, Math.ceil(found.total / pageSize));
  const page = Math.min(pages, Math.max(1, wholeNumber(query.page) ?? 1));
  const players = await readRows(db, found, sortOf(query), pageSize, (page - 1) * pageSize);
  return { players, page, pageSize, total: found.total };
}

export async function firstPlayers(
  db: Queries,
  query: Query,
  now: number,
  count: number,
): Promise<PlayerRow[]> {
  return readRows(db, await find(db, query, now), sortOf(query), count, 0);
}

async function find(db: Queries, query: Query, now: number): Promise<Found> {
  const conditions = conditionsOf(db, query, now);
  const all = await count(db, []);
  const bolts = query.bolts?.startsWith('>') ? wholeNumber(query.bolts.slice(1)) : null;
  if (bolts !== null) conditions.push(await holdsOver(db, bolts, all * manyShare));
  let total = all;
  if (bolts !== null) total = await countInParts(db, conditions);
  else if (conditions.length > 0) total = await count(db, conditions);
  return { conditions, total, areMany: total >= all * manyShare };
}

/** For what looks into another table account by account. */
async function countInParts(db: Queries, conditions: Conditions): Promise<number> {
  let total = 0;
  for (const [from, to] of partsOfIds) {
    total += await count(db, [...conditions, eb('accounts.id', '>=', from), eb('accounts.id', '<', to)]);
    await letOthersIn();
  }
  return total;
}

async function count(db: Queries, conditions: Conditions): Promise<number> {
  const accounts = db.selectFrom('accounts').select((row) => row.fn.countAll<number>().as('count'));
  return (await where(accounts, conditions).executeTakeFirstOrThrow()).count;
}

function where<Q extends { where(condition: Expression<SqlBool>): Q }>(query: Q, conditions: Conditions): Q {
  return conditions.reduce((narrowed, condition) => narrowed.where(condition), query);
}

// What fits

const { eb } = expressionBuilder<Tables, 'accounts'>();

/** What isn't known narrows nothing. */
function conditionsOf(db: Queries, query: Query, now: number): Condition[] {
  const conditions: Condition[] = [];
  const add = (condition: Condition) => conditions.push(condition);

  const text = (query.q ?? '').trim().toLowerCase();
  if (text) add(mentions(text));

  const { role, country, banned, deleted, email } = query;
  if (role === 'owner') add(eb('isOwner', '=', 1));
  else if (role === 'superadmin') add(eb.and([eb('role', '=', role), eb('isOwner', '=', 0)]));
  else if (role === 'admin' || role === 'player') add(eb('role', '=', role));
  if (country) add(eb('country', '=', country));

  const bannedIds = bansInForce(db, now).select('accountId');
  if (banned === '1') add(eb('accounts.id', 'in', bannedIds));
  if (banned === '0') add(eb('accounts.id', 'not in', bannedIds));
  if (deleted === '1') add(eb('deletedAt', 'is not', null));
  if (deleted === '0') add(eb('deletedAt', 'is', null));

  if (email === 'confirmed') add(eb('email', 'is not', null));
  if (email === 'pending') add(eb('pendingEmail', 'is not', null));
  if (email === 'none') add(eb.and([eb('email', 'is', null), eb('pendingEmail', 'is', null)]));
  if (query.google === '1') add(hasGoogle);

  const [lowest, highest] = [wholeNumber(query.minLevel), wholeNumber(query.maxLevel)];
  if (lowest !== null) add(eb('xp', '>=', xpOfLevel(lowest)));
  if (highest !== null && highest < maxLevel) add(eb('xp', '<', xpOfLevel(highest + 1)));

  const [after, before, played] = [query.createdAfter, query.createdBefore, query.playedAfter].map(
    wholeNumber,
  );
  if (after !== null) add(eb('accounts.createdAt', '>=', after));
  if (before !== null) add(eb('accounts.createdAt', '<', before));
  if (played !== null) add(eb('lastPlayedAt', '>=', played));
  return conditions;
}

/** A few rich players are found by their wallets. Of many that list would be long, so each account is asked for its own. */
async function holdsOver(db: Queries, bolts: number, many: number): Promise<Condition> {
  const most = Math.max(-1, Math.min(bolts, largest)); // what the column holds
  const { holders } = await db
    .selectFrom('wallets')
    .where('bolts', '>', most)
    .select((row) => row.fn.countAll<number>().as('holders'))
    .executeTakeFirstOrThrow();
  const wallets = eb.selectFrom('wallets').where('bolts', '>', most);
  return holders < many
    ? eb('accounts.id', 'in', wallets.select('accountId'))
    : eb.exists(wallets.whereRef('accountId', '=', 'accounts.id').select('bolts'));
}

const hasGoogle = eb.exists(
  eb
    .selectFrom('identities')
    .whereRef('identities.accountId', '=', 'accounts.id')
    .where('provider', '=', 'google')
    .select('subject'),
);

/** In a name or an address, or at the start of an id. All three are kept in lower case. */
function mentions(text: string): Expression<SqlBool> {
  const plain = literally(text);
  const isLike = (column: 'usernameKey' | 'email' | 'pendingEmail' | 'accounts.id', pattern: string) =>
    sql<SqlBool>`${sql.ref(column)} like ${pattern} escape '\\'`;
  return eb.or([
    isLike('usernameKey', `%${plain}%`),
    isLike('email', `%${plain}%`),
    isLike('pendingEmail', `%${plain}%`),
    isLike('accounts.id', `${plain}%`),
  ]);
}

const largest = 2 ** 31 - 1;

/** Null for what is none, and for what no column could hold. */
function wholeNumber(text: string | undefined): number | null {
  const value = text?.trim() ? Math.floor(Number(text)) : Number.NaN;
  return Number.isSafeInteger(value) ? value : null;
}

/** What a player of this level has at least. */
function xpOfLevel(level: number): number {
  if (level > maxLevel) return largest;
  let xp = 0;
  for (let passed = 1; passed < level; passed += 1) xp += xpForLevel(passed);
  return xp;
}

// In which order

const sortOf = (query: Query): PlayerSort => playerSorts.find((sort) => sort === query.sort) ?? 'newest';

type Order = readonly (readonly [key: ReturnType<typeof sql>, direction: 'asc' | 'desc'])[];

const byId = [sql.ref('accounts.id'), 'desc'] as const;

/** As the indexes have them. */
const orders: Readonly<Record<PlayerSort, Order>> = {
  newest: [[sql.ref('accounts.createdAt'), 'desc'], byId],
  active: [[sql`coalesce("accounts"."lastPlayedAt", 0)`, 'desc'], byId],
  rating: [
    [sql.ref('accounts.rating'), 'desc'],
    [sql.ref('accounts.wins'), 'desc'],
    [sql.ref('accounts.id'), 'asc'],
  ],
  level: [[sql.ref('accounts.xp'), 'desc'], byId],
  bolts: [
    [sql`coalesce((select "bolts" from "wallets" where "accountId" = "accounts"."id"), -1)`, 'desc'],
    byId,
  ],
  username: [[sql.ref('accounts.usernameKey'), 'asc']],
};

/** Which accounts first, then all of each: so an export gives way to others in between and still has everybody once. */
async function readRows(
  db: Queries,
  found: Found,
  sort: PlayerSort,
  limit: number,
  offset: number,
): Promise<PlayerRow[]> {
  const isByWallet = sort === 'bolts' && found.areMany;
  const ids = await (isByWallet
    ? idsByWallet(db, found, limit, offset)
    : idsInOrder(db, found, orders[sort], limit, offset));
  const rows = new Map<string, PlayerRow>();
  for (let first = 0; first < ids.length; first += rowsAtOnce) {
    for (const row of await rowsOf(db, ids.slice(first, first + rowsAtOnce))) rows.set(row.id, row);
    await letOthersIn();
  }
  return ids.flatMap((id) => rows.get(id) ?? []);
}

async function idsInOrder(
  db: Queries,
  { conditions, areMany }: Found,
  [[first, direction], ...rest]: Order,
  limit: number,
  offset: number,
): Promise<string[]> {
  const key = areMany ? first : sql`coalesce(${first}, null)`; // the same, but fits no index
  let accounts = db.selectFrom('accounts').select('accounts.id').orderBy(key, direction);
  for (const [next, way] of rest) accounts = accounts.orderBy(next, way);
  return idsOf(await where(accounts, conditions).limit(limit).offset(offset).execute());
}

/** The order of Bolts lies in another table. Players without a wallet come last. */
async function idsByWallet(
  db: Queries,
  { conditions, total }: Found,
  limit: number,
  offset: number,
): Promise<string[]> {
  const wallets = db
    .selectFrom('wallets')
    .crossJoin('accounts') // or the file would begin at the accounts
    .whereRef('wallets.accountId', '=', 'accounts.id')
    .select('accounts.id')
    .orderBy('wallets.bolts', 'desc')
    .orderBy('wallets.accountId', 'desc');
  const owners = idsOf(await where(wallets, conditions).limit(limit).offset(offset).execute());
  if (owners.length === limit) return owners;
  const others = [...conditions, eb.not(hasWallet)];
  const ownersInAll = total - (await count(db, others));
  const rest = { conditions: others, areMany: true, total };
  const from = Math.max(0, offset - ownersInAll);
  return [...owners, ...(await idsInOrder(db, rest, [byId], limit - owners.length, from))];
}

const hasWallet = eb.exists(
  eb.selectFrom('wallets').whereRef('wallets.accountId', '=', 'accounts.id').select('bolts'),
);

const idsOf = (rows: readonly { id: string }[]): string[] => rows.map(({ id }) => id);

async function rowsOf(db: Queries, ids: readonly string[]): Promise<PlayerRow[]> {
  const rows = await db
    .selectFrom('accounts')
    .where('id', 'in', ids)
    .select(['id', 'username', 'country', 'role', 'isOwner', 'deletedAt', 'rating', 'xp'])
    .select(['createdAt', 'lastPlayedAt', 'email', 'pendingEmail', hasGoogle.as('google')])
    .execute();
  return rows.map(({ xp, isOwner, google, ...row }) => ({
    ...row,
    isOwner: isOwner === 1,
    level: levelFromXp(xp).level,
    google: Boolean(google),
  }));
}
