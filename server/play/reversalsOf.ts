import type { MatchRecord } from '#wire/admin/matches';
import type { Account } from '../database/tables';
import { lowestRating } from './rating';

interface Reversal {
  side: 'a' | 'b';
  account: Account;
  rating: Pick<Account, 'rating' | 'wins' | 'losses'> | null; // as it will be; null: the match moved none
  xp: Pick<Account, 'xp'> | null;
}

/**
 * What can be taken back of a match, for each player among the `accounts`. Streaks and Bolts stay, and an erased player
 * has nothing left to take.
 */
export function reversalsOf(match: MatchRecord, accounts: readonly Account[]): Reversal[] {
  if (match.voidedAt !== null) return [];
  const sides = [
    { side: 'a', player: match.a, delta: match.ratingADelta, gained: match.xpA },
    { side: 'b', player: match.b, delta: match.ratingBDelta, gained: match.xpB },
  ] as const;
  return sides.flatMap(({ side, player, delta, gained }) => {
    const account = accounts.find(({ id }) => id === player?.id);
    if (!account || account.anonymizedAt !== null) return [];
    const [wins, losses] = match.winner === side ? [1, 0] : [0, 1];
    const rating = delta !== null && {
      rating: Math.max(lowestRating, account.rating - delta),
      wins: Math.max(0, account.wins - wins),
      losses: Math.max(0, account.losses - losses),
    };
    const xp = gained ? { xp: Math.max(0, account.xp - gained) } : null;
    return [{ side, account, rating: rating || null, xp }];
  });
}
