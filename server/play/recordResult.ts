/**
 * Records a match against the computer, as the player's own device tells it.
 *
 * Nobody else saw it, so the limits of the day keep it small, and the matches told of have to fit into the time that
 * has passed, each at the least that one takes. One that doesn't fit yet is kept by the page, and told again. Results
 * may come long after their match, several at once, and again when an answer was lost: each has an id.
 */

import type { AiLevel } from '#core/opponent/aiProfile';
import { isWonGameScore } from '#core/tour/tourProgression';
import type { XpUpdate } from '#wire/account';
import { defaultGameConfig } from '#wire/gameSettings';
import type { ResultEarn } from '#wire/store';
import type { TourReward } from '#wire/tourResults';
import { hashToken, newId } from '../accounts/secrets';
import { holdAccounts, type Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { tooMany } from '../http/Refusal';
import type { Services } from '../services';
import { payAward } from './payAward';
import { countStage } from './tourStages';

export interface ToldResult {
  id?: string; // the page's own; older ones give none
  difficulty: AiLevel;
  won: boolean;
  scoreFor: number;
  scoreAgainst: number;
  durationMs: number;
  tour: { stageId: string; challenge: boolean } | null;
}

interface ResultAnswer {
  xp: XpUpdate | null;
  bolts: ResultEarn | null;
  tour?: TourReward;
}

const winXp: Readonly<Record<AiLevel, number>> = { easy: 10, medium: 15, hard: 20, pro: 30 };
const lossShare = 0.4;
const clockSlackMs = 5000; // between two clocks: the player's and ours, or those of two machines
const advanceMs = 15 * 60_000; // that a new account has: several devices may play at the same time

export function recordResult(
  { database, gameSettings, world }: Services,
  accountId: string,
  result: ToldResult,
  hasRoom: (kind: 'result' | 'stage') => boolean = () => true, // a result without takes the place of the oldest
): Promise<ResultAnswer> {
  const rules = gameSettings.current.xp;
  const { difficulty, won, scoreFor, scoreAgainst, durationMs } = result;
  // Operators may ask for more before a match brings XP. Stars don't hang on that.
  const leastMs = Math.min(rules.minMatchMs, defaultGameConfig.xp.minMatchMs);
  const isWhole =
    (won ? isWonGameScore(scoreFor, scoreAgainst) : isWonGameScore(scoreAgainst, scoreFor)) &&
    durationMs >= leastMs;
  const id = result.id === undefined ? newId(world) : matchIdOf(accountId, result.id);

  return database.transaction(async (tx) => {
    const [account] = await holdAccounts(tx, accountId);
    const toldBefore = await (result.id === undefined
      ? answerToSame(tx, accountId, result)
      : answerTo(tx, id));
    if (toldBefore) return JSON.parse(toldBefore);

    const now = world.now();
    const { createdAt, toldUntil } = account;
    // A time to come was written while the server's clock was ahead. It counts from now.
    const known = toldUntil !== null && toldUntil <= now + clockSlackMs ? toldUntil : null;
    // Not by its own length: a match that was paused for hours on one device would hold up those of the others.
    const until = (known ?? Math.min(toldUntil ?? createdAt, now) - advanceMs) + leastMs;
    if (isWhole && known !== null && until > now + clockSlackMs) throw tooMany();

    const stage = result.tour && { ...result, ...result.tour, isWhole };
    const counted = stage && (await countStage(tx, world, accountId, stage, () => hasRoom('stage')));
    const answer: ResultAnswer = { xp: null, bolts: null, ...(counted && { tour: counted.tour }) };
    if (counted?.tour.note) return answer;

    const xp = won ? winXp[difficulty] : Math.floor(winXp[difficulty] * lossShare);
    const denied = isWhole && durationMs >= rules.minMatchMs ? null : 'short';
    const paid = await payAward(
      { world, rules },
      tx,
      account,
      id,
      { mode: 'single', won, xp, denied, forfeit: false, tourBolts: counted?.bolts ?? 0 },
      isWhole ? { ...countedIn(account, won), toldUntil: Math.min(until, now) } : {},
    );
    if (!isWhole) return { ...answer, ...paid }; // made-up ones would be kept for ever
    if (!hasRoom('result')) await deleteOldest(tx, accountId);
    await tx
      .insertInto('matches')
      .values({
        id,
        mode: 'single',
        detail: detailOf(result),
        a: accountId,
        winner: won ? 'a' : 'b',
        scoreA: scoreFor,
        scoreB: scoreAgainst,
        xpA: paid.xp.gained,
        durationMs,
        answer: JSON.stringify(answer), // the account itself tells what it earned
        createdAt: now,
      })
      .execute();
    return { ...answer, ...paid };
  });
}

const detailOf = ({ difficulty, tour }: ToldResult): string =>
  tour ? `tour:${tour.stageId}` : `quick:${difficulty}`;

const countedIn = ({ singlePlayed, singleWon }: Account, won: boolean): Partial<Account> => ({
  singlePlayed: singlePlayed + 1,
  singleWon: won ? singleWon + 1 : singleWon,
});

/** The newest have to stay: by them a result that is told again is known. */
async function deleteOldest(tx: Queries, accountId: string): Promise<void> {
  const single = tx.selectFrom('matches').where('a', '=', accountId).where('mode', '=', 'single');
  const oldest = single.orderBy('createdAt').limit(1).select('id');
  await tx.deleteFrom('matches').where('id', '=', oldest).execute();
}

/** The same each time that the page tells of the match, and of no other player's. */
const matchIdOf = (accountId: string, id: string): string => hashToken(`${accountId} ${id}`).slice(0, 20);

async function answerTo(tx: Queries, matchId: string): Promise<string | null> {
  const told = tx.selectFrom('matches').where('id', '=', matchId).select('answer');
  return (await told.executeTakeFirst())?.answer ?? null;
}

/** Without an id: what was answered to the last result against this opponent, if it was the same. */
async function answerToSame(tx: Queries, accountId: string, result: ToldResult): Promise<string | null> {
  const last = await tx
    .selectFrom('matches')
    .where('a', '=', accountId)
    .where('detail', '=', detailOf(result))
    .orderBy('createdAt', 'desc')
    .limit(1)
    .select(['winner', 'scoreA', 'scoreB', 'durationMs', 'answer'])
    .executeTakeFirst();
  const isSame =
    last?.winner === (result.won ? 'a' : 'b') &&
    last.scoreA === result.scoreFor &&
    last.scoreB === result.scoreAgainst &&
    last.durationMs === result.durationMs;
  return isSame ? last.answer : null;
}
