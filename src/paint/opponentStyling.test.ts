/*
 * Checks how opponents are dressed: trail, burst and aura effects, the paddle designs made from
 * flag colours, and the colour conversions beneath them. Tour opponents are built by small helpers
 * that fill in only what the effects depend on and leave the texts empty.
 */
import { expect, it } from 'vitest';
import type { ShapeTrait, TourPaddleSpec, TourPersona } from '#core/tour/tourTypes';
import {
  accentBurstStrength,
  bossAura,
  colourDistance,
  designNationPaddle,
  designTourLookPaddle,
  hslToRgb,
  paddleDesignKey,
  quickOpponentFx,
  rgbToHsl,
  tourOpponentFx,
} from './opponentStyling';

/**
 * A signature makes the persona a boss: it sets the round and adds the boss record. Without one
 * the `boss` key is absent altogether.
 */
function persona(paddle: TourPaddleSpec, signature?: ShapeTrait): TourPersona {
  return {
    id: 'rio-r1',
    round: signature ? 'boss' : 'r1',
    name: 'Ana',
    country: 'BR',
    difficulty: 'hard',
    style: 'spin',
    traits: {},
    archetype: '',
    blurb: '',
    challenge: 'fast4',
    paddle,
    ...(signature && {
      boss: {
        nickname: '',
        lore: '',
        signature: { name: '', shape: signature },
        weakness: '',
        taunts: { intro: '', win: '', lose: '' },
      },
    }),
  };
}

const flag = (...colors: string[]): TourPaddleSpec => ({ kind: 'nation', country: 'BR', colors });

it('a quick opponent is dressed by level and style', () => {
  expect(quickOpponentFx('pro', 'spin')).toEqual({
    trail: { kind: 'motes', colors: [0xff5fa2, 0xffd0e4], strength: 0.9 },
    burst: { color: 0xff5fa2, strength: 0.9 },
    signature: null,
    aura: null,
    boss: false,
  });
});

// Black drops out of the trail, and both short and long hex notation are accepted.
it.each([
  ['black and white leave white', flag('#000', '#FFFFFF'), [0xffffff]],
  [
    'a paddle without flag colours leaves steel',
    { kind: 'look', id: 'paddle-tour-rio' } as const,
    [0xcfe3ff],
  ],
])('trail of a rival: %s', (_, paddle, colors) => {
  expect(tourOpponentFx(persona(paddle)).trail.colors).toEqual(colors);
});

it("a boss glows in the paddle's aura, else in its own colour made vivid, and grey in steel", () => {
  expect(bossAura(persona({ kind: 'look', id: 'paddle-phoenix' }, 'smash'))).toEqual({
    hex: 0xff6a1a,
    css: '#ff6a1a',
  });
  expect(bossAura(persona({ kind: 'look', id: 'paddle-tour-sydney' }, 'smash')).hex).toBe(0xcfe3ff);
  // Only the hue is compared, to within 0.05, since making a colour vivid changes its saturation
  // or lightness.
  const [hue] = rgbToHsl(bossAura(persona({ kind: 'look', id: 'paddle-tour-bangkok' }, 'smash')).hex);
  expect(hue).toBeCloseTo(rgbToHsl(0x806332)[0], 1);
  expect(bossAura(persona(flag('#d00', '#fff'))).css).toBe('#ffd60a');
});

// The burst is 2.2 when the stroke's shape or the shot matches the signature, 1.6 for a smash that
// is not the signature, and 1 otherwise. A cork serve is recognised by the shot, with no shape
// given.
it.each([
  ['smash', 'smash', null, 2.2],
  ['dropShot', 'drop', null, 2.2],
  ['dropShot', 'smash', null, 1.6],
  ['corkServe', null, 'cork', 2.2],
  ['ghostServe', 'smash', null, 1.6],
  ['ghostServe', null, null, 1],
] as const)('a boss known for %s hits %s %s with %f times the burst', (signature, shape, shot, strength) => {
  const fx = tourOpponentFx(persona(flag('#d00', '#fff'), signature));
  expect(accentBurstStrength(fx, shape, shot)).toBeCloseTo(strength);
});

it('flag colours that can hardly be told apart are pushed apart', () => {
  // The two greys differ by only 16 in each channel, far too little for a band to stand out from
  // the rubber.
  const design = designNationPaddle('xx', ['#202020', '#303030']);
  expect(colourDistance(design.rubber, design.band)).toBeGreaterThan(90);
  expect(colourDistance(design.trim, design.band)).toBeGreaterThan(60);
  // The case of the country code must not change the design.
  expect(designNationPaddle('XX', ['#202020', '#303030'])).toEqual(design);
});

it('a reward paddle missing from the catalogue has a stand-by with a key of its own', () => {
  const key = paddleDesignKey(designTourLookPaddle('paddle-tour-bangkok'));
  // The first number is 0x806332 in decimal, the colour whose hue the boss aura test expects for
  // this same paddle. The two middle numbers are left open.
  expect(key).toMatch(/^tour#nation:8414002\.\d+\.\d+\.14465154:edge1$/);
});

it('colours survive the way through hue, saturation and lightness', () => {
  // Greys, black and white belong in the list because they have no hue, and at the ends of the
  // lightness scale the usual saturation formula would divide by zero. toBe allows no rounding
  // drift.
  for (const colour of [0xff0000, 0x12ab34, 0x3344ff, 0xfe01aa, 0x808080, 0, 0xffffff]) {
    expect(hslToRgb(...rgbToHsl(colour))).toBe(colour);
  }
});
