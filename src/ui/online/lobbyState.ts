/** What the screens between the menus and an online match are told of it. */

import type { ArcadeFlags } from '#core/match/matchRules';
import type { PlayerSummary } from '#wire/account';
import type { QueueNews } from '#wire/signalling';

/** How a screen may start an online match. */
export type OnlineRequest =
  | { readonly kind: 'quick' } // ranked, by the queue
  | { readonly kind: 'guest' } // by the guests' own queue
  | { readonly kind: 'create'; readonly arcade?: ArcadeFlags; readonly guest?: boolean }
  | { readonly kind: 'join'; readonly code: string; readonly guest?: boolean };

export interface QueueStatus extends Readonly<QueueNews> {
  readonly at: number; // monotonic ms, when it arrived
}

interface Pair {
  readonly opponent: PlayerSummary;
  readonly me: PlayerSummary;
  readonly resumed: boolean; // after a reload
  readonly free?: boolean; // to leave the resumed match, which costs nothing by now
}

export type LobbyState =
  | { readonly s: 'connecting'; readonly resumed: boolean; readonly isBlocked?: boolean } // the site itself answers
  | { readonly s: 'searching'; readonly status: QueueStatus | null }
  | { readonly s: 'waiting'; readonly code: string; readonly isAgain?: boolean } // for a friend, who was here before
  | { readonly s: 'joined' } // a room whose maker is away for a moment
  | ({ readonly s: 'connecting-peer' } & Pair)
  | ({ readonly s: 'connect-failed' } & Pair)
  | { readonly s: 'cancelled'; readonly message: string; readonly isAlone?: boolean } // and searches on
  | {
      readonly s: 'error';
      readonly message: string;
      readonly code?: string;
      readonly reload?: boolean;
      readonly again?: OnlineRequest; // worth another try
    };
