import { getCatalogue } from '#core/catalogue/currentCatalogue';
import { defaultDailyCap, economyDefaults, parseEarnRecord, type StoreState } from '#wire/store';
import type { Queries } from '../database/openDatabase';
import type { Services } from '../services';
import { dayMs, utcDay } from '../utcDay';
import { offersFor, ownedLooks } from './offers';
import type { Wallet } from './wallet';

/** The Store as this player sees it. */
export async function storeState(
  { gameSettings, world }: Services,
  db: Queries,
  wallet: Wallet,
): Promise<StoreState> {
  const now = world.now();
  const today = utcDay(now);
  const day = wallet.day === today ? wallet : null;
  const { softCap } = economyDefaults;
  return {
    bolts: wallet.bolts,
    earnedToday: day?.earnedToday ?? 0,
    dailyCap: defaultDailyCap,
    softCap,
    firstWinDone: day?.firstWinDone === 1,
    resetsAt: (today + 1) * dayMs,
    levelBonusToday: day?.levelBonusToday ?? 0,
    levelBonusOwed: wallet.levelBonusOwed,
    friendEarnedToday: day?.friendEarnedToday ?? 0,
    rules: { ...economyDefaults, aiDailyXp: gameSettings.current.xp.aiDailyCap },
    ...offersFor(wallet.accountId, await ownedLooks(db, wallet.accountId), now),
    lastEarn: wallet.lastEarn === null ? null : parseEarnRecord(JSON.parse(wallet.lastEarn)),
    catalogHash: getCatalogue().hash,
  };
}
