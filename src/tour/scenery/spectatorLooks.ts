/** Whom one meets in the front row of each city. Colours are 24-bit. */
interface SpectatorLooks {
  /**
   * The length varies: zagreb has three and `anybody` five, so a reader has to go by the array's
   * length.
   */
  readonly colours: readonly number[]; // of clothes and pennants
  readonly skins: readonly number[];
  readonly hairs: readonly number[];
}

/**
 * The four ramps run from dark to light and touch at their ends: 0xa67353 closes `brown` and opens
 * `olive`, 0xd9a682 closes `olive` and opens `fair`. A list joined from two neighbours therefore
 * holds the shared shade twice.
 */
const deep = [0x3e2418, 0x4e2f20, 0x5f3b28, 0x6f4731];
const brown = [0x6b4430, 0x7d5139, 0x8f6145, 0xa67353];
const olive = [0xa67353, 0xb98260, 0xc99472, 0xd9a682];
const fair = [0xd9a682, 0xe4b694, 0xeec4a4];
/**
 * Repeats act as weights under an even pick. `fair` is spread twice, giving 4 + 4 + 3 + 3 = 14
 * entries, and 0xd9a682 is three of them, once from `olive` and twice from `fair`.
 */
const anySkin = [...deep, ...olive, ...fair, ...fair];

/**
 * Two of the dark shades stand here twice, so an even pick gives them 4 chances in 7 and the two
 * greys at the end 2 in 7. Removing the repeats would make grey more frequent.
 */
const darkHair = [0x14100e, 0x1e1512, 0x14100e, 0x2c1c14, 0x1e1512, 0x8c8884, 0xc8c4bc];
const anyHair = [0x14100e, 0x3a2416, 0x6a4424, 0xb08a4e, 0x241812, 0x8a4a28, 0x8c8884, 0xc8c4bc];

/**
 * Keys are city ids. As the type takes any string, the compiler reports neither a missing city nor
 * a misspelt one; the test that compares the keys with the crowded cities does. Several cities
 * share one and the same array, so a change to `anySkin` reaches them all.
 */
export const spectatorLooks: Readonly<Record<string, SpectatorLooks>> = {
  'new-york': { colours: [0x2f9c95, 0x9c4580, 0xd8a63a, 0x3f6cb0], skins: anySkin, hairs: anyHair },
  'mexico-city': {
    colours: [0x2fa39a, 0xd9a02a, 0xc0407e, 0x3c8a4e],
    skins: [...brown, ...olive],
    hairs: darkHair,
  },
  'buenos-aires': {
    colours: [0x6aa6d8, 0xe4e0d6, 0xc9a54a, 0x34588c],
    skins: [...olive, ...fair],
    hairs: anyHair,
  },
  rio: {
    colours: [0xe2b432, 0x2f8a4e, 0x3562a8, 0xe0d8c6],
    skins: [...deep, ...brown, ...olive],
    hairs: darkHair,
  },
  lagos: { colours: [0x2f8a4e, 0xd8782a, 0xe8dcc0, 0x3a4a9c], skins: deep, hairs: darkHair },
  johannesburg: {
    colours: [0x2f8a5a, 0xdca632, 0xb04432, 0x38608e],
    skins: [...deep, ...brown, ...fair],
    hairs: darkHair,
  },
  tehran: { colours: [0x3aa6a0, 0xd8cfb4, 0xb84a3c, 0x3450a0], skins: olive, hairs: darkHair },
  cairo: { colours: [0xc09a40, 0x44669a, 0xb4442f, 0xe4dac2], skins: [...brown, ...olive], hairs: darkHair },
  london: { colours: [0xa8322f, 0x34558f, 0xe4ddce, 0x357d52], skins: anySkin, hairs: anyHair },
  paris: { colours: [0x3653a0, 0xe6e0d4, 0xb83e46, 0xcdb27a], skins: anySkin, hairs: anyHair },
  bucharest: {
    colours: [0x3456a0, 0xdcae34, 0xb4362c, 0xe6dece],
    skins: [...olive, ...fair],
    hairs: anyHair,
  },
  zagreb: { colours: [0xb82a32, 0xe6e0d6, 0x3a5aa4], skins: [...olive, ...fair], hairs: anyHair },
  dusseldorf: { colours: [0xb83034, 0xe4e0d8, 0xd4a63c, 0x6c7280], skins: anySkin, hairs: anyHair },
  sydney: { colours: [0xdca638, 0x35804e, 0xe8e2d4, 0xd8783a], skins: anySkin, hairs: anyHair },
  chennai: { colours: [0xd8a03a, 0xc44a66, 0x2f9088, 0xe8e0d0], skins: [...deep, ...brown], hairs: darkHair },
  mumbai: { colours: [0xe08a2a, 0x34904e, 0x4060b4, 0xe8e0d0], skins: brown, hairs: darkHair },
  'hong-kong': {
    colours: [0xdc3844, 0x30b4c4, 0xd89c3e, 0x8650ac],
    skins: [...olive, ...fair],
    hairs: darkHair,
  },
  seoul: { colours: [0xc43a36, 0x3480b4, 0xdcb038, 0x3a9064], skins: [...olive, ...fair], hairs: darkHair },
  beijing: { colours: [0xc83a2c, 0xd8a23c, 0x35808c, 0xe6dac4], skins: [...olive, ...fair], hairs: darkHair },
};

/** For places that nobody has peopled yet. */
export const anybody: SpectatorLooks = {
  colours: [0xb8433c, 0x3c6fa8, 0xd8d2c4, 0x3f7d5a, 0xc98b34],
  skins: anySkin,
  hairs: anyHair,
};
