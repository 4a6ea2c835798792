/**
 * The looks that World Tour bosses give: a paddle from each city, a table from each region's final, and the
 * champion's ball and trail. They can't be bought. The server publishes them after the built-in looks.
 */
import { tierPrices } from './builtInCatalogue';
import type { LookItem, PaddlePatternStyle, TablePatternStyle } from './lookTypes';
import { TOUR_PADDLE_COLOURS } from './tourPaddleColours';

/**
 * Spread into each look below: `onSale: false` keeps it out of the shop, and `addedAt` 0 stands
 * for no date.
 */
const earned = { onSale: false, addedAt: 0 } as const;

/**
 * Builds one city's paddle. Whether an aura is passed also decides the tier, and through it the
 * price: 'havana' has none and becomes an epic `paddle-tour-havana`, while 'rio' brings 0x3fe08a
 * and becomes legendary.
 */
function paddle(
  city: string,
  name: string,
  pattern: PaddlePatternStyle['pattern'],
  rubber: number,
  accent: number,
  aura?: number, // the finals' bosses only
): LookItem {
  // Ids are what `ownsLook` compares with a player's list, so changing a city's key would part the
  // paddle from those who own it.
  const id = `paddle-tour-${city}`;
  const tier = aura === undefined ? 'epic' : 'legendary';
  // The handle colour is looked up by the full id, not by the city. Every city in the list needs
  // an entry there: destructuring a missing one throws, and since the list is built on import, the
  // whole module would fail to load.
  const { handle } = TOUR_PADDLE_COLOURS[id];
  const style: PaddlePatternStyle = { rubber, handle, pattern, accent };
  // Set only when given, so that an epic paddle has no `aura` key at all. The test is for
  // undefined, so black (0) would still count as an aura.
  if (aura !== undefined) style.aura = aura;
  // The tier's price is filled in although nobody can pay it, because a null price is kept for the
  // default looks.
  return {
    ...earned,
    id,
    type: 'paddle',
    name,
    tier,
    price: tierPrices[tier],
    art: { kind: 'paddle-pattern', style },
  };
}

/**
 * Builds a region's table, always legendary. The `Omit` keeps callers from passing `line`, as the
 * tables share one line colour, which is added after the spread.
 */
function table(region: string, name: string, style: Omit<TablePatternStyle, 'line'>): LookItem {
  return {
    ...earned,
    id: `table-tour-${region}`,
    type: 'table',
    name,
    tier: 'legendary',
    price: tierPrices.legendary,
    art: { kind: 'table-pattern', style: { ...style, line: 0xf6f4ee } },
  };
}

/**
 * Paddles stand in six groups of five, one group a region, and the last of each group carries the
 * aura of the final's boss. The tables follow in the same order of regions, then the ball and the
 * trail. The trail's id is also in `retiredTrailLooks`, so `isOfferedLook` turns it down and
 * `resolveShownLooks` shows the classic trail to a player who has it on. A new city needs a line
 * here and a handle colour under its id.
 */
