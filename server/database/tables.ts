/**
 * What the server keeps, as it lies in the database.
 *
 * Only texts and whole numbers, so that both engines store and compare alike: times are ms since the epoch,
 * truths 0 or 1, records JSON. Days are counted from the epoch in UTC (`utcDay`).
 */

import type { Generated, Selectable } from 'kysely';
import type { LedgerReason } from '#wire/admin/economy';
import type { MessageKind } from '#wire/inbox';

type Truth = 0 | 1;

interface AccountTable {
  id: string;
  username: string;
  usernameKey: string; // in lower case: names differ in more than capitals
  country: string;
  role: Generated<'player' | 'admin' | 'superadmin'>;
  isOwner: Generated<Truth>;
  createdAt: number;
  lastPlayedAt: number | null;

  passwordHash: string | null; // null: signs in with others only
  email: string | null; // confirmed, in lower case, one account each
  // 1: by the player's own link; an address that an operator typed isn't. While none is confirmed, of the one that waits:
  // 1 if it came with the sign-up, 0 if later, -1 if a new password came after it.
  emailProven: Generated<-1 | Truth>;
  pendingEmail: string | null; // waits for its link
  emailExempt: Generated<Truth>; // never asked for an address
  newsOptIn: Generated<Truth>;

  renames: Generated<number>; // by the player's own wish
  renamedAt: number | null; // the last of them
  mustRename: Generated<Truth>; // others see an alias until then
  statsPanel: Generated<Truth>;
  leaderboardHidden: Generated<Truth>;
  deletedAt: number | null; // hidden since; erased 30 days later
  deletedBy: string | null;
  anonymizedAt: number | null;

  rating: Generated<number>;
  wins: Generated<number>; // ranked, as losses and points
  losses: Generated<number>;
  pointsWon: Generated<number>;
  pointsLost: Generated<number>;
  friendWins: Generated<number>;
  friendLosses: Generated<number>;
  singlePlayed: Generated<number>;
  singleWon: Generated<number>;
  xp: Generated<number>; // since the last level reset
  resets: Generated<number>;
  winStreak: Generated<number>;
  xpDay: Generated<number>; // the day that the next two count
  aiXpToday: Generated<number>;
  friendXpToday: Generated<number>;
  toldUntil: number | null; // the matches against the computer that the player told of fill the time up to here

  rubber: Generated<string>;
  equipped: Generated<string>; // JSON: look type to look id
}

interface IdentityTable {
  provider: string;
  subject: string; // the provider's id of the player
  accountId: string;
  email: string | null;
  createdAt: number;
}

interface SessionTable {
  id: string; // may be shown; opens nothing
  tokenHash: string;
  accountId: string;
  userAgent: string;
  createdAt: number;
  lastUsedAt: number; // to the hour
}

interface MailTokenTable {
  tokenHash: string;
  kind: 'confirm' | 'reset';
  accountId: string;
  email: string;
  createdAt: number;
  expiresAt: number;
}

/** That a mail went out, not what it said. */
interface MailTable {
  id: Generated<number>;
  accountId: string;
  kind: 'confirm' | 'reset' | 'notice';
  status: 'queued' | 'sent' | 'failed';
  createdAt: number;
}

interface BanTable {
  id: Generated<number>;
  accountId: string;
  kind: 'online' | 'full';
  reason: string; // the player reads it
  note: string | null; // the operators do
  createdAt: number;
  createdBy: string | null;
  endsAt: number | null; // null: until lifted
  liftedAt: number | null;
  liftedBy: string | null;
}

interface MessageTable {
  id: Generated<number>;
  accountId: string;
  kind: MessageKind;
  title: string;
  body: string;
  bolts: number;
  looks: string; // JSON: look ids
  createdAt: number;
  createdBy: string | null;
  seenAt: number | null;
}

interface MatchTable {
  id: string;
  mode: 'online' | 'friend' | 'single';
  detail: string | null; // of a single match: "quick:hard", "tour:paris-r1"
  a: string | null; // account ids; null for the computer
  b: string | null;
  winner: 'a' | 'b' | null;
  scoreA: number | null;
  scoreB: number | null;
  ratingADelta: number | null;
  ratingBDelta: number | null;
  xpA: number | null;
  xpB: number | null;
  forfeit: Generated<Truth>;
  notCounted: string | null; // why not: "short", "pair", "disputed"
  durationMs: number | null;
  hits: number | null;
  waitMs: number | null; // in the queue
  ratingGap: number | null;
  answer: string | null; // JSON: what its players were told, should they ask again
  createdAt: number;
  voidedAt: number | null;
  voidedBy: string | null;
}

