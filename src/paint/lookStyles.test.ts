/*
 * Checks how look ids turn into styles, for the game's own looks and for made-up ones published
 * into the catalogue. The installed catalogue is state shared by all tests, so it is put back
 * before each one. Several checks compare by identity, because a fallback must be the classic
 * record itself.
 */
import { beforeEach, expect, it } from 'vitest';
import { builtInCatalogue, builtinLooks } from '#core/catalogue/builtInCatalogue';
import { catalogueHash } from '#core/catalogue/catalogueHash';
import { installCatalogue } from '#core/catalogue/currentCatalogue';
import type { LookItem, LookOfType, LookType } from '#core/catalogue/lookTypes';
import {
  lookSeed,
  pictureBackgroundFx,
  resolveBackgroundStyle,
  resolveBallStyle,
  resolveBallSurface,
  resolveNetStyle,
  resolvePaddleStyle,
  resolveTableStyle,
  resolveTrailStyle,
} from './lookStyles';

const file = (digit: string) => `${digit.repeat(64)}.webp`;
const files = { high: file('a'), low: file('b') };

/**
 * The id depends on the type alone, so publishing a second look of the same type replaces the
 * first under the same id.
 */
function look<T extends LookType>(type: T, art: LookOfType<T>['art']): LookOfType<T> {
  return { id: `${type}-new`, type, name: 'New', tier: 'common', price: 100, onSale: true, addedAt: 0, art };
}

/**
 * Installs the built-in items plus the given looks as a whole new catalogue; looks from an earlier
 * publish are gone. The resolvers drop their remembered styles when they see a different catalogue
 * object.
 */
function publish(...looks: LookItem[]): void {
  const items = [...builtInCatalogue.items, ...looks];
  const { sets } = builtInCatalogue;
  installCatalogue({ version: 1, hash: catalogueHash(items, sets), items, sets });
}

beforeEach(() => installCatalogue(builtInCatalogue));

it('every built-in look has a style of its own', () => {
  const resolvers: Partial<Record<LookType, (id: string) => unknown>> = {
    paddle: resolvePaddleStyle,
    ball: resolveBallStyle,
    table: resolveTableStyle,
    trail: resolveTrailStyle,
  };
  for (const [type, resolve] of Object.entries(resolvers)) {
    const ids = builtinLooks.filter((look) => look.type === type).map((look) => look.id);
    // A Set compares objects by identity, so an id that falls back to the classic record would
    // count as a duplicate and make the set too small.
    expect(new Set(ids.map(resolve)).size, type).toBe(ids.length);
  }
});

it('an id that leads nowhere is the classic look itself', () => {
  // Ordinary objects inherit a `constructor` property, so a table lookup without Object.hasOwn
  // would return a function here instead of a style.
  for (const id of ['paddle-gone', 'constructor', 'ball-pearl']) {
    expect(resolvePaddleStyle(id)).toBe(resolvePaddleStyle('paddle-classic'));
  }
  expect(resolveTrailStyle('trail-gone')).toBeNull();
  expect(resolveTableStyle('table-pro-green').apron).toBe(0x0e2d17);
});

it('a new catalogue changes the looks that come from it, and no others', () => {
  const style = { rubber: 1, handle: 2, pattern: 'swirl' } as const;
  publish(look('paddle', { kind: 'paddle-pattern', style }));
  expect(resolvePaddleStyle('paddle-new')).toEqual(style);

  // The id was already resolved above, so this fails if a remembered style outlives its catalogue.
  publish(look('paddle', { kind: 'image', files, colors: { rubber: 3, handle: 4 } }));
  expect(resolvePaddleStyle('paddle-new')).toEqual({ rubber: 3, handle: 4, pattern: 'image' });
  expect(resolvePaddleStyle('paddle-magma').pattern).toBe('cracks');
});

it('picture looks carry what their painters need', () => {
  const surface = { shading: 'matte', color: 5, shadow: 6 } as const;
  publish(
    look('ball', { kind: 'ball-surface', files, style: surface }),
    look('net', {
      kind: 'net-picture',
      files: { mesh: file('c'), tape: file('d') },
      style: { fx: 'sway', accent: 7 },
    }),
    look('background', {
      kind: 'image',
      files,
      colors: { sky: 1, wall: 2, floor: 3 },
      fx: 'hail',
      accent: 4,
    }),
  );
  expect(resolveBallSurface('ball-new')).toEqual(surface);
  expect(resolveBallSurface('ball-tornado')).toBeNull();
  expect(resolveNetStyle('net-new')).toStrictEqual({
    picture: { mesh: file('c'), tape: file('d') },
    fx: 'sway',
    accent: 7,
  });
  // The effect `hail` is unknown, so its accent goes too. toStrictEqual also rejects keys that are
  // present but undefined, such as an empty `bands`.
  expect(resolveBackgroundStyle('background-new')).toStrictEqual({
    sky: 1,
    wall: 2,
    floor: 3,
    picture: { files },
  });
});

it('a background keeps an accent only with an effect that can be drawn', () => {
  expect(pictureBackgroundFx('snow', 0xffd60a)).toEqual({ fx: 'snow', accent: 0xffd60a });
  // A colour must be a whole number, so 1.5 is dropped while the effect stays.
  expect(pictureBackgroundFx('snow', 1.5)).toEqual({ fx: 'snow' });
  expect(pictureBackgroundFx('hail', 0xffd60a)).toEqual({});
});

it('a look is always painted from the same seed', () => {
  // Pins the hash itself: another result would repaint the patterns seeded from look ids.
  expect(lookSeed('abc')).toBe(440920331);
});
