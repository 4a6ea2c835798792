/** Which effect a picture look has: what its art names, if this game knows it, or what a developer forces on it. */
import { lookById } from '#core/catalogue/currentCatalogue';
import {
  type FxName,
  type ItemArt,
  type PaddleFx,
  paddleFx,
  type TableFx,
  tableFx,
} from '#core/catalogue/lookTypes';
import { colourBytes, colourFromBytes } from '#paint/colours';
import { lookGlowUrl, lookImageUrl } from '#paint/lookPictures';
import { resolvePaddleStyle, resolveTableStyle } from '#paint/lookStyles';

export interface PictureFxSpec<Kind extends TableFx | PaddleFx> {
  readonly fx: Kind;
  readonly accent: number;
  readonly glow: string | null; // address of the picture of what glows
}

export interface ForcedPictureFx {
  readonly table?: TableFx;
  readonly paddle?: PaddleFx;
  readonly accent?: number;
}

let forced: ForcedPictureFx = {};

/** For every picture look from now on; effects that show already stay until they are made anew. */
export function forcePictureFx(fx: ForcedPictureFx): void {
  forced = { ...fx };
}

export function tablePictureFx(id: string): PictureFxSpec<TableFx> | null {
  const art = pictureArt(id);
  const fx = kindIn(tableFx, forced.table ?? art?.fx);
  if (!art || !fx) return null;
  const glow = lookGlowUrl(id) ?? (forced.table ? lookImageUrl(id, 'low') : null);
  if (!glow && (fx === 'pulse' || fx === 'flow')) return null;
  return { fx, accent: forced.accent ?? art.accent ?? resolveTableStyle(id).highlight, glow };
}

export function paddlePictureFx(id: string): PictureFxSpec<PaddleFx> | null {
  const art = pictureArt(id);
  const fx = kindIn(paddleFx, forced.paddle ?? art?.fx);
  if (!art || !fx) return null;
  const glow = lookGlowUrl(id);
  if (!glow && fx === 'glow') return null;
  return { fx, accent: forced.accent ?? art.accent ?? halfWhite(resolvePaddleStyle(id).rubber), glow };
}

function pictureArt(id: string): Extract<ItemArt, { kind: 'image' }> | null {
  const art = lookById(id)?.art;
  return art?.kind === 'image' ? art : null;
}

const kindIn = <Kind extends string>(kinds: readonly Kind[], fx: FxName | undefined): Kind | undefined =>
  kinds.find((kind) => kind === fx);

function halfWhite(colour: number): number {
  const [r, g, b] = colourBytes(colour).map((channel) => Math.round((channel + 255) / 2));
  return colourFromBytes(r, g, b);
}
