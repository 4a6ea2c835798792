/*
 * Guards the hand-kept release list: one release a day in falling order, a well-formed date, at
 * least one line each and none over 87 characters.
 */
import { expect, it } from 'vitest';
import { whatsNew } from './whatsNew';

it('tells every release on its own day, newest first, in lines that fit the screen', () => {
  const dates = whatsNew.map(({ date }) => date);
  // Text order equals date order because the dates are zero-padded, and the Set makes a repeated
  // date fail by a shorter list.
  expect(dates).toEqual([...new Set(dates)].sort().reverse());
  for (const { date, items } of whatsNew) {
    expect(date).toMatch(/^\d{4}-\d{2}-\d{2}$/);
    expect(items.length).toBeGreaterThan(0);
    for (const item of items) expect(item.length).toBeLessThanOrEqual(87);
  }
});
