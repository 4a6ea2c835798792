/*
 * Feeds the validator the built-in catalogue with hand-made looks added, and compares the messages
 * it returns with the expected wording. A look called trail-x is sound by default, so a test
 * changes a member or two and expects the fault that follows. The added looks are checked with
 * version and hash skipped, because the stored hash belongs to the built-in content alone. The
 * last tests turn to published looks, to when the hash is compared and to what it depends on.
 */
import { expect, it } from 'vitest';
import { builtInCatalogue } from './builtInCatalogue';
import { catalogueHash } from './catalogueHash';
import { validateCatalogue } from './catalogueValidator';

/**
 * Sixteen hex digits four times over make the 64 that a picture name must have before .webp.
 */
const picture = `${'0123456789abcdef'.repeat(4)}.webp`;
const files = { high: picture, low: picture };

/**
 * Takes the type from the part of the id before the first hyphen, so trail-x becomes a trail.
 * Members in more come last and replace whole members: a new art is not merged with the trail art
 * here. Without one, look('ball-x') is a ball with trail art, which a row below relies on.
 */
const look = (id: string, more: object = {}) => ({
  id,
  type: id.split('-')[0],
  name: 'Test',
  tier: 'rare',
  price: 200,
  onSale: true,
  addedAt: 0,
  art: { kind: 'trail', style: { kind: 'ink', colors: [0], additive: false } },
  ...more,
});

/**
 * Added looks go last, so the built-in defaults stay first of their type and no fault about order
 * mixes in.
 */
const withLooks = (...looks: unknown[]) => ({
  ...builtInCatalogue,
  items: [...builtInCatalogue.items, ...looks],
});

const faultsOf = (...looks: unknown[]) => validateCatalogue(withLooks(...looks), { noHash: true });

const net = { price: null, tier: 'common', art: { kind: 'builtin' } };

it('the built-in catalogue is valid', () => {
  expect(validateCatalogue(builtInCatalogue)).toEqual([]);
});

// The short lists show where checking gives up: without items or sets the rest can't be read. The
// last row runs to the end. Its null item is a look without an id, four defaults are missing, and
// net and background are excused because no look of those types is present.
it.each([
  [null, ['not a catalogue']],
  [[], ['not a catalogue']],
  [3, ['not a catalogue']],
  [{}, ['bad version', 'no items']],
  [{ version: 1, items: [] }, ['no sets']],
  [
    { version: 1, hash: 'x', items: [null], sets: { 'Two Words': {} } },
    [
      'set key not kebab-case: Two Words',
      'set Two Words has no valid name',
      'a look without an id',
      'default paddle look paddle-classic missing',
      'default ball look ball-classic missing',
      'default trail look trail-classic missing',
      'default table look table-classic missing',
      'bad hash',
    ],
  ],
])('%j is refused in plain English', (value, faults) => {
  expect(validateCatalogue(value)).toEqual(faults);
});

it.each([
  [look('trail-x', { tier: 'epic', resetCost: 1 }), 'trail-x is not mythic but has a reset cost'],
  [look('trail-x', { tier: 'mythic' }), 'mythic trail-x needs a reset cost of 1, 2 or 3'],
  [look('trail-x', { price: 49 }), 'trail-x: price must be whole Bolts from 50 to 5000'],
  [look('trail-x', { price: null }), 'trail-x: price must be whole Bolts from 50 to 5000'],
  [look('trail-x', { from: 5, until: 5 }), 'trail-x: from is not before until'],
  [look('trail-x', { from: '5', until: 5 }), 'trail-x: bad from'],
  [look('trail-x', { name: ' Test' }), 'trail-x: bad name'],
  [look('trail-x', { type: 'hat' }), 'trail-x: bad type'],
  [look('trail-x', { type: 'ball', art: net.art }), 'id trail-x does not start with its type'],
  [look('trail-x', { set: 'constructor' }), 'trail-x: unknown set constructor'],
  [look('trail-x', { set: { toString: 1 } }), 'trail-x: unknown set {"toString":1}'],
  [look('trail-x', { set: 'tornado' }), 'set tornado has two trail looks'],
  [look('trail--x'), 'id not kebab-case: trail--x'],
  [look('paddle-cobalt', { art: { kind: 'builtin' } }), 'duplicate id paddle-cobalt'],
])('a faulty look is named: %j', (faulty, fault) => {
  // Other faults may stand beside the expected one: trail-x declared as a ball with builtin art
  // also gets a complaint about its art.
  expect(faultsOf(faulty)).toContain(fault);
});

// This table is built while the module loads. The picture helpers are hoisted function
// declarations and can be called before they appear, but files and look are constants and have to
// stand above it.
it.each([
  [look('trail-x', { art: null }), 'no art'],
  [look('trail-x', { art: { kind: 'constructor' } }), 'unknown art kind'],
  [look('trail-x', { art: { kind: 'builtin' } }), 'builtin art on a look the client does not draw'],
  [look('trail-x', { art: { kind: 'image' } }), 'image art on a trail'],
  [look('ball-x'), 'trail art on a ball'],
  [look('ball-x', { art: { kind: 'ball-surface', files } }), 'bad ball surface'],
  [
    look('trail-x', { art: { kind: 'trail', style: { kind: 'ink', colors: [], additive: true } } }),
    'bad trail style',
  ],
  [paddlePicture({ files: { ...files, low: '../secret' } }), 'bad image file name'],
  [paddlePicture({ colors: { rubber: 0 } }), 'bad image stand-in colours'],
  [paddlePicture({ bands: { floor: 0, barrier: 1, aspect: 2 } }), 'bad background bands'],
  [paddlePicture({ fx: 'warp' }), 'fx "warp" is not a paddle effect (glow, outline, shimmer, spark)'],
  [paddlePicture({ fx: 'glow' }), 'fx glow needs a glow mask (files.glow)'],
  [paddlePicture({ files: { ...files, glow: 'mask' } }), 'bad glow file name'],
  [
    backdrop({ files: { ...files, glow: picture } }),
    'a glow mask (files.glow) is for paddle and table pictures only',
  ],
  [backdrop({ bands: { floor: 0.6, barrier: 0.5, aspect: 2 } }), 'bad background bands'],
  [ballPicture({ files: { ...files, ring: picture } }), 'bad ball surface'],
  [ballPicture({ style: { ring: { outer: 2, tilt: 0 } } }), 'bad ball surface'],
  [look('paddle-x', { art: paintedPaddle('image') }), 'bad paddle style'],
])('art stops at its first fault: %j', (faulty, fault) => {
  // An exact list of one shows both that art stops at its first fault and that the rest of the
  // look is sound.
  expect(faultsOf(faulty)).toEqual([`${faulty.id}: ${fault}`]);
});

