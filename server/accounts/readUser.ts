import { levelFromXp } from '#core/match/levelCurve';
import { parseRubber } from '#core/match/matchRules';
import { isRecord } from '#core/maths/canonicalJson';
import type { AccountUser } from '#wire/account';
import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { sendsMail } from '../mail/sendsMail';
import type { Services } from '../services';
import { utcDay } from '../utcDay';
import { activeBan } from './bans';
import { nextRenameAt } from './names';

/** The account as its own player reads it: every answer that carries `user` comes from here. */
export async function readUser(
  services: Services,
  accountId: string,
  db: Queries = services.database.db,
): Promise<AccountUser> {
  const account = await db
    .selectFrom('accounts')
    .where('id', '=', accountId)
    .selectAll()
    .executeTakeFirstOrThrow();
  const owned = await db
    .selectFrom('ownedLooks')
    .where('accountId', '=', accountId)
    .orderBy('createdAt')
    .select('lookId')
    .execute();
  const identities = await db
    .selectFrom('identities')
    .where('accountId', '=', accountId)
    .select('provider')
    .execute();
  const unread = await db
    .selectFrom('messages')
    .where('accountId', '=', accountId)
    .where('seenAt', 'is', null)
    .select((row) => row.fn.countAll<number>().as('count'))
    .executeTakeFirstOrThrow();
  const now = services.world.now();
  const isToday = account.xpDay === utcDay(now);
  const isOperator = account.role !== 'player';

  return {
    id: account.id,
    username: account.username,
    country: account.country,
    role: account.role,
    isAdmin: isOperator,
    isOwner: account.isOwner === 1,
    stats: {
      rating: account.rating,
      online: { wins: account.wins, losses: account.losses },
      friend: { wins: account.friendWins, losses: account.friendLosses },
      single: { played: account.singlePlayed },
    },
    level: levelFromXp(account.xp).level,
    xp: account.xp,
    resets: account.resets,
    winStreak: account.winStreak,
    aiXpToday: isToday ? account.aiXpToday : 0,
    friendXpToday: isToday ? account.friendXpToday : 0,
    looks: { owned: owned.map((look) => look.lookId), equipped: readEquipped(account) },
    loadout: { rubber: parseRubber(account.rubber) ?? 'inverted' },
    ...emailStanding(account, sendsMail(services.settings)),
    newsOptIn: account.newsOptIn === 1,
    hasPassword: account.passwordHash !== null,
    identities,
    renames: account.renames,
    nextRenameAt: nextRenameAt(account),
    mustRename: account.mustRename === 1,
    unreadMessages: unread.count,
    ban: await activeBan(db, accountId, now),
    // Left out where nobody decided: the game's own default holds then.
    ...((isOperator || account.statsPanel === 1) && { statsPanel: true }),
  };
}

/** Look type to look id. */
export function readEquipped(account: Account): Record<string, string> {
  const equipped: unknown = JSON.parse(account.equipped);
  if (!isRecord(equipped)) return {};
  return Object.fromEntries(
    Object.entries(equipped).filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  );
}

/** Without mail nobody is asked for an address, and nobody is locked for want of one. */
export function emailStanding(account: Account, mailIsOn: boolean) {
  const isAsked = mailIsOn && account.emailExempt === 0;
  return {
    email: account.email,
    pendingEmail: account.pendingEmail,
    emailConfirmed: account.email !== null,
    emailLocked: isAsked && account.email === null,
    needsEmail: isAsked && account.email === null && account.pendingEmail === null,
  };
}
