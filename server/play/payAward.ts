import type { XpUpdate } from '#wire/account';
import type { XpSettings } from '#wire/gameSettings';
import type { ResultEarn } from '#wire/store';
import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { openWallet, payMatch } from '../store/wallet';
import { utcDay } from '../utcDay';
import type { World } from '../World';
import { awardOf, type PlayedShare } from './awardOf';

/** Writes what a match brings a player whose account is held, with the other `changes` that it makes to the account. */
export async function payAward(
  { world, rules }: { world: World; rules: XpSettings },
  tx: Queries,
  account: Account,
  matchId: string,
  share: PlayedShare,
  changes: Partial<Account>,
): Promise<{ xp: XpUpdate; bolts: ResultEarn }> {
  const now = world.now();
  const wallet = await openWallet(tx, world, account.id);
  const award = awardOf(share, account, wallet, rules, utcDay(now));
  await tx
    .updateTable('accounts')
    .set({ ...changes, ...award.account, lastPlayedAt: now })
    .where('id', '=', account.id)
    .execute();
  const lastEarn = JSON.stringify({ ...award.earning, at: now, ref: matchId });
  const balance = await payMatch(tx, world, wallet, award.gains, matchId, { ...award.wallet, lastEarn });
  return { xp: award.xp, bolts: { ...award.earning, balance } };
}
