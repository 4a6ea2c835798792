import { OpsApi } from '#admin/api/OpsApi';
import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { dataTable, inOneLine, sentence } from '#admin/kit/blocks';
import { diffTable } from '#admin/kit/diffTable';
import { anyOr, type FilterField, filterBar } from '#admin/kit/filterBar';
import { OpenableList } from '#admin/kit/OpenableList';
import { playerLink, rowLink } from '#admin/kit/playerLink';
import { dayEnd, formatDateTime, parseDay } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import type { AuditEntryItem } from '#wire/admin/reports';

const targetTypes = [
  'user',
  'ban',
  'match',
  'flag',
  'config',
  'message',
  'error',
  'wallet',
  'look',
  'room',
  'catalog',
  'system',
] as const;

const unfiltered: Readonly<Record<string, string>> = {};
let filters = unfiltered;
let actions: readonly string[] = []; // as the server names them

const list = new OpenableList((ctx, cursor) => {
  const { from, to, ...others } = filters;
  return new OpsApi(ctx.api.account).audit({ ...others, from: parseDay(from), to: dayEnd(to) }, cursor);
});

export const auditTab: AdminTab = {
  id: 'audit',
  label: 'Audit',
  group: 'Ops',
  role: 'admin',
  async load(ctx) {
    const page = await list.load(ctx);
    if (page && page.actions.length > 0) actions = page.actions;
  },
  render: (ctx) => [
    filterBar({
      testid: 'admin-audit-filter',
      fields: filterFields(),
      values: filters,
      onChange(values) {
        filters = values;
        ctx.refresh();
      },
    }),
    auditTable(ctx),
    list.pager(ctx, 'admin-audit'),
  ],
  reset() {
    filters = unfiltered;
    actions = [];
    list.reset();
  },
};

function filterFields(): FilterField[] {
  const choices = (names: readonly string[]) => anyOr(...names.map((name) => [name, name] as const));
  return [
    { key: 'admin', label: 'Admin', type: 'text', placeholder: 'admin id or name' },
    { key: 'action', label: 'Action', type: 'select', options: choices(actions) },
    { key: 'targetType', label: 'Target', type: 'select', options: choices(targetTypes) },
    { key: 'targetId', label: 'Target id', type: 'text', placeholder: 'id or key' },
    { key: 'from', label: 'From', type: 'date' },
    { key: 'to', label: 'To', type: 'date' },
  ];
}

function auditTable(ctx: AdminContext): HTMLElement {
  const { items } = list;
  if (!items) return makeElement('p', { class: 'adm-dim' }, !ctx.error && 'Loading…');
  if (items.length === 0) return makeElement('p', { class: 'adm-dim' }, 'Nothing matches.');
  return dataTable(
    'admin-audit',
    [...inOneLine('When', 'Admin', 'Action', 'Target'), 'Reason'],
    items.map((entry) => ({
      id: String(entry.id),
      testid: 'admin-audit-row',
      cells: [
        formatDateTime(entry.ts),
        entry.adminName ?? entry.adminId?.slice(0, 8) ?? 'server',
        makeElement('code', {}, entry.action),
        auditTarget(entry),
        sentence(entry.reason),
      ],
      onClick() {
        list.toggle(entry);
        ctx.repaint();
      },
      ...(list.isOpen(entry) && { detail: auditDetail(entry) }),
    })),
  );
}

function auditTarget({ targetId, targetName, targetType }: AuditEntryItem): HTMLElement {
  const name = targetName ?? targetId ?? '';
  let target = makeElement('code', {}, name);
  if (targetId && targetName) {
    target = playerLink(targetId, name);
    target.dataset.testid = 'admin-audit-player';
  } else if (targetId && targetType === 'flag') {
    target = rowLink({ tab: 'flags', id: targetId }, makeElement('code', {}, targetId));
  }
  return makeElement('span', {}, `${targetType} `, target);
}

function auditDetail({ before, after, reason }: AuditEntryItem): HTMLElement {
  return makeElement(
    'div',
    { class: 'adm-stack', testid: 'admin-audit-detail' },
    reason === null
      ? makeElement('p', {}, 'No reason given.')
      : makeElement('p', {}, makeElement('strong', {}, 'Reason: '), reason),
    diffTable(before ?? undefined, after ?? undefined, 'admin-audit-diff'),
  );
}
