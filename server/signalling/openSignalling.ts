/** Online play on the path /ws of the game's HTTP server. */

import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import type { GameConfig } from '#wire/gameSettings';
import { type IceServer, parseClientMessage, type ServerMessage } from '#wire/signalling';
import { newId } from '../accounts/secrets';
import type { DiskShares } from '../DiskShares';
import { neighbourhoodOf, neighbourhoodShare } from '../HouseholdLimiter';
import { Limiter } from '../Limiter';
import type { World } from '../World';
import { Connection, socketLimits } from './Connection';
import { Lobby } from './Lobby';
import type { Accounts, RoomStore, TellSearch } from './onlineServices';
import { RoomArchive } from './RoomArchive';

interface SignallingOptions {
  server: Server;
  world: World;
  disk: DiskShares;
  mostSockets: number; // of a household, open at once
  accounts: Accounts;
  config: () => Readonly<GameConfig>; // as it is now
  store: RoomStore;
  iceServers: () => IceServer[]; // for a player who comes now
  addressOf: (request: IncomingMessage) => string; // of the player's household, for limits
  tellSearch: TellSearch;
  report: (error: unknown) => void;
  log: (line: string) => void;
}

const longestMessage = 32 * 1024; // bytes
const longestUserAgent = 300;
const pingGapMs = 15_000;
const closeWithinMs = 500;
const restarting = 1012; // the close code that says so

const heardOutMs = 1000;
const refusal: ServerMessage = {
  t: 'error',
  code: 'rate-limited',
  message: 'Too many players on your network are online. Try again later.',
};
// Names no address: players are promised that theirs is written down nowhere.
const fullLine =
  'One household has as many connections to online play as it gets. If all players come through a proxy, check TRUST_PROXY.';

/** A newcomer learns why. Whoever was in a match already comes again by itself until there is room. */
function turnAway(socket: WebSocket): void {
  const end = setTimeout(() => socket.terminate(), heardOutMs);
  socket.once('close', () => clearTimeout(end));
  socket.on('error', () => {}); // it closes by itself
  socket.once('message', (data) => {
    const isNew = parseClientMessage(String(data))?.t === 'hello';
    if (isNew) socket.send(JSON.stringify(refusal));
    socket.close();
  });
}

/**
 * Answers, once the kept rooms are read back. That waits for the first socket: of several web processes only one has
 * any, and the others would find nobody in those rooms and close them. Close it before the server and the database.
 */
export function openSignalling(options: SignallingOptions): { lobby: Lobby; close(): Promise<void> } {
  const { server, store, report, world } = options;
  const archive = new RoomArchive(store, report);
  const lobby = new Lobby({ ...options, keep: (code, room) => archive.keep(code, room) });
  let recovered: Promise<void> | null = null;
  const recover = async () => {
    for (const room of await store.readAll()) {
      try {
        lobby.recover(room);
      } catch (error) {
        report(error); // the others can still play on
      }
    }
  };
  const recoverOnce = () => {
    recovered ??= recover().catch((error) => {
      recovered = null; // the page comes again, and with it the next try
      throw error;
    });
    return recovered;
  };

  const sockets = new WebSocketServer({ noServer: true, path: '/ws', maxPayload: longestMessage });
  const connections = new Set<Connection>(); // the oldest first
  const mayTell = new Limiter(1, 60_000, world);
  const limits = socketLimits(world);
  /** In a full household the oldest socket that nobody plays or waits on makes way, a guest's first. Its page comes again. */
  const hasRoom = (household: string): boolean => {
    const neighbourhood = neighbourhoodOf(household);
    const near = [...connections].filter((connection) => connection.neighbourhood === neighbourhood);
    const ofHousehold = near.filter((connection) => connection.household === household);
    const isFull = ofHousehold.length >= options.mostSockets;
    if (!isFull && near.length < options.mostSockets * neighbourhoodShare) return true;
    if (mayTell.take('')) options.log(fullLine);
    const idle = (isFull ? ofHousehold : near).filter((connection) => !connection.isBusy);
    const leaver = idle.find((connection) => !connection.isSignedIn) ?? idle.at(0);
    leaver?.end();
    return leaver !== undefined && connections.delete(leaver);
  };
  const serve = (socket: WebSocket, request: IncomingMessage) => {
    const address = options.addressOf(request);
    if (!hasRoom(address)) {
      turnAway(socket);
      return;
    }
    const caller = {
      id: newId(world),
      address,
      userAgent: request.headers['user-agent']?.slice(0, longestUserAgent) ?? '',
      since: world.now(),
    };
    const connection = new Connection(socket, caller, lobby, limits, report);
    connections.add(connection);
    socket.once('close', () => connections.delete(connection));
  };
  const upgrade = async (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    socket.on('error', () => {}); // hung up before the answer
    try {
      if (sockets.shouldHandle(request)) await recoverOnce();
      sockets.handleUpgrade(request, socket, head, serve);
    } catch (error) {
      report(error);
      socket.destroy();
    }
  };
  server.on('upgrade', upgrade);
  const pings = setInterval(() => {
    for (const connection of connections) connection.ping();
  }, pingGapMs);

  return {
    lobby,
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
