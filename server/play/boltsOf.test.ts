import { expect, test } from 'vitest';
import { boltsOf } from './boltsOf';

test('a day’s Bolts: 1 for 20 XP up to 40, half as many up to 50, then none', () => {
  const cases: [earnedToday: number, xpCarry: number, xp: number, told: object][] = [
    [0, 0, 100, { gained: 5, xpCarry: 0, halfRate: false, cut: null }],
    [0, 15, 10, { gained: 1, xpCarry: 5, halfRate: false, cut: null }],
    [39, 0, 20, { gained: 1, xpCarry: 0, halfRate: false, cut: null }],
    [39, 0, 100, { gained: 3, xpCarry: 0, halfRate: true, cut: null }],
    [40, 0, 30, { gained: 0, xpCarry: 30, halfRate: false, cut: null }],
    [49, 0, 100, { gained: 1, xpCarry: 0, halfRate: true, cut: 'daily-cap' }],
    [50, 0, 100, { gained: 0, xpCarry: 0, halfRate: false, cut: 'daily-cap' }],
    [50, 0, 0, { gained: 0, xpCarry: 0, halfRate: false, cut: null }],
  ];
  for (const [earnedToday, xpCarry, xp, told] of cases) {
    expect(boltsOf(xp, { earnedToday, xpCarry }, null), `${xp} XP after ${earnedToday}`).toEqual(told);
  }
});

test('a limit of one match cuts off only what that match brought', () => {
  const day = { earnedToday: 12, xpCarry: 14 }; // 14 XP from before wait for their Bolt
  expect(boltsOf(120, day, { most: 2, reason: 'forfeit' })).toMatchObject({ gained: 2, xpCarry: 14 });
  expect(boltsOf(100, day, { most: 0, reason: 'friend-cap' })).toMatchObject({ gained: 0, xpCarry: 14 });
  expect(boltsOf(10, day, { most: 1, reason: 'friend-cap' })).toMatchObject({ gained: 1, xpCarry: 4 });
});
