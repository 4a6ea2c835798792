/**
 * From a look's id to what a painter needs to know about it.
 *
 * The game's own looks come from its tables, all others from their art in the current catalogue. An id that
 * leads nowhere is drawn as the classic look of its type, and gives that very record: callers tell the classic
 * style by identity.
 */
import type { Texture } from 'three';
import { getCatalogue, lookById } from '#core/catalogue/currentCatalogue';
import {
  type BackgroundFx,
  type BallSurfaceStyle,
  backgroundFx,
  type Catalogue,
  type LookItem,
  type PaddlePattern,
  type PaddlePatternStyle,
  type PictureBands,
  type PictureFiles,
  type SeamedBallStyle,
  type TablePattern,
  type TablePatternStyle,
  type TrailStyle,
  type WovenNetStyle,
} from '#core/catalogue/lookTypes';
import {
  builtInBackgroundStyles,
  builtInBallStyles,
  builtInNetStyles,
  builtInPaddleStyles,
  builtInTableStyles,
  builtInTrailStyles,
  pictureTableColours,
} from './builtInStyles';
import { colourBytes, colourFromBytes } from './colours';
import { textHash32 } from './seeds';

export interface PaddleStyle extends Omit<PaddlePatternStyle, 'pattern'> {
  pattern: PaddlePattern; // `image` for a paddle drawn from a picture
}

export type BallStyle = SeamedBallStyle;

export interface TableStyle extends Omit<TablePatternStyle, 'pattern'> {
  pattern: TablePattern; // `image` for a table drawn from a picture
}

export interface PictureNet {
  picture: { mesh: string; tape: string }; // picture file names
  fx: string;
  accent: number;
  posts?: number;
}

export type NetStyle = WovenNetStyle | PictureNet;

export interface BackgroundPicture {
  files: PictureFiles;
  bands?: PictureBands;
  fx?: BackgroundFx;
  accent?: number;
}

export interface BackgroundStyle {
  sky: number | null; // null: the classic room's backdrop
  wall: number; // tint; white leaves the wall as it is
  floor: number; // tint
  picture?: BackgroundPicture;
}

/** Paddle textures in pixels: a blade of this radius, its centre 118 px below the top edge. */
export const PADDLE_CANVAS = {
  width: 256,
  height: 360,
  bladeRadius: 100,
  bladeCenterV: 1 - 118 / 360, // from the bottom edge, as a share of the height
} as const;

/** One colour for each kind of spin, wherever spin is shown. */
export const SPIN_COLORS = { top: 0xff6a3d, back: 0x52c8ff, side: 0xd65cff, cork: 0x7dff6a } as const;

/** What the table top's material reads beside the table's picture. */
export interface TableTopParams {
  line: number; // colour of the court lines
  highlight: number; // the brightest that the picture may get
  grain: number; // factor
  sheen: number; // factor
}

const classicTableTop: TableTopParams = { line: 0xffffff, highlight: 0x61975e, grain: 1, sheen: 1 };
const tableTops = new WeakMap<Texture, TableTopParams>();

export function attachTableTopParams(texture: Texture, params: TableTopParams): void {
  tableTops.set(texture, params);
}

export function tableTopParams(texture: Texture): TableTopParams {
  return tableTops.get(texture) ?? classicTableTop;
}

/** The seed of a look's painted pattern. */
export function lookSeed(id: string): number {
  return textHash32(id);
}

/** Reads styles from the catalogue, each look once until another catalogue is installed. */
function catalogueStyles<T>(styleOf: (look: LookItem) => T | null): (id: string) => T | null {
  const known = new Map<string, T | null>();
  let seen: Catalogue | null = null;
  return (id) => {
    const catalogue = getCatalogue();
    if (catalogue !== seen) {
      known.clear();
      seen = catalogue;
    }
    let style = known.get(id);
    if (style === undefined) {
      const look = lookById(id);
      style = look ? styleOf(look) : null;
      known.set(id, style);
    }
    return style;
  };
}

const cataloguePaddle = catalogueStyles<PaddleStyle>(({ type, art }) => {
  if (type !== 'paddle') return null;
  if (art.kind === 'paddle-pattern') return art.style;
  return art.kind === 'image' ? { ...art.colors, pattern: 'image' } : null;
});

