/**
 * Lists that operators read page by page, the newest first. A cursor names the last item that was shown by its time and
 * id, so what is added meanwhile moves nothing.
 */

import type { CursorPage } from '#wire/admin/cursorPage';
import { badRequest } from '../http/Refusal';

const itemsAPage = 50;

/** Ask for one row more than a page holds: it tells whether there is another page. */
export const rowsToRead = itemsAPage + 1;

interface Cursor<Id> {
  at: number;
  id: Id;
}

/** Null: from the beginning. */
export function readCursor(text: string | undefined): Cursor<string> | null {
  if (text === undefined) return null;
  const [, at, id] = /^(\d{1,15})_([\w-]{1,64})$/.exec(text) ?? [];
  if (!at || !id) throw badRequest();
  return { at: Number(at), id };
}

/** For rows that are numbered. */
export function readNumberedCursor(text: string | undefined): Cursor<number> | null {
  const cursor = readCursor(text);
  return cursor && { at: cursor.at, id: rowNumber(cursor.id) };
}

export function rowNumber(text: string): number {
  if (!/^\d{1,15}$/.test(text)) throw badRequest();
  return Number(text);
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
