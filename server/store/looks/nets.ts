import type { NetPictureFx, WovenNetStyle } from '#core/catalogue/lookTypes';
import type { SoldLook } from './soldLook';

export const wovenNets: readonly (SoldLook & { style: WovenNetStyle })[] = [
  {
    id: 'net-silk',
    name: 'Fine Silk',
    tier: 'common',
    price: 100,
    style: { cords: 0xf3ead8, tape: 0xc99a4a, posts: 0x8a6a34, weave: 'fine' },
  },
  {
    id: 'net-mint',
    name: 'Mint',
    tier: 'common',
    price: 100,
    style: { cords: 0x8ff0c8, tape: 0xf2fff9, posts: 0x2f8a6a, weave: 'square' },
  },
  {
    id: 'net-harlequin',
    name: 'Harlequin',
    tier: 'rare',
    price: 200,
    style: { cords: 0xff6a8a, tape: 0xfff0d8, posts: 0x6a2a58, weave: 'diamond' },
  },
  {
    id: 'net-honeycomb',
    name: 'Honeycomb',
    tier: 'rare',
    price: 200,
    set: 'honey',
    style: { cords: 0xffc23a, tape: 0xfff0c0, posts: 0x7a4a14, weave: 'hex' },
  },
];

export const pictureNets: readonly (SoldLook & { posts: number; fx: NetPictureFx })[] = [
  {
    id: 'net-chain',
    name: 'Chain Link',
    tier: 'rare',
    price: 250,
    posts: 0x59636f,
    fx: 'none',
  },
  {
    id: 'net-fair',
    name: 'Village Fair',
    tier: 'epic',
    price: 300,
    set: 'picnic',
    posts: 0xe8e0d0,
    fx: 'glow-on-touch',
  },
  {
    id: 'net-garden',
    name: 'Garden Trellis',
    tier: 'epic',
    price: 350,
    posts: 0x7a5232,
    fx: 'sway',
  },
  {
    id: 'net-ribbon',
    name: 'Rainbow Ribbons',
    tier: 'epic',
    price: 400,
    set: 'party',
    posts: 0xf4f4f8,
    fx: 'ripple',
  },
  {
    id: 'net-laser',
    name: 'Laser Fence',
    tier: 'legendary',
    price: 600,
    set: 'space',
    posts: 0x23283c,
    fx: 'led-chase',
  },
];
