/**
 * Recorded matches, the newest first.
 *
 * On the file nobody else is answered while a query runs, so each has one index to read along: of a player, of the voided
 * ones, of a mode, or of time. What would lead to a worse one is written so that it fits none, and marks that few matches
 * bear are looked for a slice at a time.
 */

import { setImmediate as letOthersIn } from 'node:timers/promises';
import { sql } from 'kysely';
import type { CursorPage } from '#wire/admin/cursorPage';
import type { MatchPlayer, MatchRecord } from '#wire/admin/matches';
import type { Queries } from '../database/openDatabase';
import { cursorPage, readCursor, rowsToRead } from './cursorPages';
import type { Query } from './Desk';
import { playerCalled, timeIn } from './listFilters';

const sliceRows = 2000;

export async function matchesPage(db: Queries, query: Query): Promise<CursorPage<MatchRecord>> {
  const player = await playerCalled(db, query.player);
  const ids = player === null ? [] : await findMatches(db, player, query);
  const matches = ids.length > 0 ? await readMatches(db, ids) : [];
  return cursorPage(
    matches,
    ({ createdAt, id }) => ({ at: createdAt, id }),
    (match) => match,
  );
}

async function findMatches(db: Queries, player: string | undefined, query: Query): Promise<string[]> {
  let matches = db
    .selectFrom('matches')
    .orderBy('createdAt', 'desc')
    .orderBy('id', 'desc')
    .select(['id', 'createdAt', 'forfeit', 'notCounted']);
  if (player)
    matches = matches.where((match) => match.or([match('a', '=', player), match('b', '=', player)]));
  if (query.voided === '1') matches = matches.where('voidedAt', 'is not', null);
  if (query.voided === '0') matches = matches.where('voidedAt', 'is', null);
  if (query.mode) {
    const isNarrow = player !== undefined || query.voided === '1';
    const mode = isNarrow ? sql<string>`coalesce(mode, null)` : sql.ref<string>('mode');
    matches = matches.where(mode, '=', query.mode);
  }
  const from = timeIn(query.from);
  if (from !== null) matches = matches.where('createdAt', '>=', from);

  const [onlyForfeits, onlyNotCounted] = [query.forfeit === '1', query.notCounted === '1'];
  const limit = onlyForfeits || onlyNotCounted ? sliceRows : rowsToRead;
  const found: string[] = [];
  // The end of the time is a place like any other: as a condition, the file would read on from there for each slice.
  const end = { at: timeIn(query.to) ?? Number.MAX_SAFE_INTEGER, id: '' };
  let place = readCursor(query.cursor) ?? end;
  for (;;) {
    const { at, id } = place;
    const slice = await matches
      .where((match) => match(match.refTuple('createdAt', 'id'), '<', match.tuple(at, id)))
      .limit(limit)
      .execute();
    for (const match of slice) {
      if (onlyForfeits && match.forfeit === 0) continue;
      if (onlyNotCounted && match.notCounted === null) continue;
      found.push(match.id);
    }
    const last = slice.at(-1);
    if (!last || slice.length < limit || found.length >= rowsToRead) return found.slice(0, rowsToRead);
    place = { at: last.createdAt, id: last.id };
    await letOthersIn();
  }
}

/** The newest first. */
export async function readMatches(db: Queries, ids: readonly string[]): Promise<MatchRecord[]> {
  const rows = await db
    .selectFrom('matches')
    .leftJoin('accounts as one', 'one.id', 'matches.a')
    .leftJoin('accounts as other', 'other.id', 'matches.b')
    .leftJoin('accounts as voider', 'voider.id', 'matches.voidedBy')
    .where('matches.id', 'in', ids)
    .orderBy('matches.createdAt', 'desc')
    .orderBy('matches.id', 'desc')
    .select(['matches.id', 'matches.createdAt', 'mode', 'detail', 'winner', 'scoreA', 'scoreB'])
    .select(['ratingADelta', 'ratingBDelta', 'xpA', 'xpB', 'forfeit', 'notCounted', 'waitMs', 'ratingGap'])
    .select(['voidedAt', 'voider.username as voidedBy'])
    .select(['a', 'one.username as nameA', 'one.country as countryA'])
    .select(['b', 'other.username as nameB', 'other.country as countryB'])
    .execute();
  return rows.map(({ a, nameA, countryA, b, nameB, countryB, detail, forfeit, ...row }) => ({
    ...row,
    detail: detail ?? '',
    a: playerOf(a, nameA, countryA),
    b: playerOf(b, nameB, countryB),
    forfeit: forfeit === 1,
  }));
}

const playerOf = (id: string | null, name: string | null, country: string | null): MatchPlayer | null =>
  id === null ? null : { id, username: name ?? '', country: country ?? '' };
