import type { FastifyInstance } from 'fastify';
import type { Services } from '../services';
import type { Lobby } from '../signalling/Lobby';
import { Desk } from './Desk';
import { settingsRoutes } from './settingsRoutes';

/** What only operators may ask for. Each file brings the routes of one part of the console. */
export function adminRoutes(app: FastifyInstance, services: Services, lobby: Lobby): void {
  const desk = new Desk(app, services);
  settingsRoutes(desk, services);
}
