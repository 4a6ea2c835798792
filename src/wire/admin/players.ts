/** A player's account as operators read it. Times are ms since the epoch. */

import type { LookSet, LookType } from '#core/catalogue/lookTypes';
import { isRecord } from '#core/maths/canonicalJson';
import type { InboxMessage } from '#wire/inbox';
import { isNumber, isText } from '#wire/readFields';
import type { TourResults } from '#wire/tourResults';

export type AdminRole = 'player' | 'admin' | 'superadmin';

export interface AdminBan {
  id: string;
  kind: 'online' | 'full'; // no online play, or no sign-in
  active: boolean;
  reason: string; // the player reads it
  note?: string; // for operators only
  createdAt: number;
  endsAt: number | null; // null: until lifted
  createdByName?: string; // absent when that operator is gone
  liftedAt: number | null;
}

interface AdminNote {
  text: string;
  adminName?: string;
  createdAt: number;
}

interface AdminIdentity {
  provider: string;
  email?: string;
  createdAt: number;
}

interface SentMail {
  kind: string;
  status: string;
  createdAt: number;
}

/** An optional member that is absent hides what would show it. */
export interface AdminPlayer {
  id: string;
  username: string;
  country: string;
  role: AdminRole;
  isOwner: boolean;
  canEdit?: boolean; // whether who asks may change the account
  createdAt: number;
  rating: number;
  wins: number;
  losses: number;
  level: number;
  xp: number;
  resets: number;
  winStreak: number;
  bolts: number | null; // null: no wallet yet
  friendWins?: number;
  friendLosses?: number;
  singlePlayed?: number;
  singleWon?: number;
  pointsWon?: number;
  pointsLost?: number;
  aiXpToday?: number;
  friendXpToday?: number;
  tourStars?: number;
  tourBosses?: number;
  looksOwned?: number;
  lastPlayedAt: number | null;
  renames: number;
  newsOptIn: boolean;
  identities?: AdminIdentity[];
  providers?: string[];
  google: boolean;
  hasPassword: boolean;
  email: string | null;
  pendingEmail: string | null;
  emailExempt: boolean;
  statsPanel?: boolean;
  mustRename?: boolean;
  leaderboardHidden?: boolean;
  deletedAt: number | null;
  deletedBy?: string;
  anonymizedAt?: number | null;
  bans?: AdminBan[];
  notes?: AdminNote[];
  mail?: SentMail[];
  unreadMessages?: number;
  activeSessions?: number;
}

export function isAdminPlayer(value: unknown): value is AdminPlayer {
  return isRecord(value) && isText(value.id) && isText(value.username) && isNumber(value.createdAt);
}

/** A row of the players' list. */
export type PlayerRow = Pick<
  AdminPlayer,
  | 'id'
  | 'username'
  | 'country'
  | 'role'
  | 'isOwner'
  | 'deletedAt'
  | 'rating'
  | 'level'
  | 'createdAt'
  | 'lastPlayedAt'
  | 'email'
  | 'pendingEmail'
  | 'google'
>;

/** Who may open the console. */
export type TeamMember = Pick<PlayerRow, 'id' | 'username' | 'country' | 'role' | 'isOwner' | 'lastPlayedAt'>;

export interface PlayersPage {
  players: PlayerRow[];
  page: number; // from 1
  pageSize: number;
  total: number;
}

export const playerSorts = ['newest', 'active', 'rating', 'level', 'bolts', 'username'] as const;
export type PlayerSort = (typeof playerSorts)[number];

export interface AdminSession {
  id: string; // opens nothing
  userAgent?: string;
  browser?: string;
  createdAt: number;
  lastUsedAt: number | null;
}

export interface OwnedLook {
  lookId: string;
  name: string;
  type: LookType | null; // null: it has left the catalogue
  tier?: string;
  source: string; // "store", "grant", "gift"
  paid: boolean;
}

export interface PlayerLooksAnswer {
  owned: OwnedLook[]; // without the classic ones
  equipped: Partial<LookSet>;
}

export interface SentMessage extends InboxMessage {
  adminName?: string;
}

export interface TourAnswer {
  stars: number;
  bosses: number;
  results: TourResults;
}

export const timelineKinds = [
  'match',
  'ledger',
  'tour',
  'message',
  'ban',
  'audit',
  'note',
  'mail',
  'session',
] as const;
export type TimelineKind = (typeof timelineKinds)[number];

export interface TimelineItem {
  kind: TimelineKind;
  title: string;
  at: number;
  detail?: string;
  ref?: { type: string; id: string };
}
