/** What one match brings one player: XP, levels and Bolts, within the limits of the day. */

import { levelFromXp } from '#core/match/levelCurve';
import type { XpNote, XpUpdate } from '#wire/account';
import type { LedgerReason } from '#wire/admin/economy';
import type { XpSettings } from '#wire/gameSettings';
import { type Earning, economyDefaults, type NoEarnReason } from '#wire/store';
import type { Account } from '../database/tables';
import type { Wallet } from '../store/wallet';
import { boltsOf } from './boltsOf';

const { firstWinBolts, friendDailyCap, levelBonusDailyMax, levelUpBolts, xpPerBolt } = economyDefaults;

/** Why a match brings nothing, as the player is told of XP and of Bolts. */
const denials = {
  short: { note: 'short', reason: 'short' },
  pair: { note: 'cap', reason: 'pair-cap' }, // the two have met too often today
  disputed: { note: null, reason: null },
  left: { note: 'left', reason: null },
  gone: { note: 'forfeit', reason: null },
  walkover: { note: 'forfeit', reason: 'short' }, // the opponent left before it was much of a match
} as const satisfies Record<string, { note: XpNote; reason: NoEarnReason | null }>;

export type Denial = keyof typeof denials;

export interface PlayedShare {
  mode: 'online' | 'friend' | 'single';
  won: boolean;
  xp: number; // by the kind of match, before the day's limits
  denied: Denial | null;
  forfeit: boolean;
  tourBolts: number;
}

interface Award {
  xp: XpUpdate;
  earning: Earning;
  account: Pick<Account, 'xp' | 'xpDay' | 'aiXpToday' | 'friendXpToday'>;
  wallet: Omit<Wallet, 'accountId' | 'bolts' | 'lastEarn' | 'createdAt'>;
  gains: { delta: number; reason: LedgerReason }[];
}

const capReasons = { online: null, friend: 'friend-cap', single: 'ai-cap' } as const;

const newDay = {
  earnedToday: 0,
  friendEarnedToday: 0,
  levelBonusToday: 0,
  firstWinDone: 0,
} as const;

export function awardOf(
  share: PlayedShare,
  account: Account,
  wallet: Wallet,
  rules: XpSettings,
  today: number,
): Award {
  const { mode, won, forfeit, tourBolts } = share;
  const denied = share.denied && denials[share.denied];

  const isSameDay = account.xpDay === today;
  const xpToday = {
    single: isSameDay ? account.aiXpToday : 0,
    friend: isSameDay ? account.friendXpToday : 0,
    online: 0, // has no limit
  };
  const caps = { single: rules.aiDailyCap, friend: rules.friendDailyCap, online: Number.POSITIVE_INFINITY };
  const due = denied ? 0 : share.xp;
  const gained = Math.min(due, Math.max(0, caps[mode] - xpToday[mode]));
  const isCut = gained < due;
  xpToday[mode] += gained;

  const xp = account.xp + gained;
  const { level } = levelFromXp(xp);
  const levelsUp = level - levelFromXp(account.xp).level;

  const day = wallet.day === today ? wallet : { ...wallet, ...newDay };
  const bolts = boltsOf(gained, day, matchLimit(share, rules, day.friendEarnedToday));
  const firstWin = won && !denied && !forfeit && day.firstWinDone === 0 ? firstWinBolts : 0;
  const levelDue = day.levelBonusOwed + levelsUp * levelUpBolts;
  const levelBonus = Math.min(levelDue, Math.max(0, levelBonusDailyMax - day.levelBonusToday));
  const reason = denied ? denied.reason : isCut ? capReasons[mode] : bolts.cut;

  return {
    xp: {
      gained,
      note: denied ? denied.note : isCut ? 'cap' : null,
      xp,
      level,
      leveledUp: levelsUp > 0,
    },
    earning: {
      gained: bolts.gained,
      levelBonus,
      capped: reason === 'daily-cap',
      firstWin,
      tour: tourBolts,
      halfRate: bolts.halfRate,
      reason,
    },
    account: { xp, xpDay: today, aiXpToday: xpToday.single, friendXpToday: xpToday.friend },
    wallet: {
      day: today,
      xpCarry: bolts.xpCarry,
      earnedToday: day.earnedToday + bolts.gained,
      friendEarnedToday: day.friendEarnedToday + (mode === 'friend' ? bolts.gained : 0),
      firstWinDone: firstWin > 0 ? 1 : day.firstWinDone,
      levelBonusToday: day.levelBonusToday + levelBonus,
      levelBonusOwed: levelDue - levelBonus,
    },
    gains: [
      { delta: bolts.gained, reason: 'match' },
      { delta: firstWin, reason: 'first-win' },
      { delta: tourBolts, reason: 'tour' },
      { delta: levelBonus, reason: 'level' },
    ],
  };
}

/** A win by forfeit pays no more than a loss; friends pay each other only so much a day. */
function matchLimit({ mode, won, forfeit }: PlayedShare, rules: XpSettings, friendEarnedToday: number) {
  const limits: { most: number; reason: NoEarnReason }[] = [];
  if (won && forfeit) limits.push({ most: Math.floor(rules.onlineLoss / xpPerBolt), reason: 'forfeit' });
  if (mode === 'friend') limits.push({ most: friendDailyCap - friendEarnedToday, reason: 'friend-cap' });
  return limits.toSorted((a, b) => a.most - b.most)[0] ?? null;
}
