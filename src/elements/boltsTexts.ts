/** What the player reads about Bolts: what they cost, how they are earned, and what the last match brought. */

import {
  type Earning,
  economyDefaults,
  type NoEarnReason,
  type StoreRules,
  type StoreState,
} from '#wire/store';

const hourMs = 3_600_000;
const minuteMs = 60_000;

/** In whole numbers, never below 0: "1,250". */
export function groupedNumber(value: number): string {
  return String(Math.max(0, Math.round(value))).replace(/\B(?=(\d{3})+$)/g, ',');
}

const counted = (shown: string, count: number, thing: string): string =>
  `${shown} ${thing}${count === 1 ? '' : 's'}`;

export function boltsText(bolts: number): string {
  return counted(groupedNumber(bolts), bolts, 'Bolt');
}

export function resetsText(resets: number): string {
  return counted(String(resets), resets, 'reset');
}

// Earning

const onlineXp = { win: 100, loss: 40 };

function boltsPerOnlineMatch({ xpPerBolt }: Pick<StoreRules, 'xpPerBolt'>): {
  win: number;
  loss: number;
} {
  const per = Math.max(1, xpPerBolt);
  return { win: Math.floor(onlineXp.win / per), loss: Math.floor(onlineXp.loss / per) };
}

export function hasFirstWinRules({ firstWinDone }: Pick<StoreState, 'firstWinDone'>): boolean {
  return firstWinDone !== null;
}

export function todayText(earned: number, cap: number, soft = cap): string {
  const [now, full] = [groupedNumber(earned), groupedNumber(cap)];
  if (earned < cap) return `${now} / ${full} today`;
  if (earned < soft) return `${now} / ${groupedNumber(soft)} today · half rate`;
  const top = Math.max(cap, soft);
  return `${groupedNumber(Math.min(earned, top))} / ${groupedNumber(top)} today · daily limit reached`;
}

/** Today's earnings as a bar of two bands: the full rate, then the half rate. */
interface EarnMeter {
  zone: 'full' | 'half' | 'done';
  text: string;
  full: number; // how far each band is filled, 0 to 1
  half: number;
  halfShare: number; // of the whole bar; 0 without a half rate
}

export function earnMeter({
  earnedToday,
  dailyCap,
  softCap,
}: Pick<StoreState, 'earnedToday' | 'dailyCap' | 'softCap'>): EarnMeter {
  const cap = Math.max(1, dailyCap);
  const soft = Math.max(cap, softCap);
  const earned = Math.max(0, earnedToday);
  const belowSoft = earned < soft ? 'half' : 'done';
  return {
    zone: earned < cap ? 'full' : belowSoft,
    text: todayText(earned, cap, soft),
    full: Math.min(1, earned / cap),
    half: soft > cap ? Math.min(1, Math.max(0, (earned - cap) / (soft - cap))) : 0,
    halfShare: (soft - cap) / soft,
  };
}

export function nextUtcMidnight(time: number): number {
  return new Date(time).setUTCHours(24, 0, 0, 0);
}

/** When the next day of earning begins. */
export function storeResetAt({ resetsAt }: Pick<StoreState, 'resetsAt'>, now = Date.now()): number {
  return resetsAt ?? nextUtcMidnight(now);
}

export function resetsInText(leftMs: number): string {
  const hours = Math.floor(leftMs / hourMs);
  return hours >= 1 ? `resets in ${hours} h` : `resets in ${Math.max(1, Math.ceil(leftMs / minuteMs))} min`;
}

export interface EarningRule {
  rule: 'online' | 'first-win' | 'limit' | 'single' | 'tour' | 'level' | 'friend';
  text: string;
}

export function earningRuleLines(
  state: Pick<StoreState, 'rules' | 'dailyCap' | 'softCap' | 'firstWinDone' | 'levelBonusOwed'>,
): EarningRule[] {
  const { rules, dailyCap, softCap, levelBonusOwed } = state;
  const { win, loss } = boltsPerOnlineMatch(rules);
  const online: EarningRule = {
    rule: 'online',
    text: `1 Bolt for every ${rules.xpPerBolt} XP (online win ${win}, loss ${loss})`,
  };
  const limit = `Up to ${dailyCap} Bolts a day from matches`;
  if (!hasFirstWinRules(state)) {
    return [
      online,
      { rule: 'level', text: `+${rules.levelUpBolts} Bolts for every level you reach` },
      { rule: 'limit', text: limit },
    ];
  }
  const owed =
    levelBonusOwed > 0
      ? `${boltsText(levelBonusOwed)} waiting for later days`
      : 'extra levels pay on later days';
  return [
    online,
    {
      rule: 'first-win',
      text: `+${boltsText(rules.firstWinBolts)} for your first win of the day, in any mode`,
    },
    { rule: 'limit', text: softCap > dailyCap ? `${limit}, then half rate up to ${softCap}` : limit },
    {
      rule: 'single',
      text: `Vs AI and World Tour: the same 1 Bolt for every ${rules.xpPerBolt} XP, up to ${rules.aiDailyXp} XP a day`,
    },
    {
      rule: 'tour',
      text: `World Tour: +${boltsText(rules.tourStarBolts)} per new star, +${boltsText(rules.tourBossBolts)} the first time you beat a boss`,
    },
    {
      rule: 'level',
      text: `+${boltsText(rules.levelUpBolts)} for every level you reach, up to ${rules.levelBonusDailyMax} a day (${owed})`,
    },
    { rule: 'friend', text: `Friend rooms: up to ${boltsText(rules.friendDailyCap)} a day` },
  ];
}

