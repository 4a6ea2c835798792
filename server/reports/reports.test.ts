import { expect, test } from 'vitest';
import { onBothDatabases } from '../testServer';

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
    expect(presence.count()).toEqual({ open: 2, inMatch: 1, inMenus: 1, signedIn: 1 });
    server.clock.now += 90_000;
    expect(presence.count()).toEqual({ open: 1, inMatch: 1, inMenus: 0, signedIn: 1 });
  });
});
