/** What the bosses of the World Tour give: a paddle from each city, a table from each final, the champion's ball and trail. */
import { tierPrices } from '#core/catalogue/builtInCatalogue';
import type { LookItem, PaddlePictureArt } from '#core/catalogue/lookTypes';
import type { SoldLook } from './soldLook';

type Effect = Pick<PaddlePictureArt, 'fx' | 'accent'>;

function paddle(city: string, name: string): SoldLook & Effect {
  return { id: `paddle-tour-${city}`, name, tier: 'epic', price: tierPrices.epic };
}

/** The paddle of a region's last boss glows in this colour. */
function finalPaddle(city: string, name: string, accent: number): SoldLook & Effect {
  return { ...paddle(city, name), tier: 'legendary', price: tierPrices.legendary, fx: 'glow', accent };
}

function table(region: string, name: string): SoldLook {
  return { id: `table-tour-${region}`, name, tier: 'legendary', price: tierPrices.legendary };
}

export const tourPaddles: readonly (SoldLook & Effect)[] = [
  paddle('new-york', 'New York Skyline'),
  paddle('mexico-city', 'Mexico City Marigold'),
  paddle('havana', 'Havana Breeze'),
  paddle('buenos-aires', 'Buenos Aires Tango'),
  finalPaddle('rio', 'Rio Carnival', 0x805420),
  paddle('lagos', 'Lagos Beat'),
  paddle('johannesburg', 'Johannesburg Gold'),
  paddle('casablanca', 'Casablanca Mosaic'),
  paddle('tehran', 'Tehran Saffron'),
  finalPaddle('cairo', 'Cairo Sandstorm', 0x6c4a14),
  paddle('lisbon', 'Lisbon Tile'),
  paddle('london', 'London Fog'),
  paddle('paris', 'Paris Nights'),
  paddle('copenhagen', 'Copenhagen Harbour'),
  finalPaddle('stockholm', 'Stockholm Ice', 0x6c5020),
  paddle('bucharest', 'Bucharest Linden'),
  paddle('zagreb', 'Zagreb Checker'),
  paddle('budapest', 'Budapest Springs'),
  paddle('prague', 'Prague Cobbles'),
  finalPaddle('dusseldorf', 'Düsseldorf Forge', 0x9c4010),
  paddle('sydney', 'Sydney Surf'),
  paddle('bangkok', 'Bangkok Lanterns'),
  paddle('singapore', 'Singapore Orchid'),
  paddle('chennai', 'Chennai Jasmine'),
  finalPaddle('mumbai', 'Mumbai Monsoon', 0x8c5418),
  paddle('taipei', 'Taipei Plum'),
  paddle('hong-kong', 'Hong Kong Neon'),
  paddle('seoul', 'Seoul Paper'),
  paddle('tokyo', 'Tokyo Cherry'),
  finalPaddle('beijing', 'Beijing Phoenix', 0x744810),
];

export const tourTables: readonly SoldLook[] = [
  table('americas', 'Americas Champion'),
  table('africa-mideast', 'Africa & Middle East Champion'),
  table('west-europe', 'Western Europe Champion'),
  table('central-europe', 'Central Europe Champion'),
  table('indo-pacific', 'Indo-Pacific Champion'),
  table('east-asia', 'East Asia Champion'),
];

const champion = {
  name: 'World Champion',
  tier: 'legendary',
  price: tierPrices.legendary,
  onSale: false,
  addedAt: 0,
} as const;

export const championLooks: readonly LookItem[] = [
  {
    ...champion,
    id: 'ball-tour-champion',
    type: 'ball',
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
    ...champion,
    id: 'trail-tour-champion',
    type: 'trail',
    art: { kind: 'trail', style: { kind: 'silk', colors: [0xffd66b, 0xfff4d0, 0xffb42e], additive: true } },
  },
];
