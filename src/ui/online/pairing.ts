/** What two players are told about the match that they meet in. */

import type { MatchKind } from '#core/match/matchRules';
import type { PlayerSummary } from '#wire/account';

export const friendMatchNote = 'Friendly match: no rating change, XP counts';
export const guestMatchNote = 'As a guest: casual match, no XP, nothing saved';

export const lobbyTitles: Readonly<Record<MatchKind, string>> = {
  ranked: '1v1 ranked',
  friend: 'Play a friend',
  casual: 'Play a friend',
  guest: 'Guest quick match',
};

type Player = Readonly<Pick<PlayerSummary, 'guest'>>;

export function pairedNote(kind: MatchKind, me: Player, opponent: Player): string | null {
  if (kind === 'friend') return friendMatchNote;
  if (kind !== 'casual') return null;
  if (me.guest) return "You're playing as a guest: casual match, no XP";
  if (opponent.guest) return 'Your friend joined as a guest: casual match, no XP';
  return 'Casual match: no XP';
}

export function showsRating(kind: MatchKind, opponent: Player): boolean {
  return kind === 'ranked' && !opponent.guest;
}