// Buying

export function needMoreText(short: number, rules: Pick<StoreRules, 'xpPerBolt'>): string {
  const need = `You need ${counted(`${groupedNumber(short)} more`, short, 'Bolt')}`;
  const { win } = boltsPerOnlineMatch(rules);
  if (win === 0) return need;
  const wins = Math.ceil(short / win);
  return `${need} (about ${counted(String(wins), wins, 'online win')})`;
}

export function buyConfirmText(name: string, price: number, balance: number): string {
  return `Buy ${name} for ${boltsText(price)}? You will have ${groupedNumber(balance - price)} left.`;
}

export function redeemConfirmText(name: string, cost: number, resets: number): string {
  return `Spend ${resetsText(cost)} on ${name}? You will have ${resetsText(Math.max(0, resets - cost))} left.`;
}

/** Empty once the time is up. */
export function countdownText(leftMs: number): string {
  if (leftMs <= 0) return '';
  const all = Math.ceil(leftMs / 1000);
  const hours = Math.floor(all / 3600);
  const minutes = Math.floor((all % 3600) / 60);
  const seconds = all % 60;
  const twoDigits = (value: number): string => String(value).padStart(2, '0');
  if (hours > 0) return `${hours}h ${twoDigits(minutes)}m`;
  return minutes > 0 ? `${minutes}m ${twoDigits(seconds)}s` : `${seconds}s`;
}

export function percentOff(price: number, fullPrice: number): number {
  return fullPrice > 0 ? Math.round((1 - price / fullPrice) * 100) : 0;
}

// Results

const limitReached = 'Daily limit reached';

const noEarnTexts: Readonly<Record<Exclude<NoEarnReason, 'forfeit'>, string>> = {
  short: 'Too short to earn Bolts',
  'too-soon': 'Too soon after your last match to earn Bolts',
  'ai-cap': 'Single-player limit reached for today',
  'pair-cap': 'Same opponent: limit reached',
  'friend-cap': 'Friend matches: daily Bolts limit reached',
  'daily-cap': limitReached,
};

function noEarnReasonText(reason: NoEarnReason, forfeitMax: number): string {
  return reason === 'forfeit' ? `Forfeit win: ${boltsText(forfeitMax)} max` : noEarnTexts[reason];
}

/** The Bolts line of a result. */
export interface EarnSummary {
  main: string;
  none: boolean; // it says that nothing was earned
  extras: string[]; // bonuses
}

/** Null when there is nothing to say. */
export function earnSummary(
  earned: Readonly<Earning>,
  { xpPerBolt = economyDefaults.xpPerBolt }: { readonly xpPerBolt?: number } = {},
): EarnSummary | null {
  const { gained, firstWin, tour, levelBonus, reason, capped, halfRate } = earned;
  const extras = [
    firstWin > 0 && `+${groupedNumber(firstWin)} first win of the day`,
    tour > 0 && `+${groupedNumber(tour)} World Tour bounty`,
    levelBonus > 0 && `+${groupedNumber(levelBonus)} level bonus`,
  ].filter((extra) => extra !== false);
  const cappedNote = capped ? limitReached : '';
  const note = reason ? noEarnReasonText(reason, boltsPerOnlineMatch({ xpPerBolt }).loss) : cappedNote;

  if (gained > 0) {
    // What held the match itself back says more than the day's limit.
    const isOwnReason = reason !== null && reason !== 'daily-cap';
    const tail = halfRate && !isOwnReason ? 'half rate (daily limit)' : note;
    const main = `+${boltsText(gained)}`;
    return { main: tail ? `${main} · ${lowerFirst(tail)}` : main, none: false, extras };
  }
  if (note) return { main: note, none: true, extras };
  const [main, ...others] = extras;
  return main ? { main, none: false, extras: others } : null;
}

const lowerFirst = (text: string): string => text.charAt(0).toLowerCase() + text.slice(1);
