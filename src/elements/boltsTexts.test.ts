import { expect, it } from 'vitest';
import { type Earning, parseStoreState } from '#wire/store';
import {
  boltsText,
  buyConfirmText,
  countdownText,
  earningRuleLines,
  earnMeter,
  earnSummary,
  needMoreText,
  nextUtcMidnight,
  percentOff,
  redeemConfirmText,
  resetsInText,
  todayText,
} from './boltsTexts';

const minute = 60_000;
const hour = 60 * minute;

it.each([
  [boltsText(1), '1 Bolt'],
  [boltsText(0), '0 Bolts'],
  [boltsText(1_234_567), '1,234,567 Bolts'],
  [todayText(10, 40, 60), '10 / 40 today'],
  [todayText(45, 40, 60), '45 / 60 today · half rate'],
  [todayText(70, 40, 60), '60 / 60 today · daily limit reached'],
  [todayText(40, 40), '40 / 40 today · daily limit reached'],
  [resetsInText(2 * hour + 59 * minute), 'resets in 2 h'],
  [resetsInText(59 * minute + 1000), 'resets in 60 min'],
  [resetsInText(30_000), 'resets in 1 min'],
  [resetsInText(-5), 'resets in 1 min'],
  [countdownText(3_661_000), '1h 01m'],
  [countdownText(61_000), '1m 01s'],
  [countdownText(1), '1s'],
  [countdownText(0), ''],
  [needMoreText(1, { xpPerBolt: 20 }), 'You need 1 more Bolt (about 1 online win)'],
  [needMoreText(1200, { xpPerBolt: 20 }), 'You need 1,200 more Bolts (about 240 online wins)'],
  [needMoreText(3, { xpPerBolt: 200 }), 'You need 3 more Bolts'],
  [buyConfirmText('Ember', 1, 1300), 'Buy Ember for 1 Bolt? You will have 1,299 left.'],
  [redeemConfirmText('Aurora', 2, 3), 'Spend 2 resets on Aurora? You will have 1 reset left.'],
])('says %j', (said, expected) => {
  expect(said).toBe(expected);
});

it('takes off a share of the full price, and none of a price that is unknown', () => {
  expect([percentOff(150, 200), percentOff(150, 0)]).toEqual([25, 0]);
});

it('begins the next day of earning at midnight UTC', () => {
  expect(nextUtcMidnight(Date.UTC(2026, 11, 31, 23, 59))).toBe(Date.UTC(2027, 0, 1));
  expect(nextUtcMidnight(Date.UTC(2026, 5, 1))).toBe(Date.UTC(2026, 5, 2));
});

it.each([
  [
    { earnedToday: 45, dailyCap: 40, softCap: 60 },
    { zone: 'half', full: 1, half: 0.25, halfShare: 1 / 3 },
  ],
  [
    { earnedToday: 10, dailyCap: 40, softCap: 40 },
    { zone: 'full', full: 0.25, half: 0, halfShare: 0 },
  ],
  [
    { earnedToday: 0, dailyCap: 0, softCap: 0 },
    { zone: 'full', full: 0, half: 0, halfShare: 0 },
  ],
])('fills the meter of the day for %o', (state, meter) => {
  expect(earnMeter(state)).toMatchObject(meter);
});

it.each([
  [{ bolts: 0 }, ['online', 'level', 'limit']],
  [{ bolts: 0, firstWinDone: false }, ['online', 'first-win', 'limit', 'single', 'tour', 'level', 'friend']],
])('lists the rules that the server of %o has', (answer, rules) => {
  const state = parseStoreState(answer);
  expect(state && earningRuleLines(state).map(({ rule }) => rule)).toEqual(rules);
});

const nothing: Earning = {
  gained: 0,
  levelBonus: 0,
  capped: false,
  firstWin: 0,
  tour: 0,
  halfRate: false,
  reason: null,
};

it.each<[string, Partial<Earning>, ReturnType<typeof earnSummary>]>([
  ['nothing at all', {}, null],
  ['a plain win', { gained: 5 }, { main: '+5 Bolts', none: false, extras: [] }],
  [
    'a win at half rate',
    { gained: 12, halfRate: true },
    { main: '+12 Bolts · half rate (daily limit)', none: false, extras: [] },
  ],
  [
    'half rate up to the limit',
    { gained: 1, halfRate: true, reason: 'daily-cap', capped: true },
    { main: '+1 Bolt · half rate (daily limit)', none: false, extras: [] },
  ],
  [
    'a win that met the limit',
    { gained: 2, capped: true },
    { main: '+2 Bolts · daily limit reached', none: false, extras: [] },
  ],
  [
    'a forfeit at half rate',
    { gained: 3, halfRate: true, reason: 'forfeit' },
    { main: '+3 Bolts · forfeit win: 2 Bolts max', none: false, extras: [] },
  ],
  [
    'a short match',
    { reason: 'short', levelBonus: 10 },
    { main: 'Too short to earn Bolts', none: true, extras: ['+10 level bonus'] },
  ],
  [
    'bonuses alone',
    { levelBonus: 10, tour: 1, firstWin: 10 },
    {
      main: '+10 first win of the day',
      none: false,
      extras: ['+1 World Tour bounty', '+10 level bonus'],
    },
  ],
])('sums up %s', (_, earned, summary) => {
  expect(earnSummary({ ...nothing, ...earned })).toEqual(summary);
});
