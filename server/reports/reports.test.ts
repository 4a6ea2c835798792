import { expect, test } from 'vitest';
import { sweep, sweepInTime } from '../sweep';
import { onBothDatabases } from '../testServer';
import { dayMs } from '../utcDay';
import { readDays } from './dayFigures';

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

  test('an event that does not fit is left out, and those that came with it count', async () => {
    const server = await startServer();
    const events = [
      { name: 'match_finished', props: { text: 'x'.repeat(640) } }, // as much as the game ever tells
      { name: 'match_finished', props: { text: 'x'.repeat(5000) } },
      { name: 7 },
      null,
      { name: 'visit' },
    ];
    expect((await server.call('POST', '/api/events', { sid: 'page', events })).status).toBe(204);
    await server.services.reports.write();
    const kept = await server.services.database.db
      .selectFrom('events')
      .select('name')
      .orderBy('id')
      .execute();
    expect(kept.map(({ name }) => name)).toEqual(['match_finished', 'visit']);
  });

  test('nobody fills the disk with made-up events', async () => {
    const server = await startServer({ trustProxy: ['127.0.0.1'] });
    const { database, reports } = server.services;
    const tell = async (address: string) => {
      const events = Array(20).fill({ name: 'x', props: { text: 'x'.repeat(780) } });
      const headers = { 'x-forwarded-for': address };
      await server.app.inject({
        method: 'POST',
        url: '/api/events',
        headers,
        payload: { sid: 'page', events },
      });
    };
    for (let request = 0; request < 1600; request += 1) {
      await tell('10.0.0.1');
      if (request % 100 === 99) await reports.write();
    }
    const kept = database.db.selectFrom('events').select((row) => row.fn.countAll<number>().as('rows'));
    const { rows } = await kept.executeTakeFirstOrThrow();
    expect(rows).toBeGreaterThan(25_000);
    expect(rows).toBeLessThan(27_000);
    await tell('10.0.0.2');
    await reports.write();
    expect(await kept.executeTakeFirstOrThrow()).toEqual({ rows: rows + 20 });

    // With countless addresses somebody could still go on.
    const event = { sid: 'page', accountId: null, name: 'x', props: '{}', createdAt: server.clock.now };
    for (let batch = 0; batch < 110; batch += 1) reports.addEvents(Array(10_000).fill(event));
    expect(server.log).toEqual([expect.stringMatching(/^Pages told of 1000000 events in a day/)]);
  });

  test('made-up errors hide no real one', async () => {
    const server = await startServer({ trustProxy: ['127.0.0.1'] });
    const { database, reports } = server.services;
    const meet = async (message: string, address: string) => {
      const payload = { message, url: '/', release: '1.0.0', sid: 'page' };
      const headers = { 'x-forwarded-for': address };
      await server.app.inject({ method: 'POST', url: '/api/errors', headers, payload });
      server.clock.now += 1;
    };
    const countOf = async (message: string) => {
      const rows = database.db.selectFrom('errors').where('message', '=', message).select('count');
      return (await rows.executeTakeFirst())?.count ?? 0;
    };
    await meet('met again and again', '10.0.0.1');
    await meet('met again and again', '10.0.0.2');
    await meet('met once', '10.0.0.1');
    for (let index = 0; index < 2200; index += 1) await meet(`made up ${index}`, '10.0.0.3');
    await reports.write();
    await meet('real', '10.0.0.1');
    await reports.write();
    expect([await countOf('real'), await countOf('Other errors')]).toEqual([1, 2150]);

    for (let index = 0; index < 2200; index += 1) {
      await meet(`by many ${index}`, `10.1.0.${index % 50}`);
      if (index % 100 === 99) await reports.write();
    }
    await meet('real again', '10.0.0.1');
    await reports.write();
    const { rows } = await database.db
      .selectFrom('errors')
      .select((row) => row.fn.countAll<number>().as('rows'))
      .executeTakeFirstOrThrow();
    expect(rows).toBe(2001);
    const kept = ['met again and again', 'met once', 'by many 0', 'by many 2199', 'real again'];
    expect(await Promise.all(kept.map(countOf))).toEqual([2, 0, 0, 1, 1]);

    server.clock.now += 29 * dayMs;
    await meet('met again and again', '10.0.0.1');
    await reports.write();
    server.clock.now += dayMs;
    await sweep(server.services);
    expect(await Promise.all(kept.map(countOf))).toEqual([3, 0, 0, 0, 0]);
  });

  test('a clock that jumps ahead erases nobody, and once it is put right so are the days that it counted', async () => {
    const server = await startServer();
    const { clock, services } = server;
    const { db } = services.database;
    const { id, token } = await server.signUp('Anna');
    const live = async (days: number) => {
      for (let day = 0; day < days; day += 1) {
        await server.call('POST', '/api/events', { sid: `page ${clock.now}`, events: [{ name: 'visit' }] });
        await services.reports.write();
        clock.now += dayMs;
        await sweepInTime(services);
      }
    };
    const isErased = async () => {
      const account = db.selectFrom('accounts').where('id', '=', id).select('anonymizedAt');
      return (await account.executeTakeFirstOrThrow()).anonymizedAt !== null;
    };
    await live(5);
    await server.call('DELETE', '/api/me', { password: 'correct horse' }, token);
    await server.signUp('Bea');
    const { now } = clock;
    clock.now += 365 * dayMs;
    await sweepInTime(services);
    clock.now += 2 * dayMs;
    await sweepInTime(services);
    expect(await isErased()).toBe(false);
    expect(await db.selectFrom('sessions').select('id').execute()).toHaveLength(1);

    clock.now = now;
    await live(2);
    const days = await readDays(db, 0, clock.now);
    expect(days.map(({ figures }) => figures.visits)).toEqual(Array(7).fill(1));

    // Some are ahead at each start, for a minute.
    clock.now += 370 * dayMs;
    await server.app.listen({ host: '127.0.0.1', port: 0 });
    await services.errands.settle();
    expect(await isErased()).toBe(false);
    clock.now -= 370 * dayMs;

    // A server may run on one evening a month.
    clock.now += 31 * dayMs;
    await sweepInTime(services);
    expect(await isErased()).toBe(false);
    clock.now += 31 * dayMs;
    await sweepInTime(services);
    expect(await isErased()).toBe(true);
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

    // One household can't make up all of them.
    for (let page = 0; page < 2100; page += 1) {
      await ping({ sid: `made up ${page}`, state: 'match', signedIn: true });
    }
    expect(presence.count().open).toBe(2000);
  });
});