export function resolvePaddleStyle(id: string): PaddleStyle {
  if (Object.hasOwn(builtInPaddleStyles, id)) return builtInPaddleStyles[id];
  return cataloguePaddle(id) ?? builtInPaddleStyles['paddle-classic'];
}

const catalogueBall = catalogueStyles<BallStyle>(({ type, art }) =>
  type === 'ball' && art.kind === 'ball' ? art.style : null,
);

export function resolveBallStyle(id: string): BallStyle {
  if (Object.hasOwn(builtInBallStyles, id)) return builtInBallStyles[id];
  return catalogueBall(id) ?? builtInBallStyles['ball-classic'];
}

const catalogueBallSurface = catalogueStyles<BallSurfaceStyle>(({ type, art }) =>
  type === 'ball' && art.kind === 'ball-surface' ? art.style : null,
);

/** The surface of a ball that is drawn from a picture; null for all others. */
export function resolveBallSurface(id: string): BallSurfaceStyle | null {
  return Object.hasOwn(builtInBallStyles, id) ? null : catalogueBallSurface(id);
}

const catalogueTrail = catalogueStyles<TrailStyle>(({ type, art }) =>
  type === 'trail' && art.kind === 'trail' ? art.style : null,
);

/** Null is the classic trail. */
export function resolveTrailStyle(id: string): TrailStyle | null {
  return Object.hasOwn(builtInTrailStyles, id) ? builtInTrailStyles[id] : catalogueTrail(id);
}

function pictureTableStyle({ surface, highlight }: { surface: number; highlight: number }): TableStyle {
  const [r, g, b] = colourBytes(surface).map((channel) => Math.round(channel * 0.6));
  return { surface, highlight, line: 0xffffff, apron: colourFromBytes(r, g, b), pattern: 'image' };
}

const tableStyles: Readonly<Record<string, TableStyle>> = {
  ...builtInTableStyles,
  ...Object.fromEntries(
    Object.entries(pictureTableColours).map(([id, colours]) => [id, pictureTableStyle(colours)]),
  ),
};

const catalogueTable = catalogueStyles<TableStyle>(({ type, art }) => {
  if (type !== 'table') return null;
  if (art.kind === 'table-pattern') return art.style;
  return art.kind === 'image' ? pictureTableStyle(art.colors) : null;
});

export function resolveTableStyle(id: string): TableStyle {
  if (Object.hasOwn(tableStyles, id)) return tableStyles[id];
  return catalogueTable(id) ?? tableStyles['table-classic'];
}

const catalogueNet = catalogueStyles<NetStyle>(({ type, art }) => {
  if (type !== 'net') return null;
  if (art.kind === 'net-style') return art.style;
  if (art.kind !== 'net-picture') return null;
  const { mesh, tape } = art.files;
  return { picture: { mesh, tape }, ...art.style };
});

export function resolveNetStyle(id: string): NetStyle {
  if (Object.hasOwn(builtInNetStyles, id)) return builtInNetStyles[id];
  return catalogueNet(id) ?? builtInNetStyles['net-classic'];
}

export function isPictureNet(style: NetStyle): style is PictureNet {
  return 'picture' in style;
}

const catalogueBackground = catalogueStyles<BackgroundStyle>(({ type, art }) => {
  if (type !== 'background') return null;
  if (art.kind === 'background-style') return { ...art.style };
  if (art.kind !== 'image') return null;
  const { files, bands, fx, accent, colors } = art;
  const picture = { files, ...(bands && { bands }), ...pictureBackgroundFx(fx, accent) };
  return { sky: colors.sky, wall: colors.wall, floor: colors.floor, picture };
});

export function resolveBackgroundStyle(id: string): BackgroundStyle {
  if (Object.hasOwn(builtInBackgroundStyles, id)) return builtInBackgroundStyles[id];
  return catalogueBackground(id) ?? builtInBackgroundStyles['background-classic'];
}

/** The effect of a picture background; a name that this client can't draw takes its accent with it. */
export function pictureBackgroundFx(
  fx: string | undefined,
  accent: number | undefined,
): Pick<BackgroundPicture, 'fx' | 'accent'> {
  const known = backgroundFx.find((name) => name === fx);
  if (!known) return {};
  const isColour = accent !== undefined && Number.isInteger(accent) && accent >= 0 && accent <= 0xffffff;
  return isColour ? { fx: known, accent } : { fx: known };
}
