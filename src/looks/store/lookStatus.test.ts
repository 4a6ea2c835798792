/*
 * Checks the rules that decide what a look is to a player, which looks reach the shelves, what
 * their tags say and what Featured shows. One fixed shopper, store and clock serve all the tests,
 * so the expected numbers can be worked out by hand. The tests read the installed catalogue, which
 * is shared by the whole module, and so it is put back after each of them.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { builtInCatalogue } from '#core/catalogue/builtInCatalogue';
import { catalogueHash } from '#core/catalogue/catalogueHash';
import { installCatalogue, lookById } from '#core/catalogue/currentCatalogue';
import { defaultLookIds, type LookItem } from '#core/catalogue/lookTypes';
import { parseStoreState } from '#wire/store';
import { lookStoreStatus, type Shopper } from './lookStatus';
import { featuredPick } from './onShow';
import { leavesSoonText, ownedLookCount, ownedShelf, showsNewFlag, storeShelf } from './shelves';

const dayMs = 86_400_000;
/**
 * Months count from 0 in `Date.UTC`, so this is noon on 15 January 2027. A fixed time keeps sales
 * and flags independent of the day the tests run.
 */
const now = Date.UTC(2027, 0, 15, 12);

/**
 * Goes through the real parser, so the tests use a state of the same form as one from the wire.
 * The 350 Bolts equal the deal price on purpose useful for the edge: nothing is missing for the
 * nebula paddle, and 150 is missing for the lava one.
 */
const store = parseStoreState({
  bolts: 350,
  prices: { 'paddle-lava': 500, 'paddle-nebula': 500, 'ball-supernova': 1000 },
  deal: { lookId: 'paddle-nebula', price: 350, fullPrice: 500, endsAt: now + dayMs },
  sets: { tornado: { name: 'Tornado', price: 560, fullPrice: 700, missing: ['ball-tornado'] } },
});

/**
 * Owns a trail that is no longer offered, which lets the shelf tests show that owning is not
 * enough to be listed. One reset is just enough for a redemption that costs 1.
 */
const shopper: Shopper = {
  owned: ['paddle-mint', 'paddle-storm', 'trail-sparks'],
  equipped: { ...defaultLookIds, paddle: 'paddle-storm' },
  resets: 1,
  store,
  now,
};

/**
 * Changes go onto a copy, so the entry in the catalogue stays as it was. The copy is shallow: a
 * nested object such as `art` has to be replaced whole. An unknown id throws here, not later as a
 * puzzling mismatch.
 */
function look(id: string, change: Partial<LookItem> = {}): LookItem {
  const found = lookById(id);
  if (!found) throw new Error(`There is no look ${id}.`);
  return Object.assign({ ...found }, change);
}

/** Puts what the champion of the World Tour gets into the catalogue, as the server does. */
function installTourLooks(): void {
  const { sets, items } = builtInCatalogue;
  // The added looks borrow the fields of existing ones and override the id, the sale and the art.
  const all = [
    ...items,
    look('ball-pearl', {
      id: 'ball-tour-champion',
      onSale: false,
      art: { kind: 'ball', style: { color: 0xfff4d0, seamShape: 'arc', seam: 'rgb(190, 130, 20)' } },
    }),
    look('trail-sparks', {
      id: 'trail-tour-champion',
      onSale: false,
      art: { kind: 'trail', style: { kind: 'silk', colors: [0xffd66b], additive: true } },
    }),
  ];
  // The hash is computed from the same items and sets that are installed, so the two agree.
  installCatalogue({ version: 1, items: all, sets, hash: catalogueHash(all, sets) });
}

// Without this, the tour looks would remain installed for the tests that follow.
afterEach(() => installCatalogue(builtInCatalogue));

