/**
 * The colours of looks that the store has pictures for, under the names that a catalogue gives them: they stand in until
 * a picture has come.
 */
import { TOUR_PADDLE_COLOURS } from '#core/catalogue/tourPaddleColours';

/**
 * Looks up colours by the id of a paddle, table, background, ball or net. Each table fixes its own
 * set of colour names, and the function at the end wraps the entry for one id in an object, with
 * the shared bands added for backgrounds alone. Two of the tables are exported, so they can also
 * be read without that function. The values are plain numbers written as 0xRRGGBB.
 */
type Colours<Name extends string> = Readonly<Record<string, Readonly<Record<Name, number>>>>;

/**
 * The tour colours are spread in last, so an id that they share with the list above would take
 * their values.
 */
export const paddleColours: Colours<'rubber' | 'handle'> = {
  'paddle-hive': { rubber: 0xe0931e, handle: 0x9a6a34 },
  'paddle-koi': { rubber: 0x4a8286, handle: 0x7a4a34 },
  'paddle-panda': { rubber: 0xc4c0ba, handle: 0x6f9a4a },
  'paddle-pizza': { rubber: 0xd08a3a, handle: 0xc99a62 },
  'paddle-moon': { rubber: 0x9c9ea2, handle: 0x4a5468 },
  'paddle-melon': { rubber: 0xd0584e, handle: 0x4a8a3e },
  ...TOUR_PADDLE_COLOURS,
};

/**
 * The type asks for both names in an entry, so a table with only one of them fails to compile.
 */
export const tableColours: Colours<'surface' | 'highlight'> = {
  'table-reactor': { surface: 0x17283c, highlight: 0x2f7c9c },
  'table-lagoon': { surface: 0x0f4f60, highlight: 0x2c8f94 },
  'table-ember': { surface: 0x2e1a16, highlight: 0xa03c12 },
  'table-rink': { surface: 0x4f7a92, highlight: 0x9cc2d4 },
  'table-spring': { surface: 0x3c686a, highlight: 0x8cc4c0 },
  'table-coals': { surface: 0x322c2e, highlight: 0x524e52 },
  'table-radar': { surface: 0x0c3428, highlight: 0x2c9c6c },
  'table-hearth': { surface: 0x3a1c1c, highlight: 0xb4481f },
  'table-tour-americas': { surface: 0x1c5434, highlight: 0x307e51 },
  'table-tour-africa-mideast': { surface: 0x54411c, highlight: 0x7e6330 },
  'table-tour-west-europe': { surface: 0x1c3154, highlight: 0x304c7e },
  'table-tour-central-europe': { surface: 0x3a1c54, highlight: 0x59307e },
  'table-tour-indo-pacific': { surface: 0x1c5451, highlight: 0x307e7a },
  'table-tour-east-asia': { surface: 0x54211c, highlight: 0x7e3630 },
};

/** The floor's dyes a floor of wood, which takes the blue out of every light. */
const backgroundColours: Colours<'sky' | 'wall' | 'floor'> = {
  'background-hall': { sky: 0x0b0f1c, wall: 0x2a3350, floor: 0xb08078 },
  'background-rooftop': { sky: 0x1a1650, wall: 0x3a2262, floor: 0x8a90d0 },
  'background-alps': { sky: 0x5a6ea4, wall: 0x6c7396, floor: 0xb9c8dd },
  'background-reef': { sky: 0x137c9c, wall: 0x0a4a74, floor: 0xb0ccff },
  'background-garden': { sky: 0x5a3f7a, wall: 0x8a4c6a, floor: 0x7a7284 },
  'background-hall-haze': { sky: 0x2a1812, wall: 0x6e3c2a, floor: 0x8a6a48 },
  'background-hall-fire': { sky: 0x4a1420, wall: 0x77503f, floor: 0xb88a5a },
  'background-rooftop-embers': { sky: 0x9c6a8a, wall: 0xa4605e, floor: 0x8c6a5c },
  'background-rooftop-fireworks': { sky: 0x0a1a44, wall: 0x14305a, floor: 0x4064c8 },
  'background-alps-fog': { sky: 0x9db4b4, wall: 0x628684, floor: 0x86b4e8 },
  'background-alps-steam': { sky: 0x5c94b8, wall: 0x8a7470, floor: 0xa0c4ff },
  'background-alps-stars': { sky: 0x0c1a3e, wall: 0x2c2c50, floor: 0x5470c8 },
  'background-reef-motes': { sky: 0x2c8c80, wall: 0x14565c, floor: 0x74acff },
  'background-garden-leaves': { sky: 0xa4c0cc, wall: 0xa8745c, floor: 0x9c7c58 },
  'background-garden-bats': { sky: 0x1c2440, wall: 0x28303c, floor: 0x4a6ca8 },
  'background-garden-lanterns': { sky: 0x102448, wall: 0x1c4064, floor: 0x4c70c0 },
};

/**
 * In each entry the shadow is the darker of the two.
 */
const ballColours: Colours<'color' | 'shadow'> = {
  'ball-saturn': { color: 0xf0cf94, shadow: 0x9a6a34 },
  'ball-earth': { color: 0x8fc0e8, shadow: 0x1c4c8c },
  'ball-smiley': { color: 0xffdc3c, shadow: 0xb07a10 },
  'ball-disco': { color: 0xccd4e2, shadow: 0x5a6680 },
  'ball-sun': { color: 0xffe07c, shadow: 0xd86a10 },
};

const netColours: Colours<'accent'> = {
  'net-ribbon': { accent: 0xffd93a },
  'net-chain': { accent: 0x8e99a6 },
  'net-garden': { accent: 0x46994a },
  'net-laser': { accent: 0x2ee6ff },
  'net-fair': { accent: 0xe8453c },
};

/** Where the floor of every background ends, and its barrier, as shares of the picture's height. */
const bands = { floor: 0.15, barrier: 0.45, aspect: 1.5 };

/** What a catalogue wants to know of a look besides its files. */
export function pictureNotes(id: string): object {
  // Backgrounds are tested first because they alone carry bands. 'background-hall' gives its sky,
  // wall and floor together with the bands, while an id from the other tables gets no such key.
  if (id in backgroundColours) return { colors: backgroundColours[id], bands };
  // The four tables are merged before the id is looked up, so ids must differ between kinds: on a
  // clash the later table wins, nets last of all. 'net-laser' gives { colors: { accent: 0x2ee6ff }
  // }, and an id found in none of them gives colors as undefined.
  return { colors: { ...paddleColours, ...tableColours, ...ballColours, ...netColours }[id] };
}
