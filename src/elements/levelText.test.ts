import { expect, it } from 'vitest';
import { levelText, levelTextNodes } from './levelText';

it.each([
  [{ level: 5 }, 'Lv 5'],
  [{ level: 12, resets: 2 }, 'Lv 12 ⟳2'],
  [{ level: 0, resets: 0 }, 'Lv 0'],
  [{ level: null }, ''],
  [{}, ''],
])('labels %j as %j', (player, label) => {
  expect(levelText(player)).toBe(label);
});

it.each(['Lv 5', 'Lv 5 ⟳', 'Lv 5 ⟳ ', ''])('shows %j as it is, without an icon', (label) => {
  expect(levelTextNodes(label)).toEqual([label]);
});
