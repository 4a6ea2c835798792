import Fastify, { type FastifyInstance } from 'fastify';
import { accountRoutes } from './accounts/accountRoutes';
import { eraseDeleted } from './accounts/deletion';
import { emailRoutes } from './accounts/emailRoutes';
import { googleRoutes } from './accounts/googleRoutes';
import { forgetOldLinks, sendLeftMails } from './accounts/mailLinks';
import { signInRoutes } from './accounts/signInRoutes';
import { configRoutes } from './config/configRoutes';
import { answerMissing, errorAnswer } from './http/answerErrors';
import { endInOrder } from './http/endInOrder';
import { guardRequests } from './http/guardRequests';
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

/** Each folder brings its routes. `siteFolder` holds the built site, if there is one. */
export async function createServer(services: Services, siteFolder: string | null): Promise<FastifyInstance> {
  const { settings } = services;
  const answerError = errorAnswer(services);
  const app = Fastify({
    bodyLimit: 64 * 1024,
    requestTimeout: 30_000,
    forceCloseConnections: 'idle',
    trustProxy: settings.trustProxy ?? false,
    frameworkErrors: answerError,
  });
  app.setErrorHandler(answerError);
  answerMissing(app);
  endInOrder(app);
  await guardRequests(app, settings);
  tidyUp(app, services);
  app.addHook('onClose', () => closeServices(services));

  configRoutes(app, services);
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
  await onlineRoutes(app, services, (match) => recordMatch(services, match));
  if (siteFolder) await serveSite(app, siteFolder, settings.googleClientId !== null);
  return app;
}

const hour = 60 * 60 * 1000;

/** Every hour what has run out is erased. */
function tidyUp(app: FastifyInstance, services: Services): void {
  const erase = () =>
    services.errands.begin(async () => {
      await forgetOldLinks(services);
      await eraseDeleted(services);
    });
  const timer = setInterval(erase, hour);
  app.addHook('onListen', async () => {
    services.errands.begin(() => sendLeftMails(services));
    erase();
  });
  app.addHook('onClose', async () => clearInterval(timer));
}
