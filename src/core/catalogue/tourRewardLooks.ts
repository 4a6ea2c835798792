/**
 * The looks that World Tour bosses give: a paddle from each city, a table from each region's final, and the
 * champion's ball and trail. They can't be bought. The server publishes them after the built-in looks.
 */
import { tierPrices } from './builtInCatalogue';
import type { LookItem, PaddlePatternStyle, TablePatternStyle } from './lookTypes';
import { TOUR_PADDLE_COLOURS } from './tourPaddleColours';

const earned = { onSale: false, addedAt: 0 } as const;

function paddle(
  city: string,
  name: string,
  pattern: PaddlePatternStyle['pattern'],
  accent: number,
  aura?: number, // the finals' bosses only
): LookItem {
  const id = `paddle-tour-${city}`;
  const tier = aura === undefined ? 'epic' : 'legendary';
  const style: PaddlePatternStyle = { ...TOUR_PADDLE_COLOURS[id], pattern, accent };
  if (aura !== undefined) style.aura = aura;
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

export const tourRewardLooks: readonly LookItem[] = [
  paddle('new-york', 'New York Skyline', 'weave', 0xffd23f),
  paddle('mexico-city', 'Mexico City Marigold', 'blossom', 0xff9a2e),
  paddle('havana', 'Havana Breeze', 'swirl', 0x2ec4b6),
  paddle('buenos-aires', 'Buenos Aires Tango', 'weave', 0x8cc8f0),
  paddle('rio', 'Rio Carnival', 'feathers', 0xffc23a, 0x3fe08a),
  paddle('lagos', 'Lagos Beat', 'weave', 0x39b36b),
  paddle('johannesburg', 'Johannesburg Gold', 'cracks', 0xffc83d),
  paddle('casablanca', 'Casablanca Mosaic', 'weave', 0x2f8fd0),
  paddle('tehran', 'Tehran Saffron', 'blossom', 0xc78bff),
  paddle('cairo', 'Cairo Sandstorm', 'swirl', 0xffd36b, 0xffc04a),
  paddle('lisbon', 'Lisbon Tile', 'weave', 0x2f6fd0),
  paddle('london', 'London Fog', 'swirl', 0xc9d6e2),
  paddle('paris', 'Paris Nights', 'nebula', 0xffe08a),
  paddle('copenhagen', 'Copenhagen Harbour', 'weave', 0xd9484b),
  paddle('stockholm', 'Stockholm Ice', 'cracks', 0xa8e8ff, 0x8fe0ff),
  paddle('bucharest', 'Bucharest Linden', 'blossom', 0xf3e27a),
  paddle('zagreb', 'Zagreb Checker', 'weave', 0xffffff),
  paddle('budapest', 'Budapest Springs', 'swirl', 0x7fd1e8),
  paddle('prague', 'Prague Cobbles', 'weave', 0xd9b36a),
  paddle('dusseldorf', 'Düsseldorf Forge', 'cracks', 0xff7a3c, 0xff8a4a),
  paddle('sydney', 'Sydney Surf', 'swirl', 0x4fc3f7),
  paddle('bangkok', 'Bangkok Lanterns', 'cracks', 0xffb13c),
  paddle('singapore', 'Singapore Orchid', 'blossom', 0xe58ae0),
  paddle('chennai', 'Chennai Jasmine', 'blossom', 0xfff6e0),
  paddle('mumbai', 'Mumbai Monsoon', 'swirl', 0x8fd3ff, 0x6fb8ff),
  paddle('taipei', 'Taipei Plum', 'blossom', 0xffb8cf),
  paddle('hong-kong', 'Hong Kong Neon', 'nebula', 0xff4fd8),
  paddle('seoul', 'Seoul Paper', 'weave', 0xf6e7c8),
  paddle('tokyo', 'Tokyo Cherry', 'blossom', 0xffd3e4),
  paddle('beijing', 'Beijing Phoenix', 'feathers', 0xffd23f, 0xffb42e),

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
    pattern: 'wood',
    accents: [0x7e6330, 0x2c2311],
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
    pattern: 'wood',
    accents: [0x7e3630, 0x2c1311],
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