interface WalletTable {
  accountId: string;
  bolts: number; // never below 0
  xpCarry: Generated<number>; // XP short of a whole Bolt
  day: Generated<number>; // the day that the next five count
  earnedToday: Generated<number>;
  friendEarnedToday: Generated<number>;
  levelBonusToday: Generated<number>;
  firstWinDone: Generated<Truth>;
  levelBonusOwed: Generated<number>; // of all days
  lastEarn: string | null; // JSON
  createdAt: number;
}

interface LedgerTable {
  id: Generated<number>;
  accountId: string;
  delta: number;
  balanceAfter: number;
  reason: LedgerReason;
  ref: string | null; // a match, a look, a set, a message
  createdAt: number;
}

interface OwnedLookTable {
  accountId: string;
  lookId: string;
  source: string; // "store", "set", "tour", "redeem", "gift", "grant"
  paid: Truth; // by the player: never taken back
  createdAt: number;
}

interface TourStageTable {
  accountId: string;
  stageId: string;
  best: number; // stars
  wins: number;
  paidStars: number; // paid in Bolts, even if the operators took the stars back
  paidBoss: Truth;
}

interface CatalogueVersionTable {
  version: number;
  hash: string;
  catalogue: string; // JSON
  source: string;
  note: string | null;
  createdAt: number;
}

/** The newest version is in force. */
interface SettingsVersionTable {
  version: number;
  config: string; // JSON
  note: string | null;
  createdAt: number;
  createdBy: string | null; // null: the server itself
}

interface EventTable {
  id: Generated<number>;
  sid: string; // of the page
  accountId: string | null;
  name: string;
  props: string; // JSON
  createdAt: number;
}

/** One row for each message. */
interface ErrorTable {
  id: Generated<number>;
  source: 'client' | 'server';
  message: string;
  count: number;
  firstSeen: number;
  lastSeen: number;
  lastDetail: string; // JSON: url, stack
  lastRelease: string;
  resolvedAt: number | null;
}

/** Online rooms, so that a restart ends no match. */
interface RoomTable {
  code: string;
  room: string; // JSON
  updatedAt: number;
}

/** The operators' notes on a player. */
interface NoteTable {
  id: Generated<number>;
  accountId: string;
  text: string;
  createdAt: number;
  createdBy: string;
}

/** What operators did. Never a hash, a token, or the text of a message or note. */
interface AuditTable {
  id: Generated<number>;
  adminId: string | null; // null: a command on the machine
  action: string; // "ban.create"; the word before the dot is the target's type
  targetType: string;
  targetId: string | null;
  before: string | null; // JSON: the members that changed
  after: string | null;
  reason: string | null;
  createdAt: number;
}

/** Changes that must happen once, however often they are sent. Forgotten after some days. */
interface OperationTable {
  adminId: string;
  opId: string; // the console's
  request: string; // its digest
  answer: string; // JSON
  createdAt: number;
}

interface FlagTable {
  key: string;
  version: number;
  body: string; // JSON
  archivedAt: number | null;
  updatedAt: number;
  lastServedAt: number | null; // to the hour
}

interface FlagVersionTable {
  key: string;
  version: number;
  body: string;
  note: string | null;
  createdAt: number;
  createdBy: string | null;
}

/** A flag's value for one player. */
interface FlagOverrideTable {
  key: string;
  accountId: string;
  value: string; // JSON
  expiresAt: number | null;
  note: string | null;
  createdAt: number;
}

/** When something that all processes keep in memory was last changed. Only ever grows. */
interface RevisionTable {
  name: 'flags' | 'catalogue';
  revision: number; // ms since the epoch, or one more than before
}

/** A finished day, counted once. */
interface DayFiguresTable {
  day: number;
  figures: string; // JSON
}

export interface Tables {
  accounts: AccountTable;
  identities: IdentityTable;
  sessions: SessionTable;
  mailTokens: MailTokenTable;
  mails: MailTable;
  bans: BanTable;
  messages: MessageTable;
  matches: MatchTable;
  wallets: WalletTable;
  ledger: LedgerTable;
  ownedLooks: OwnedLookTable;
  tourStages: TourStageTable;
  catalogueVersions: CatalogueVersionTable;
  settingsVersions: SettingsVersionTable;
  events: EventTable;
  errors: ErrorTable;
  rooms: RoomTable;
  notes: NoteTable;
  audit: AuditTable;
  operations: OperationTable;
  flags: FlagTable;
  flagVersions: FlagVersionTable;
  flagOverrides: FlagOverrideTable;
  revisions: RevisionTable;
  dayFigures: DayFiguresTable;
}

export type Account = Selectable<AccountTable>;
