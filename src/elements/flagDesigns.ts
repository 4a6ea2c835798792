/**
 * The flags of the countries a player can pick, as bands with a few shapes over them. Positions are fractions of
 * the field's width and height, radii fractions of its shorter side.
 */

export type FlagOverlay =
  | { readonly o: 'disc'; readonly c: string; readonly x: number; readonly y: number; readonly r: number }
  | {
      readonly o: 'ring';
      readonly c: string;
      readonly x: number;
      readonly y: number;
      readonly r: number;
      readonly w: number;
    }
  | {
      readonly o: 'star';
      readonly c: string;
      readonly x: number;
      readonly y: number;
      readonly r: number;
      readonly points?: number; // 5
      readonly inner?: number; // 0.4 of r
    }
  | {
      readonly o: 'nordic';
      readonly c: string;
      readonly w: number;
      readonly inner?: string; // colour of a second, thinner cross
      readonly innerW?: number;
    }
  | { readonly o: 'cross'; readonly c: string; readonly w: number; readonly len: number }
  | { readonly o: 'fullcross'; readonly c: string; readonly w: number }
  | { readonly o: 'saltire'; readonly c: string; readonly w: number }
  | { readonly o: 'diamond'; readonly c: string; readonly inset: number }
  | { readonly o: 'triangle'; readonly c: string; readonly depth: number }
  | { readonly o: 'canton'; readonly c: string; readonly w: number; readonly h: number }
  | {
      readonly o: 'dots';
      readonly c: string;
      readonly x: number;
      readonly y: number;
      readonly w: number;
      readonly h: number;
      readonly cols: number;
      readonly rows: number;
    }
  | { readonly o: 'taegeuk' };

export interface FlagDesign {
  readonly name: string;
  readonly stripes: 'h' | 'v'; // bands run across, or up and down
  readonly colors: readonly string[];
  readonly weights?: readonly number[]; // band widths; 1 each
  readonly overlays?: readonly FlagOverlay[];
}

const bands = (
  name: string,
  stripes: 'h' | 'v',
  colors: string,
  weights?: readonly number[],
  ...overlays: readonly FlagOverlay[]
): FlagDesign => ({
  name,
  stripes,
  colors: colors.split(' '),
  ...(weights && { weights }),
  ...(overlays.length > 0 && { overlays }),
});

const field = (name: string, color: string, ...overlays: readonly FlagOverlay[]): FlagDesign => ({
  name,
  stripes: 'h',
  colors: [color],
  overlays,
});

const stars = (c: string, r: number, places: readonly (readonly [x: number, y: number])[], points = 5) =>
  places.map(([x, y]): FlagOverlay => ({ o: 'star', c, x, y, r, points }));

