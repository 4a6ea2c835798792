/** The small square picture by which every screen shows a look. */
import type { LookItem, LookType } from '#core/catalogue/lookTypes';
import { lookImageUrl } from '#paint/lookPictures';
import { resolvePaddleStyle } from '#paint/lookStyles';
import { backgroundArt } from './art/backgroundArt';
import { ballArt } from './art/ballArt';
import { effectArt } from './art/effectArt';
import './art/lookArt.css';
import { netArt } from './art/netArt';
import { paddleArt, paddlePictureArt } from './art/paddleArt';
import { pictureArt } from './art/pictureArt';
import { tableArt, tablePictureArt } from './art/tableArt';
import { trailArt } from './art/trailArt';

/**
 * Keyed by every look type, so a new type without a drawing does not compile.
 */
const drawings: Readonly<Record<LookType, (look: LookItem) => SVGElement>> = {
  paddle: ({ id }) => paddleArt(resolvePaddleStyle(id)),
  ball: ballArt,
  trail: trailArt,
  table: tableArt,
  net: netArt,
  background: backgroundArt,
};

/** Not `full`: the drawing alone, which stands in for a picture. */
export function lookArt(look: LookItem, full = true): Element {
  const { id, type } = look;
  // A ball is drawn even when `full`, so it never asks for a picture.
  const url = full && type !== 'ball' ? lookImageUrl(id, 'low') : null;
  // Comes before the check for a missing picture, because `paddlePictureArt` is handed the address
  // even when it is null.
  if (full && type === 'paddle') return paddlePictureArt(look, url);
  if (url === null) return drawings[type](look);
  const effect = effectArt(look);
  if (type === 'table') return tablePictureArt(look, url, effect);
  // The drawing goes first in the list, ahead of the image and the effect that belong over it.
  return pictureArt(type, url, (image) => [drawings[type](look), image, ...effect]);
}
