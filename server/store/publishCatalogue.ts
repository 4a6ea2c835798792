import { installCatalogue } from '#core/catalogue/currentCatalogue';
import type { Catalogue } from '#core/catalogue/lookTypes';
import type { Services } from '../services';
import { releaseCatalogue } from './releaseCatalogue';

/**
 * At the start: a release with other looks than the one before becomes the next version. The newest version is in
 * force, which may be an older one that the operators brought back.
 */
export async function publishCatalogue({ database, world }: Services): Promise<Catalogue> {
  const { items, sets, hash } = releaseCatalogue();
  const versions = database.db.selectFrom('catalogueVersions').orderBy('version', 'desc').limit(1);
  const [newest, released] = [
    await versions.select('version').executeTakeFirst(),
    await versions.where('source', '=', 'release').select('hash').executeTakeFirst(),
  ];
  if (released?.hash !== hash) {
    const version = (newest?.version ?? 0) + 1;
    const catalogue = JSON.stringify({ version, hash, items, sets });
    await database.db
      .insertInto('catalogueVersions')
      .values({ version, hash, catalogue, source: 'release', note: null, createdAt: world.now() })
      .onConflict((conflict) => conflict.doNothing()) // another process of this release was faster
      .execute();
  }
  const inForce = await versions.select('catalogue').executeTakeFirstOrThrow();
  const catalogue: Catalogue = JSON.parse(inForce.catalogue);
  installCatalogue(catalogue);
  return catalogue;
}
