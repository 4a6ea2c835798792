/**
 * Lists that operators read page by page, the newest first. A cursor names the last item that was shown by its time and
 * id, so what is added meanwhile moves nothing.
 */

import type { CursorPage } from '#wire/admin/cursorPage';
import { badRequest } from '../http/Refusal';

const itemsAPage = 50;

/** Ask for one row more than a page holds: it tells whether there is another page. */
export const rowsToRead = itemsAPage + 1;

interface Cursor {
  at: number;
  id: string;
}

/** Null: from the beginning. */
export function readCursor(text: string | undefined): Cursor | null {
  if (text === undefined) return null;
  const [, at, id] = /^(\d{1,15})_(\w{1,64})$/.exec(text) ?? [];
  if (!at || !id) throw badRequest();
  return { at: Number(at), id };
}

export function cursorPage<Row, Item>(
  rows: readonly Row[],
  placeOf: (row: Row) => { at: number; id: string | number },
  itemOf: (row: Row) => Item,
): CursorPage<Item> {
  const shown = rows.slice(0, itemsAPage);
  const last = rows.length > itemsAPage ? shown.at(-1) : undefined;
  const place = last && placeOf(last);
  return { items: shown.map(itemOf), nextCursor: place ? `${place.at}_${place.id}` : null };
}
