import { sql } from 'kysely';
import { levelFromXp } from '#core/match/levelCurve';
import { parseRubber } from '#core/match/matchRules';
import { isRecord } from '#core/maths/canonicalJson';
import type { AccountUser } from '#wire/account';
import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { sendsMail } from '../mail/sendsMail';
import type { Services } from '../services';
import { utcDay } from '../utcDay';
import { heaviestBan } from './bans';
import { isLinkOut } from './mailLinks';
import { nextRenameAt } from './names';

/** The account as its own player reads it: every answer that carries `user` comes from here. */
export async function readUser(
  services: Services,
  accountId: string,
  db: Queries = services.database.db,
): Promise<AccountUser> {
  const now = services.world.now();
  // One statement: it is asked after nearly everything that a player does.
  const { owned, providers, unread, banKind, banReason, banEndsAt, ...account } = await db
    .selectFrom('accounts')
    .leftJoin(heaviestBan(db, accountId, now).as('ban'), (join) => join.onTrue())
    .where('accounts.id', '=', accountId)
    .selectAll('accounts')
    .select(['ban.kind as banKind', 'ban.reason as banReason', 'ban.endsAt as banEndsAt'])
    .select((row) => [
      row
        .selectFrom('ownedLooks')
        .where('accountId', '=', accountId)
        .select(sql<string | null>`string_agg("lookId", ',' order by "createdAt")`.as('ids'))
        .as('owned'),
      row
        .selectFrom('identities')
        .where('accountId', '=', accountId)
        .select(sql<string | null>`string_agg(provider, ',')`.as('names'))
        .as('providers'),
      row
        .selectFrom('messages')
        .where('accountId', '=', accountId)
        .where('seenAt', 'is', null)
        .select((message) => message.fn.countAll<number>().as('count'))
        .as('unread'),
    ])
    .executeTakeFirstOrThrow();
  const { pendingEmail } = account;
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
    looks: { owned: listed(owned), equipped: readEquipped(account) },
    loadout: { rubber: parseRubber(account.rubber) ?? 'inverted' },
    ...emailStanding(account, sendsMail(services.settings)),
    linkSent: pendingEmail !== null && (await isLinkOut(db, accountId, pendingEmail, now)),
    newsOptIn: account.newsOptIn === 1,
    hasPassword: account.passwordHash !== null,
    identities: listed(providers).map((provider) => ({ provider })),
    renames: account.renames,
    nextRenameAt: nextRenameAt(account),
    mustRename: account.mustRename === 1,
    unreadMessages: unread ?? 0,
    ban: banKind && { kind: banKind, reason: banReason ?? '', endsAt: banEndsAt },
    // Left out where nobody decided: the game's own default holds then.
    ...((isOperator || account.statsPanel === 1) && { statsPanel: true }),
  };
}

const listed = (ids: string | null): string[] => ids?.split(',') ?? [];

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
