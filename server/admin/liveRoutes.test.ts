import { once } from 'node:events';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import type { LiveStats } from '#wire/admin/live';
import { type ServerMessage, signallingVersion } from '#wire/signalling';
import { onBothDatabases, type TestServer } from '../testServer';

/** A game that has opened a room for a friend. */
async function waitingPlayer(server: TestServer, token: string) {
  const address = await server.app.listen({ host: 'localhost', port: 0 });
  const socket = new WebSocket(`${address.replace('http', 'ws')}/ws`);
  const heard: ServerMessage[] = [];
  socket.on('message', (text) => heard.push(JSON.parse(String(text))));
  await once(socket, 'open');
  socket.send(JSON.stringify({ t: 'hello', v: signallingVersion, token }));
  socket.send(JSON.stringify({ t: 'create' }));
  while (!heard.some(({ t }) => t === 'room')) await once(socket, 'message');
  return { socket, heard };
}

async function staffed(server: TestServer) {
  const { db } = server.services.database;
  const sign = async (name: string, role: 'admin' | 'superadmin') => {
    const { id, token } = await server.signUp(name);
    await db.updateTable('accounts').set({ role }).where('id', '=', id).execute();
    return token;
  };
  const tokens = { admin: await sign('Adam', 'admin'), superadmin: await sign('Samir', 'superadmin') };
  const stats = async (): Promise<LiveStats> =>
    (await server.call('GET', '/api/admin/stats', undefined, tokens.admin)).body;
  const act = async (path: string, body: object, by: keyof typeof tokens = 'superadmin') =>
    (await server.call('POST', `/api/admin/live/${path}`, body, tokens[by])).status;
  return { db, stats, act };
}

onBothDatabases((startServer) => {
  test('operators see who is online, and superadmins close rooms and connections', async () => {
    const server = await startServer();
    const { db, stats, act } = await staffed(server);
    const { id: pia, token } = await server.signUp('Pia');
    const { socket, heard } = await waitingPlayer(server, token);

    const { live, db: records, presence } = await stats();
    expect(live?.connections).toMatchObject([{ player: { name: 'Pia' }, state: 'waiting' }]);
    expect(records).toMatchObject({ users: 3, activeSessions: 3, onlineMatches: 0 });
    expect(records.sizeBytes).toBeGreaterThan(10_000);
    expect(presence).toMatchObject({ open: 0, peakAt: null });

    const [{ id = '' } = {}] = live?.connections ?? [];
    const [{ code = '' } = {}] = live?.rooms ?? [];
    const reason = 'Rude name';
    expect(await act('close-room', { code, reason }, 'admin')).toBe(403);
    expect(await act('close-room', { code })).toBe(400);
    expect(await act('close-room', { code, reason })).toBe(204);
    expect(await act('close-room', { code, reason })).toBe(404);
    while (!heard.some(({ t }) => t === 'room-closed')) await once(socket, 'message');

    const closed = once(socket, 'close');
    expect(await act('disconnect', { id, reason })).toBe(204);
    await closed;
    expect(await act('disconnect', { id, reason })).toBe(404);
    const log = db.selectFrom('audit').select(['action', 'targetId', 'before', 'reason']);
    const before = { close: `{"players":["${pia}"]}`, disconnect: `{"player":"${pia}","room":null}` };
    expect(await log.execute()).toEqual([
      { action: 'room.close', targetId: code, before: before.close, reason },
      { action: 'room.disconnect', targetId: id, before: before.disconnect, reason },
    ]);
  });

  test('maintenance that has run out is told as over', async () => {
    const server = await startServer();
    const { stats } = await staffed(server);
    const { now } = server.clock;
    const active = async () => (await stats()).config.live?.maintenance.active;
    await server.changeSettings({ maintenance: { on: true, endsAt: now + 1000 } });
    expect(await active()).toBe(true);
    server.clock.now += 1000;
    expect(await active()).toBe(false);
  });
});
