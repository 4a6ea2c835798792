import type { IncomingMessage } from 'node:http';
import proxyAddr from '@fastify/proxy-addr';
import type { FastifyInstance } from 'fastify';
import type { Services } from '../services';
import { iceServersFor } from './iceServers';
import { keptRooms } from './keptRooms';
import { identifyPlayer } from './onlineAccounts';
import type { Accounts } from './onlineServices';
import { openSignalling } from './openSignalling';

/** Online play on the path /ws. `recordMatch` writes what a match brings its players. */
export async function onlineRoutes(
  app: FastifyInstance,
  services: Services,
  recordMatch: Accounts['recordMatch'],
): Promise<void> {
  const { settings, world, gameSettings } = services;
  const proxies = settings.trustProxy?.split(',').map((proxy) => proxy.trim());
  const signalling = await openSignalling({
    server: app.server,
    world,
    accounts: { identify: (token) => identifyPlayer(services, token), recordMatch },
    config: () => gameSettings.current,
    store: keptRooms(services),
    iceServers: () => iceServersFor(settings, world),
    addressOf: (request: IncomingMessage) => proxyAddr(request, proxies ?? []),
    report: (error) => app.log.error(error),
  });
  app.addHook('preClose', () => signalling.close());
}
