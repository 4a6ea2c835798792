/** The signed-in player and what the server answers about results. Times are ms since the epoch. */

import { type LookSet, lookTypes } from '#core/catalogue/lookTypes';
import { parseRubber, type RubberKind } from '#core/match/matchRules';
import { isRecord } from '#core/maths/canonicalJson';
import { isNumber, isText, numberOr } from './readFields';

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
  linkSent?: boolean; // one that confirms `pendingEmail` lies in its mailbox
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

/** The record is kept whole; only what the game can't do without is looked at. */
export function isAccountUser(value: unknown): value is AccountUser {
  if (!isRecord(value) || !isRecord(value.stats)) return false;
  const { rating, online, single } = value.stats;
  return (
    [value.id, value.username, value.country, value.role].every(isText) &&
    isNumber(value.xp) &&
    isNumber(rating) &&
    isWinsAndLosses(online) &&
    isRecord(single) &&
    isNumber(single.played)
  );
}

export function isWinsAndLosses(value: unknown): value is WinsAndLosses {
  return isRecord(value) && isNumber(value.wins) && isNumber(value.losses);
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

export function parsePlayerSummary(value: unknown): PlayerSummary | null {
  if (!isRecord(value)) return null;
  const { id, name, country, rating, level, resets, guest, looks } = value;
  if (!isText(id) || !isText(name) || !isText(country) || !isNumber(rating)) return null;
  const rubber = parseRubber(value.rubber);
  return {
    id,
    name,
    country,
    rating,
    level: numberOr(1, level),
    resets: numberOr(0, resets),
    ...(guest === true && { guest }),
    ...(isRecord(looks) && {
      looks: Object.fromEntries(
        lookTypes.map((type) => [type, looks[type]]).filter(([, look]) => isText(look)),
      ),
    }),
    ...(rubber && { rubber }),
  };
}

const xpNotes = ['short', 'forfeit', 'left', 'cap'] as const;

/** Why a result earned no or less XP. */
export type XpNote = (typeof xpNotes)[number] | null;

export interface XpUpdate {
  gained: number; // by this match
  note: XpNote;
  xp: number; // of the account, after it
  level: number;
  leveledUp: boolean;
}

export function parseXpUpdate(value: unknown): XpUpdate | null {
  if (!isRecord(value)) return null;
  const { gained, note, xp, level, leveledUp } = value;
  if (!isNumber(gained) || !isNumber(xp) || !isNumber(level)) return null;
  return {
    gained,
    note: xpNotes.find((known) => known === note) ?? null,
    xp,
    level,
    leveledUp: leveledUp === true,
  };
}

export interface RatingUpdate {
  ranked: boolean; // false: the match did not count
  rating: number;
  delta: number;
  xp: XpUpdate | null;
}
