/*
 * Installs catalogues over the built-in one and reads them back through the lookups that share a
 * single current catalogue. Each test starts from the built-in catalogue again. The tests cover
 * what survives a smaller, refused or larger catalogue, when a look is on sale, and how worn
 * looks, retired trails and shared slots are read.
 */
import { beforeEach, expect, it } from 'vitest';
import { builtInCatalogue, isBuiltinLook } from './builtInCatalogue';
import { catalogueHash } from './catalogueHash';
import {
  getCatalogue,
  installCatalogue,
  isOnSale,
  lookById,
  looksOfSet,
  looksOfType,
  resolveEquipped,
  setName,
} from './currentCatalogue';
import { defaultLookIds, type LookItem, type LookSets } from './lookTypes';
import { emptyIfOnlyClassicTrail, isOfferedLook, resolveShownLooks } from './offeredLooks';
import { normalizeLookRoll } from './sharedLooks';

/**
 * Computes the matching hash, so a catalogue made in a test is refused only for what its items or
 * sets get wrong.
 */
const publish = (items: readonly LookItem[], sets: LookSets) =>
  installCatalogue({ version: 1, hash: catalogueHash(items, sets), items, sets });

// The current catalogue is module state that outlives a test, so without this one test's items
// would leak into the next.
beforeEach(() => installCatalogue(builtInCatalogue));

it('the built-in catalogue has 52 looks and the tornado set', () => {
  expect(getCatalogue().items).toHaveLength(52);
  expect(setName('tornado')).toBe('Tornado');
  expect(setName('constructor')).toBeNull();
  expect(looksOfSet('tornado').map((look) => [look.id, look.price])).toEqual([
    ['paddle-tornado', 300],
    ['ball-tornado', 200],
    ['trail-tornado', 300],
    ['table-tornado', 200],
  ]);
});

it('a catalogue without nets still has the classic net, and forgets what it lacks', () => {
  // Looks that belong to a set have to go as well, because sets is published empty and their set
  // would be unknown.
  const items = builtInCatalogue.items.filter(
    (look) => look.type !== 'net' && look.set === undefined && look.id !== 'paddle-phoenix',
  );
  publish(items, {});

  expect(getCatalogue().items).toBe(items);
  // The installed items stay as they were; the missing default is added only to the list that
  // lookups read.
  expect(looksOfType('net').map((look) => look.id)).toEqual(['net-classic']);
  expect(lookById('net-classic')?.name).toBe('Classic');
  expect(setName('tornado')).toBeNull();
  expect(lookById('paddle-phoenix')).toBeNull();
  expect(isBuiltinLook('paddle-phoenix')).toBe(true);
});

it('a refused catalogue changes nothing and says why in five messages at most', () => {
  const items = builtInCatalogue.items.map((look) => ({ ...look, name: '' }));
  // All 52 looks have an empty name, yet the pattern allows just four messages ending in '; ' and
  // a fifth.
  expect(() => installCatalogue({ ...builtInCatalogue, items })).toThrow(
    /^invalid catalogue: ([^;]+; ){4}[^;]+$/,
  );
  expect(getCatalogue()).toBe(builtInCatalogue);
});

it('a look is on sale from its first moment to just before its last', () => {
  const [free] = looksOfType('ball');
  const pearl = { ...looksOfType('ball')[1], from: 10, until: 20 };
  expect([9, 10, 19, 20].map((now) => isOnSale(pearl, now))).toEqual([false, true, true, false]);
  // The first ball has a null price, which keeps it off sale at any time.
  expect(isOnSale(free, 10)).toBe(false);
});

// A known id in the wrong slot, such as ball-pearl worn as a paddle, falls back to the default, as
// do a number and an unknown id.
it.each([
  [undefined, {}],
  ['paddle-gold', {}],
  [{ paddle: 'ball-pearl', ball: 'ball-pearl' }, { ball: 'ball-pearl' }],
  [{ paddle: 'paddle-gone', table: 7, net: 'constructor' }, {}],
])('%j is worn as a full set of known looks', (equipped, worn) => {
  expect(resolveEquipped(equipped)).toEqual({ ...defaultLookIds, ...worn });
});

it('retired trails stay in the catalogue, but are neither shown nor offered', () => {
  const trails = looksOfType('trail');
  expect(resolveEquipped({ trail: 'trail-sparks' }).trail).toBe('trail-sparks');
  expect(resolveShownLooks({ trail: 'trail-sparks' })).toEqual(defaultLookIds);
  expect(trails.filter(isOfferedLook).map((look) => look.id)).toEqual(['trail-classic']);
  expect(emptyIfOnlyClassicTrail(trails.filter(isOfferedLook))).toEqual([]);
  expect(emptyIfOnlyClassicTrail(trails)).toBe(trails);
  // A net list holding a single look is left alone; only the lone classic trail is emptied.
  expect(emptyIfOnlyClassicTrail(looksOfType('net'))).toHaveLength(1);
});

it('a shared slot is side 1 only when the server says exactly so', () => {
  const side0 = { table: 0, net: 0, background: 0, ball: 0, trail: 0 };
  // The text '1' and true both become 0, and paddle is not among the shared slots, so it is
  // dropped.
  expect(normalizeLookRoll({ table: 1, net: '1', ball: true, paddle: 1 })).toEqual({ ...side0, table: 1 });
  expect(normalizeLookRoll(null)).toEqual(side0);
});

it('looks that are only earned can be published beside the built-in ones', () => {
  const reward: LookItem = {
    id: 'paddle-reward',
    type: 'paddle',
    name: 'Reward',
    tier: 'epic',
    price: 300,
    onSale: false,
    addedAt: 0,
    art: { kind: 'paddle-pattern', style: { rubber: 0x111111, handle: 0x222222, pattern: 'plain' } },
  };
  publish([...builtInCatalogue.items, reward], builtInCatalogue.sets);
  expect(lookById('paddle-reward')).toBe(reward);
});