export const tourRewardLooks: readonly LookItem[] = [
  paddle('new-york', 'New York Skyline', 'weave', 0x1c2748, 0xffd23f),
  paddle('mexico-city', 'Mexico City Marigold', 'blossom', 0x86205c, 0xff9a2e),
  paddle('havana', 'Havana Breeze', 'swirl', 0xe86a4a, 0x2ec4b6),
  paddle('buenos-aires', 'Buenos Aires Tango', 'weave', 0x2a1016, 0xe8304a),
  paddle('rio', 'Rio Carnival', 'feathers', 0x0f7a4e, 0xffc23a, 0x3fe08a),
  paddle('lagos', 'Lagos Beat', 'weave', 0x0f5c38, 0xffa63a),
  paddle('johannesburg', 'Johannesburg Gold', 'cracks', 0x2e2822, 0xffc83d),
  paddle('casablanca', 'Casablanca Mosaic', 'weave', 0x1f6fb8, 0xf6f0dc),
  paddle('tehran', 'Tehran Saffron', 'blossom', 0xf0b429, 0x7a3fd0),
  paddle('cairo', 'Cairo Sandstorm', 'swirl', 0xc98f3a, 0xffeeb0, 0xffc04a),
  paddle('lisbon', 'Lisbon Tile', 'weave', 0xeef2fa, 0x2f6fd0),
  paddle('london', 'London Fog', 'swirl', 0x7c8ea0, 0xe8eef4),
  paddle('paris', 'Paris Nights', 'swirl', 0x5a2a7a, 0xffe08a),
  paddle('copenhagen', 'Copenhagen Harbour', 'weave', 0xf0a238, 0xc93a3c),
  paddle('stockholm', 'Stockholm Ice', 'cracks', 0x2a6fa8, 0xd8f6ff, 0x8fe0ff),
  paddle('bucharest', 'Bucharest Linden', 'blossom', 0x4f7a3a, 0xf3e27a),
  paddle('zagreb', 'Zagreb Checker', 'weave', 0xd0262e, 0xffffff),
  paddle('budapest', 'Budapest Springs', 'swirl', 0x167a86, 0xbff0f4),
  paddle('prague', 'Prague Cobbles', 'weave', 0x5c5852, 0xd9b36a),
  paddle('dusseldorf', 'Düsseldorf Forge', 'cracks', 0x66707c, 0xff7a3c, 0xff8a4a),
  paddle('sydney', 'Sydney Surf', 'swirl', 0x1560c0, 0xffffff),
  paddle('bangkok', 'Bangkok Lanterns', 'cracks', 0xb0201f, 0xffd23f),
  paddle('singapore', 'Singapore Orchid', 'blossom', 0x14705f, 0xf08ae8),
  paddle('chennai', 'Chennai Jasmine', 'blossom', 0xb4531f, 0xfff6e0),
  paddle('mumbai', 'Mumbai Monsoon', 'swirl', 0x3b3a9c, 0x8fd3ff, 0x6fb8ff),
  paddle('taipei', 'Taipei Plum', 'blossom', 0x741c34, 0xffb8cf),
  paddle('hong-kong', 'Hong Kong Neon', 'weave', 0x101a30, 0xff4fd8),
  paddle('seoul', 'Seoul Paper', 'weave', 0xe9dcc0, 0xb8442e),
  paddle('tokyo', 'Tokyo Cherry', 'blossom', 0x24305e, 0xffd3e4),
  paddle('beijing', 'Beijing Phoenix', 'feathers', 0x5c1f96, 0xffd23f, 0xffb42e),

  table('americas', 'Americas Champion', {
    surface: 0x1c5434,
    highlight: 0x307e51,
    apron: 0x112c1d,
    pattern: 'grid',
    accents: [0x3fa66b, 0xffd23f, 0x307e51],
  }),
  table('africa-mideast', 'Africa & Middle East Champion', {
    surface: 0x54411c,
    highlight: 0x7e6330,
    apron: 0x2c2311,
    pattern: 'storm',
    accents: [0x96702e, 0x2c2311],
  }),
  table('west-europe', 'Western Europe Champion', {
    surface: 0x1c3154,
    highlight: 0x304c7e,
    apron: 0x111b2c,
    pattern: 'storm',
    accents: [0x4a7bd0, 0x111b2c],
  }),
  table('central-europe', 'Central Europe Champion', {
    surface: 0x3a1c54,
    highlight: 0x59307e,
    apron: 0x1f112c,
    pattern: 'grid',
    accents: [0x8c5bb8, 0xe0c060, 0x59307e],
  }),
  table('indo-pacific', 'Indo-Pacific Champion', {
    surface: 0x1c5451,
    highlight: 0x307e7a,
    apron: 0x112c2b,
    pattern: 'storm',
    accents: [0x2ba6a0, 0x112c2b],
  }),
  table('east-asia', 'East Asia Champion', {
    surface: 0x54211c,
    highlight: 0x7e3630,
    apron: 0x2c1311,
    pattern: 'grid',
    accents: [0xa8453c, 0xffc23a, 0x7e3630],
  }),

  {
    ...earned,
    id: 'ball-tour-champion',
    type: 'ball',
    name: 'World Champion',
    tier: 'legendary',
    price: tierPrices.legendary,
    art: {
      kind: 'ball',
      style: {
        color: 0xfff4d0,
        seamShape: 'spiral',
        seam: 'rgba(190, 130, 20, 0.8)',
        glow: { color: 0xffc43a, size: 2.6, opacity: 0.6 },
      },
    },
  },
  {
    ...earned,
    id: 'trail-tour-champion',
    type: 'trail',
    name: 'World Champion',
    tier: 'legendary',
    price: tierPrices.legendary,
    art: { kind: 'trail', style: { kind: 'silk', colors: [0xffd66b, 0xfff4d0, 0xffb42e], additive: true } },
  },
];
