import type { BallSurfaceStyle, SeamedBallStyle } from '#core/catalogue/lookTypes';
import type { SoldLook } from './soldLook';

export const seamedBalls: readonly (SoldLook & { style: SeamedBallStyle })[] = [
  {
    id: 'ball-clementine',
    name: 'Clementine',
    tier: 'common',
    price: 100,
    style: { color: 0xffc67a, seamShape: 'arc', seam: 'rgba(150, 70, 0, 0.55)' },
  },
  {
    id: 'ball-lime',
    name: 'Lime',
    tier: 'common',
    price: 100,
    style: { color: 0xd2f45a, seamShape: 'arc', seam: 'rgba(60, 110, 10, 0.55)' },
  },
  {
    id: 'ball-bubblegum',
    name: 'Bubblegum',
    tier: 'rare',
    price: 150,
    style: { color: 0xffb4dc, seamShape: 'spiral', seam: 'rgba(200, 30, 120, 0.6)' },
  },
];

type Surface = Omit<BallSurfaceStyle, 'color' | 'shadow'>;

export const pictureBalls: readonly (SoldLook & { surface: Surface })[] = [
  {
    id: 'ball-smiley',
    name: 'Smiley',
    tier: 'rare',
    price: 250,
    set: 'picnic',
    surface: { shading: 'glossy', fx: 'wobble' },
  },
  {
    id: 'ball-disco',
    name: 'Disco Ball',
    tier: 'epic',
    price: 400,
    set: 'party',
    surface: { shading: 'glossy', fx: 'tumble' },
  },
  {
    id: 'ball-earth',
    name: 'Living Planet',
    tier: 'epic',
    price: 450,
    surface: {
      shading: 'matte',
      rotate: 20,
      fx: 'heartbeat',
      glow: { color: 0x7cc4ff, size: 2, opacity: 0.45 },
    },
  },
  {
    id: 'ball-saturn',
    name: 'Saturn',
    tier: 'legendary',
    price: 600,
    set: 'space',
    surface: { shading: 'matte', rotate: 14, ring: { outer: 1.8, tilt: 24 } },
  },
  {
    id: 'ball-sun',
    name: 'Little Sun',
    tier: 'legendary',
    price: 650,
    set: 'inferno',
    surface: {
      shading: 'emissive',
      rotate: 10,
      fx: 'flicker',
      glow: { color: 0xff9a2e, size: 2.6, opacity: 0.6, pulse: true },
    },
  },
];
