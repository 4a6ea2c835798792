/**
 * Error reports, the audit log and the state of the machine, as the console reads them. Servers of other versions may
 * leave members out or name them otherwise: an entry that can't be shown is dropped, never the page.
 */

import { isRecord } from '#core/maths/canonicalJson';
import type { CursorPage } from './cursorPage';

type Outside = Readonly<Record<string, unknown>>;

export interface ErrorReportItem {
  id: number;
  message: string;
  source: 'client' | 'server';
  count: number;
  firstSeen: number;
  lastSeen: number;
  lastDetail: string | null;
  lastRelease: string | null;
  resolvedAt: number | null; // null: open
}

export interface AuditEntryItem {
  id: number;
  ts: number;
  adminId: string | null; // null: the server itself
  adminName: string | null;
  action: string;
  targetType: string;
  targetId: string | null;
  targetName: string | null;
  before: unknown;
  after: unknown;
  reason: string | null;
}

export interface SystemStatus {
  server: Outside;
  db: {
    tables: { name: string; rows: number }[];
    sizeBytes: number | null;
    walBytes: number | null;
    userVersion: number | null;
  };
  mail: {
    today: { sent: number; failed: number; dropped: number; queued: number };
    cap: number | null;
  };
  sessions: { active: number | null; users: number | null };
  backups: { dir: string | null; latest: { file: string; bytes: number; at: number } | null };
  flags: { count: number | null; revision: number | null };
  errors: { open: number | null };
}

const recordOf = (value: unknown): Outside => (isRecord(value) ? value : {});
const numberOf = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null;
const textOf = (value: unknown): string | null => (typeof value === 'string' ? value : null);

export function parsePage<Item>(
  answer: unknown,
  parse: (item: unknown) => Item | null,
): CursorPage<Item> & { raw: Outside } {
  const raw = recordOf(answer);
  const items = Array.isArray(raw.items) ? raw.items : [];
  const { nextCursor } = raw;
  return {
    items: items.map(parse).filter((item) => item !== null),
    nextCursor: typeof nextCursor === 'string' || typeof nextCursor === 'number' ? String(nextCursor) : null,
    raw,
  };
}

export function parseErrorReport(value: unknown): ErrorReportItem | null {
  const item = recordOf(value);
  const id = numberOf(item.id);
  const message = textOf(item.message);
  if (id === null || message === null) return null;
  return {
    id,
    message,
    source: item.source === 'server' ? 'server' : 'client',
    count: numberOf(item.count) ?? 1,
    firstSeen: numberOf(item.firstSeen) ?? numberOf(item.first_seen) ?? 0,
    lastSeen: numberOf(item.lastSeen) ?? numberOf(item.last_seen) ?? 0,
    lastDetail: detailText(item.detail) ?? textOf(item.lastDetail) ?? textOf(item.last_detail),
    lastRelease: textOf(item.lastRelease) ?? textOf(item.last_release),
    resolvedAt: numberOf(item.resolvedAt) ?? numberOf(item.resolved_at),
  };
}

function detailText(detail: unknown): string | null {
  if (typeof detail === 'string') return detail;
  const { url, stack } = recordOf(detail);
  const lines = [textOf(url) && `at ${url}`, textOf(stack)].filter(Boolean);
  return lines.join('\n') || null;
}

export function parseAuditEntry(value: unknown): AuditEntryItem | null {
  const item = recordOf(value);
  const id = numberOf(item.id);
  const action = textOf(item.action);
  if (id === null || action === null) return null;
  return {
    id,
    ts: numberOf(item.ts) ?? 0,
    adminId: textOf(item.adminId),
    adminName: textOf(item.adminName),
    action,
    targetType: textOf(item.targetType) ?? '',
    targetId: textOf(item.targetId),
    targetName: textOf(item.targetName),
    before: item.before ?? null,
    after: item.after ?? null,
    reason: textOf(item.reason),
  };
}

export function parseSystemStatus(value: unknown): SystemStatus {
  const answer = recordOf(value);
  const db = recordOf(answer.db);
  const mail = recordOf(answer.mail);
  const today = recordOf(mail.today);
  const sessions = recordOf(answer.sessions);
  const backups = recordOf(answer.backups);
  const latest = recordOf(backups.latest);
  const file = textOf(latest.file);
  const flags = recordOf(answer.flags);
  const tables = Array.isArray(db.tables) ? db.tables : [];
  return {
    server: recordOf(answer.server),
    db: {
      tables: tables.flatMap((entry) => {
        const { name, rows } = recordOf(entry);
        return typeof name === 'string' ? [{ name, rows: numberOf(rows) ?? 0 }] : [];
      }),
      sizeBytes: numberOf(db.sizeBytes),
      walBytes: numberOf(db.walBytes),
      userVersion: numberOf(db.userVersion),
    },
    mail: {
      today: {
        sent: numberOf(today.sent) ?? 0,
        failed: numberOf(today.failed) ?? 0,
        dropped: numberOf(today.dropped) ?? 0,
        queued: numberOf(today.queued) ?? 0,
      },
      cap: numberOf(mail.cap),
    },
    sessions: { active: numberOf(sessions.active), users: numberOf(sessions.users) },
    backups: {
      dir: textOf(backups.dir),
      latest:
        file === null ? null : { file, bytes: numberOf(latest.bytes) ?? 0, at: numberOf(latest.at) ?? 0 },
    },
    flags: { count: numberOf(flags.count), revision: numberOf(flags.revision) },
    errors: { open: numberOf(recordOf(answer.errors).open) },
  };
}
