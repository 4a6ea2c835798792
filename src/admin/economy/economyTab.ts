import type { LedgerFilters } from '#admin/api/queries';
import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { adminSection, explained } from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { anyOr, type FilterField, type FilterValues, filterBar } from '#admin/kit/filterBar';
import { errorText } from '#admin/kit/formats';
import { PagedList } from '#admin/kit/PagedList';
import { tellFailure } from '#admin/kit/tellFailure';
import { dayEnd, parseDay } from '#admin/kit/times';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import { ApiError } from '#net/ApiError';
import { type CatalogVersion, type EconomySummary, type LedgerRow, ledgerReasons } from '#wire/admin/economy';
import { boltsView } from './boltsView';
import { catalogueVersionsTable } from './catalogueVersions';
import { ledgerTable } from './ledgerTable';

const ledgerId = 'admin-ledger';

const ledgerFields: readonly FilterField[] = [
  {
    key: 'reason',
    label: 'Reason',
    type: 'select',
    options: anyOr(...ledgerReasons.map((reason) => [reason, reason] as const)),
  },
  { key: 'user', label: 'Player', type: 'text', placeholder: 'username or id' },
  { key: 'from', label: 'From', type: 'date', advanced: true },
  { key: 'to', label: 'To', type: 'date', advanced: true },
];

type Section = 'summary' | 'ledger' | 'versions';

let summary: EconomySummary | null = null;
let versions: readonly CatalogVersion[] | null = null;
let ledgerValues: FilterValues = {};
let isActing = false;
const errors = new Map<Section, string>(); // each section stands without the others

const ledger = new PagedList<LedgerRow>(
  async ({ api }, cursor) => {
    const page = await api.ledger(ledgerFilters(ledgerValues), cursor);
    errors.delete('ledger');
    return page;
  },
  (ctx, error) => {
    if (isForShell(error)) ctx.fail(error);
    else errors.set('ledger', sectionError(error));
  },
);

export const economyTab: AdminTab = {
  id: 'economy',
  label: 'Economy',
  group: 'Economy',
  role: 'superadmin',
  async load(ctx) {
    const { api } = ctx;
    await Promise.all([
      loadSection('summary', async () => {
        summary = await api.economy();
      }),
      loadSection('ledger', () => ledger.load(ctx)),
      loadSection('versions', async () => {
        versions = await api.catalogVersions();
      }),
    ]);
  },
  render: (ctx) => [
    adminSection('Bolts', ...sectionParts('summary', summary && boltsView(summary))),
    adminSection('Ledger', ...ledgerSection(ctx)),
    adminSection(
      'Catalogue versions',
      ...sectionParts(
        'versions',
        versions && [
          catalogueVersionsTable(
            versions,
            summary?.catalog.version ?? versions[0]?.version,
            isActing,
            (version) => void restoreCatalogue(ctx, version),
          ),
        ],
      ),
      explained('Looks are edited in the repository; the next release brings them.'),
    ),
  ],
  reset() {
    summary = null;
    versions = null;
    ledgerValues = {};
    ledger.reset();
    errors.clear();
    isActing = false;
  },
};

function ledgerFilters({ reason, user, from, to }: FilterValues): LedgerFilters {
  return { reason, user, from: parseDay(from), to: dayEnd(to) };
}

const isForShell = (error: unknown): boolean =>
  error instanceof ApiError && (error.status === 401 || error.status === 403);

const sectionError = (error: unknown): string =>
  error instanceof ApiError && error.status === 404 ? 'Needs a newer backend.' : errorText(error);

async function loadSection(section: Section, load: () => Promise<unknown>): Promise<void> {
  try {
    await load();
    errors.delete(section);
  } catch (error) {
    if (isForShell(error)) throw error;
    errors.set(section, sectionError(error));
  }
}

/** What a section shows, null until it is loaded. Why it is no newer stands above it. */
function sectionParts(section: Section, loaded: HTMLElement[] | null): HTMLElement[] {
  const error = errors.get(section);
  if (!error) return loaded ?? [explained('Loading…')];
  return [makeElement('p', { class: 'adm-error', role: 'alert' }, error), ...(loaded ?? [])];
}

function ledgerSection(ctx: AdminContext): HTMLElement[] {
  const { items } = ledger;
  const filters = filterBar({
    testid: `${ledgerId}-filters`,
    fields: ledgerFields,
    values: ledgerValues,
    onChange(values) {
      ledgerValues = values;
      void narrowLedger(ctx);
    },
  });
  const list = items && [ledgerTable(items, ledgerId, true), ledger.pager(ctx, ledgerId, '')];
  return [filters, ...sectionParts('ledger', list)];
}

async function narrowLedger(ctx: AdminContext): Promise<void> {
  ctx.repaint();
  try {
    await loadSection('ledger', () => ledger.load(ctx));
  } catch (error) {
    ctx.fail(error);
  }
  ctx.repaint();
}

async function restoreCatalogue(ctx: AdminContext, version: number): Promise<void> {
  if (isActing) return;
  const { ok, reason } = await reasonDialog({
    title: `Restore catalogue v${version}`,
    body: 'Publishes that version again as a new one. Players keep every look they own.',
    ok: 'Restore',
    danger: true,
  });
  if (!ok) return;
  isActing = true;
  ctx.repaint();
  try {
    await ctx.api.restoreCatalog(version, reason);
    adminToast(`Catalogue v${version} is live again.`);
    ctx.refresh();
  } catch (error) {
    tellFailure(ctx, error);
  }
  isActing = false;
  ctx.repaint();
}
