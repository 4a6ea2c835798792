/**
 * Error reports, the audit log and the state of the machine, as the console reads them. Servers of other versions may
 * leave members out or name them otherwise: an entry that can't be shown is dropped, never the page.
 */

import { listOf, numberOr, recordOf, textOr } from '#wire/readFields';
import type { CursorPage } from './cursorPage';

/**
 * Members of an answer as they arrived: their type is unknown, so a reader must check each one
 * before using it.
 */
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

/**
 * `before` and `after` are handed on as received, whatever their shape, so whoever shows them must
 * cope with any value.
 */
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

/**
 * Null marks a number that the answer didn't give, which the console can tell from a real 0. Row
 * counts, today's mail and the size and time of a backup have no such mark: there a missing number
 * reads as 0.
 */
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

/**
 * Reads one page with the parser of its entries; a null from `parse` drops that entry alone. A
 * numeric cursor becomes text, so 42 gives "42" and 0 gives "0", while any other type ends the
 * paging with null. `raw` keeps the whole answer for members that this function doesn't read.
 */
export function parsePage<Item>(
  answer: unknown,
  parse: (item: unknown) => Item | null,
): CursorPage<Item> & { raw: Outside } {
  const raw = recordOf(answer);
  const { nextCursor } = raw;
  return {
    items: listOf(raw.items)
      .map(parse)
      .filter((item) => item !== null),
    nextCursor: typeof nextCursor === 'string' || typeof nextCursor === 'number' ? String(nextCursor) : null,
    raw,
  };
}

/**
 * An id and a message are the least that can be shown; everything else has a fallback.
 */
export function parseErrorReport(value: unknown): ErrorReportItem | null {
  const item = recordOf(value);
  const id = numberOr(null, item.id);
  const message = textOr(null, item.message);
  if (id === null || message === null) return null;
  // The camel-case name wins and the snake-case one is its fallback, so `first_seen: 5` alone
  // gives 5, and neither gives 0. A source other than "server" counts as the client.
  return {
    id,
    message,
    source: item.source === 'server' ? 'server' : 'client',
    count: numberOr(1, item.count),
    firstSeen: numberOr(numberOr(0, item.first_seen), item.firstSeen),
    lastSeen: numberOr(numberOr(0, item.last_seen), item.lastSeen),
    lastDetail: detailText(item.detail) ?? textOr(null, item.lastDetail) ?? textOr(null, item.last_detail),
    lastRelease: textOr(null, item.lastRelease) ?? textOr(null, item.last_release),
    resolvedAt: numberOr(numberOr(null, item.resolved_at), item.resolvedAt),
  };
}

/**
 * Turns a detail, either text or a record with `url` and `stack`, into the text to show. Null lets
 * the caller go on to `lastDetail` and then `last_detail`.
 */
function detailText(detail: unknown): string | null {
  if (typeof detail === 'string') return detail;
  const { url, stack } = recordOf(detail);
  // A missing or empty part leaves no blank line: "/" and "at hit" give two lines, the stack alone
  // gives one.
  const lines = [textOr(null, url) && `at ${url}`, textOr(null, stack)].filter(Boolean);
  // With no part left the join is an empty string, which `??` in the caller would keep; hence the
  // null.
  return lines.join('\n') || null;
}

/**
 * Here the id and the action are required. Unlike error reports, entries are read under their
 * camel-case names only.
 */
export function parseAuditEntry(value: unknown): AuditEntryItem | null {
  const item = recordOf(value);
  const id = numberOr(null, item.id);
  const action = textOr(null, item.action);
  if (id === null || action === null) return null;
  return {
    id,
    ts: numberOr(0, item.ts),
    adminId: textOr(null, item.adminId),
    adminName: textOr(null, item.adminName),
    action,
    targetType: textOr('', item.targetType),
    targetId: textOr(null, item.targetId),
    targetName: textOr(null, item.targetName),
    before: item.before ?? null,
    after: item.after ?? null,
    reason: textOr(null, item.reason),
  };
}

/**
 * Never gives up on an answer: each section is read as a record of its own, so a missing one
 * yields its defaults and leaves the others intact.
 */
export function parseSystemStatus(value: unknown): SystemStatus {
  const answer = recordOf(value);
  const db = recordOf(answer.db);
  const mail = recordOf(answer.mail);
  const today = recordOf(mail.today);
  const sessions = recordOf(answer.sessions);
  const backups = recordOf(answer.backups);
  const latest = recordOf(backups.latest);
  // The file name decides whether there is a latest backup at all.
  const file = textOr(null, latest.file);
  const flags = recordOf(answer.flags);
  return {
    server: recordOf(answer.server),
    db: {
      tables: listOf(db.tables).flatMap((entry) => {
        const { name, rows } = recordOf(entry);
        // flatMap lets a table without a name vanish, where map would leave a hole.
        return typeof name === 'string' ? [{ name, rows: numberOr(0, rows) }] : [];
      }),
      sizeBytes: numberOr(null, db.sizeBytes),
      walBytes: numberOr(null, db.walBytes),
      userVersion: numberOr(null, db.userVersion),
    },
    mail: {
      today: {
        sent: numberOr(0, today.sent),
        failed: numberOr(0, today.failed),
        dropped: numberOr(0, today.dropped),
        queued: numberOr(0, today.queued),
      },
      cap: numberOr(null, mail.cap),
    },
    sessions: { active: numberOr(null, sessions.active), users: numberOr(null, sessions.users) },
    backups: {
      dir: textOr(null, backups.dir),
      latest: file === null ? null : { file, bytes: numberOr(0, latest.bytes), at: numberOr(0, latest.at) },
    },
    flags: { count: numberOr(null, flags.count), revision: numberOr(null, flags.revision) },
    errors: { open: numberOr(null, recordOf(answer.errors).open) },
  };
}
