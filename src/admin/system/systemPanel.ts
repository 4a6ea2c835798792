import { actionButton, adminSection, dataTable, statTile } from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { formatBytes, formatDuration } from '#admin/kit/formats';
import { formatDateTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import type { SystemStatus } from '#wire/admin/reports';
import { isNumber, recordOf } from '#wire/readFields';

export type SystemAction = 'backup' | 'sweep' | 'revoke';

interface SystemView {
  readonly version: string | null; // of the server, if its own answer doesn't tell
  readonly isOwner: boolean;
  readonly running: SystemAction | null;
  resultOf(action: SystemAction): string | null;
  backUp(): void;
  sweep(): void;
  signOutAll(reason: string): void;
}

export function systemPanel(status: SystemStatus, view: SystemView): HTMLElement[] {
  const { tables } = status.db;
  const button = (action: SystemAction, label: string, busy: string, onClick: () => void): HTMLElement[] => {
    const testid = `admin-system-${action}`;
    const made = actionButton(
      view.running === action ? busy : label,
      action === 'revoke' ? 'admin-system-revoke-all' : testid,
      onClick,
      action === 'revoke' ? 'danger' : 'primary',
    );
    made.disabled = view.running !== null;
    const result = view.resultOf(action);
    return [
      makeElement('div', {}, made),
      ...(result === null ? [] : [makeElement('p', { testid: `${testid}-result`, role: 'status' }, result)]),
    ];
  };
  const sections = [
    makeElement('div', { class: 'adm-tiles', testid: 'admin-system-tiles' }, ...tiles(status, view.version)),
    narrowSection(
      'Database tables',
      tables.length === 0
        ? makeElement('p', { class: 'adm-dim' }, 'Not reported.')
        : dataTable(
            'admin-system-tables',
            ['Table', { title: 'Rows', numeric: true }],
            tables.map(({ name, rows }) => ({
              id: name,
              cells: [makeElement('code', {}, name), grouped(rows)],
            })),
          ),
    ),
    adminSection(
      'Backups',
      makeElement('p', { testid: 'admin-system-backup-latest' }, backupLine(status.backups)),
      ...button('backup', 'Back up now', 'Backing up…', view.backUp),
    ),
    adminSection(
      'Sweeps',
      makeElement(
        'p',
        {},
        'The nightly clean-up, now: expired sessions, old pairings, used email links, old events.',
      ),
      ...button('sweep', 'Run sweeps', 'Running…', view.sweep),
    ),
  ];
  if (!view.isOwner) return sections;
  const danger = adminSection(
    'Danger zone',
    makeElement(
      'p',
      {},
      'Sign everyone out: every session ends except yours. Players sign in again; running matches are not touched.',
    ),
    ...button('revoke', 'Sign everyone out', 'Signing out…', () => void askToSignOutAll(view)),
  );
  danger.classList.add('sys-danger');
  danger.dataset.testid = 'admin-system-danger';
  return [...sections, danger];
}

/** A number far from its name is hard to read. */
function narrowSection(title: string, ...children: HTMLElement[]): HTMLElement {
  const section = adminSection(title, ...children);
  section.classList.add('sys-narrow');
  return section;
}

async function askToSignOutAll({ signOutAll }: SystemView): Promise<void> {
  const { ok, reason } = await reasonDialog({
    title: 'Sign everyone out?',
    body: 'Every player and admin session ends now (yours stays).',
    ok: 'Sign everyone out',
    danger: true,
    reasonRequired: true,
    confirmText: 'SIGN OUT EVERYONE',
  });
  if (ok) signOutAll(reason);
}

function tiles({ db, errors, flags, mail, server, sessions }: SystemStatus, version: string | null) {
  const { cpus, memFreeBytes, memTotalBytes, node, processRssBytes, processUptimeS, startedAt } = server;
  const { dropped, failed, queued, sent } = mail.today;
  const host =
    isNumber(memTotalBytes) && isNumber(memFreeBytes)
      ? `host ${formatBytes(memTotalBytes - memFreeBytes)} / ${formatBytes(memTotalBytes)}`
      : '';
  const log = db.walBytes === null ? '' : `WAL ${formatBytes(db.walBytes)} · `;
  const cap = mail.cap === null ? '' : ` · cap ${mail.cap}`;
  return [
    statTile(
      'Server',
      typeof server.version === 'string' ? server.version : (version ?? '—'),
      typeof node === 'string' ? `Node ${node}` : '',
    ),
    statTile(
      'Up for',
      isNumber(processUptimeS) ? formatDuration(processUptimeS * 1000) : '—',
      isNumber(startedAt) ? `since ${formatDateTime(startedAt)}` : '',
    ),
    statTile('Memory', isNumber(processRssBytes) ? formatBytes(processRssBytes) : '—', host),
    statTile('Load', loadText(server.loadAvg), isNumber(cpus) ? `${cpus} CPUs` : ''),
    statTile(
      'Database',
      db.sizeBytes === null ? '—' : formatBytes(db.sizeBytes),
      `${log}schema v${db.userVersion ?? '—'}`,
      'admin-system-db',
    ),
    statTile(
      'Sessions',
      sessions.active === null ? '—' : grouped(sessions.active),
      sessions.users === null ? '' : `${grouped(sessions.users)} accounts`,
      'admin-system-sessions',
    ),
    statTile(
      'Mail today',
      sent,
      `${failed} failed · ${dropped} dropped · ${queued} queued${cap}`,
      'admin-system-mail',
    ),
    statTile(
      'Flags',
      flags.count ?? '—',
      flags.revision ? `revision ${formatDateTime(flags.revision)}` : 'no revision',
      'admin-system-flags',
    ),
    statTile('Open errors', errors.open ?? '—', '', 'admin-system-errors'),
  ];
}

export function loadText(averages: unknown): string {
  if (!Array.isArray(averages) || averages.length === 0) return '—';
  return averages.map((average) => (isNumber(average) ? average.toFixed(2) : '–')).join(' · ');
}

function backupLine({ dir, latest }: SystemStatus['backups']): string {
  const line = latest
    ? `Latest ${latest.file} · ${formatBytes(latest.bytes)} · ${formatDateTime(latest.at)}`
    : 'No backup yet.';
  return dir === null ? line : `${line} (in ${dir})`;
}

/** What an action told of itself, in one line. */
export function resultSummary(answer: unknown): string {
  const parts = Object.entries(recordOf(answer)).flatMap(([name, value]) => {
    if (isNumber(value)) return [`${name} ${grouped(value)}`];
    return typeof value === 'string' ? [`${name} ${value}`] : [];
  });
  return parts.join(' · ') || 'Done.';
}

const grouped = (value: number): string => value.toLocaleString('en-US');
