/** The server's replies, read once where they arrive. */

import { isRecord } from '#core/maths/canonicalJson';
import type { AccountUser, WinsAndLosses, XpNote, XpUpdate } from '#wire/account';

const isText = (value: unknown): value is string => typeof value === 'string';
const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);
const numberOr = <T>(fallback: T, value: unknown): number | T => (isNumber(value) ? value : fallback);
const textOr = (fallback: string, value: unknown): string => (isText(value) ? value : fallback);
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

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

function isWinsAndLosses(value: unknown): value is WinsAndLosses {
  return isRecord(value) && isNumber(value.wins) && isNumber(value.losses);
}

export interface InboxMessage {
  id: number;
  kind: 'gift' | 'warning' | 'notice';
  title: string;
  body: string;
  bolts: number;
  looks: string[];
  createdAt: number;
  seenAt: number | null;
}

const messageKinds: readonly InboxMessage['kind'][] = ['gift', 'warning', 'notice'];

function parseInboxMessage(value: unknown): InboxMessage | null {
  if (!isRecord(value)) return null;
  const kind = messageKinds.find((known) => known === value.kind);
  if (!isNumber(value.id) || !kind) return null;
  return {
    id: value.id,
    kind,
    title: textOr('', value.title),
    body: textOr('', value.body),
    bolts: Math.max(0, numberOr(0, value.bolts)),
    looks: listOf(value.looks).filter(isText),
    createdAt: numberOr(0, value.createdAt),
    seenAt: numberOr(null, value.seenAt),
  };
}

export function parseInbox(value: unknown): InboxMessage[] {
  return listOf(value)
    .map(parseInboxMessage)
    .filter((message) => message !== null);
}

/** What the server made of a World Tour result. */
export interface TourReward {
  opponent: string;
  stars: number;
  best: number;
  note?: 'invalid' | 'locked';
  reward?: { looks: string[]; granted: string[] };
}

export function parseTourReward(value: unknown): TourReward | null {
  if (!isRecord(value)) return null;
  const { opponent, stars, best, note, reward } = value;
  if (!isText(opponent) || !isNumber(stars) || !isNumber(best)) return null;
  const looks = isRecord(reward) ? stringListOrNull(reward.looks) : null;
  const granted = isRecord(reward) ? stringListOrNull(reward.granted) : null;
  return {
    opponent,
    stars,
    best,
    ...((note === 'invalid' || note === 'locked') && { note }),
    ...(looks && granted && { reward: { looks, granted } }),
  };
}

function stringListOrNull(value: unknown): string[] | null {
  return Array.isArray(value) && value.every(isText) ? value : null;
}

/** By opponent id. */
export type TourResults = Record<string, { best: number; wins: number }>;

export function parseTourResults(value: unknown): TourResults {
  const results: TourResults = {};
  for (const [opponent, entry] of Object.entries(isRecord(value) ? value : {})) {
    if (!isRecord(entry) || !isNumber(entry.best) || !isNumber(entry.wins)) continue;
    results[opponent] = { best: entry.best, wins: entry.wins };
  }
  return results;
}

export type FlagValue = boolean | string | number;

export interface FlagsAnswer {
  revision: number;
  values: Record<string, FlagValue>;
}

const isFlagValue = (value: unknown): value is FlagValue =>
  typeof value === 'boolean' || isText(value) || isNumber(value);

export function parseFlagsAnswer(value: unknown): FlagsAnswer {
  const reply = isRecord(value) ? value : {};
  const values: Record<string, FlagValue> = {};
  for (const [key, flag] of Object.entries(isRecord(reply.values) ? reply.values : {})) {
    if (isFlagValue(flag)) values[key] = flag;
  }
  return { revision: numberOr(0, reply.revision), values };
}

const xpNotes: readonly XpNote[] = ['short', 'forfeit', 'left', 'cap'];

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

export interface LeaderboardPlayer {
  id: string;
  username: string;
  country: string;
  level: number;
  resets: number;
  stats: { rating: number; online: WinsAndLosses };
}

export function parseLeaderboard(value: unknown): LeaderboardPlayer[] {
  return listOf(value)
    .map(parseLeaderboardPlayer)
    .filter((player) => player !== null);
}

function parseLeaderboardPlayer(value: unknown): LeaderboardPlayer | null {
  if (!isRecord(value) || !isRecord(value.stats)) return null;
  const { id, username, country, level, resets } = value;
  const { rating, online } = value.stats;
  if (!isText(id) || !isText(username) || !isNumber(rating) || !isWinsAndLosses(online)) return null;
  return {
    id,
    username,
    country: textOr('', country),
    level: numberOr(1, level),
    resets: numberOr(0, resets),
    stats: { rating, online },
  };
}
