/** What a match did for the player's XP, in words and as a stretch of the level's bar. */

import { levelFromXp } from '#core/match/levelCurve';
import type { XpUpdate } from '#wire/account';

/** Against the computer, in a friend's room, or any other online match. */
export type XpKind = 'ai' | 'friend' | 'ranked';

/** The rating line's own words for a match that was too short; they speak for XP and Bolts as well. */
export const tooShortRating = 'Too short to count: no rating, XP or Bolts';

const cutNotes = {
  short: 'No XP: match too short',
  forfeit: 'No XP: match ended early',
  left: 'No XP: you left the match',
} as const;

const dailyCaps: Readonly<Record<XpKind, string>> = {
  ai: 'Daily computer XP limit reached',
  friend: 'Daily friend-match XP limit reached',
  ranked: "No XP: you've already played this opponent 3 times today",
};

interface XpNews {
  readonly text: string;
  readonly hidden: boolean; // the rating line says it already
  readonly short: boolean; // nothing earned, as the match was too short
}

export function xpNews({ gained, note }: XpUpdate, kind: XpKind): XpNews {
  if (gained > 0) {
    const cap = note === 'cap' ? ` · ${dailyCaps[kind]}` : '';
    return { text: `+${gained} XP${cap}`, hidden: false, short: false };
  }
  return {
    text: note === 'cap' ? dailyCaps[kind] : note ? cutNotes[note] : 'No XP',
    hidden: kind === 'ranked' && (note === 'short' || note === 'cap'),
    short: note === 'short',
  };
}

interface XpGainBar {
  readonly from: number; // whole percent of the level: where the gain began
  readonly to: number; // and where it ended
  readonly label: string;
}

export function xpGainBar({ xp, gained, level, leveledUp }: XpUpdate): XpGainBar {
  const { into, need } = levelFromXp(xp);
  if (need === 0) return { from: 0, to: 100, label: `Lv ${level} · MAX` };
  const percent = (amount: number): number => Math.round((Math.max(0, amount) / need) * 100);
  return {
    from: leveledUp ? 0 : percent(into - gained),
    to: percent(into),
    label: `Lv ${level} · ${into} / ${need} XP`,
  };
}
