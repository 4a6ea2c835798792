import './errors.css';
import { OpsApi } from '#admin/api/OpsApi';
import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { dataTable, inOneLine, smallButton, statusBadge } from '#admin/kit/blocks';
import { confirmDialog } from '#admin/kit/dialogs';
import { anyOr, type FilterField, filterBar } from '#admin/kit/filterBar';
import { OpenableList } from '#admin/kit/OpenableList';
import { tellFailure } from '#admin/kit/tellFailure';
import { formatDateTime } from '#admin/kit/times';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import type { ErrorReportItem } from '#wire/admin/reports';

const longestMessage = 140;

const fields: readonly FilterField[] = [
  { key: 'q', label: 'Search', type: 'search', placeholder: 'Search messages' },
  {
    key: 'source',
    label: 'Source',
    type: 'select',
    options: anyOr(['client', 'Game (client)'], ['server', 'Server']),
  },
  {
    key: 'status',
    label: 'State',
    type: 'select',
    options: [
      { value: 'open', label: 'Open' },
      { value: 'resolved', label: 'Resolved' },
      { value: '', label: 'All' },
    ],
  },
];

const unfiltered = { source: '', status: 'open', q: '' };
let filters = unfiltered;

const list = new OpenableList<ErrorReportItem>((ctx, cursor) =>
  new OpsApi(ctx.api.account).errors(filters, cursor),
);

export const errorsTab: AdminTab = {
  id: 'errors',
  label: 'Errors',
  group: 'Ops',
  role: 'admin',
  load: async (ctx) => void (await list.load(ctx)),
  render: (ctx) => [
    filterBar({
      testid: 'admin-errors-filter',
      fields,
      values: filters,
      onChange({ source, status, q }) {
        filters = { source, status, q };
        ctx.refresh();
      },
    }),
    errorsTable(ctx),
    list.pager(ctx, 'admin-errors'),
  ],
  reset() {
    filters = unfiltered;
    list.reset();
  },
};

function errorsTable(ctx: AdminContext): HTMLElement {
  const { items } = list;
  if (!items) return makeElement('p', { class: 'adm-dim' }, !ctx.error && 'Loading…');
  if (items.length === 0) return makeElement('p', { class: 'adm-dim' }, 'No errors match.');
  return dataTable(
    'admin-errors',
    [
      'Message',
      'Source',
      { title: 'Count', numeric: true },
      ...inOneLine('First seen', 'Last seen', 'Release'),
    ],
    items.map((item) => ({
      id: String(item.id),
      testid: 'admin-error-row',
      cells: [
        makeElement('code', { class: 'adm-sentence' }, shortMessage(item.message)),
        statusBadge(item.source, item.source === 'server' ? 'warn' : 'dim'),
        item.count.toLocaleString('en-US'),
        formatDateTime(item.firstSeen),
        formatDateTime(item.lastSeen),
        makeElement(
          'span',
          {},
          `${item.lastRelease ?? '—'} `,
          item.resolvedAt === null ? statusBadge('open', 'bad') : statusBadge('resolved', 'ok'),
        ),
      ],
      onClick() {
        list.toggle(item);
        ctx.repaint();
      },
      ...(list.isOpen(item) && { detail: errorDetail(ctx, item) }),
    })),
  );
}

const shortMessage = (message: string): string =>
  message.length > longestMessage ? `${message.slice(0, longestMessage)}…` : message;

function errorDetail(ctx: AdminContext, item: ErrorReportItem): HTMLElement {
  const { firstSeen, lastDetail, lastSeen, message, resolvedAt } = item;
  const times = [
    `First ${formatDateTime(firstSeen)}`,
    `last ${formatDateTime(lastSeen)}`,
    resolvedAt !== null && `resolved ${formatDateTime(resolvedAt)}`,
  ];
  return makeElement(
    'div',
    { class: 'adm-stack', testid: 'admin-error-detail' },
    makeElement('code', {}, message),
    lastDetail === null
      ? makeElement('p', {}, 'No stack recorded.')
      : makeElement('pre', { class: 'err-stack', testid: 'admin-error-stack' }, lastDetail),
    makeElement('p', { class: 'adm-dim' }, times.filter(Boolean).join(' · ')),
    makeElement('div', { class: 'adm-row' }, ...actions(ctx, item)),
  );
}

function actions(ctx: AdminContext, { id, resolvedAt }: ErrorReportItem): HTMLElement[] {
  const api = new OpsApi(ctx.api.account);
  const act = async (change: Promise<void>, done: string): Promise<void> => {
    try {
      await change;
      adminToast(done);
      ctx.refresh();
    } catch (error) {
      tellFailure(ctx, error);
    }
  };
  const settle =
    resolvedAt === null
      ? smallButton(
          'Resolve',
          'admin-error-resolve',
          () => void act(api.resolveError(id), 'Marked resolved.'),
        )
      : smallButton('Reopen', 'admin-error-reopen', () => void act(api.reopenError(id), 'Reopened.'));
  if (ctx.me.role !== 'superadmin') return [settle];

  const remove = smallButton('Delete', 'admin-error-delete', async () => {
    const isSure = await confirmDialog({
      title: 'Delete this error?',
      body: 'Its row and count go; the next report starts a new one.',
      ok: 'Delete',
      danger: true,
    });
    if (isSure) await act(api.deleteError(id), 'Deleted.');
  });
  remove.classList.add('adm-btn-danger');
  return [settle, remove];
}
