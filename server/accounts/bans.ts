import type { PlayerBan } from '#wire/account';
import type { Queries } from '../database/openDatabase';
import { dayMs } from '../utcDay';
import type { World } from '../World';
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

/** Of the bans in force now the one that shuts out most, and of those the last. */
export const heaviestBan = (db: Queries, accountId: string, now: number) =>
  bansInForce(db, now)
    .where('accountId', '=', accountId)
    .orderBy('kind') // "full" before "online"
    .orderBy('id', 'desc')
    .limit(1)
    .select(['kind', 'endsAt', 'reason']);

const longDay = new Intl.DateTimeFormat('en-GB', { dateStyle: 'long', timeZone: 'UTC' });

/** Goes on a sentence about a ban. */
export const untilDay = (endsAt: number | null): string =>
  endsAt === null ? '' : ` until ${longDay.format(endsAt)}`;

export async function activeBan(db: Queries, accountId: string, now: number): Promise<PlayerBan | null> {
  return (await heaviestBan(db, accountId, now).executeTakeFirst()) ?? null;
}

/** For an account that is held. Gives the ban's id. `by` is the operator's account. */
export async function banPlayer(
  tx: Queries,
  world: World,
  accountId: string,
  { kind, reason, days, note }: NewBan,
  by: string | null = null,
): Promise<number> {
  const now = world.now();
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
}

/** False when it was no longer in force. */
export async function liftBan(
  tx: Queries,
  world: World,
  id: number,
  by: string | null = null,
): Promise<boolean> {
  const now = world.now();
  const lifted = await tx
    .updateTable('bans')
    .set({ liftedAt: now, liftedBy: by })
    .where('id', 'in', bansInForce(tx, now).where('id', '=', id).select('id'))
    .returning('id')
    .executeTakeFirst();
  return lifted !== undefined;
}
