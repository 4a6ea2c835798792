/**
 * Records a match of two accounts: rating, XP and Bolts of both, in one step.
 *
 * Whoever asks with the same match again is told the same again, and nothing is written.
 */

import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { RatingUpdate } from '#wire/account';
import type { XpSettings } from '#wire/gameSettings';
import { holdAccounts, type Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import type { Services } from '../services';
import type { PlayedMatch } from '../signalling/onlineServices';
import { dayMs, utcDay } from '../utcDay';
import type { Denial } from './awardOf';
import { payAward } from './payAward';
import { ratingAfter } from './rating';

type Told = [RatingUpdate, RatingUpdate];

export function recordMatch({ database, gameSettings, world }: Services, match: PlayedMatch): Promise<Told> {
  return database.transaction(async (tx) => {
    const players = await holdAccounts(tx, ...match.players);
    const known = await tx
      .selectFrom('matches')
      .where('id', '=', match.id)
      .select('answer')
      .executeTakeFirst();
    if (known?.answer) return JSON.parse(known.answer);

    const { xp: rules } = await gameSettings.at(tx, match.pairedAt); // who is losing may have changed them since
    const now = world.now();
    const isRanked = match.kind === 'ranked';
    const metToday = isRanked ? await matchesToday(tx, match.players, now) : 0;
    const isRepeat = isRanked && metToday >= rules.sameOpponentDailyLimit;
    const isShort = match.hits < rules.minHits || match.durationMs < rules.minMatchMs;
    const isNone = isShort && !isRanked;
    const notCounted = isNone ? 'short' : whyNotCounted(match, isShort, isRepeat);

    const record = async (side: Side): Promise<RatingUpdate> => {
      const account = players[side];
      const won = match.winner === side;
      const ranked = isRanked && !notCounted;
      const rating = ranked ? ratingAfter(account, players[otherSide(side)], won) : account.rating;
      const { xp } = await payAward(
        { world, rules },
        tx,
        account,
        match.id,
        {
          mode: isRanked ? 'online' : 'friend',
          won,
          xp: won ? winXp(account.winStreak, rules) : rules.onlineLoss,
          denied: notCounted ?? forfeitDenial(match, won, isShort),
          forfeit: match.forfeit !== null,
          tourBolts: 0,
        },
        notCounted ? {} : { rating, ...countedIn(account, match, side, won) },
      );
      return { ranked, rating, delta: rating - account.rating, xp };
    };
    const told: Told = [await record(0), await record(1)];
    if (isNone) return told; // two friends could make thousands in a minute, to be kept for good

    await tx
      .insertInto('matches')
      .values({
        id: match.id,
        mode: isRanked ? 'online' : 'friend',
        a: match.players[0],
        b: match.players[1],
        winner: match.winner === 0 ? 'a' : 'b',
        scoreA: match.score[0],
        scoreB: match.score[1],
        ratingADelta: told[0].ranked ? told[0].delta : null,
        ratingBDelta: told[1].ranked ? told[1].delta : null,
        xpA: told[0].xp?.gained ?? null,
        xpB: told[1].xp?.gained ?? null,
        forfeit: match.forfeit ? 1 : 0,
        notCounted,
        durationMs: Math.round(match.durationMs),
        hits: match.hits,
        waitMs: match.waitMs,
        ratingGap: match.ratingGap,
        answer: JSON.stringify(told),
        createdAt: now,
      })
      .execute();
    return told;
  });
}

/** How many ranked matches of the two have counted since midnight. */
async function matchesToday(tx: Queries, [one, other]: PlayedMatch['players'], now: number): Promise<number> {
  const { count } = await tx
    .selectFrom('matches')
    .where('mode', '=', 'online')
    .where('notCounted', 'is', null)
    .where('createdAt', '>=', utcDay(now) * dayMs)
    .where((match) => match.or([match.and({ a: one, b: other }), match.and({ a: other, b: one })]))
    .select((match) => match.fn.countAll<number>().as('count'))
    .executeTakeFirstOrThrow();
  return count;
}

/** Each win in a row before this one adds to it. */
function winXp(streak: number, { onlineWin, streakBonusMax, streakBonusPct }: XpSettings): number {
  return Math.round(onlineWin * (1 + (Math.min(streak, streakBonusMax) * streakBonusPct) / 100));
}

/** Null: it counts. That goes for an early forfeit too, or a loser could leave in time. */
function whyNotCounted(
  { forfeit, notCounted }: PlayedMatch,
  isShort: boolean,
  isRepeat: boolean,
): Denial | null {
  if (notCounted) return notCounted;
  if (isShort && !forfeit) return 'short';
  return isRepeat ? 'pair' : null;
}

function forfeitDenial({ forfeit }: PlayedMatch, won: boolean, isShort: boolean): Denial | null {
  if (!forfeit) return null;
  if (!won) return forfeit;
  return isShort ? 'walkover' : null;
}

function countedIn(
  account: Account,
  { kind, score }: PlayedMatch,
  side: Side,
  won: boolean,
): Partial<Account> {
  const winStreak = won ? account.winStreak + 1 : 0;
  const [wins, losses] = won ? [1, 0] : [0, 1];
  if (kind === 'friend') {
    return {
      winStreak,
      friendWins: account.friendWins + wins,
      friendLosses: account.friendLosses + losses,
    };
  }
  return {
    winStreak,
    wins: account.wins + wins,
    losses: account.losses + losses,
    pointsWon: account.pointsWon + score[side],
    pointsLost: account.pointsLost + score[otherSide(side)],
  };
}
