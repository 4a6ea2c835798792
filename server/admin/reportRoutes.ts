/*
 * Registers the operators' lists of errors and of audit entries, and the changes to an error:
 * resolve, reopen and delete. Both lists narrow a query filter by filter, read rowsToRead rows
 * from newest to oldest and let cursorPage make the page of them. The cursor holds the time and id
 * of a row, so the sort order and the comparison with the cursor must stay the same pair of
 * columns.
 */
import { sql } from 'kysely';
import { auditActions } from '#wire/admin/auditActions';
import type { Queries } from '../database/openDatabase';
import { cursorPage, readNumberedCursor, rowsToRead } from './cursorPages';
import { type Desk, noSuch, rowIn } from './Desk';
import { literally, playerCalled, timeIn } from './listFilters';

/** What went wrong, and what operators did. */
export function reportRoutes(desk: Desk): void {
  errorRoutes(desk);

  desk.read('/audit', 'admin', async ({ db, query }) => {
    const { action, targetType, targetId } = query;
    // Undefined means that no admin was asked for, and null that nobody goes by that name. Null
    // still sets the filter below, so the list is then empty instead of complete.
    const admin = await playerCalled(db, query.admin);
    const [from, to] = [timeIn(query.from), timeIn(query.to)];
    const cursor = readNumberedCursor(query.cursor);
    // A Kysely query is not changed by where but returned anew, so each step has to be assigned.
    // The left joins keep entries without an admin and those whose target is no account; their
    // names are null.
    let entries = db
      .selectFrom('audit')
      .leftJoin('accounts as admins', 'admins.id', 'audit.adminId')
      .leftJoin('accounts as targets', 'targets.id', 'audit.targetId');
    if (admin !== undefined) entries = entries.where('audit.adminId', '=', admin ?? '');
    if (action) entries = entries.where('action', '=', action);
    if (targetType) entries = entries.where('targetType', '=', targetType);
    if (targetId) entries = entries.where('targetId', '=', targetId);
    if (from !== null) entries = entries.where('audit.createdAt', '>=', from);
    if (to !== null) entries = entries.where('audit.createdAt', '<', to);
    // Compares time first and id second: after (5, 40) come (5, 39) and (4, 99), but not (5, 41).
    // By time alone, entries of the same moment would be lost or repeated between pages.
    if (cursor) {
      entries = entries.where((entry) =>
        entry(entry.refTuple('audit.createdAt', 'audit.id'), '<', entry.tuple(cursor.at, cursor.id)),
      );
    }
    const rows = await entries
      .orderBy('audit.createdAt', 'desc')
      .orderBy('audit.id', 'desc')
      .limit(rowsToRead)
      .select([
        'audit.id',
        'audit.createdAt as ts',
        'adminId',
        'admins.username as adminName',
        'action',
        'targetType',
        'targetId',
        'targets.username as targetName',
        'before',
        'after',
        'reason',
      ])
      .execute();
    const page = cursorPage(
      rows,
      ({ ts, id }) => ({ at: ts, id }),
      (row) => ({ ...row, before: parsed(row.before), after: parsed(row.after) }),
    );
    return { ...page, actions: auditActions };
  });
}

function errorRoutes(desk: Desk): void {
  desk.read('/errors', 'admin', async ({ db, query }) => {
    const { source, status, q } = query;
    const cursor = readNumberedCursor(query.cursor);
    let errors = db.selectFrom('errors');
    // An unknown source or status is ignored and narrows nothing.
    if (source === 'client' || source === 'server') errors = errors.where('source', '=', source);
    if (status === 'open') errors = errors.where('resolvedAt', 'is', null);
    if (status === 'resolved') errors = errors.where('resolvedAt', 'is not', null);
    if (q) {
      // The search is lowered like the message, and its own wildcards are escaped, so only the
      // outer percent signs match anything. The doubled backslash below reaches the database as
      // one.
      const pattern = `%${literally(q.toLowerCase())}%`;
      errors = errors.where(sql<boolean>`lower(message) like ${pattern} escape '\\'`);
    }
    if (cursor) {
      errors = errors.where((error) =>
        error(error.refTuple('lastSeen', 'id'), '<', error.tuple(cursor.at, cursor.id)),
      );
    }
    const rows = await errors
      .orderBy('lastSeen', 'desc')
      .orderBy('id', 'desc')
      .limit(rowsToRead)
      .selectAll()
      .execute();
    return cursorPage(
      rows,
      ({ lastSeen, id }) => ({ at: lastSeen, id }),
      ({ lastDetail, ...row }) => ({ ...row, detail: parsed(lastDetail) }),
    );
  });

  // Resolved is nothing but a time in resolvedAt, and open is null there, which is what the status
  // filter reads. Resolving a resolved error replaces the time, and the log keeps the earlier one.
  const mark = (path: 'resolve' | 'reopen') =>
    desk.change('POST', `/errors/:id/${path}`, { need: 'admin' }, async ({ tx, params, now }) => {
      const { id, resolvedAt: before } = await errorOf(tx, params.id);
      const resolvedAt = path === 'resolve' ? now : null;
      await tx.updateTable('errors').set({ resolvedAt }).where('id', '=', id).execute();
      return {
        answer: null,
        log: {
          action: `error.${path}`,
          target: params.id,
          before: { resolvedAt: before },
          after: { resolvedAt },
        },
      };
    });
  mark('resolve');
  mark('reopen');

  desk.change('DELETE', '/errors/:id', { need: 'superadmin' }, async ({ tx, params }) => {
    // Read before the delete, because the log entry needs the message and count, which are gone
    // afterwards. An unknown id throws here, before anything is written.
    const { id, message, count } = await errorOf(tx, params.id);
    await tx.deleteFrom('errors').where('id', '=', id).execute();
    return { answer: null, log: { action: 'error.delete', target: params.id, before: { message, count } } };
  });
}

/**
 * Takes the id as it stands in the path. A report that doesn't exist, or no longer does, is
 * answered with 404.
 */
async function errorOf(tx: Queries, id: string) {
  const error = await tx
    .selectFrom('errors')
    .where('id', '=', rowIn(id, 'error report'))
    .selectAll()
    .executeTakeFirst();
  if (!error) throw noSuch('error report');
  return error;
}

/**
 * The text must be valid JSON: JSON.parse throws otherwise, and a single bad row would fail the
 * whole list.
 */
const parsed = (json: string | null): unknown => (json === null ? null : JSON.parse(json));
