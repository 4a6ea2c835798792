import { expect, it } from 'vitest';
import { xpForLevel } from '#core/match/levelCurve';
import type { XpUpdate } from '#wire/account';
import { type XpKind, xpGainBar, xpNews } from './xpNews';

const award = (change: Partial<XpUpdate>): XpUpdate => ({
  gained: 0,
  note: null,
  xp: 0,
  level: 1,
  leveledUp: false,
  ...change,
});

it.each<[Partial<XpUpdate>, XpKind, string]>([
  [{ gained: 45 }, 'ai', '+45 XP'],
  [{ gained: 5, note: 'cap' }, 'friend', '+5 XP · Daily friend-match XP limit reached'],
  [{ note: 'cap' }, 'ai', 'Daily computer XP limit reached'],
  [{ note: 'left' }, 'ranked', 'No XP: you left the match'],
  [{ note: 'forfeit' }, 'ai', 'No XP: match ended early'],
  [{}, 'ai', 'No XP'],
])('tells %o (%s) as "%s"', (change, kind, text) => {
  expect(xpNews(award(change), kind)).toMatchObject({ text, hidden: false });
});

it.each(['short', 'cap'] as const)('leaves a ranked match without XP (%s) to the rating line', (note) => {
  expect(xpNews(award({ note }), 'ranked').hidden).toBe(true);
  expect(xpNews(award({ note }), 'friend').hidden).toBe(false);
});

it('draws the gain as the last stretch of the level, from its start after a level-up', () => {
  const first = xpForLevel(1);
  expect(xpGainBar(award({ gained: 50, xp: 150 }))).toEqual({
    from: 40,
    to: 60,
    label: `Lv 1 · 150 / ${first} XP`,
  });
  expect(xpGainBar(award({ gained: 90, xp: first + 30, level: 2, leveledUp: true }))).toMatchObject({
    from: 0,
    to: 10,
  });
  expect(xpGainBar(award({ gained: 90, xp: 1e7, level: 50 }))).toEqual({
    from: 0,
    to: 100,
    label: 'Lv 50 · MAX',
  });
});
