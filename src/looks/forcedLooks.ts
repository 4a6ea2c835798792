/*
 * Reads looks for both players from the page's query, and only when `debug` is present and either
 * list is non-empty.
 */
import { lookById } from '#core/catalogue/currentCatalogue';
import type { ForcedLooks, Looks } from './Wardrobe';

/** What a page address such as `?debug&looks=paddle-gold,ball-plasma&opplooks=…` asks for. */
export function forcedLooks(search: string): ForcedLooks | null {
  const query = new URLSearchParams(search);
  if (!query.has('debug') || !(query.get('looks') || query.get('opplooks'))) return null;
  return { local: looksIn(query.get('looks')), opponent: looksIn(query.get('opplooks')) };
}

/**
 * Unknown ids drop out, and of two looks of one type the later wins.
 */
function looksIn(list: string | null): Looks {
  const looks = (list ?? '').split(',').map((id) => lookById(id.trim()));
  return Object.fromEntries(looks.flatMap((look) => (look ? [[look.type, look.id]] : [])));
}
