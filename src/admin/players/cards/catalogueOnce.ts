import type { AdminApi, CatalogLook } from '#admin/api/AdminApi';

let catalogue: Promise<CatalogLook[]> | null = null;

/** Fetched once for all players. A failed fetch is forgotten, so that the next asks again. */
export function catalogueOnce(api: AdminApi): Promise<CatalogLook[]> {
  catalogue ??= api.catalogLooks();
  const asked = catalogue;
  asked.catch(() => {
    if (catalogue === asked) catalogue = null;
  });
  return asked;
}
