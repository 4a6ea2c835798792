/** A page of a list that goes on: the newest first. */
export interface CursorPage<Item> {
  items: Item[];
  nextCursor: string | null; // null on the last page; else asks for the next one
}
