import type { ForfeitReason, RoomCloseReason } from '#wire/signalling';

export type EndReason =
  | 'match' // played to its end
  | 'unseen' // played to its end, but the last points didn't reach this device
  | 'forfeit' // somebody did not come back
  | 'opponent-left'
  | 'left'
  | 'unavailable' // there is no such match any more
  | 'elsewhere' // the player went on with it in another window
  | 'physics'; // the opponent's game runs another version

export interface OnlineResult {
  readonly won: boolean;
  readonly score: readonly [number, number]; // the player's first
  readonly reason: EndReason;
  readonly cause?: ForfeitReason | null; // of a forfeit; null: a lost connection
}

export type RematchNews =
  | { readonly s: 'offered' }
  | { readonly s: 'ready'; readonly ticket: string }
  | { readonly s: 'expired' }
  | { readonly s: 'closed'; readonly reason: RoomCloseReason };
