import type { FastifyInstance } from 'fastify';
import type { Services } from '../services';
import type { Lobby } from '../signalling/Lobby';
import { accessRoutes } from './accessRoutes';
import { Desk } from './Desk';
import { economyRoutes } from './economyRoutes';
import { figureRoutes } from './figureRoutes';
import { flagRoutes } from './flagRoutes';
import { liveRoutes } from './liveRoutes';
import { lookRoutes } from './lookRoutes';
import { matchRoutes } from './matchRoutes';
import { messageRoutes } from './messageRoutes';
import { moderationRoutes } from './moderationRoutes';
import { playerRoutes } from './playerRoutes';
import { progressRoutes } from './progressRoutes';
import { reportRoutes } from './reportRoutes';
import { settingsRoutes } from './settingsRoutes';
import { systemRoutes } from './systemRoutes';
import { teamRoutes } from './teamRoutes';

/** What only operators may ask for. Each file brings the routes of one part of the console. */
export function adminRoutes(app: FastifyInstance, services: Services, lobby: Lobby): void {
  const desk = new Desk(app, services, lobby);
  settingsRoutes(desk, services);
  flagRoutes(desk, services);
  playerRoutes(desk, services);
  accessRoutes(desk, services, lobby);
  moderationRoutes(desk, services, lobby);
  lookRoutes(desk);
  messageRoutes(desk, services);
  progressRoutes(desk, services);
  matchRoutes(desk);
  economyRoutes(desk, services);
  teamRoutes(desk);
  figureRoutes(desk);
  reportRoutes(desk);
  systemRoutes(desk, services);
  liveRoutes(desk, services, lobby);
}
