/** The account's looks as last seen, so that the arena wears them before the server has answered. */

import { lookById } from '#core/catalogue/currentCatalogue';
import { isDefaultLook, type LookSet } from '#core/catalogue/lookTypes';
import { resolveShownLooks } from '#core/catalogue/offeredLooks';
import { isRecord } from '#core/maths/canonicalJson';
import type { OwnedLooks } from '#wire/account';
import { readJson, removeKey, writeStore } from './store';

export interface CachedLooks {
  owned: string[]; // without the default looks, which everybody has
  equipped: LookSet;
}

const looksKey = 'brimvale.looks.v1';

export function parseLooksCache(value: unknown): CachedLooks | null {
  if (!isRecord(value)) return null;
  const listed: unknown[] = Array.isArray(value.owned) ? value.owned : [];
  const owned = listed
    .filter((id) => typeof id === 'string')
    .filter((id) => lookById(id) && !isDefaultLook(id));
  return { owned: [...new Set(owned)], equipped: resolveShownLooks(value.equipped) };
}

export function loadLooksCache(): CachedLooks | null {
  return parseLooksCache(readJson(looksKey));
}

export function saveLooksCache({ owned, equipped }: Readonly<OwnedLooks>): void {
  writeStore(looksKey, { owned, equipped });
}

export function clearLooksCache(): void {
  removeKey(looksKey);
}
