/*
 * Feeds the parsers of reports and system status with incomplete, mistyped and differently named
 * answers, and checks the defaults that fill the gaps. Nothing is mocked: plain objects go in, and
 * the parsed results are compared.
 */
import { expect, test } from 'vitest';
import { parseErrorReport, parsePage, parseSystemStatus } from './reports';

test('an error report of any server reads the same', () => {
  const report = {
    id: 1,
    message: 'x is not a function',
    source: 'client',
    count: 1,
    firstSeen: 5,
    lastSeen: 6,
    lastDetail: 'at hit',
    lastRelease: '1.0.0',
    resolvedAt: null,
  };
  const { id, message } = report;
  const snake = {
    first_seen: 5,
    last_seen: 6,
    last_detail: 'at hit',
    last_release: '1.0.0',
    resolved_at: null,
  };
  // All four must give the same report: camel case, snake case without a count (read as 1), an
  // unknown source with an empty url, and a stack that beats an older `lastDetail`.
  const forms = [
    report,
    { id, message, ...snake },
    { id, message, ...snake, source: 'page', detail: { url: '' } },
    { ...report, lastDetail: 'older', detail: { url: 7, stack: 'at hit' } },
  ];
  for (const form of forms) expect(parseErrorReport(form)).toEqual(report);
  const detail = { url: '/', stack: 'at hit' };
  expect(parseErrorReport({ ...report, detail })?.lastDetail).toBe('at /\nat hit');
});

test('what can’t be shown is dropped, never the page', () => {
  // Only the last entry has both a numeric id and a text message.
  const items = [{ id: '1', message: 'x' }, { id: 2 }, null, { id: 3, message: 'y' }];
  const page = parsePage({ items, nextCursor: 42 }, parseErrorReport);
  expect(page.items.map(({ id }) => id)).toEqual([3]);
  expect(page.nextCursor).toBe('42');
  expect(parsePage('no page', parseErrorReport)).toMatchObject({ items: [], nextCursor: null });

  const status = parseSystemStatus([]);
  expect(status.db).toEqual({ tables: [], sizeBytes: null, walBytes: null, userVersion: null });
  expect(status.mail.today).toEqual({ sent: 0, failed: 0, dropped: 0, queued: 0 });
  // Bytes without a file name don't make a backup.
  expect(parseSystemStatus({ backups: { latest: { bytes: 5 } } }).backups.latest).toBe(null);
});
