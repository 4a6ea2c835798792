import type { AdminContext } from '#admin/kit/AdminContext';
import {
  actionButton,
  adminSection,
  dataTable,
  explained,
  smallButton,
  statTile,
  statusBadge,
  tiles,
} from '#admin/kit/blocks';
import { routeHash } from '#admin/kit/routes';
import { formatDateTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import { type FlagDefinition, type FlagList, formatBasisPoints } from '#wire/flagModel';
import { flagKeys, flagRegistry } from '#wire/flagRegistry';
import type { FlagUsage } from './FlagsApi';
import { evaluationLegend, flagStatus, gameBadge, statusLevels } from './flagTexts';
import type { FlagPreset } from './newFlagDialog';

interface FlagsView {
  readonly list: FlagList | null; // until it is loaded
  readonly usage: FlagUsage;
  readonly search: string;
}

interface FlagsActions {
  search(text: string): void;
  create(preset?: FlagPreset): void;
}

const columns = [
  'Key',
  'Kind',
  'Status',
  { title: 'Rollout', numeric: true },
  { title: 'Rules', numeric: true },
  { title: 'Overrides', numeric: true },
  'Owner',
  'Updated',
  'Game',
  '',
];

/** All flags, and those that the game would read if they were there. */
export function flagsList(
  ctx: AdminContext,
  { list, usage, search }: FlagsView,
  actions: FlagsActions,
): HTMLElement[] {
  if (!list) return ctx.error ? [] : [explained('Loading flags…')];
  const { flags, revision, stale } = list;
  const live = flags.filter(({ archivedAt }) => archivedAt === null);
  const found = flags.filter((flag) => matches(flag, search.trim().toLowerCase()));
  const whyStale = new Map(stale.map(({ key, why }) => [key, why]));
  const now = Date.now();
  return [
    tiles(
      statTile('Flags', live.length, `${flags.length} with archived`, 'admin-flags-count'),
      statTile(
        'Revision',
        revision ? formatDateTime(revision) : '—',
        'the game refetches when it moves',
        'admin-flags-revision',
      ),
      statTile('Stale', stale.length, 'expired or unused', 'admin-flags-stale'),
    ),
    makeElement(
      'div',
      { class: 'adm-row flg-toolbar' },
      searchField(search, actions.search),
      actionButton('New flag', 'admin-flag-new', () => actions.create(), 'primary'),
    ),
    dataTable(
      'admin-flags',
      columns,
      found.map((flag) => ({
        id: flag.key,
        testid: `admin-flag-row-${flag.key}`,
        className: 'adm-row-link',
        onClick: () => ctx.go({ tab: 'flags', id: flag.key }),
        cells: [...cellsOf(flag, now), usageCell(flag.key, usage, whyStale)],
      })),
    ),
    ...(found.length > 0 ? [] : [explained(flags.length > 0 ? 'No flag matches.' : 'No flags yet.')]),
    ...missingSection(flags, actions),
    adminSection('How a value is chosen', evaluationLegend()),
  ];
}

const matches = ({ key, description, owner }: FlagDefinition, search: string): boolean =>
  [key, description.toLowerCase(), (owner ?? '').toLowerCase()].some((text) => text.includes(search));

function searchField(text: string, onSearch: (text: string) => void): HTMLInputElement {
  const field = makeElement('input', {
    type: 'search',
    placeholder: 'Search key, description, owner',
    'aria-label': 'Search flags',
    testid: 'admin-flags-search',
  });
  field.value = text;
  field.addEventListener('input', () => onSearch(field.value));
  return field;
}

function cellsOf(flag: FlagDefinition, now: number) {
  const { description, key, kind, overrideCount, owner, rolloutBp, rules, updatedAt } = flag;
  const status = flagStatus(flag, now);
  const badge = statusBadge(status, statusLevels[status]);
  badge.dataset.testid = 'admin-flag-status';
  return [
    makeElement(
      'div',
      { class: 'flg-name' },
      makeElement('a', { class: 'adm-mono', href: routeHash({ tab: 'flags', id: key }) }, key),
      description && makeElement('span', { class: 'adm-dim' }, description),
    ),
    kind,
    badge,
    formatBasisPoints(rolloutBp),
    rules.length,
    overrideCount ?? '–',
    owner ?? '—',
    formatDateTime(updatedAt),
    gameBadge(key),
  ];
}

function usageCell(key: string, usage: FlagUsage, whyStale: ReadonlyMap<string, string>): HTMLElement | null {
  const why = whyStale.get(key);
  const servedAt = usage.get(key);
  if (why) return statusBadge(`stale: ${why}`, 'warn');
  if (servedAt === undefined) return null;
  return statusBadge(servedAt === null ? 'not served yet' : `served ${formatDateTime(servedAt)}`);
}

function missingSection(flags: readonly FlagDefinition[], actions: FlagsActions): HTMLElement[] {
  const missing = flagKeys.filter((key) => !flags.some((flag) => flag.key === key));
  if (missing.length === 0) return [];
  const rows = missing.map((key) => {
    const { description, fallback, kind } = flagRegistry[key];
    return makeElement(
      'li',
      {},
      makeElement('code', {}, key),
      ` (${kind}, fallback ${fallback}) `,
      smallButton('Create', `admin-flag-create-${key}`, () =>
        actions.create({ key, kind, default: fallback, description }),
      ),
    );
  });
  return [
    adminSection(
      'Read by the game, not created yet',
      explained('The game uses its fallback for these until a flag exists.'),
      makeElement('ul', { class: 'flg-missing', testid: 'admin-flags-missing' }, ...rows),
    ),
  ];
}
