/**
 * The looks that every client can draw from its own tables. They stand in until a catalogue has come from the
 * game's server, and whenever one is refused.
 */
import { catalogueHash } from './catalogueHash';
import {
  type Catalogue,
  defaultLookIds,
  type LookItem,
  type LookSets,
  type LookTier,
  type LookType,
  lookTypes,
} from './lookTypes';

/** Bolts for a look of each tier. */
export const tierPrices = { common: 100, rare: 200, epic: 300, legendary: 500 } as const;

/** Bolts for a mythic look, by the level resets that also redeem it. */
const mythicPrices = { 1: 1000, 2: 1500, 3: 2000 } as const;

const builtinSets: Readonly<LookSets> = { tornado: { name: 'Tornado' } };

type PricedTier = keyof typeof tierPrices;
type ResetCost = keyof typeof mythicPrices;

function makeLook(
  type: LookType,
  key: string,
  name: string,
  tier: LookTier,
  price: number | null,
  more: { set?: string; resetCost?: number } = {},
): LookItem {
  return {
    id: `${type}-${key}`,
    type,
    name,
    tier,
    price,
    onSale: true,
    addedAt: 0,
    ...more,
    art: { kind: 'builtin' },
  };
}

const priced = (type: LookType, tier: PricedTier, names: Readonly<Record<string, string>>) =>
  Object.entries(names).map(([key, name]) => makeLook(type, key, name, tier, tierPrices[tier]));

const tornado = (type: LookType, tier: PricedTier) =>
  makeLook(type, 'tornado', 'Tornado', tier, tierPrices[tier], { set: 'tornado' });

const mythic = (type: LookType, key: string, name: string, resetCost: ResetCost) =>
  makeLook(type, key, name, 'mythic', mythicPrices[resetCost], { resetCost });

export const builtinLooks: readonly LookItem[] = [
  ...lookTypes.map((type) => makeLook(type, 'classic', 'Classic', 'common', null)),

  ...priced('paddle', 'common', {
    cobalt: 'Cobalt',
    tangerine: 'Tangerine',
    mint: 'Mint',
    'pro-red': 'Pro Red',
    'pro-black': 'Pro Black',
  }),
  ...priced('paddle', 'rare', {
    carbon: 'Carbon',
    sakura: 'Sakura',
    bamboo: 'Bamboo',
    candy: 'Candy',
    retro: 'Retro Sunset',
    graffiti: 'Graffiti',
  }),
  tornado('paddle', 'epic'),
  ...priced('paddle', 'epic', {
    magma: 'Magma',
    ice: 'Ice',
    cyber: 'Cyber',
    robot: 'Robot',
    amethyst: 'Amethyst',
    steampunk: 'Steampunk',
  }),
  ...priced('paddle', 'legendary', {
    nebula: 'Nebula',
    dragon: 'Dragon',
    lava: 'Lava',
    galaxy: 'Galaxy',
    storm: 'Storm',
    gold: 'Gold',
  }),
  mythic('paddle', 'phoenix', 'Phoenix', 3),

  ...priced('ball', 'common', { pearl: 'Pearl', glacier: 'Glacier' }),
  tornado('ball', 'rare'),
  ...priced('ball', 'epic', { plasma: 'Plasma' }),
  mythic('ball', 'supernova', 'Supernova', 1),

  ...priced('trail', 'common', { bubbles: 'Bubbles' }),
  ...priced('trail', 'rare', { sparks: 'Sparks' }),
  tornado('trail', 'epic'),
  ...priced('trail', 'legendary', { flames: 'Flames' }),
  mythic('trail', 'lightning', 'Lightning', 2),

  ...priced('table', 'common', {
    tournament: 'Tournament Blue',
    'pro-green': 'Pro Green',
    'pro-blue': 'Pro Blue',
  }),
  tornado('table', 'rare'),
  ...priced('table', 'rare', {
    walnut: 'Walnut',
    'street-slate': 'Street Slate',
    'arena-red': 'Arena Red',
  }),
  ...priced('table', 'epic', { synthwave: 'Synthwave', carbon: 'Carbon', midnight: 'Midnight' }),
  mythic('table', 'aurora', 'Aurora', 1),
];

let hash: string | null = null;

export const builtInCatalogue: Catalogue = {
  version: 0,
  /** Worked out when it is first asked for: a starting page can do without it. */
  get hash() {
    hash ??= catalogueHash(builtinLooks, builtinSets);
    return hash;
  },
  items: [...builtinLooks],
  sets: { ...builtinSets },
};

const builtinIds: ReadonlySet<string> = new Set(builtinLooks.map((look) => look.id));

/** Whether the client draws this look from its own tables, whatever the current catalogue holds. */
export function isBuiltinLook(id: string): boolean {
  return builtinIds.has(id);
}

/** The default looks, which a catalogue may leave out where it has no other look of their type. */
export const defaultLooks: readonly LookItem[] = builtinLooks.filter(
  (look) => look.id === defaultLookIds[look.type],
);
