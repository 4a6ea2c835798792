/** What each city's mat is made of. Colours are 24-bit. */

/** Patterns of the border, after what a city is known for. */
export type MatMotif =
  | 'ankara'
  | 'chequer'
  | 'clouds'
  | 'dancheong'
  | 'dial'
  | 'diamonds'
  | 'dots'
  | 'flames'
  | 'harbour'
  | 'lines'
  | 'lotus'
  | 'ndebele'
  | 'papel'
  | 'sails'
  | 'scrolls'
  | 'stripes'
  | 'tiles'
  | 'tricolour'
  | 'waves'
  | 'zellige';

export interface MatRecipe {
  readonly motif: MatMotif;
  readonly base: number;
  readonly band: number; // of the border
  readonly ink: number; // motifs and lines
  readonly ink2: number;
  readonly ink3?: number;
}

export const matRecipes: Readonly<Record<string, MatRecipe>> = {
  'new-york': { motif: 'lines', base: 0x2a2d33, band: 0x1b1d21, ink: 0x2f9c95, ink2: 0x8c3a6e },
  'mexico-city': {
    motif: 'papel',
    base: 0x5a1a3a,
    band: 0x2a0c1c,
    ink: 0x2fa39a,
    ink2: 0xd9a02a,
    ink3: 0xc0407e,
  },
  havana: { motif: 'waves', base: 0x1c4a4a, band: 0x10302f, ink: 0xd8735e, ink2: 0x10302f },
  'buenos-aires': { motif: 'scrolls', base: 0x1d1f24, band: 0x0e0f12, ink: 0x6aa6d8, ink2: 0xc9a54a },
  rio: { motif: 'waves', base: 0x1f4140, band: 0x141414, ink: 0xcfc8b8, ink2: 0x141414 },
  lagos: { motif: 'ankara', base: 0x16422a, band: 0x0c2416, ink: 0xd8782a, ink2: 0x2a3a8a, ink3: 0xe8dcc0 },
  johannesburg: { motif: 'ndebele', base: 0x2c3340, band: 0x9b9384, ink: 0x161616, ink2: 0xa63a2c },
  casablanca: { motif: 'zellige', base: 0x1f3d52, band: 0x162430, ink: 0x2f8a6a, ink2: 0xcfc6ad },
  tehran: { motif: 'zellige', base: 0x1c2a5a, band: 0x10183a, ink: 0x3aa6a0, ink2: 0xd8cfb4 },
  cairo: { motif: 'lotus', base: 0x5e4a30, band: 0x2a2116, ink: 0xb8913a, ink2: 0x3c5a8a },
  lisbon: { motif: 'tiles', base: 0x1a2c66, band: 0x9c9a92, ink: 0x2a4aa8, ink2: 0x1a2c66 },
  london: { motif: 'scrolls', base: 0x173a28, band: 0x0d2216, ink: 0xb08a3a, ink2: 0x6a1a1e },
  paris: { motif: 'scrolls', base: 0x1a2244, band: 0x0e132a, ink: 0xcdb27a, ink2: 0x8a2a36 },
  copenhagen: {
    motif: 'harbour',
    base: 0x5c5246,
    band: 0x2a2622,
    ink: 0xa8322a,
    ink2: 0xc8962a,
    ink3: 0x2a5a8a,
  },
  stockholm: {
    motif: 'tricolour',
    base: 0x14306a,
    band: 0x0c1c40,
    ink: 0xe2b42a,
    ink2: 0x14306a,
    ink3: 0xe2b42a,
  },
  bucharest: { motif: 'diamonds', base: 0x5e5446, band: 0x9c9282, ink: 0xa8221e, ink2: 0x1e1a1a },
  zagreb: { motif: 'chequer', base: 0x3a1a22, band: 0x2a1216, ink: 0xb0202a, ink2: 0xb8b2a8 },
  budapest: {
    motif: 'tricolour',
    base: 0x4a1416,
    band: 0x2a0c0e,
    ink: 0xb02a2a,
    ink2: 0xe6e0d4,
    ink3: 0x2a7a3e,
  },
  prague: { motif: 'dial', base: 0x172a52, band: 0x0e1a34, ink: 0xc0963a, ink2: 0x8a2a2a },
  dusseldorf: { motif: 'stripes', base: 0x2c2e32, band: 0x18191c, ink: 0xb02428, ink2: 0x5a5e66 },
  sydney: { motif: 'sails', base: 0x123e66, band: 0x0c2440, ink: 0xe8e2d4, ink2: 0xd8783a },
  bangkok: { motif: 'flames', base: 0x5a1414, band: 0x2c0a0a, ink: 0xc89a36, ink2: 0x2a5a3a },
  singapore: { motif: 'lines', base: 0x0f3e40, band: 0x0a2224, ink: 0x9a6ad8, ink2: 0x3ad8c8 },
  chennai: { motif: 'dots', base: 0x4a1420, band: 0x2a0a12, ink: 0xe8e0d0, ink2: 0xd8a03a },
  mumbai: {
    motif: 'tricolour',
    base: 0x1c2050,
    band: 0x10122e,
    ink: 0xe08a2a,
    ink2: 0xe8e0d0,
    ink3: 0x2a8a4a,
  },
  taipei: { motif: 'clouds', base: 0x1e4a3c, band: 0x10281f, ink: 0xd8e4cc, ink2: 0x8ab89a },
  'hong-kong': { motif: 'lines', base: 0x16161a, band: 0x0a0a0c, ink: 0xe0303e, ink2: 0x2ac8d8 },
  seoul: {
    motif: 'dancheong',
    base: 0x173d2c,
    band: 0x0d241a,
    ink: 0xc0302e,
    ink2: 0x2a7ab0,
    ink3: 0xe0b02a,
  },
  tokyo: { motif: 'waves', base: 0x1a2350, band: 0x0e132e, ink: 0xe4e0d4, ink2: 0x0e132e },
  beijing: { motif: 'clouds', base: 0x4e1712, band: 0x2c0c09, ink: 0xb98b34, ink2: 0x7e5a1c },
};
