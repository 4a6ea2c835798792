/** The signed-in player and what the server answers about results. Times are ms since the epoch. */

import type { LookSet } from '#core/catalogue/lookTypes';
import type { RubberKind } from '#core/match/matchRules';

export interface WinsAndLosses {
  wins: number;
  losses: number;
}

export interface PlayerBan {
  kind: string; // `online`, or a full ban
  endsAt: number | null;
  reason: string;
}

export interface OwnedLooks {
  owned: string[];
  equipped: Partial<LookSet>;
}

/** As the server returns it. Older servers leave out what they don't keep, which hides the feature. */
export interface AccountUser {
  id: string;
  username: string;
  country: string;
  role: string;
  isAdmin?: boolean;
  isOwner?: boolean;
  stats: {
    rating: number;
    online: WinsAndLosses;
    friend?: WinsAndLosses;
    single: { played: number };
  };
  level?: number;
  resets?: number;
  xp: number;
  looks?: OwnedLooks;
  loadout?: { rubber: RubberKind };
  email?: string | null;
  pendingEmail?: string | null;
  emailConfirmed?: boolean;
  emailLocked?: boolean;
  needsEmail?: boolean;
  newsOptIn?: boolean;
  hasPassword?: boolean;
  identities?: { provider: string }[];
  statsPanel?: boolean;
  renames?: number;
  nextRenameAt?: number | null;
  mustRename?: boolean;
  unreadMessages?: number;
  aiXpToday?: number;
  friendXpToday?: number;
  winStreak?: number;
  ban?: PlayerBan | null;
}

/** A player as online play shows one. */
export interface PlayerSummary {
  id: string;
  name: string;
  country: string;
  rating: number;
  level: number;
  resets: number;
  guest?: boolean;
  looks?: Partial<LookSet>;
  rubber?: RubberKind;
}

/** Why a result earned no or less XP. */
export type XpNote = 'short' | 'forfeit' | 'left' | 'cap' | null;

export interface XpUpdate {
  gained: number; // by this match
  note: XpNote;
  xp: number; // of the account, after it
  level: number;
  leveledUp: boolean;
}

export interface RatingUpdate {
  ranked: boolean; // false: the match did not count
  rating: number;
  delta: number;
  xp: XpUpdate | null;
}

export type NoEarnReason =
  'short' | 'too-soon' | 'ai-cap' | 'pair-cap' | 'friend-cap' | 'daily-cap' | 'forfeit';

/** The Bolts a result earned. */
export interface EarnRecord {
  at: number;
  gained: number;
  levelBonus: number;
  capped: boolean;
  firstWin: number;
  tour: number;
  halfRate: boolean;
  reason: NoEarnReason | null;
}
