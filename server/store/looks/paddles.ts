import type { PaddlePictureArt } from '#core/catalogue/lookTypes';
import type { SoldLook } from './soldLook';

type Effect = Pick<PaddlePictureArt, 'fx' | 'accent'>;

export const paddles: readonly (SoldLook & Effect)[] = [
  {
    id: 'paddle-melon',
    name: 'Watermelon',
    tier: 'rare',
    price: 250,
    set: 'picnic',
  },
  {
    id: 'paddle-panda',
    name: 'Panda',
    tier: 'epic',
    price: 350,
    fx: 'outline',
    accent: 0x9be36a,
  },
  {
    id: 'paddle-pizza',
    name: 'Margherita',
    tier: 'epic',
    price: 350,
    fx: 'spark',
    accent: 0xffc04a,
  },
  {
    id: 'paddle-koi',
    name: 'Koi Pond',
    tier: 'epic',
    price: 400,
    set: 'ocean',
    fx: 'shimmer',
    accent: 0xffe6c8,
  },
  {
    id: 'paddle-hive',
    name: 'Beehive',
    tier: 'legendary',
    price: 600,
    set: 'honey',
    fx: 'glow',
    accent: 0xa05c10,
  },
  {
    id: 'paddle-moon',
    name: 'Full Moon',
    tier: 'legendary',
    price: 650,
    set: 'space',
    fx: 'glow',
    accent: 0x6f82a4,
  },
];
