import { expect, it } from 'vitest';
import { economyDefaults, parseResultEarn, parseStoreState } from './store';

it.each([
  ['none, without a reward for the first win', {}, 40],
  ['none, with one', { firstWinDone: false }, 50],
  ['one above the daily cap', { softCap: 60 }, 60],
  ['one below it', { softCap: 30, dailyCap: 45 }, 45],
  ['one among the rules', { rules: { softCap: 70 } }, 70],
])('a server that names %s as its soft cap', (_, answer, softCap) => {
  const state = parseStoreState({ bolts: 1, ...answer });
  expect([state?.softCap, state?.rules]).toEqual([softCap, { ...economyDefaults, softCap }]);
});

it('a Store without a balance is none', () => {
  expect([null, [], {}, { bolts: '5' }, { bolts: Number.NaN }].map(parseStoreState)).toEqual(
    Array(5).fill(null),
  );
});

it('offers that cannot be read are left out, and the others stand', () => {
  const state = parseStoreState({
    bolts: -3,
    resetsAt: 0,
    prices: { 'ball-neon': 300, 'ball-odd': '300' },
    sets: {
      neon: { missing: ['ball-neon', 7], price: 240, fullPrice: 300 },
      odd: { name: 'Odd', price: 5 },
    },
    deal: { price: 5 },
    lastEarn: { gained: 4, reason: 'luck', at: 9, ref: 'r1' },
    catalogHash: '0123456789ABCDEF',
  });
  expect(state).toMatchObject({
    bolts: 0,
    resetsAt: null,
    deal: null,
    catalogHash: null,
    lastEarn: { gained: 4, reason: null, at: 9, ref: 'r1' },
  });
  expect(state?.prices).toEqual({ 'ball-neon': 300 });
  expect(state?.sets).toEqual({
    neon: { name: 'neon', missing: ['ball-neon'], price: 240, fullPrice: 300 },
  });
});

it('a result tells what it earned, and nothing when it has no earning', () => {
  const earned = parseResultEarn({ gained: 5, halfRate: true, reason: 'daily-cap', balance: 105 });
  expect(earned).toMatchObject({
    gained: 5,
    levelBonus: 0,
    halfRate: true,
    reason: 'daily-cap',
    balance: 105,
  });
  expect(parseResultEarn(null)).toBeNull();
});
