/** Versions of the catalogue. The newest is in force, be it an older one that the operators brought back. */

import type { Catalogue } from '#core/catalogue/lookTypes';
import { newRevision } from '../config/Published';
import type { Queries } from '../database/openDatabase';
import type { Services } from '../services';
import type { World } from '../World';
import { releaseCatalogue } from './releaseCatalogue';

/** At the start: a release with other looks than the one before becomes the next version. */
export async function publishRelease({ database, world }: Services): Promise<void> {
  const content = releaseCatalogue();
  if ((await releasedHash(database.db)) === content.hash) return;
  await database.transaction(async (tx) => {
    await newRevision(tx, world, 'catalogue'); // other processes of this release wait here
    if ((await releasedHash(tx)) !== content.hash) await publishCatalogue(tx, world, content, 'release');
  });
}

/** Gives the new version's number. It is in force once the transaction is over, and here at once with `Published.read`. */
export async function publishCatalogue(
  tx: Queries,
  world: World,
  { hash, items, sets }: Omit<Catalogue, 'version'>,
  source: 'release' | 'restore',
  note: string | null = null,
): Promise<number> {
  await newRevision(tx, world, 'catalogue');
  const newest = await tx
    .selectFrom('catalogueVersions')
    .select((row) => row.fn.max('version').as('version'))
    .executeTakeFirst();
  const version = (newest?.version ?? 0) + 1;
  const catalogue = JSON.stringify({ version, hash, items, sets });
  await tx
    .insertInto('catalogueVersions')
    .values({ version, hash, catalogue, source, note, createdAt: world.now() })
    .execute();
  return version;
}

async function releasedHash(db: Queries): Promise<string | undefined> {
  const released = await db
    .selectFrom('catalogueVersions')
    .where('source', '=', 'release')
    .orderBy('version', 'desc')
    .limit(1)
    .select('hash')
    .executeTakeFirst();
  return released?.hash;
}
