/*
 * Puts looks on a fresh `Wardrobe` and reads back what it would show, with ids from the current
 * catalogue. The last test checks how `forcedLooks` reads the page address.
 */
import { expect, test } from 'vitest';
import { defaultLookIds } from '#core/catalogue/lookTypes';
import { forcedLooks } from './forcedLooks';
import { Wardrobe } from './Wardrobe';

test('each player wears their own looks; retired and unknown ones give way to the classic', () => {
  const wardrobe = new Wardrobe();
  wardrobe.wear(0, { paddle: 'paddle-gold', ball: 'ball-plasma' });
  wardrobe.wear(1, { trail: 'trail-sparks', ball: 'ball-of-tomorrow' });
  expect(wardrobe.shown).toEqual([
    { ...defaultLookIds, paddle: 'paddle-gold', ball: 'ball-plasma' },
    defaultLookIds,
  ]);
});

test('table, net and background are those of whoever looks at them', () => {
  const wardrobe = new Wardrobe();
  wardrobe.wear(0, { table: 'table-walnut' });
  // A ball in the net's slot is of the wrong type, so the net stays the default. The walnut table
  // worn by side 0 doesn't count for the room.
  wardrobe.setRoom({ table: 'table-aurora', net: 'ball-plasma' });
  const { net, background } = defaultLookIds;
  expect(wardrobe.room).toMatchObject({ table: 'table-aurora', net, background });
});

test('a look that is tried on shows on the own side only, with its own face, until it is taken off', () => {
  const wardrobe = new Wardrobe();
  wardrobe.setViewSide(1);
  wardrobe.setRubber(1, 'anti');
  wardrobe.tryOn('paddle-gold');
  wardrobe.tryOn('table-walnut');
  // An unknown id is ignored and leaves the gold paddle on.
  wardrobe.tryOn('paddle-of-tomorrow');
  expect(wardrobe.shown.map(({ paddle }) => paddle)).toEqual(['paddle-classic', 'paddle-gold']);
  expect([wardrobe.room.table, wardrobe.rubber(1)]).toEqual(['table-walnut', 'inverted']);
  wardrobe.takeOff();
  expect(wardrobe.shown[1].paddle).toBe('paddle-classic');
  expect([wardrobe.room.table, wardrobe.rubber(1)]).toEqual(['table-classic', 'anti']);
});

test('the last four looks tried on are remembered', () => {
  const wardrobe = new Wardrobe();
  for (const name of ['gold', 'lava', 'ice', 'gold', 'storm', 'retro', 'candy'])
    wardrobe.tryOn(`paddle-${name}`);
  // The second gold moves to the end instead of counting twice: lava, ice, gold, storm, retro,
  // candy, of which the last four stay.
  expect(wardrobe.triedLately).toEqual(['paddle-gold', 'paddle-storm', 'paddle-retro', 'paddle-candy']);
});

// Without `debug` nothing is forced. Spaces round an id are dropped, and so is `hat`, which is no
// look.
test.each([
  ['?looks=paddle-gold', null],
  ['?debug', null],
  [
    '?debug&looks=paddle-gold,%20ball-plasma,hat',
    { local: { paddle: 'paddle-gold', ball: 'ball-plasma' }, opponent: {} },
  ],
  ['?debug&opplooks=paddle-ice', { local: {}, opponent: { paddle: 'paddle-ice' } }],
])('the page address %s forces looks', (search, looks) => {
  expect(forcedLooks(search)).toEqual(looks);
});
