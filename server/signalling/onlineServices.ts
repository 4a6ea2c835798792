/** What online play needs of the rest of the server. */

import type { MatchKind } from '#core/match/matchRules';
import type { PlayerSummary, RatingUpdate } from '#wire/account';
import type { MatchEnd } from './judgeResults';

/** Why somebody may not do what they asked for. */
export interface Refused {
  code: string; // for the client
  message: string; // one sentence for the player
}

export type Identified = { player: PlayerSummary; sessionId: string } | { refused: Refused };

/** A match of two accounts, as it ended. */
export interface PlayedMatch extends MatchEnd {
  id: string;
  kind: Extract<MatchKind, 'ranked' | 'friend'>;
  players: [string, string]; // account ids
  pairedAt: number; // the rules of that moment hold for it
  waitMs: number | null; // in the queue
  ratingGap: number;
}

export interface Accounts {
  /** The player behind a sign-in token, with their looks and rubber, or why they may not play online. */
  identify(token: string): Promise<Identified>;

  /** Whether the sign-in still stands: a new password ends all others. */
  isSignedIn(sessionId: string): Promise<boolean>;

  /**
   * Writes rating, XP and Bolts, and answers each side's own figures. After a fault or a restart the same match comes
   * again, with the same id: then nothing is written twice, and the answer is the same.
   */
  recordMatch(match: PlayedMatch): Promise<[RatingUpdate, RatingUpdate]>;
}

/** For the operators' figures: a search began, or met an opponent. A pair is told twice. */
export type TellSearch = (
  event: 'search_joined' | 'search_paired',
  kind: MatchKind,
  address: string, // of the household
) => void;

/** Keeps the rooms over a restart, as texts by their codes. */
export interface RoomStore {
  readAll(): Promise<string[]>;
  /** Null: the room has closed. */
  write(rooms: ReadonlyMap<string, string | null>): Promise<void>;
}
