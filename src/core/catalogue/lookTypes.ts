/**
 * What a look is, and the closed name lists that its art may draw on.
 *
 * A look dresses one of six things in the arena. Its `art` tells the client how to draw it: from the client's
 * own tables (`builtin`), from a style record, or from pictures on the game's server. Colours are 0xRRGGBB.
 */

/** The six types, in the order of every tab strip and slot list. */
export const lookTypes = ['paddle', 'ball', 'trail', 'table', 'net', 'background'] as const;
export type LookType = (typeof lookTypes)[number];

/** One look id for each type: what a player has on. */
export type LookSet = Record<LookType, string>;

/** The looks that everyone owns. */
export const defaultLookIds: Readonly<LookSet> = {
  paddle: 'paddle-classic',
  ball: 'ball-classic',
  trail: 'trail-classic',
  table: 'table-classic',
  net: 'net-classic',
  background: 'background-classic',
};

export const lookTiers = ['common', 'rare', 'epic', 'legendary', 'mythic'] as const;
export type LookTier = (typeof lookTiers)[number];

export const paddlePatterns = [
  'plain',
  'weave',
  'blossom',
  'swirl',
  'cracks',
  'nebula',
  'feathers',
  'image',
] as const;
export type PaddlePattern = (typeof paddlePatterns)[number];

export const tablePatterns = ['plain', 'storm', 'wood', 'grid', 'aurora', 'image'] as const;
export type TablePattern = (typeof tablePatterns)[number];

export const seamShapes = ['arc', 'spiral', 'twister'] as const;
export type SeamShape = (typeof seamShapes)[number];

export const ballShadings = ['matte', 'glossy', 'emissive'] as const;
export type BallShading = (typeof ballShadings)[number];

export const trailKinds = [
  'bubbles',
  'sparks',
  'wind',
  'flames',
  'lightning',
  'silk',
  'fireflies',
  'toon',
  'zip',
  'sonar',
  'squadron',
  'ink',
  'clockwork',
  'soap',
  'peel',
  'ruler',
  'footrace',
] as const;
export type TrailKind = (typeof trailKinds)[number];

export const netWeaves = ['square', 'fine', 'diamond', 'hex'] as const;
export type NetWeave = (typeof netWeaves)[number];

export const netPictureFx = ['none', 'led-chase', 'glow-on-touch', 'sway', 'ripple'] as const;
export type NetPictureFx = (typeof netPictureFx)[number];

export const paddleFx = ['glow', 'outline', 'shimmer', 'spark'] as const;
export type PaddleFx = (typeof paddleFx)[number];

export const tableFx = ['pulse', 'flow', 'ripple', 'sweep', 'sparkle', 'smoke', 'fire', 'steam'] as const;
export type TableFx = (typeof tableFx)[number];

export const backgroundFx = [
  'snow',
  'rain',
  'embers',
  'petals',
  'leaves',
  'motes',
  'bats',
  'bubbles',
  'confetti',
  'stars',
  'lanterns',
  'fog',
  'fireworks',
  'smoke',
  'fire',
  'steam',
] as const;
export type BackgroundFx = (typeof backgroundFx)[number];

export const ballFx = ['wobble', 'heartbeat', 'flicker', 'tumble'] as const;
export type BallFx = (typeof ballFx)[number];

/**
 * An effect that a picture look names. A catalogue may be newer than the client, so this can be a name outside
 * the lists above; the client then draws the look without an effect.
 */
export type FxName = string;

/** Drawn from the client's own tables. */
interface BuiltinArt {
  kind: 'builtin';
}

/** Pictures by file name: 64 hex digits and ".webp". */
export interface PictureFiles {
  high: string;
  low: string;
  glow?: string; // mask of the parts that glow
}

interface PictureArt<Colors> {
  kind: 'image';
  files: PictureFiles;
  colors: Colors; // stand in until the picture has come
  fx?: FxName;
  accent?: number;
}

export type PaddlePictureArt = PictureArt<{ rubber: number; handle: number }>;
export type TablePictureArt = PictureArt<{ surface: number; highlight: number }>;

/** Where a backdrop picture meets the room: shares of its height, and its width over its height. */
export interface PictureBands {
  floor: number;
  barrier: number; // not below `floor`
  aspect: number; // 1 to 3
}

export interface BackgroundPictureArt extends PictureArt<{ sky: number; wall: number; floor: number }> {
  bands?: PictureBands;
}

