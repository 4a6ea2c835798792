/** The server's catalogue as last seen, so that the first picture already wears its looks. */

import { getCatalogue, installCatalogue } from '#core/catalogue/currentCatalogue';
import { isRecord } from '#core/maths/canonicalJson';

const catalogueKey = 'brimvale.catalog';

/** Call before the arena is made. */
export function loadCachedCatalog(): void {
  try {
    adoptCatalogue(JSON.parse(localStorage.getItem(catalogueKey) ?? 'null'));
  } catch {
    // The built-in one stays.
  }
}

export function saveCachedCatalog(text: string): void {
  try {
    localStorage.setItem(catalogueKey, text);
  } catch {
    // It is fetched again at the next visit.
  }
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
