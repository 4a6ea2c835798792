import { expect, it } from 'vitest';
import { PauseBudget } from './PauseBudget';

function budgetOf(side: 0 | 1, left: [number, number]): PauseBudget {
  const budget = new PauseBudget();
  budget.reset(side, left);
  return budget;
}

it('asks the server once, then waits for its answer', () => {
  const budget = budgetOf(1, [0, 2]);
  expect(budget.request(false, 0)).toBe('menu');
  expect(budget.request(true, 0)).toBe('send');
  expect(budget.request(true, 1999)).toBe('busy');
  budget.paused(1, [0, 1], 45_000, 2000);
  expect(budget.view()).toEqual({ s: 'mine', until: 47_000, left: 1 });
  expect(budget.request(true, 3000)).toBe('busy');
  budget.ended();
  expect(budget.request(true, 3000)).toBe('send');
});

it('knows when none are left, also from the server', () => {
  expect(budgetOf(0, [0, 2]).request(true, 0)).toBe('over');
  const budget = budgetOf(0, [2, 2]);
  expect(budget.refused('pause-budget')).toEqual({ s: 'over' });
  expect(budget.request(true, 0)).toBe('over');
});

it('takes a pause from an opponent who drops out of their own', () => {
  const budget = budgetOf(0, [2, 2]);
  budget.paused(1, [2, 1], 45_000, 0);
  expect(budget.view()).toEqual({ s: 'theirs', until: 45_000, left: 1 });
  expect(budget.opponentDropped()).toBe(0);
  expect(budget.view()).toEqual({ s: 'off' });
});
