import { expect, test } from 'vitest';
import { onBothDatabases } from '../testServer';
import { dayMs } from '../utcDay';

onBothDatabases((startServer) => {
  test('usage events are kept with the player who sent them', async () => {
    const server = await startServer();
    const anna = await server.signUp('Anna');
    const events = [{ name: 'visit', props: { utm: 'a\0b', join: true } }, { name: 'store_opened' }];
    const { status } = await server.call('POST', '/api/events', { sid: 'page', events }, anna.token);
    expect(status).toBe(204);
    expect(
      (await server.call('POST', '/api/events', { sid: 'page', events: Array(21).fill({ name: 'x' }) }))
        .status,
    ).toBe(400);

    await server.services.reports.write();
    const kept = await server.services.database.db.selectFrom('events').selectAll().orderBy('id').execute();
    expect(kept).toMatchObject([
      { sid: 'page', accountId: anna.id, name: 'visit', createdAt: server.clock.now },
      { name: 'store_opened', props: '{}' },
    ]);
    expect(JSON.parse(kept[0].props)).toEqual(events[0].props);
  });

  test('one error from many pages is one row with a count', async () => {
    const server = await startServer();
    const report = { message: 'x is not a function', url: '/', release: '1.0.0', sid: 'page' };
    for (const release of ['1.0.0', '1.0.1'])
      await server.call('POST', '/api/errors', { ...report, release });
    await server.services.reports.write();
    await server.call('POST', '/api/errors', { ...report, stack: 'at y' });
    await server.services.reports.write();
    const kept = await server.services.database.db.selectFrom('errors').selectAll().execute();
    expect(kept).toMatchObject([
      { message: report.message, count: 3, lastRelease: '1.0.0', source: 'client' },
    ]);
  });

  test('nobody fills the disk with made-up reports', async () => {
    const server = await startServer();
    const { db } = server.services.database;
    const tell = async (props: object, count = 20) => {
      const events = Array(count).fill({ name: 'x', props });
      return (await server.call('POST', '/api/events', { sid: 'page', events })).status;
    };
    expect(await tell({ text: 'x'.repeat(600) }, 1)).toBe(400);
    expect(await tell({ text: 'x'.repeat(480) }, 20)).toBe(204);

    const texts = Array.from({ length: 2100 }, (_, index) => `made up ${index}`);
    const report = { url: '/', release: '1.0.0', sid: 'page' };
    await Promise.all(texts.map((message) => server.call('POST', '/api/errors', { ...report, message })));
    await server.services.reports.write();
    const { rows, reports } = await db
      .selectFrom('errors')
      .select((row) => [row.fn.countAll<number>().as('rows'), row.fn.sum<number>('count').as('reports')])
      .executeTakeFirstOrThrow();
    expect([rows, reports]).toEqual([2001, 2100]);

    const statuses = [];
    for (let request = 0; request < 900; request += 1) statuses.push(await tell({}));
    expect(statuses.filter((status) => status === 204)).toHaveLength((20_000 - 2100 - 20) / 20);
    expect(statuses.at(-1)).toBe(429);
    server.clock.now += dayMs;
    expect(await tell({})).toBe(204);
  });

  test('open pages are counted until they leave or fall silent', async () => {
    const server = await startServer();
    const ping = (body: object) =>
      server.app.inject({
        method: 'POST',
        url: '/api/presence',
        headers: { 'content-type': 'text/plain;charset=UTF-8' },
        payload: JSON.stringify(body),
      });
    await ping({ sid: 'menu', state: 'menu', signedIn: false });
    await ping({ sid: 'match', state: 'match', signedIn: true });
    expect((await ping({ sid: 'left', state: 'menu', signedIn: false })).statusCode).toBe(204);
    await ping({ sid: 'left', gone: true });
    const { presence } = server.services;
    const peak = { peakToday: 3, peakAt: server.clock.now };
    expect(presence.count()).toEqual({ open: 2, inMatch: 1, inMenus: 1, signedIn: 1, ...peak });
    server.clock.now += 90_000;
    expect(presence.count()).toEqual({ open: 1, inMatch: 1, inMenus: 0, signedIn: 1, ...peak });
    server.clock.now += dayMs;
    expect(presence.count()).toMatchObject({ open: 0, peakToday: 0, peakAt: null });
  });
});
