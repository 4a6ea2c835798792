import { setImmediate as letOthersIn } from 'node:timers/promises';
import { validateCatalogue } from '#core/catalogue/catalogueValidator';
import { getCatalogue } from '#core/catalogue/currentCatalogue';
import type { Catalogue } from '#core/catalogue/lookTypes';
import type { CatalogVersion, EconomySummary } from '#wire/admin/economy';
import type { Queries } from '../database/openDatabase';
import { conflict } from '../http/Refusal';
import { boltsByReason } from '../reports/dayFigures';
import type { Services } from '../services';
import { publishCatalogue } from '../store/publishCatalogue';
import { type Desk, noSuch } from './Desk';
import { ledgerPage } from './ledgerPage';
import { playerCalled, timeIn } from './listFilters';

const flowDays = 30;
const highestVersion = 1_000_000;

/** All Bolts there are, how they move, and what they buy. */
export function economyRoutes(desk: Desk, { published, world }: Services): void {
  desk.read('/economy', 'superadmin', async ({ db, now }): Promise<EconomySummary> => {
    await published.read(); // asked right after a catalogue was restored, maybe by another process
    const { version, items, hash } = getCatalogue();
    const { total, wallets } = await db
      .selectFrom('wallets')
      .select((row) => [
        row.fn.sum<number | null>('bolts').as('total'),
        row.fn.countAll<number>().as('wallets'),
      ])
      .executeTakeFirstOrThrow();
    const flows = Object.entries(await boltsByReason(db, now, flowDays));
    const byReason30d = flows.map(([reason, delta]) => ({ reason, delta }));
    return {
      supply: { total: total ?? 0, wallets, byReason30d },
      catalog: { version, items: items.length, hash },
    };
  });

  desk.read('/ledger', 'superadmin', async ({ db, query }) => {
    const player = await playerCalled(db, query.user);
    if (player === null) return { items: [], nextCursor: null };
    const { reason, cursor } = query;
    return ledgerPage(db, { player, reason, from: timeIn(query.from), to: timeIn(query.to), cursor });
  });

  const counts = new Map<number, number>(); // looks by version, which never changes
  desk.read('/catalog/versions', 'superadmin', async ({ db }): Promise<CatalogVersion[]> => {
    const versions = await db
      .selectFrom('catalogueVersions')
      .orderBy('version', 'desc')
      .select(['version', 'createdAt', 'source', 'note', 'hash'])
      .execute();
    for (const { version } of versions) {
      if (counts.has(version)) continue;
      counts.set(version, (await catalogueOf(db, version)).items.length);
      await letOthersIn();
    }
    return versions.map((row) => ({ ...row, count: counts.get(row.version) ?? 0 }));
  });

  desk.change('POST', '/catalog/restore', { need: 'superadmin' }, async ({ tx, fields }) => {
    const wanted = fields.wholeNumber('version', 1, highestVersion);
    const older = await catalogueOf(tx, wanted);
    const live = await tx
      .selectFrom('catalogueVersions')
      .orderBy('version', 'desc')
      .limit(1)
      .select(['version', 'hash'])
      .executeTakeFirstOrThrow();
    if (live.hash === older.hash) throw conflict('These looks are live already.');
    // No process would take it, nor start with it.
    if (validateCatalogue(older, { lenientFx: true }).length > 0) {
      throw conflict('This release of the game can’t read that version any more.');
    }
    const version = await publishCatalogue(tx, world, older, 'restore', `Version ${wanted} again`);
    return {
      answer: { version },
      log: {
        action: 'catalog.restore',
        target: String(wanted),
        before: { version: live.version },
        after: { version },
      },
      after: () => published.read(),
    };
  });
}

async function catalogueOf(db: Queries, version: number): Promise<Catalogue> {
  const row = await db
    .selectFrom('catalogueVersions')
    .where('version', '=', version)
    .select('catalogue')
    .executeTakeFirst();
  if (!row) throw noSuch('version');
  return JSON.parse(row.catalogue);
}
