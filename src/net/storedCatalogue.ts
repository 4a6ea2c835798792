/** The server's catalogue as last seen, so that the first picture already wears its looks. */

import { getCatalogue, installCatalogue } from '#core/catalogue/currentCatalogue';
import { isRecord } from '#core/maths/canonicalJson';
import { readJson, writeStore } from '#device/store';

const catalogueKey = 'brimvale.catalog';

/** Call before the arena is made. */
export function loadCachedCatalog(): void {
  adoptCatalogue(readJson(catalogueKey));
}

export function saveCachedCatalog(catalogue: unknown): void {
  writeStore(catalogueKey, catalogue);
}

/** Makes a valid catalogue the current one. False when it is no news, or no catalogue. */
export function adoptCatalogue(value: unknown): boolean {
  if (!isRecord(value) || value.hash === getCatalogue().hash) return false;
  try {
    installCatalogue(value);
    return true;
  } catch {
    return false;
  }
}
