/** Filters that an operator uses again, kept in this browser under a name. The newest comes first. */

import { isRecord } from '#core/maths/canonicalJson';
import { readJson, writeStore } from '#device/store';
import { type PlayerSort, playerSorts } from '#wire/admin/players';
import { isText } from '#wire/readFields';

export interface SavedView {
  readonly name: string;
  readonly values: Readonly<Record<string, string>>; // of the filter bar
  readonly sort: PlayerSort;
}

const key = 'brimvale.adminViews.v1';
const mostViews = 30;
const longestName = 60;
const longestValue = 200;

let views: readonly SavedView[] | null = null; // until they are read

export function savedViews(): readonly SavedView[] {
  views ??= parseSavedViews(readJson(key));
  return views;
}

/** Gives it as it was kept. */
export function saveView(view: SavedView): SavedView {
  const next = withView(savedViews(), view);
  keep(next);
  return next[0];
}

export function removeView(name: string): void {
  keep(savedViews().filter((view) => view.name !== name));
}

function keep(next: readonly SavedView[]): void {
  views = next;
  writeStore(key, next);
}

/** One of the same name is replaced. */
export function withView(list: readonly SavedView[], view: SavedView): SavedView[] {
  const named = { ...view, name: nameOf(view.name) };
  return [named, ...list.filter(({ name }) => name !== named.name)].slice(0, mostViews);
}

const nameOf = (text: string): string => text.trim().slice(0, longestName);

export function parseSavedViews(stored: unknown): SavedView[] {
  if (!Array.isArray(stored)) return [];
  const read = stored.flatMap((entry): SavedView[] => {
    if (!isRecord(entry) || !isText(entry.name) || !entry.name.trim() || !isRecord(entry.values)) return [];
    const values = Object.entries(entry.values).flatMap(([field, value]) =>
      isText(value) ? [[field, value.slice(0, longestValue)]] : [],
    );
    const sort = playerSorts.find((each) => each === entry.sort) ?? 'newest';
    return [{ name: nameOf(entry.name), values: Object.fromEntries(values), sort }];
  });
  return read.slice(0, mostViews);
}
