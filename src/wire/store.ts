/** The Store as the server keeps it for one player: wallet, prices, offers. Prices are in Bolts, times ms since the epoch. */

import { isRecord } from '#core/maths/canonicalJson';
import { isNumber, isText, numberOr, numbersOver, recordOf, textOr, textsOf } from './readFields';

/** How Bolts are earned, as long as the server doesn't say otherwise. */
export const economyDefaults = {
  xpPerBolt: 20,
  levelUpBolts: 10,
  welcomeBolts: 100,
  softCap: 50, // Bolts a day: between the daily cap and this one, matches earn half
  firstWinBolts: 10,
  levelBonusDailyMax: 30,
  friendDailyCap: 15,
  tourStarBolts: 1,
  tourBossBolts: 10,
  aiDailyXp: 150,
} as const;

export const defaultDailyCap = 40;

export type StoreRules = Record<keyof typeof economyDefaults, number>;

export interface SetOffer {
  name: string;
  fullPrice: number;
  price: number;
  missing: string[]; // the set's looks that the player doesn't own yet
}

export interface DealOffer {
  lookId: string;
  price: number;
  fullPrice: number;
  endsAt: number;
}

export interface StoreState {
  bolts: number;
  earnedToday: number;
  dailyCap: number; // up to here at the full rate
  softCap: number; // not below `dailyCap`
  firstWinDone: boolean | null; // null: this server has no reward for the first win
  resetsAt: number | null; // when the next day of earning begins
  levelBonusToday: number;
  levelBonusOwed: number; // paid on later days
  friendEarnedToday: number;
  rules: StoreRules;
  prices: Record<string, number>; // by look
  sets: Record<string, SetOffer>;
  deal: DealOffer | null;
  lastEarn: EarnRecord | null;
  catalogHash: string | null;
}

const noEarnReasons = [
  'short',
  'too-soon',
  'ai-cap',
  'pair-cap',
  'friend-cap',
  'daily-cap',
  'forfeit',
] as const;
export type NoEarnReason = (typeof noEarnReasons)[number];

/** The Bolts that one match brought. */
export interface Earning {
  gained: number;
  levelBonus: number;
  capped: boolean;
  firstWin: number;
  tour: number;
  halfRate: boolean;
  reason: NoEarnReason | null; // why there was less, or nothing
}

/** The earning of the player's last match, as the Store remembers it. */
interface EarnRecord extends Earning {
  at: number;
  ref: string | null;
}

/** The earning in the answer to a result. */
export interface ResultEarn extends Earning {
  balance: number; // after the match
}

export function parseStoreState(value: unknown): StoreState | null {
  if (!isRecord(value) || !isNumber(value.bolts)) return null;
  const firstWinDone = typeof value.firstWinDone === 'boolean' ? value.firstWinDone : null;
  const dailyCap = numberOr(defaultDailyCap, value.dailyCap);
  const fallbackSoftCap = firstWinDone === null ? dailyCap : economyDefaults.softCap;
  const rules = numbersOver({ ...economyDefaults, softCap: fallbackSoftCap }, value.rules);
  const softCap = Math.max(dailyCap, numberOr(rules.softCap, value.softCap));
  return {
    bolts: Math.max(0, value.bolts),
    earnedToday: numberOr(0, value.earnedToday),
    dailyCap,
    softCap,
    firstWinDone,
    resetsAt: isNumber(value.resetsAt) && value.resetsAt > 0 ? value.resetsAt : null,
    levelBonusToday: numberOr(0, value.levelBonusToday),
    levelBonusOwed: numberOr(0, value.levelBonusOwed),
    friendEarnedToday: numberOr(0, value.friendEarnedToday),
    rules: { ...rules, softCap },
    prices: parseMembers(value.prices, (price) => (isNumber(price) ? price : null)),
    sets: parseMembers(value.sets, parseSet),
    deal: parseDeal(value.deal),
    lastEarn: parseEarnRecord(value.lastEarn),
    catalogHash:
      isText(value.catalogHash) && /^[0-9a-f]{16}$/.test(value.catalogHash) ? value.catalogHash : null,
  };
}

function parseSet(value: unknown, id: string): SetOffer | null {
  if (!isRecord(value) || !Array.isArray(value.missing)) return null;
  return {
    name: textOr(id, value.name),
    fullPrice: numberOr(0, value.fullPrice),
    price: numberOr(0, value.price),
    missing: textsOf(value.missing),
  };
}

function parseDeal(value: unknown): DealOffer | null {
  if (!isRecord(value) || !isText(value.lookId)) return null;
  return {
    lookId: value.lookId,
    price: numberOr(0, value.price),
    fullPrice: numberOr(0, value.fullPrice),
    endsAt: numberOr(0, value.endsAt),
  };
}

/** The members that read well; the others are dropped. */
function parseMembers<T>(
  value: unknown,
  read: (member: unknown, key: string) => T | null,
): Record<string, T> {
  const members: [string, T][] = [];
  for (const [key, member] of Object.entries(recordOf(value))) {
    const parsed = read(member, key);
    if (parsed !== null) members.push([key, parsed]);
  }
  return Object.fromEntries(members);
}

export function parseEarnRecord(value: unknown): EarnRecord | null {
  if (!isRecord(value)) return null;
  return { ...parseEarning(value), at: numberOr(0, value.at), ref: textOr(null, value.ref) };
}

/** Whether it belongs to a match that ended at this time or later. */
export function earnedSince(earned: EarnRecord | null, time: number): earned is EarnRecord {
  return earned !== null && earned.at >= time;
}

export function parseResultEarn(value: unknown): ResultEarn | null {
  return isRecord(value) ? { ...parseEarning(value), balance: numberOr(0, value.balance) } : null;
}

function parseEarning(value: Readonly<Record<string, unknown>>): Earning {
  return {
    gained: numberOr(0, value.gained),
    levelBonus: numberOr(0, value.levelBonus),
    capped: value.capped === true,
    firstWin: numberOr(0, value.firstWin),
    tour: numberOr(0, value.tour),
    halfRate: value.halfRate === true,
    reason: noEarnReasons.find((known) => known === value.reason) ?? null,
  };
}
