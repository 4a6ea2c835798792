/**
 * All that the server keeps of one account.
 *
 * Columns by name: a new one leaves only once somebody has thought about it, and what opens an account (hashes, tokens)
 * never does. Large tables are read in pieces, so that nobody waits for an export.
 */

import { setImmediate as letOthersIn } from 'node:timers/promises';
import type { Queries } from '../database/openDatabase';

const rowsAtOnce = 1000;
const eventsAtOnce = 50_000; // everybody's, for they have no order but that of time

export async function exportPlayer(db: Queries, id: string): Promise<object> {
  return {
    account: await db
      .selectFrom('accounts')
      .where('id', '=', id)
      .select(['id', 'username', 'country', 'role', 'createdAt', 'lastPlayedAt'])
      .select(['email', 'pendingEmail', 'emailExempt', 'newsOptIn', 'renames', 'renamedAt', 'mustRename'])
      .select(['statsPanel', 'leaderboardHidden', 'deletedAt', 'anonymizedAt'])
      .select(['rating', 'wins', 'losses', 'pointsWon', 'pointsLost', 'friendWins', 'friendLosses'])
      .select(['singlePlayed', 'singleWon', 'xp', 'resets', 'winStreak', 'rubber', 'equipped'])
      .executeTakeFirst(),
    identities: await db
      .selectFrom('identities')
      .where('accountId', '=', id)
      .select(['provider', 'subject', 'email', 'createdAt'])
      .execute(),
    sessions: await db
      .selectFrom('sessions')
      .where('accountId', '=', id)
      .select(['id', 'userAgent', 'createdAt', 'lastUsedAt'])
      .execute(),
    mails: await db
      .selectFrom('mails')
      .where('accountId', '=', id)
      .select(['kind', 'status', 'createdAt'])
      .execute(),
    messages: await db
      .selectFrom('messages')
      .where('accountId', '=', id)
      .select(['kind', 'title', 'body', 'bolts', 'looks', 'createdAt', 'seenAt'])
      .execute(),
    bans: await db
      .selectFrom('bans')
      .where('accountId', '=', id)
      .select(['kind', 'reason', 'note', 'createdAt', 'endsAt', 'liftedAt'])
      .execute(),
    notes: await db.selectFrom('notes').where('accountId', '=', id).select(['text', 'createdAt']).execute(),
    audit: await db
      .selectFrom('audit')
      .where('targetId', '=', id)
      .select(['action', 'before', 'after', 'reason', 'createdAt'])
      .execute(),
    flagOverrides: await db
      .selectFrom('flagOverrides')
      .where('accountId', '=', id)
      .select(['key', 'value', 'expiresAt', 'note', 'createdAt'])
      .execute(),
    wallet: await db
      .selectFrom('wallets')
      .where('accountId', '=', id)
      .select(['bolts', 'createdAt'])
      .executeTakeFirst(),
    looks: await db
      .selectFrom('ownedLooks')
      .where('accountId', '=', id)
      .select(['lookId', 'source', 'paid', 'createdAt'])
      .execute(),
    tour: await db
      .selectFrom('tourStages')
      .where('accountId', '=', id)
      .select(['stageId', 'best', 'wins', 'paidStars', 'paidBoss'])
      .execute(),
    ledger: await inPieces((offset) =>
      db
        .selectFrom('ledger')
        .where('accountId', '=', id)
        .orderBy('id')
        .limit(rowsAtOnce)
        .offset(offset)
        .select(['delta', 'balanceAfter', 'reason', 'ref', 'createdAt'])
        .execute(),
    ),
    matches: [...(await matchesOf(db, id, 'a')), ...(await matchesOf(db, id, 'b'))],
    events: await eventsOf(db, id),
  };
}

/** Those that the player was on this side of. */
function matchesOf(db: Queries, id: string, side: 'a' | 'b'): Promise<object[]> {
  return inPieces((offset) =>
    db
      .selectFrom('matches')
      .where(side, '=', id)
      .orderBy('createdAt')
      .limit(rowsAtOnce)
      .offset(offset)
      .select(['id', 'mode', 'detail', 'a', 'b', 'winner', 'scoreA', 'scoreB', 'xpA', 'xpB'])
      .select(['ratingADelta', 'ratingBDelta', 'forfeit', 'notCounted', 'durationMs', 'createdAt'])
      .execute(),
  );
}

/** What comes in meanwhile comes at the end. */
async function inPieces(read: (offset: number) => Promise<object[]>): Promise<object[]> {
  const rows: object[] = [];
  for (;;) {
    const piece = await read(rows.length);
    rows.push(...piece);
    await letOthersIn();
    if (piece.length < rowsAtOnce) return rows;
  }
}

async function eventsOf(db: Queries, id: string): Promise<object[]> {
  const endOf = (direction: 'asc' | 'desc') =>
    db.selectFrom('events').orderBy('id', direction).limit(1).select('id').executeTakeFirst();
  const [first, last] = [await endOf('asc'), await endOf('desc')];
  const events: object[] = [];
  if (!first || !last) return events;
  for (let from = first.id; from <= last.id; from += eventsAtOnce) {
    const piece = await db
      .selectFrom('events')
      .where('id', '>=', from)
      .where('id', '<', from + eventsAtOnce)
      .where('accountId', '=', id)
      .select(['name', 'props', 'createdAt'])
      .execute();
    events.push(...piece);
    await letOthersIn();
  }
  return events;
}
