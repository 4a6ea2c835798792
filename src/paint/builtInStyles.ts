/** How the looks that the game draws from its own code are coloured. Each table begins with the classic look. */
import type { TrailStyle } from '#core/catalogue/lookTypes';
import type { BackgroundStyle, BallStyle, NetStyle, PaddleStyle, TableStyle } from './lookStyles';

/**
 * Keys are plain strings, so a misspelt id compiles, and looking it up gives undefined at run
 * time. Readonly guards the entries against reassignment in the type checker only; nothing is
 * frozen.
 */
type Styles<T> = Readonly<Record<string, T>>;

/** The colours show until the picture has loaded. */
const picturePaddle = (rubber: number, handle: number): PaddleStyle => ({ rubber, handle, pattern: 'image' });

/**
 * Colours are 24-bit sRGB integers: 0xd61f26 is red 214, green 31, blue 38. Entries with a drawn
 * pattern other than 'plain' carry an accent; 'plain' and 'image' ones have none, so code that
 * reads the accent must allow for its absence.
 */
export const builtInPaddleStyles: Styles<PaddleStyle> = {
  'paddle-classic': { rubber: 0xd61f26, handle: 0xd7a35b, pattern: 'plain' },
  'paddle-cobalt': { rubber: 0x1f5ad6, handle: 0xe8cf9c, pattern: 'plain' },
  'paddle-tangerine': { rubber: 0xff8a1c, handle: 0x6e4428, pattern: 'plain' },
  'paddle-mint': { rubber: 0x2fd6a6, handle: 0xf1ebe0, pattern: 'plain' },
  'paddle-carbon': { rubber: 0x24272b, handle: 0x2b2d31, pattern: 'weave', accent: 0xb8ff3c },
  'paddle-sakura': { rubber: 0xf7a6c9, handle: 0xf3dfc4, pattern: 'blossom', accent: 0xffffff },
  'paddle-tornado': { rubber: 0x5b6676, handle: 0x343a44, pattern: 'swirl', accent: 0xffe94a },
  'paddle-magma': { rubber: 0x1e1513, handle: 0x2a1d18, pattern: 'cracks', accent: 0xff7a1a },
  'paddle-nebula': { rubber: 0x2a1460, handle: 0x1d1530, pattern: 'nebula', accent: 0xffd36b },
  'paddle-phoenix': {
    rubber: 0xc4161c,
    handle: 0x3a1a10,
    pattern: 'feathers',
    accent: 0xffc93a,
    aura: 0xff6a1a,
  },
  'paddle-pro-red': picturePaddle(0xc91f21, 0xbe8e6c),
  'paddle-pro-black': picturePaddle(0x262626, 0xae8f66),
  'paddle-bamboo': picturePaddle(0x968e46, 0x887a42),
  'paddle-candy': picturePaddle(0xd48f8e, 0xdcb78e),
  'paddle-retro': picturePaddle(0xb83b68, 0xc19e81),
  'paddle-graffiti': picturePaddle(0x837e65, 0x7b7474),
  'paddle-ice': picturePaddle(0xa5c6dc, 0xc7c0b3),
  'paddle-cyber': picturePaddle(0x216b75, 0xc3bda0),
  'paddle-robot': picturePaddle(0x66696f, 0xb4a295),
  'paddle-amethyst': picturePaddle(0x6a4d7f, 0xd3b092),
  'paddle-steampunk': picturePaddle(0x6c5530, 0xdab885),
  'paddle-dragon': picturePaddle(0x804a28, 0xd4ad7c),
  'paddle-lava': picturePaddle(0x7c4025, 0xe0986a),
  'paddle-galaxy': picturePaddle(0x5a65a3, 0xb0a29f),
  'paddle-storm': picturePaddle(0x406cb7, 0xb4a8a7),
  'paddle-gold': picturePaddle(0x746036, 0xdcba84),
};

/**
 * The seam is a CSS string because it needs its own alpha, which a 24-bit integer can't hold; the
 * other colours here are integers, so the two can't be swapped without converting. An alpha of
 * 0.55 leaves 45% of whatever lies beneath. Glow and pulse are left out where a ball has none, and
 * the pulse is a colour (0x8fe8ff is 143, 232, 255), not a speed or a flag.
 */
