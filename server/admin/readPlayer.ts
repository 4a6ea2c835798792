/*
 * Gathers what an operator sees of one player from the account row and the tables around it. The
 * counts come in one query, the lists in one each, and the tour's results are reduced by
 * tourTotals, which the tour route uses too. The account is passed in already read, so a caller
 * that has just changed it must pass the new row. The operator matters only for canEdit, and one
 * now serves for sessions, bans and the day's XP alike.
 */
import { levelFromXp } from '#core/match/levelCurve';
import { parseStageId } from '#core/tour/tourProgression';
import type { AdminPlayer, TourAnswer } from '#wire/admin/players';
import type { TourResults } from '#wire/tourResults';
import { unusedSessionMs } from '../accounts/Sessions';
import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { tourResults } from '../play/tourStages';
import { utcDay } from '../utcDay';
import { mayEdit } from './ranks';

const mailsShown = 20;
const entriesShown = 100; // bans, and notes: every change of a player is answered with them

/** An account with all that an operator's page of a player shows. Columns by name: secrets stay where they are. */
export async function readPlayer(
  db: Queries,
  account: Account,
  operator: Pick<Account, 'id' | 'role' | 'isOwner'>,
  now: number,
): Promise<AdminPlayer> {
  const { id } = account;
  // Four subqueries in a select without a table, so exactly one row comes back even for a player
  // who has nothing, and the OrThrow below doesn't fail on such a player. Without a wallet bolts
  // is null, whereas the counts are 0. A session counts as active only if it was used less than
  // unusedSessionMs ago.
  const { bolts, looksOwned, activeSessions, unreadMessages } = await db
    .selectNoFrom(({ fn, selectFrom }) => {
      // The type argument converts nothing; the database driver has to deliver numbers.
      const count = fn.countAll<number>().as('count');
      return [
        selectFrom('wallets').where('accountId', '=', id).select('bolts').as('bolts'),
        selectFrom('ownedLooks').where('accountId', '=', id).select(count).as('looksOwned'),
        selectFrom('sessions')
          .where('accountId', '=', id)
          .where('lastUsedAt', '>', now - unusedSessionMs)
          .select(count)
          .as('activeSessions'),
        selectFrom('messages')
          .where('accountId', '=', id)
          .where('seenAt', 'is', null)
          .select(count)
          .as('unreadMessages'),
      ];
    })
    .executeTakeFirstOrThrow();
  const identities = await db
    .selectFrom('identities')
    .where('accountId', '=', id)
    .select(['provider', 'email', 'createdAt'])
    .execute();
  const tour = tourTotals(await tourResults(db, id));
  // A left join, so a ban whose creator is not found stays in the list, just without a name. Both
  // tables have id and createdAt, which is why these are prefixed. Newest first goes by id, and
  // past the limit the oldest drop out.
  const bans = await db
    .selectFrom('bans')
    .leftJoin('accounts as by', 'by.id', 'bans.createdBy')
    .where('accountId', '=', id)
    .orderBy('bans.id', 'desc')
    .limit(entriesShown)
    .select(['bans.id', 'kind', 'reason', 'note', 'bans.createdAt', 'endsAt', 'liftedAt'])
    .select('by.username as byName')
    .execute();
  const notes = await db
    .selectFrom('notes')
    .leftJoin('accounts as by', 'by.id', 'notes.createdBy')
    .where('accountId', '=', id)
    .orderBy('notes.id', 'desc')
    .limit(entriesShown)
    .select(['text', 'notes.createdAt', 'by.username as byName'])
    .execute();
  const mail = await db
    .selectFrom('mails')
    .where('accountId', '=', id)
    .orderBy('id', 'desc')
    .limit(mailsShown)
    .select(['kind', 'status', 'createdAt'])
    .execute();
  // The two sums of today's XP belong to the day in xpDay. If that was yesterday, the page shows 0
  // for both, though the row still holds the old numbers.
  const isToday = account.xpDay === utcDay(now);

  // Flags stored as 1 or 0 go out as booleans. The email of an identity, deletedBy, a ban's note
  // and the operators' names are left out when empty, not sent as null. An anonymized account
  // can't be edited by anyone, whatever their rank. A ban is active while it isn't lifted and has
  // no end or one after now: with endsAt equal to now it is already over.
  return {
    id,
    username: account.username,
    country: account.country,
    role: account.role,
    isOwner: account.isOwner === 1,
    canEdit: account.anonymizedAt === null && mayEdit(operator, account),
    createdAt: account.createdAt,
    rating: account.rating,
    wins: account.wins,
    losses: account.losses,
    level: levelFromXp(account.xp).level,
    xp: account.xp,
    resets: account.resets,
    winStreak: account.winStreak,
    bolts,
    friendWins: account.friendWins,
    friendLosses: account.friendLosses,
    singlePlayed: account.singlePlayed,
    singleWon: account.singleWon,
    pointsWon: account.pointsWon,
    pointsLost: account.pointsLost,
    aiXpToday: isToday ? account.aiXpToday : 0,
    friendXpToday: isToday ? account.friendXpToday : 0,
    tourStars: tour.stars,
    tourBosses: tour.bosses,
    looksOwned: looksOwned ?? 0,
    lastPlayedAt: account.lastPlayedAt,
    renames: account.renames,
    newsOptIn: account.newsOptIn === 1,
    identities: identities.map(({ email, ...identity }) => ({ ...identity, ...(email && { email }) })),
    providers: identities.map(({ provider }) => provider),
    google: identities.some(({ provider }) => provider === 'google'),
    hasPassword: account.passwordHash !== null,
    email: account.email,
    pendingEmail: account.pendingEmail,
    emailExempt: account.emailExempt === 1,
    statsPanel: account.statsPanel === 1,
    mustRename: account.mustRename === 1,
    leaderboardHidden: account.leaderboardHidden === 1,
    deletedAt: account.deletedAt,
    ...(account.deletedBy && { deletedBy: account.deletedBy }),
    anonymizedAt: account.anonymizedAt,
    bans: bans.map(({ id: ban, byName, note, ...rest }) => ({
      ...rest,
      id: String(ban),
      active: rest.liftedAt === null && (rest.endsAt === null || rest.endsAt > now),
      ...(byName && { createdByName: byName }),
      ...(note && { note }),
    })),
    notes: notes.map(({ byName, ...note }) => ({ ...note, ...(byName && { adminName: byName }) })),
    mail,
    unreadMessages: unreadMessages ?? 0,
    activeSessions: activeSessions ?? 0,
  };
}

/**
 * Four stages with a best of 3, one of them a boss, give 12 stars and 1 boss; no results give 0
 * and 0. A boss counts once it has at least one star. A stage that parseStageId doesn't know still
 * adds its stars, but is no boss.
 */
export function tourTotals(results: TourResults): Pick<TourAnswer, 'stars' | 'bosses'> {
  const stages = Object.entries(results);
  return {
    stars: stages.reduce((sum, [, { best }]) => sum + best, 0),
    bosses: stages.filter(([stage, { best }]) => best > 0 && parseStageId(stage)?.boss).length,
  };
}