export const flagDesigns: Readonly<Record<string, FlagDesign>> = {
  RO: bands('Romania', 'v', '#002B7F #FCD116 #CE1126'),
  FR: bands('France', 'v', '#0055A4 #FFFFFF #EF4135'),
  IT: bands('Italy', 'v', '#009246 #FFFFFF #CE2B37'),
  IE: bands('Ireland', 'v', '#169B62 #FFFFFF #FF883E'),
  BE: bands('Belgium', 'v', '#111111 #FAE042 #ED2939'),
  NG: bands('Nigeria', 'v', '#008751 #FFFFFF #008751'),
  PE: bands('Peru', 'v', '#D91023 #FFFFFF #D91023'),
  DE: bands('Germany', 'h', '#111111 #DD0000 #FFCE00'),
  NL: bands('Netherlands', 'h', '#AE1C28 #FFFFFF #21468B'),
  AT: bands('Austria', 'h', '#ED2939 #FFFFFF #ED2939'),
  HU: bands('Hungary', 'h', '#CE2939 #FFFFFF #477050'),
  BG: bands('Bulgaria', 'h', '#FFFFFF #00966E #D62612'),
  PL: bands('Poland', 'h', '#FFFFFF #DC143C'),
  UA: bands('Ukraine', 'h', '#0057B7 #FFD700'),
  ID: bands('Indonesia', 'h', '#CE1126 #FFFFFF'),
  RU: bands('Russia', 'h', '#FFFFFF #0039A6 #D52B1E'),
  ES: bands('Spain', 'h', '#AA151B #F1BF00 #AA151B', [1, 2, 1]),
  CO: bands('Colombia', 'h', '#FCD116 #003893 #CE1126', [2, 1, 1]),
  TH: bands('Thailand', 'h', '#A51931 #F4F5F8 #2D2A4A #F4F5F8 #A51931', [1, 1, 2, 1, 1]),

  MX: bands('Mexico', 'v', '#006847 #FFFFFF #CE1126', undefined, {
    o: 'disc',
    c: '#8C5A2B',
    x: 0.5,
    y: 0.5,
    r: 0.11,
  }),
  CA: bands('Canada', 'v', '#D52B1E #FFFFFF #D52B1E', [1, 2, 1], {
    o: 'star',
    c: '#D52B1E',
    x: 0.5,
    y: 0.52,
    r: 0.26,
    points: 11,
    inner: 0.55,
  }),
  PT: bands('Portugal', 'v', '#006600 #FF0000', [2, 3], { o: 'disc', c: '#FFCC00', x: 0.4, y: 0.5, r: 0.17 }),
  AR: bands('Argentina', 'h', '#74ACDF #FFFFFF #74ACDF', undefined, {
    o: 'disc',
    c: '#F6B40E',
    x: 0.5,
    y: 0.5,
    r: 0.1,
  }),
  IN: bands('India', 'h', '#FF9933 #FFFFFF #138808', undefined, {
    o: 'ring',
    c: '#000080',
    x: 0.5,
    y: 0.5,
    r: 0.12,
    w: 0.025,
  }),
  EG: bands('Egypt', 'h', '#CE1126 #FFFFFF #111111', undefined, {
    o: 'disc',
    c: '#C09300',
    x: 0.5,
    y: 0.5,
    r: 0.08,
  }),
  IR: bands('Iran', 'h', '#239F40 #FFFFFF #DA0000', undefined, {
    o: 'disc',
    c: '#DA0000',
    x: 0.5,
    y: 0.5,
    r: 0.09,
  }),
  CZ: bands('Czechia', 'h', '#FFFFFF #D7141A', undefined, { o: 'triangle', c: '#11457E', depth: 0.5 }),
  CL: bands(
    'Chile',
    'h',
    '#FFFFFF #D52B1E',
    undefined,
    { o: 'canton', c: '#0039A6', w: 1 / 3, h: 0.5 },
    { o: 'star', c: '#FFFFFF', x: 1 / 6, y: 0.25, r: 0.1 },
  ),
  US: bands(
    'United States',
    'h',
    `${'#B22234 #FFFFFF '.repeat(6)}#B22234`,
    undefined,
    { o: 'canton', c: '#3C3B6E', w: 0.4, h: 7 / 13 },
    { o: 'dots', c: '#FFFFFF', x: 0.02, y: 0.03, w: 0.36, h: 0.48, cols: 6, rows: 5 },
  ),
  GR: bands('Greece', 'h', `${'#0D5EAF #FFFFFF '.repeat(4)}#0D5EAF`, undefined, {
    o: 'canton',
    c: '#0D5EAF',
    w: 0.37,
    h: 5 / 9,
  }),
  CU: bands(
    'Cuba',
    'h',
    '#002A8F #FFFFFF #002A8F #FFFFFF #002A8F',
    undefined,
    { o: 'triangle', c: '#CF142B', depth: 0.45 },
    { o: 'star', c: '#FFFFFF', x: 0.15, y: 0.5, r: 0.16 },
  ),
  ZA: bands(
    'South Africa',
    'h',
    '#E03C31 #FFFFFF #007749 #FFFFFF #001489',
    [5, 1, 3, 1, 5],
    { o: 'triangle', c: '#FFB81C', depth: 0.42 },
    { o: 'triangle', c: '#111111', depth: 0.34 },
  ),
  HR: bands(
    'Croatia',
    'h',
    '#FF0000 #FFFFFF #171796',
    undefined,
    { o: 'disc', c: '#FFFFFF', x: 0.5, y: 0.5, r: 0.17 },
    { o: 'ring', c: '#FF0000', x: 0.5, y: 0.5, r: 0.17, w: 0.03 },
    { o: 'dots', c: '#FF0000', x: 0.44, y: 0.38, w: 0.12, h: 0.24, cols: 3, rows: 3 },
  ),
  SG: bands(
    'Singapore',
    'h',
    '#EF3340 #FFFFFF',
    undefined,
    { o: 'disc', c: '#FFFFFF', x: 0.17, y: 0.25, r: 0.16 },
    { o: 'disc', c: '#EF3340', x: 0.22, y: 0.25, r: 0.15 },
    ...stars('#FFFFFF', 0.035, [
      [0.29, 0.14],
      [0.35, 0.21],
      [0.33, 0.31],
      [0.25, 0.31],
      [0.23, 0.21],
    ]),
  ),

  JP: field('Japan', '#FFFFFF', { o: 'disc', c: '#BC002D', x: 0.5, y: 0.5, r: 0.3 }),
  KR: field('South Korea', '#FFFFFF', { o: 'taegeuk' }),
  CN: field(
    'China',
    '#EE1C25',
    { o: 'star', c: '#FFFF00', x: 0.17, y: 0.27, r: 0.16 },
    ...stars('#FFFF00', 0.05, [
      [0.34, 0.1],
      [0.4, 0.2],
      [0.4, 0.35],
      [0.34, 0.45],
    ]),
  ),
  VN: field('Vietnam', '#DA251D', { o: 'star', c: '#FFFF00', x: 0.5, y: 0.5, r: 0.3 }),
  TR: field(
    'Turkey',
    '#E30A17',
    { o: 'disc', c: '#FFFFFF', x: 0.38, y: 0.5, r: 0.25 },
    { o: 'disc', c: '#E30A17', x: 0.43, y: 0.5, r: 0.2 },
    { o: 'star', c: '#FFFFFF', x: 0.62, y: 0.5, r: 0.1 },
  ),
  MA: field('Morocco', '#C1272D', { o: 'star', c: '#006233', x: 0.5, y: 0.5, r: 0.2 }),
  HK: field('Hong Kong', '#DE2910', { o: 'star', c: '#FFFFFF', x: 0.5, y: 0.5, r: 0.3, inner: 0.55 }),
  TW: field(
    'Chinese Taipei',
    '#FFFFFF',
    { o: 'star', c: '#E8112D', x: 0.5, y: 0.5, r: 0.32, inner: 0.62 },
    { o: 'star', c: '#FFFFFF', x: 0.5, y: 0.5, r: 0.24, inner: 0.62 },
    { o: 'disc', c: '#0033A0', x: 0.5, y: 0.5, r: 0.11 },
  ),
  SE: field('Sweden', '#006AA7', { o: 'nordic', c: '#FECC00', w: 0.2 }),
  FI: field('Finland', '#FFFFFF', { o: 'nordic', c: '#002F6C', w: 0.25 }),
  DK: field('Denmark', '#C8102E', { o: 'nordic', c: '#FFFFFF', w: 0.15 }),
  NO: field('Norway', '#BA0C2F', { o: 'nordic', c: '#FFFFFF', w: 0.25, inner: '#00205B', innerW: 0.125 }),
  CH: field('Switzerland', '#DA291C', { o: 'cross', c: '#FFFFFF', w: 0.12, len: 0.5 }),
  GB: field(
    'United Kingdom',
    '#012169',
    { o: 'saltire', c: '#FFFFFF', w: 0.12 },
    { o: 'saltire', c: '#C8102E', w: 0.05 },
    { o: 'fullcross', c: '#FFFFFF', w: 0.2 },
    { o: 'fullcross', c: '#C8102E', w: 0.12 },
  ),
  BR: field(
    'Brazil',
    '#009C3B',
    { o: 'diamond', c: '#FFDF00', inset: 0.1 },
    { o: 'disc', c: '#002776', x: 0.5, y: 0.5, r: 0.2 },
  ),
  AU: field(
    'Australia',
    '#012169',
    ...stars('#FFFFFF', 0.1, [[0.25, 0.75]], 7),
    ...stars(
      '#FFFFFF',
      0.05,
      [
        [0.75, 0.22],
        [0.63, 0.45],
        [0.86, 0.42],
        [0.75, 0.8],
      ],
      7,
    ),
  ),
};
