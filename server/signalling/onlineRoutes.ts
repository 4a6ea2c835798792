import type { IncomingMessage } from 'node:http';
import proxyAddr from '@fastify/proxy-addr';
import type { FastifyInstance } from 'fastify';
import { householdOf } from '../HouseholdLimiter';
import { mostSockets } from '../limits';
import type { Services } from '../services';
import { iceServersFor } from './iceServers';
import { keptRooms } from './keptRooms';
import type { Lobby } from './Lobby';
import { identifyPlayer, isSignedIn } from './onlineAccounts';
import type { Accounts } from './onlineServices';
import { openSignalling } from './openSignalling';

/** Online play on the path /ws. `recordMatch` writes what a match brings its players. Gives the operators' way in. */
export function onlineRoutes(
  app: FastifyInstance,
  services: Services,
  recordMatch: Accounts['recordMatch'],
): Lobby {
  const { disk, settings, tellFault, world, gameSettings, log, reports } = services;
  const signalling = openSignalling({
    server: app.server,
    world,
    disk,
    mostSockets,
    accounts: {
      identify: (token) => identifyPlayer(services, token),
      isSignedIn: (sessionId) => isSignedIn(services, sessionId),
      recordMatch,
    },
    config: () => gameSettings.current,
    store: keptRooms(services),
    iceServers: () => iceServersFor(settings, world),
    addressOf: (request: IncomingMessage) => householdOf(proxyAddr(request, settings.trustProxy)),
    tellSearch(name, kind, address) {
      if (!disk.take(address, 'event', 0.5)) return;
      const event = { sid: 'server', accountId: null, name, props: JSON.stringify({ kind }) };
      reports.addEvents([{ ...event, createdAt: world.now() }]);
    },
    report: (error) => tellFault(error, 'online play'),
    log,
  });
  app.addHook('preClose', () => signalling.close());
  return signalling.lobby;
}
