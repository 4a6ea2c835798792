import { expect, it } from 'vitest';
import { mergeRolledLooks, playedWithLooks, rollRows } from './lookRoll';

const mine = { paddle: 'paddle-ice', ball: 'ball-comet', table: 'table-carbon' };
const theirs = {
  paddle: 'paddle-lava',
  ball: 'ball-classic',
  table: 'table-midnight',
  trail: 'trail-sparks',
};
const roll = { table: 1, net: 0, background: 0, ball: 0, trail: 1 } as const;

it.each([
  [0, 'table-midnight', 'opponent'],
  [1, 'table-carbon', 'self'],
] as const)('the lot decides whose table side %i plays on', (side, table, winner) => {
  expect(mergeRolledLooks(mine, theirs, roll, side).table).toBe(table);
  const rows = rollRows(mine, theirs, roll, side);
  expect(rows.find(({ slot }) => slot === 'table')).toEqual({
    slot: 'table',
    mine: 'table-carbon',
    theirs: 'table-midnight',
    winner,
  });
});

it('draws no lots where both wear the same, or one a trail that is no longer shown', () => {
  const slots = rollRows(mine, theirs, roll, 0).map(({ slot }) => slot);
  expect(slots).not.toContain('net');
  expect(slots).not.toContain('trail');
});

it('names what the opponent brought, but for the looks that everybody has', () => {
  expect(playedWithLooks(theirs, roll, 0)).toEqual(['paddle-lava', 'table-midnight']);
});
