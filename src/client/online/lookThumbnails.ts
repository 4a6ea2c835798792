/** Thumbnails of looks load with the first online match: nobody needs them before. */

import type { LookItem } from '#core/catalogue/lookTypes';
import { makeElement } from '#elements/makeElement';

type Draw = (look: LookItem) => Element;

let draw: Draw | null = null; // once it has loaded

export async function loadThumbnails(): Promise<void> {
  if (draw) return;
  const { lookArt } = await import('#looks/lookArt');
  draw = (look) => lookArt(look);
}

/** Without the drawing a look has its name to show. */
export const lookThumbnail: Draw = (look) => draw?.(look) ?? makeElement('span');
