import { once } from 'node:events';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import type { LiveStats } from '#wire/admin/live';
import { type ServerMessage, signallingVersion } from '#wire/signalling';
import { anonymize } from '../accounts/deletion';
import { onBothDatabases, type TestServer } from '../testServer';
import { hireOperators } from './testOperators';

const listen = ({ app }: TestServer): Promise<string> => app.listen({ host: 'localhost', port: 0 });

/** Has said nothing yet. */
async function connect(address: string): Promise<WebSocket> {
  const socket = new WebSocket(`${address.replace('http', 'ws')}/ws`);
  await once(socket, 'open');
  return socket;
}

/** A game that has opened a room for a friend, or joined one. */
async function playerInRoom(address: string, token: string, code?: string) {
  const socket = await connect(address);
  const heard: ServerMessage[] = [];
  socket.on('message', (text) => heard.push(JSON.parse(String(text))));
  socket.send(JSON.stringify({ t: 'hello', v: signallingVersion, token }));
  socket.send(JSON.stringify(code ? { t: 'join', code } : { t: 'create' }));
  while (!heard.some(({ t }) => t === (code ? 'paired' : 'room'))) await once(socket, 'message');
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
    const { socket, heard } = await playerInRoom(await listen(server), token);

    const { live, db: records, presence } = await stats();
    expect(live?.connections).toMatchObject([{ player: { name: 'Pia' }, state: 'waiting' }]);
    expect(records).toMatchObject({ users: 3, activeSessions: 3, onlineMatches: 0 });
    expect(records.sizeBytes).toBeGreaterThan(10_000);
    expect(presence).toMatchObject({ open: 0, peakAt: null });

    const [{ id = '' } = {}] = live?.connections ?? [];
    const [{ code = '' } = {}] = live?.rooms ?? [];
    const reason = 'Pia is rude';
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
    expect(await log.execute()).toEqual([
      { action: 'room.close', targetId: code, before: `{"players":["${pia}"]}`, reason },
      { action: 'room.disconnect', targetId: pia, before: null, reason },
    ]);
    await server.services.database.transaction((tx) => anonymize(tx, pia, server.clock.now));
    expect(new Set((await log.execute()).map((entry) => entry.reason))).toEqual(
      new Set(['the player is rude']),
    );
  });

  test('no operator throws out the opponent, but for the owner, who answers to nobody', async () => {
    const server = await startServer();
    const { superadmin } = await hireOperators(server);
    const pia = await server.signUp('Pia');
    const thank = () =>
      superadmin.call('POST', `/players/${pia.id}/wallet/adjust`, { opId: 'thanks', delta: 10 });
    await thank();
    const address = await listen(server);
    await playerInRoom(address, superadmin.token);
    const live = async (): Promise<LiveStats['live']> => (await superadmin.call('GET', '/stats')).body.live;
    const [{ code = '' } = {}] = (await live())?.rooms ?? [];
    await playerInRoom(address, pia.token, code);
    const id = (await live())?.connections.find(({ player }) => player?.id === pia.id)?.id;

    const ways = [
      [`/players/${pia.id}/sessions/revoke`, {}],
      [`/players/${pia.id}/bans`, { kind: 'online' }],
      ['/live/disconnect', { id }],
      ['/live/close-room', { code }],
    ] as const;
    for (const [path, body] of ways) {
      expect((await superadmin.call('POST', path, body)).body.error).toBe('own-match');
    }
    await connect(address); // as Pia does when she comes back
    const unknown = (await live())?.connections.find(({ state }) => state === 'connecting')?.id;
    expect((await superadmin.call('POST', '/live/disconnect', { id: unknown })).body.error).toBe('not-found');
    expect((await thank()).status).toBe(200); // was done before, and its answer got lost
    const { db } = server.services.database;
    await db.updateTable('accounts').set({ isOwner: 1 }).where('id', '=', superadmin.id).execute();
    expect((await superadmin.call('POST', ...ways[0])).status).toBe(200);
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