describe('a look is to the player', () => {
  const redemption = { cost: 1, canRedeem: true };
  // The rows are built while the tests are being collected, before any test has installed another
  // catalogue.
  it.each([
    ['equipped, though it is sold no more', look('paddle-storm', { onSale: false }), { kind: 'equipped' }],
    ['owned, like what everyone has', look('paddle-classic'), { kind: 'owned' }],
    ['unavailable before its sale', look('paddle-lava', { from: now + 1 }), { kind: 'unavailable' }],
    ['for sale, with what is missing', look('paddle-lava'), { price: 500, fullPrice: null, short: 150 }],
    ['cheaper as the deal of the day', look('paddle-nebula'), { price: 350, fullPrice: 500, short: 0 }],
    ['to be had for resets too', look('ball-supernova'), { kind: 'buy', redemption }],
    ['out of reach while it has no price', look('table-aurora'), { kind: 'locked', redemption }],
  ])('%s', (_, item, status) => {
    // Matches only the fields a row names, so the rows for sale can leave out the kind or the
    // redemption.
    expect(lookStoreStatus(item, shopper)).toMatchObject(status);
  });

  it('out of reach while the Store is closed', () => {
    // With no store there are no prices, so a look on sale ends up locked. The redemption is null
    // because this look has no cost in resets.
    const status = lookStoreStatus(look('paddle-lava'), { ...shopper, store: null });
    expect(status).toEqual({ kind: 'locked', redemption: null });
  });
});

describe('the shelves', () => {
  const ids = (looks: readonly LookItem[]): string[] => looks.map((item) => item.id);

  // The same shelf is asked twice, and only the `wanted` id differs. The trail shows the limit of
  // that: being wanted does not bring back a look that is not offered, and the shelf comes out
  // empty.
  it('hold no rewards of bosses, unless the player came for one', () => {
    installTourLooks();
    expect(ids(storeShelf('ball', shopper, null))).not.toContain('ball-tour-champion');
    expect(ids(storeShelf('ball', shopper, 'ball-tour-champion'))).toContain('ball-tour-champion');
    expect(storeShelf('trail', shopper, 'trail-tour-champion')).toEqual([]); // retired
  });

  it('show what the player owns, the classic first, and nothing retired', () => {
    // The classic is not in the shopper's list, yet it comes first, as everyone owns it.
    expect(ids(ownedShelf('paddle', shopper.owned))).toEqual([
      'paddle-classic',
      'paddle-mint',
      'paddle-storm',
    ]);
    expect(ids(ownedShelf('trail', shopper.owned))).toEqual(['trail-classic']);
    // Four ids count as one: the mint paddle is given twice, the classic does not count, and the
    // last id is not in the catalogue.
    expect(ownedLookCount(['paddle-mint', 'paddle-mint', 'paddle-classic', 'paddle-gone'])).toBe(1);
  });
});

it.each([
  [0.5, 'Leaves today'],
  [1.5, 'Leaves in 1 day'],
  [3, 'Leaves in 3 days'],
  [-1, ''],
])('a look whose sale ends in %d days says "%s"', (days, text) => {
  // Days are rounded down, so 0.5 becomes 0 and reads as today, and 1.5 becomes 1. At -1 the sale
  // is over and there is no text.
  expect(leavesSoonText(look('paddle-lava', { until: now + days * dayMs }), shopper)).toBe(text);
  expect(leavesSoonText(look('paddle-mint', { until: now + days * dayMs }), shopper)).toBe(''); // owned
});

it('a look is new for a week, to those who lack it', () => {
  // At 6.9 days the look is inside the limit of 7; a day later it is 7.9 days old and the flag is
  // gone.
  const fresh = look('paddle-lava', { addedAt: now - 6.9 * dayMs });
  expect(showsNewFlag(fresh, 'buy', now)).toBe(true);
  expect(showsNewFlag(fresh, 'owned', now)).toBe(false);
  expect(showsNewFlag(fresh, 'buy', now + dayMs)).toBe(false);
});

it.each([
  ['the deal first', null, null, 'paddle-nebula'],
  ['what the player picked, while it is offered', 'set:tornado', null, 'set:tornado'],
  ['the deal in place of an offer that is gone', 'set:gone', null, 'paddle-nebula'],
  ['the set that was just bought, though it is gone', 'set:gone', 'set:gone', 'set:gone'],
])('Featured has on show %s', (_, selected, got, shown) => {
  // The offers here are the deal and then the Tornado set. A pick outside them falls back to the
  // first, unless it equals what was just bought.
  expect(featuredPick(selected, got, shopper)).toBe(shown);
});
