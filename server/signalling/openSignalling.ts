/** Online play on the path /ws of the game's HTTP server. */

import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import type { GameConfig } from '#wire/gameSettings';
import type { IceServer } from '#wire/signalling';
import type { World } from '../World';
import { Connection } from './Connection';
import { Lobby } from './Lobby';
import type { Accounts, RoomStore } from './onlineServices';
import { RoomArchive } from './RoomArchive';

interface SignallingOptions {
  server: Server;
  world: World;
  accounts: Accounts;
  config: () => Readonly<GameConfig>; // as it is now
  store: RoomStore;
  iceServers: () => IceServer[]; // for a player who comes now
  addressOf: (request: IncomingMessage) => string; // of the player, for limits
  report: (error: unknown) => void;
}

const longestMessage = 32 * 1024; // bytes
const pingGapMs = 15_000;
const closeWithinMs = 500;
const restarting = 1012; // the close code that says so

/** Reads the kept rooms back, then answers. Close it before the server and before the database. */
export async function openSignalling(options: SignallingOptions): Promise<{ close(): Promise<void> }> {
  const { server, store, report } = options;
  const archive = new RoomArchive(store, report);
  const lobby = new Lobby({ ...options, keep: (code, room) => archive.keep(code, room) });
  lobby.recover(await store.readAll());

  const sockets = new WebSocketServer({ noServer: true, path: '/ws', maxPayload: longestMessage });
  const connections = new Set<Connection>();
  const serve = (socket: WebSocket, request: IncomingMessage) => {
    const connection = new Connection(socket, options.addressOf(request), lobby, report);
    connections.add(connection);
    socket.once('close', () => connections.delete(connection));
  };
  const upgrade = (request: IncomingMessage, socket: Duplex, head: Buffer) =>
    sockets.handleUpgrade(request, socket, head, serve);
  server.on('upgrade', upgrade);
  const pings = setInterval(() => {
    for (const connection of connections) connection.ping();
  }, pingGapMs);

  return {
    async close() {
      server.off('upgrade', upgrade);
      clearInterval(pings);
      lobby.dispose();
      for (const socket of sockets.clients) socket.close(restarting);
      const impatience = setTimeout(() => {
        for (const socket of sockets.clients) socket.terminate();
      }, closeWithinMs);
      await new Promise((closed) => sockets.close(closed));
      clearTimeout(impatience);
      await archive.finish();
    },
  };
}
