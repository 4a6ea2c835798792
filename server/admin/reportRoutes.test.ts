/*
 * Checks the error list and the audit log through the operators' requests. The first test feeds
 * errors in through services.reports and takes them from open to resolved, open again and deleted.
 * The second writes audit rows straight into the database, so that their times, authors and
 * actions are known and the counts can be worked out.
 */
import { expect, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { hireOperators } from './testOperators';

type Item = Record<string, unknown>;

onBothDatabases((startServer) => {
  test('errors are found, settled, and open again when they come back', async () => {
    const server = await startServer();
    const { admin, superadmin } = await hireOperators(server);
    const { clock, services } = server;
    // Each error comes a second after the last, which settles the order of the list. write is
    // awaited so that the next request finds the error stored.
    const tell = async (message: string, source: 'client' | 'server') => {
      clock.now += 1000;
      const detail = JSON.stringify({ url: '/', stack: 'at hit' });
      services.reports.addError({ source, message, detail, release: '1.0.0', at: clock.now });
      await services.reports.write();
    };
    await tell('100% of X is lost', 'client');
    await tell('1000 of x are lost', 'server');
    const messages = async (query: string) =>
      (await admin.call('GET', `/errors?${query}`)).body.items.map(({ message }: Item) => message);
    expect(await messages('')).toEqual(['1000 of x are lost', '100% of X is lost']);
    // %25 arrives as a percent sign. Taken as a wildcard, 100% of would also match 1000 of; taken
    // literally it finds one message, whatever the case of its letters.
    expect(await messages('q=100%25 OF')).toEqual(['100% of X is lost']);
    expect(await messages('source=server')).toEqual(['1000 of x are lost']);

    // The detail went in as JSON text and comes out as an object.
    const { id, detail } = (await admin.call('GET', '/errors?source=client')).body.items[0];
    expect(detail).toEqual({ url: '/', stack: 'at hit' });
    expect((await admin.call('POST', `/errors/${id}/resolve`)).status).toBe(204);
    expect(await messages('status=open')).toEqual(['1000 of x are lost']);
    await tell('100% of X is lost', 'client');
    expect(await messages('status=open')).toHaveLength(2);
    // Admins may resolve and reopen, but deleting takes a superadmin.
    expect((await admin.call('DELETE', `/errors/${id}`)).status).toBe(403);
    expect((await superadmin.call('DELETE', `/errors/${id}`)).status).toBe(204);
    expect((await superadmin.call('POST', `/errors/${id}/reopen`)).status).toBe(404);
  });

  test('the audit log is read page by page, by who did what to whom and when', async () => {
    const server = await startServer();
    const { admin } = await hireOperators(server);
    const { db } = server.services.database;
    const { id: pia } = await server.signUp('Pia');
    const start = server.clock.now;
    // Even rows have an admin, every third is a ban, and each run of 40 rows shares one time. So
    // both page ends and filters meet entries of the same moment.
    const rows = Array.from({ length: 120 }, (_, index) => ({
      adminId: index % 2 === 0 ? admin.id : null,
      action: index % 3 === 0 ? 'ban.create' : 'user.note',
      targetType: index % 3 === 0 ? 'ban' : 'user',
      targetId: pia,
      before: null,
      after: '{"days":3}',
      reason: null,
      createdAt: start + Math.floor(index / 40), // many at the same time
    }));
    await db.insertInto('audit').values(rows).execute();

    const seen: unknown[] = [];
    let cursor: string | null = null;
    do {
      const { body } = await admin.call('GET', cursor ? `/audit?cursor=${cursor}` : '/audit');
      seen.push(...body.items.map(({ id }: Item) => id));
      cursor = body.nextCursor;
    } while (cursor);
    // Time grows with the index, so newest first means ids from 120 down to 1, with none missing
    // or doubled.
    expect(seen).toEqual(Array.from({ length: 120 }, (_, index) => 120 - index));

    const count = async (query: string) => (await admin.call('GET', `/audit?${query}`)).body.items.length;
    // Even and divisible by three means every sixth row: 120 / 6 = 20. The admin may be given by
    // name in any case, or by id as below.
    expect(await count('admin=ADAM&action=ban.create')).toBe(20);
    expect(await count(`admin=${admin.id}&targetType=ban&targetId=${pia}`)).toBe(20);
    // from is included and to is not, so just the last 40 rows fit.
    expect(await count(`from=${start + 2}&to=${start + 3}`)).toBe(40);
    const { body } = await admin.call('GET', '/audit');
    // The newest row has index 119, which is odd and so has no admin.
    expect(body.items[0]).toMatchObject({ adminName: null, targetName: 'Pia', after: { days: 3 } });
    // No row here has this action: the list names the possible ones, not those found.
    expect(body.actions).toContain('ban.lift');
    // A name that nobody has must give an empty list, not an unfiltered one.
    expect(await count('admin=nobody')).toBe(0);
    // Whether such a cursor is refused or ignored is left open; it just must not end in a server
    // error.
    for (const cursor of ['x', '1_x', '1_999999999999999']) {
      expect((await admin.call('GET', `/audit?cursor=${cursor}`)).status).toBeLessThan(500);
    }
    for (const query of ['action=%00', 'targetId=a&targetId=b', 'from=x&to=-1']) {
      expect((await admin.call('GET', `/audit?${query}`)).status).toBe(200);
    }
    expect((await admin.call('GET', '/players/%00')).status).toBeLessThan(500);
  });
});
