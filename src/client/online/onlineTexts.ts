/** What the result screen says of an online match. */

import type { MatchKind } from '#core/match/matchRules';
import { serverNow } from '#net/serverClock';
import { tooShortRating } from '#ui/menus/xpNews';
import type { PlayerBan, RatingUpdate } from '#wire/account';
import { onlineBanText } from '#wire/serviceNotices';
import type { CancelReason } from '#wire/signalling';
import type { EndReason, OnlineResult } from './onlineResult';

/** Under the score. `ban`: of the player's account, by now. */
export function endText({ reason, won, cause }: OnlineResult, ban?: PlayerBan | null): string {
  switch (reason) {
    case 'match':
      return '';
    case 'forfeit':
      if (cause === 'removed') {
        return onlineBanText(ban, serverNow()) ?? 'An operator took you out of the match.';
      }
      if (cause === 'unserved') return 'You kept your opponent waiting, and they left.';
      return won ? 'Your opponent did not come back.' : 'You were disconnected too long.';
    case 'opponent-left':
      return 'Your opponent left the match.';
    case 'left':
      return 'You left the match.';
    case 'unseen':
      return 'The match was decided while you had no connection to your opponent.';
    case 'unavailable':
      return 'That match is no longer available.';
    case 'elsewhere':
      return 'Your match goes on in another window.';
    case 'physics':
      return "Your opponent's game runs a different version. Reload to update, then play again.";
  }
}

const cancelledTexts: Readonly<Record<CancelReason, string>> = {
  left: 'Your opponent left before the match started. Nothing was counted: no rating, no XP.',
  absent: "The match didn't begin, as one of you was away. Nothing was counted, and the search goes on.",
  unlinked: "The connection didn't come about, so the match was cancelled. Nothing was counted.",
  idle: 'Nobody had played for a while, so the match ended without a winner. Nothing was counted.',
  closed: 'The match was closed. Nothing was counted: no rating, no XP.',
};

export const cancelledText = (why: CancelReason): string => cancelledTexts[why];

/** Whether the match took place here. */
export const wasPlayed = (reason: EndReason): boolean =>
  reason !== 'unavailable' && reason !== 'elsewhere' && reason !== 'physics';

/** To its end, after which the players may go on. */
export const isPlayedOut = (reason: EndReason): boolean => reason === 'match' || reason === 'unseen';

/** Whether rating and XP may come of it. */
export const isCounted = (reason: EndReason): boolean =>
  isPlayedOut(reason) || reason === 'forfeit' || reason === 'opponent-left';

export const isForfeit = (reason: EndReason): boolean =>
  reason === 'forfeit' || reason === 'opponent-left' || reason === 'left';

const casualLine = 'Casual match: no XP';
const friendLine = 'Friendly match';

export function ratingLine(kind: MatchKind, update: Readonly<RatingUpdate>): string | null {
  const { ranked, rating, delta, xp } = update;
  if (kind === 'guest') return null;
  if (kind === 'casual') return casualLine;
  if (ranked) return `Rating ${rating} (${delta >= 0 ? '+' : ''}${delta})`;
  if (kind === 'friend') return friendLine;
  if (xp?.note === 'short') return tooShortRating;
  if (xp?.note === 'cap') return 'Already played this opponent 3 times today: no rating or XP';
  return "This match didn't count for rating";
}

export function pendingRatingLine(kind: MatchKind): string | null {
  if (kind === 'guest') return null;
  if (kind === 'casual') return casualLine;
  return kind === 'friend' ? friendLine : 'Updating rating…';
}

/** How a match ended, for telemetry. */
export function finishReason({ reason, won }: OnlineResult): string {
  if (reason === 'forfeit') return won ? 'forfeit-win' : 'forfeit-loss';
  return reason === 'opponent-left' ? 'opponent-left' : 'completed';
}