export const builtInBallStyles: Styles<BallStyle> = {
  'ball-classic': { color: 0xffe14a, seam: 'rgba(150, 90, 0, 0.55)', seamShape: 'arc' },
  'ball-pearl': { color: 0xf8f6f0, seam: 'rgba(120, 120, 135, 0.5)', seamShape: 'arc' },
  'ball-glacier': { color: 0x9af2ff, seam: 'rgba(20, 110, 170, 0.6)', seamShape: 'arc' },
  'ball-tornado': {
    color: 0xfff23c,
    seam: 'rgba(38, 50, 72, 0.9)',
    seamShape: 'twister',
    glow: { color: 0xcfe4ff, size: 2.3, opacity: 0.6 },
  },
  'ball-plasma': {
    color: 0xffd4f7,
    seam: 'rgba(190, 20, 140, 0.55)',
    seamShape: 'arc',
    glow: { color: 0xff3fd0, size: 2.6, opacity: 0.6 },
  },
  'ball-supernova': {
    color: 0xfffbea,
    seam: 'rgba(255, 150, 40, 0.6)',
    seamShape: 'spiral',
    glow: { color: 0xffc43a, size: 3, opacity: 0.75 },
    pulse: 0x8fe8ff,
  },
};

/**
 * Null marks a known trail that has no style, while an unknown id gives undefined. A `??` fallback
 * treats both alike, so code that must tell them apart has to compare with null itself.
 */
export const builtInTrailStyles: Styles<TrailStyle | null> = {
  'trail-classic': null,
  'trail-bubbles': { kind: 'bubbles', colors: [0xbff6ff, 0xffffff, 0x9fdcff], additive: false },
  'trail-sparks': { kind: 'sparks', colors: [0xfff3b0, 0xffc23a, 0xffffff], additive: true },
  'trail-tornado': { kind: 'wind', colors: [0xeef3fa, 0xcfd9e8, 0xffffff], additive: false },
  'trail-flames': { kind: 'flames', colors: [0xff7a1a, 0xffb02e, 0xff4a12], additive: true },
  'trail-lightning': { kind: 'lightning', colors: [0xe6f4ff, 0xb59cff, 0xffffff], additive: true },
};

/**
 * Some accents repeat other fields as separate literals: both of the tornado's are its highlight
 * and apron, the walnut's first and the synthwave's last are their highlights. Changing such a
 * highlight or apron leaves the accent at the old colour unless it is edited too. Storm and wood
 * list two accents, grid and aurora three, and the plain tables none.
 */
export const builtInTableStyles: Styles<TableStyle> = {
  'table-classic': {
    surface: 0x1d7a46,
    highlight: 0x61975e,
    line: 0xf2f2f2,
    apron: 0x8a8a8a,
    pattern: 'plain',
  },
  'table-tournament': {
    surface: 0x1d4f96,
    highlight: 0x4f77a6,
    line: 0xf4f4f4,
    apron: 0x4a5566,
    pattern: 'plain',
  },
  'table-tornado': {
    surface: 0x506a8a,
    highlight: 0x768ea6,
    line: 0xf4f6fa,
    apron: 0x2c3a50,
    pattern: 'storm',
    accents: [0x768ea6, 0x2c3a50],
  },
  'table-walnut': {
    surface: 0x4b2e1c,
    highlight: 0x6e4529,
    line: 0xf3e9d6,
    apron: 0x2e1d12,
    pattern: 'wood',
    accents: [0x6e4529, 0x34200f],
  },
  'table-synthwave': {
    surface: 0x1a0f35,
    highlight: 0x3a1e5c,
    line: 0xffffff,
    apron: 0x14102a,
    pattern: 'grid',
    marks: [0xcc34a0, 0x657eb8],
    accents: [0xff3fbf, 0x2ee6ff, 0x3a1e5c],
  },
  'table-aurora': {
    surface: 0x0b1a2c,
    highlight: 0x1f5a5a,
    line: 0xf4fbff,
    apron: 0x101c2a,
    pattern: 'aurora',
    accents: [0x3dffb0, 0x37c8ff, 0xa36bff],
  },
};

/** Tables drawn from the game's own pictures: what shows until the picture has loaded. */
export const pictureTableColours: Styles<{ surface: number; highlight: number }> = {
  'table-pro-green': { surface: 0x184b27, highlight: 0x245733 },
  'table-pro-blue': { surface: 0x0e3a69, highlight: 0x1a4775 },
  'table-street-slate': { surface: 0x464646, highlight: 0x5f5f5f },
  'table-arena-red': { surface: 0x7c0e17, highlight: 0x8e1d27 },
  'table-carbon': { surface: 0x2c2c2c, highlight: 0x3f3f3f },
  'table-midnight': { surface: 0x501367, highlight: 0x65277d },
};

/**
 * The tape is slightly dimmer than the cords: channel 245 against 255, which `srgbByteToLinear`
 * turns into about 0.91 of full light.
 */
export const builtInNetStyles: Styles<NetStyle> = {
  'net-classic': { cords: 0xffffff, tape: 0xf5f5f5, weave: 'square' },
};

/**
 * A null sky means that no colour is given. It differs from 0, which is black, so test it against
 * null and not for truthiness.
 */
export const builtInBackgroundStyles: Styles<BackgroundStyle> = {
  'background-classic': { sky: null, wall: 0xffffff, floor: 0xffffff },
};
