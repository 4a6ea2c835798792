import Fastify, { type FastifyInstance } from 'fastify';
import { accountRoutes } from './accounts/accountRoutes';
import { emailRoutes } from './accounts/emailRoutes';
import { googleRoutes } from './accounts/googleRoutes';
import { sendLeftMails } from './accounts/mailLinks';
import { signInRoutes } from './accounts/signInRoutes';
import { adminRoutes } from './admin/adminRoutes';
import { configRoutes } from './config/configRoutes';
import { flagRoutes } from './flags/flagRoutes';
import { answerMissing, errorAnswer } from './http/answerErrors';
import { endInOrder } from './http/endInOrder';
import { guardRequests } from './http/guardRequests';
import { tellIgnoredProxy } from './http/tellIgnoredProxy';
import { messageRoutes } from './messages/messageRoutes';
import { playRoutes } from './play/playRoutes';
import { recordMatch } from './play/recordMatch';
import { reportRoutes } from './reports/reportRoutes';
import { closeServices, type Services } from './services';
import { onlineRoutes } from './signalling/onlineRoutes';
import { serveSite } from './site';
import { catalogueRoutes } from './store/catalogueRoutes';
import { lookRoutes } from './store/lookRoutes';
import { storeRoutes } from './store/storeRoutes';
import { sweepInTime } from './sweep';

/** Each folder brings its routes. `siteFolder` holds the built site, if there is one. */
export async function createServer(services: Services, siteFolder: string | null): Promise<FastifyInstance> {
  const { settings } = services;
  const answerError = errorAnswer(services);
  const app = Fastify({
    bodyLimit: 64 * 1024,
    requestTimeout: 30_000,
    forceCloseConnections: 'idle',
    trustProxy: settings.trustProxy,
    frameworkErrors: answerError,
  });
  app.setErrorHandler(answerError);
  answerMissing(app);
  endInOrder(app);
  tellIgnoredProxy(app, services);
  await guardRequests(app, services);
  tidyUp(app, services);
  app.addHook('onClose', () => closeServices(services));

  configRoutes(app, services);
  flagRoutes(app, services);
  signInRoutes(app, services);
  googleRoutes(app, services);
  accountRoutes(app, services);
  emailRoutes(app, services);
  messageRoutes(app, services);
  reportRoutes(app, services);
  playRoutes(app, services);
  storeRoutes(app, services);
  lookRoutes(app, services);
  await catalogueRoutes(app, services);
  const lobby = onlineRoutes(app, services, (match) => recordMatch(services, match));
  adminRoutes(app, services, lobby);
  if (siteFolder) await serveSite(app, siteFolder, settings.googleClientId !== null);
  return app;
}

const hour = 60 * 60 * 1000;

function tidyUp(app: FastifyInstance, services: Services): void {
  // Not at the start: the clocks of some machines are wrong then each time, which looks like a clock that stands.
  const sweepOnce = async () => void (await sweepInTime(services));
  const timer = setInterval(() => services.errands.begin(sweepOnce), hour);
  app.addHook('onListen', async () => {
    services.errands.begin(() => sendLeftMails(services));
  });
  app.addHook('onClose', async () => clearInterval(timer));
}
