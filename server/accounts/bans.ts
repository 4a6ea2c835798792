import type { PlayerBan } from '#wire/account';
import { holdAccounts, type Queries } from '../database/openDatabase';
import type { Services } from '../services';
import { dayMs } from '../utcDay';
import { endSessions } from './Sessions';

interface NewBan {
  kind: 'full' | 'online'; // refuses the sign-in, or only online play
  reason: string; // the player reads it
  days: number | null; // null: until lifted
  note?: string; // for the operators
}

/** Of all players: neither lifted nor over. */
export const bansInForce = (db: Queries, now: number) =>
  db
    .selectFrom('bans')
    .where('liftedAt', 'is', null)
    .where((ban) => ban.or([ban('endsAt', 'is', null), ban('endsAt', '>', now)]));

/** The ban in force now, the heavier one of two. */
export async function activeBan(db: Queries, accountId: string, now: number): Promise<PlayerBan | null> {
  const bans = await bansInForce(db, now)
    .where('accountId', '=', accountId)
    .select(['kind', 'endsAt', 'reason'])
    .orderBy('id', 'desc')
    .execute();
  return bans.find((ban) => ban.kind === 'full') ?? bans[0] ?? null;
}

/** Gives the ban's id. `by` is the operator's account. */
export function banPlayer(
  { database, world }: Services,
  accountId: string,
  { kind, reason, days, note }: NewBan,
  by: string | null = null,
): Promise<number> {
  const now = world.now();
  return database.transaction(async (tx) => {
    await holdAccounts(tx, accountId);
    const ban = await tx
      .insertInto('bans')
      .values({
        accountId,
        kind,
        reason,
        note: note ?? null,
        createdAt: now,
        createdBy: by,
        endsAt: days === null ? null : now + days * dayMs,
      })
      .returning('id')
      .executeTakeFirstOrThrow();
    if (kind === 'full') await endSessions(tx, accountId);
    return ban.id;
  });
}

export async function liftBan(
  { database, world }: Services,
  id: number,
  by: string | null = null,
): Promise<void> {
  await database.db
    .updateTable('bans')
    .set({ liftedAt: world.now(), liftedBy: by })
    .where('id', '=', id)
    .where('liftedAt', 'is', null)
    .execute();
}
