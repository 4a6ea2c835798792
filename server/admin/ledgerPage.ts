/**
 * Bolts that moved, the newest first.
 *
 * Rows are numbered as they come, so a time stands for the first row since then. That way every filter has an index in
 * the order of the list.
 */

import type { CursorPage } from '#wire/admin/cursorPage';
import { type LedgerRow, ledgerReasons } from '#wire/admin/economy';
import type { Queries } from '../database/openDatabase';
import { cursorPage, readNumberedCursor, rowsToRead } from './cursorPages';

interface LedgerFilter {
  player?: string;
  reason?: string;
  from?: number | null;
  to?: number | null;
  cursor: string | undefined;
}

export async function ledgerPage(
  db: Queries,
  { player, reason, from = null, to = null, cursor }: LedgerFilter,
): Promise<CursorPage<LedgerRow>> {
  let moves = db
    .selectFrom('ledger')
    .leftJoin('accounts', 'accounts.id', 'ledger.accountId')
    .orderBy('ledger.id', 'desc')
    .limit(rowsToRead)
    .select([
      'ledger.id',
      'ledger.createdAt',
      'delta',
      'balanceAfter',
      'reason',
      'ref',
      'accountId',
      'username',
    ]);
  if (player) moves = moves.where('accountId', '=', player);
  const known = ledgerReasons.find((each) => each === reason);
  if (known) moves = moves.where('reason', '=', known);
  const place = readNumberedCursor(cursor);
  if (place) moves = moves.where('ledger.id', '<', place.id);
  if (from !== null) {
    const first = await firstSince(db, from);
    if (first === null) return { items: [], nextCursor: null };
    moves = moves.where('ledger.id', '>=', first);
  }
  const end = to === null ? null : await firstSince(db, to);
  if (end !== null) moves = moves.where('ledger.id', '<', end);

  return cursorPage(
    await moves.execute(),
    ({ createdAt, id }) => ({ at: createdAt, id }),
    ({ id: _, ref, accountId, username, ...move }) => ({
      ...move,
      ...(ref !== null && { ref }),
      userId: accountId,
      ...(username !== null && { username }),
    }),
  );
}

async function firstSince(db: Queries, time: number): Promise<number | null> {
  const first = await db
    .selectFrom('ledger')
    .where('createdAt', '>=', time)
    .orderBy('createdAt')
    .orderBy('id')
    .limit(1)
    .select('id')
    .executeTakeFirst();
  return first?.id ?? null;
}
