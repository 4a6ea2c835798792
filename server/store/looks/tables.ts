import type { TablePictureArt } from '#core/catalogue/lookTypes';
import type { SoldLook } from './soldLook';

type Effect = Required<Pick<TablePictureArt, 'fx' | 'accent'>>;

export const tables: readonly (SoldLook & Effect)[] = [
  {
    id: 'table-rink',
    name: 'Ice Rink',
    tier: 'epic',
    price: 400,
    set: 'winter',
    fx: 'sparkle',
    accent: 0xeafaff,
  },
  {
    id: 'table-lagoon',
    name: 'Lagoon',
    tier: 'epic',
    price: 400,
    set: 'ocean',
    fx: 'ripple',
    accent: 0xa8f4ff,
  },
  {
    id: 'table-spring',
    name: 'Hot Spring',
    tier: 'epic',
    price: 450,
    fx: 'steam',
    accent: 0xe6f4f6,
  },
  {
    id: 'table-coals',
    name: 'Smoking Coals',
    tier: 'epic',
    price: 450,
    fx: 'smoke',
    accent: 0x9a8c86,
  },
  {
    id: 'table-radar',
    name: 'Radar',
    tier: 'epic',
    price: 500,
    fx: 'sweep',
    accent: 0x5cffa4,
  },
  {
    id: 'table-ember',
    name: 'Living Lava',
    tier: 'legendary',
    price: 700,
    fx: 'pulse',
    accent: 0xff7a2a,
  },
  {
    id: 'table-reactor',
    name: 'Reactor',
    tier: 'legendary',
    price: 750,
    set: 'space',
    fx: 'flow',
    accent: 0x4fdcff,
  },
  {
    id: 'table-hearth',
    name: 'Dragon’s Hearth',
    tier: 'mythic',
    price: 1500,
    resetCost: 2,
    set: 'inferno',
    fx: 'fire',
    accent: 0xff6a1a,
  },
];
