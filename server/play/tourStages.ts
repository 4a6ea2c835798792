/** The World Tour's stars as the server counts them. What a stage paid is remembered even if its stars are taken back. */

import { parseStageId, stageStars, stageUnlocked } from '#core/tour/tourProgression';
import { economyDefaults } from '#wire/store';
import type { TourResults, TourReward } from '#wire/tourResults';
import type { Queries } from '../database/openDatabase';
import { tooMany } from '../http/Refusal';
import { grantLooks } from '../store/grantLooks';
import type { World } from '../World';

const { tourBossBolts, tourStarBolts } = economyDefaults;

interface StageResult {
  stageId: string;
  won: boolean;
  scoreFor: number;
  scoreAgainst: number;
  challenge: boolean; // was met
  isWhole: boolean; // played to its end, as far as one can tell
}

export async function tourResults(db: Queries, accountId: string): Promise<TourResults> {
  const rows = await db
    .selectFrom('tourStages')
    .where('accountId', '=', accountId)
    .where((stage) => stage.or([stage('best', '>', 0), stage('wins', '>', 0)])) // others tell what was paid
    .select(['stageId', 'best', 'wins'])
    .execute();
  return Object.fromEntries(rows.map(({ stageId, best, wins }) => [stageId, { best, wins }]));
}

/**
 * Takes back the stars of one stage, or of all, for an account that is held. Gives those that there were, and how many
 * bounties for their bosses stay paid.
 */
export async function resetTour(
  tx: Queries,
  accountId: string,
  stageId: string | null,
): Promise<{ before: TourResults; bountiesKept: number }> {
  const results = await tourResults(tx, accountId);
  const before = Object.fromEntries(
    Object.entries(results).filter(([stage]) => stageId === null || stage === stageId),
  );
  let stages = tx
    .updateTable('tourStages')
    .set({ best: 0, wins: 0 })
    .where('accountId', '=', accountId)
    .returning(['stageId', 'paidBoss']);
  if (stageId !== null) stages = stages.where('stageId', '=', stageId);
  const kept = (await stages.execute()).filter((stage) => stage.paidBoss === 1 && before[stage.stageId]);
  return { before, bountiesKept: kept.length };
}

/** Counts a match for an account that is held. Gives what the player is told, and the Bolts it is worth. */
export async function countStage(
  tx: Queries,
  world: World,
  accountId: string,
  { stageId, won, scoreFor, scoreAgainst, challenge, isWhole }: StageResult,
  hasRoom: () => boolean, // for a stage that the account plays for the first time
): Promise<{ tour: TourReward; bolts: number }> {
  const rows = await tx.selectFrom('tourStages').where('accountId', '=', accountId).selectAll().execute();
  const held = rows.find((row) => row.stageId === stageId);
  const { best = 0, wins = 0, paidStars = 0, paidBoss = 0 } = held ?? {};
  const refuse = (note: 'invalid' | 'locked') => ({
    tour: { opponent: stageId, stars: 0, best, note },
    bolts: 0,
  });
  const stage = parseStageId(stageId);
  if (!stage || !isWhole) return refuse('invalid');
  const stars = Object.fromEntries(rows.map((row) => [row.stageId, row.best]));
  if (!stageUnlocked(stageId, stars)) return refuse('locked');
  if (!held && !hasRoom()) throw tooMany(); // the page keeps the result, and tells it again

  const earned = stageStars(won, scoreFor, scoreAgainst, challenge);
  const beatsBoss = won && stage.boss;
  const counted = {
    best: Math.max(best, earned),
    wins: won ? wins + 1 : wins,
    paidStars: Math.max(paidStars, earned),
    paidBoss: beatsBoss ? (1 as const) : paidBoss,
  };
  await tx
    .insertInto('tourStages')
    .values({ accountId, stageId, ...counted })
    .onConflict((conflict) => conflict.columns(['accountId', 'stageId']).doUpdateSet(counted))
    .execute();

  const tour: TourReward = { opponent: stageId, stars: earned, best: counted.best };
  if (beatsBoss) {
    const looks = [...stage.city.rewards];
    const origin = { source: 'tour', paid: 0, createdAt: world.now() } as const;
    tour.reward = { looks, granted: await grantLooks(tx, accountId, looks, origin) };
  }
  const newStars = counted.paidStars - paidStars;
  const bounty = beatsBoss && paidBoss === 0 ? tourBossBolts : 0;
  return { tour, bolts: newStars * tourStarBolts + bounty };
}
