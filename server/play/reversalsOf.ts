import type { MatchRecord } from '#wire/admin/matches';
import type { Account } from '../database/tables';
import { lowestRating } from './rating';

type Progress = Partial<Pick<Account, 'rating' | 'wins' | 'losses' | 'xp'>>; // what the match changed

interface Reversal {
  side: 'a' | 'b';
  accountId: string;
  before: Progress;
  after: Progress;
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
    if (!account || account.anonymizedAt !== null || (delta === null && !gained)) return [];
    const { id: accountId, rating, wins, losses, xp } = account;
    const [won, lost] = match.winner === side ? [1, 0] : [0, 1];
    const before = { ...(delta !== null && { rating, wins, losses }), ...(gained && { xp }) };
    const after = {
      ...(delta !== null && {
        rating: Math.max(lowestRating, rating - delta),
        wins: Math.max(0, wins - won),
        losses: Math.max(0, losses - lost),
      }),
      ...(gained && { xp: Math.max(0, xp - gained) }),
    };
    return [{ side, accountId, before, after }];
  });
}