export interface PaddlePatternStyle {
  rubber: number;
  handle: number;
  pattern: Exclude<PaddlePattern, 'image'>;
  accent?: number; // the pattern's strokes
  aura?: number; // a glowing ring around the paddle
}

interface PaddlePatternArt {
  kind: 'paddle-pattern';
  style: PaddlePatternStyle;
}

export interface TablePatternStyle {
  surface: number;
  highlight: number;
  line: number;
  apron: number;
  pattern: Exclude<TablePattern, 'image'>;
  marks?: number[]; // 1 to 4 colours
  accents?: number[]; // 1 to 4 colours
}

interface TablePatternArt {
  kind: 'table-pattern';
  style: TablePatternStyle;
}

export interface BallGlow {
  color: number;
  size: number; // 0.5 to 5 ball diameters
  opacity: number; // 0 to 1
}

export interface SeamedBallStyle {
  color: number;
  seamShape: SeamShape;
  seam: string; // "rgb(…)" or "rgba(…)"
  pulse?: number; // the glow swings to this colour and back
  glow?: BallGlow;
}

interface SeamedBallArt {
  kind: 'ball';
  style: SeamedBallStyle;
}

export interface BallSurfaceStyle {
  shading: BallShading;
  color: number;
  shadow: number;
  rotate?: number; // degrees a second, 0 to 60
  glow?: BallGlow & { pulse?: boolean };
  ring?: BallRing; // present exactly when there is a ring picture
  fx?: FxName;
}

export interface BallRing {
  outer: number; // 1.3 to 3 ball radii
  tilt: number; // degrees, -60 to 60
}

export interface BallSurfaceArt {
  kind: 'ball-surface';
  files: { high: string; low: string; ring?: string };
  style: BallSurfaceStyle;
}

export interface TrailStyle {
  kind: TrailKind;
  colors: number[]; // 1 to 4
  additive: boolean;
}

interface TrailArt {
  kind: 'trail';
  style: TrailStyle;
}

export interface WovenNetStyle {
  cords: number;
  tape: number;
  posts?: number;
  weave: NetWeave;
}

interface WovenNetArt {
  kind: 'net-style';
  style: WovenNetStyle;
}

interface PictureNetStyle {
  posts?: number;
  fx: FxName;
  accent: number;
}

export interface PictureNetArt {
  kind: 'net-picture';
  files: { mesh: string; tape: string };
  style: PictureNetStyle;
}

export interface PlainBackgroundStyle {
  sky: number;
  wall: number;
  floor: number;
}

interface PlainBackgroundArt {
  kind: 'background-style';
  style: PlainBackgroundStyle;
}

/** The art that each type of look may carry. */
interface ArtOfType {
  paddle: BuiltinArt | PaddlePictureArt | PaddlePatternArt;
  ball: BuiltinArt | SeamedBallArt | BallSurfaceArt;
  trail: BuiltinArt | TrailArt;
  table: BuiltinArt | TablePictureArt | TablePatternArt;
  net: BuiltinArt | WovenNetArt | PictureNetArt;
  background: BuiltinArt | BackgroundPictureArt | PlainBackgroundArt;
}

export type ItemArt = ArtOfType[LookType];

export interface LookOfType<T extends LookType> {
  id: string; // kebab-case, begins with the type and a hyphen
  type: T;
  name: string;
  tier: LookTier;
  price: number | null; // Bolts; null for the default looks
  onSale: boolean;
  addedAt: number; // ms since 1970; 0 for no date
  from?: number; // the sale window, ms since 1970
  until?: number; // exclusive
  set?: string;
  resetCost?: number; // mythic looks only: 1 to 3 level resets redeem the look in place of its price
  art: ArtOfType[T];
}

/** A look of any type. Testing `type` tells which art it can carry. */
export type LookItem = { [T in LookType]: LookOfType<T> }[LookType];

export type LookSets = Record<string, { name: string }>;

export interface Catalogue {
  version: number; // 0 for the built-in one
  hash: string; // 16 hex digits over `items` and `sets`
  items: LookItem[]; // in display order; a type's default look comes first of its type
  sets: LookSets;
}

/** Online, each player shows their own paddle; the rest of the arena is drawn by lot, slot by slot. */
export type SharedLookSlot = Exclude<LookType, 'paddle'>;

/** The side whose look is shown in each shared slot. */
export type LookRoll = Record<SharedLookSlot, 0 | 1>;

export function isDefaultLook(id: string): boolean {
  return lookTypes.some((type) => defaultLookIds[type] === id);
}
