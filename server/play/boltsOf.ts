/**
 * What the XP of a match pays in Bolts, by the wallet's day.
 *
 * Up to the daily cap at the full rate, then at half of it up to the soft cap, then nothing. What falls short of a whole
 * Bolt waits for the next match; what a limit cuts off is gone. A limit of one match leaves alone what waited before it.
 */

import { defaultDailyCap, economyDefaults, type NoEarnReason } from '#wire/store';

const { softCap, xpPerBolt } = economyDefaults;

interface MatchBolts {
  gained: number;
  xpCarry: number;
  halfRate: boolean;
  cut: NoEarnReason | null; // the limit that was reached
}

/** `limit` holds for this match alone, besides those of the day. */
export function boltsOf(
  xp: number,
  { earnedToday, xpCarry }: { earnedToday: number; xpCarry: number },
  limit: { most: number; reason: NoEarnReason } | null,
): MatchBolts {
  const bolts: MatchBolts = { gained: 0, xpCarry: xpCarry + xp, halfRate: false, cut: null };
  if (xp === 0) return bolts;
  for (;;) {
    const earned = earnedToday + bolts.gained;
    if (earned >= softCap) return { ...bolts, xpCarry: 0, cut: 'daily-cap' };
    if (limit && bolts.gained >= limit.most) {
      return { ...bolts, xpCarry: Math.min(xpCarry, bolts.xpCarry), cut: limit.reason };
    }
    const isHalf = earned >= defaultDailyCap;
    const price = isHalf ? 2 * xpPerBolt : xpPerBolt;
    if (bolts.xpCarry < price) return bolts;
    bolts.xpCarry -= price;
    bolts.gained += 1;
    bolts.halfRate ||= isHalf;
  }
}