function paddlePicture(art: object) {
  return look('paddle-x', { art: { kind: 'image', files, colors: { rubber: 0, handle: 0 }, ...art } });
}

function backdrop(art: object) {
  const colors = { sky: 0, wall: 0, floor: 0 };
  return look('background-x', { art: { kind: 'image', files, colors, ...art } });
}

/**
 * The merged style has to follow the spread of art, which would otherwise put the caller's partial
 * style back and lose shading, color and shadow.
 */
function ballPicture(art: { files?: object; style?: object }) {
  const style = { shading: 'matte', color: 0, shadow: 0, ...art.style };
  return look('ball-x', { art: { kind: 'ball-surface', files, ...art, style } });
}

function paintedPaddle(pattern: string) {
  return { kind: 'paddle-pattern', style: { rubber: 0, handle: 0, pattern } };
}

// Several values sit on the edge of what is allowed: glow size 0.5 and opacity 1, floor equal to
// barrier, aspect 3, ring outer 1.3 and tilt -60.
it('sound art of every kind passes', () => {
  const glow = { color: 0, size: 0.5, opacity: 1 };
  const drawn = [
    paddlePicture({ fx: 'glow', files: { ...files, glow: picture }, accent: 0xffffff }),
    look('paddle-y', { art: paintedPaddle('weave') }),
    backdrop({ fx: 'snow', bands: { floor: 0.5, barrier: 0.5, aspect: 3 } }),
    ballPicture({ files: { ...files, ring: picture }, style: { ring: { outer: 1.3, tilt: -60 }, glow } }),
    look('ball-y', {
      art: { kind: 'ball', style: { color: 0, seamShape: 'arc', seam: 'rgba(1, 2, 3, 0.5)', glow } },
    }),
    look('trail-x'),
    look('net-x', {
      art: { kind: 'net-picture', files: { mesh: picture, tape: picture }, style: { fx: 'sway', accent: 1 } },
    }),
  ];
  expect(faultsOf(...drawn)).toEqual([]);
});

it('a client takes effects that are newer than itself, and nothing longer than a name', () => {
  const check = { noHash: true, lenientFx: true };
  expect(validateCatalogue(withLooks(paddlePicture({ fx: 'warp' })), check)).toEqual([]);
  expect(validateCatalogue(withLooks(paddlePicture({ fx: 'w'.repeat(33) })), check)).toHaveLength(1);
});

it('a type needs its default look first, once it has a look at all', () => {
  const withoutNets = builtInCatalogue.items.filter((item) => item.type !== 'net');
  const faults = (...looks: unknown[]) =>
    validateCatalogue({ items: [...withoutNets, ...looks], sets: builtInCatalogue.sets }, { noHash: true });
  const woven = look('net-x', {
    art: { kind: 'net-style', style: { cords: 0, tape: 0, weave: 'hex' } },
  });

  expect(faults()).toEqual([]);
  expect(faults(woven)).toEqual(['default net look net-classic missing']);
  expect(faults(woven, look('net-classic', net))).toEqual([
    'default net-classic must come first of its type',
  ]);
  // A price of 0 is not accepted as free; only null is.
  expect(faults(look('net-classic', { ...net, price: 0 }))).toEqual([
    'default net-classic must be free (price null)',
  ]);
});

it('a published look stays, and stays what it is', () => {
  // The third pair agrees with the catalogue and adds no message.
  const locked = [
    ['paddle-gone', 'paddle'],
    ['ball-pearl', 'trail'],
    ['ball-pearl', 'ball'],
  ] as const;
  expect(validateCatalogue(builtInCatalogue, { locked })).toEqual([
    'paddle-gone was published and can never be removed',
    'ball-pearl was a trail and can never change type',
  ]);
});

it('the hash is compared only when all else holds', () => {
  const hash = '0'.repeat(16);
  expect(validateCatalogue({ ...builtInCatalogue, hash })).toEqual(['hash does not match the content']);
  // The hash is just as wrong here, but the version fault keeps it from being compared.
  expect(validateCatalogue({ ...builtInCatalogue, hash, version: -1 })).toEqual(['bad version']);
});

it('the hash follows the content, not the order of its members', () => {
  // JSON drops the undefined member b and writes undefined in an array as null, so both sides
  // carry the same content.
  expect(catalogueHash([{ a: 1, b: undefined, c: [undefined] }], {})).toBe(
    catalogueHash([{ c: [null], a: 1 }], {}),
  );
  expect(catalogueHash([{ a: 1 }], {})).not.toBe(catalogueHash([{ a: 2 }], {}));
});
