import Fastify, { type FastifyInstance } from 'fastify';
import { buildSettings } from '#buildSettings';
import type { PublicConfig } from '#wire/publicConfig';
import { serveSite } from './site';

const publicConfig: PublicConfig = {
  disabled: { ranked: false, guests: false, signUps: false, google: false, friendRooms: false },
  maintenance: { on: false, message: '', startsAt: null, endsAt: null },
  banner: null,
  emailAuth: false,
  googleClientId: null,
  serverVersion: buildSettings.appVersion,
  debugPanel: false,
  flagsRevision: 0,
};

export async function createServer(siteFolder: string | null): Promise<FastifyInstance> {
  const app = Fastify({ forceCloseConnections: true, logger: { level: 'error' } });
  app.addHook('onSend', async (_request, reply) => {
    reply.header('x-content-type-options', 'nosniff');
  });
  app.get('/api/config', async (_request, reply) => {
    reply.header('cache-control', 'no-store');
    return publicConfig;
  });
  if (siteFolder) await serveSite(app, siteFolder);
  app.setNotFoundHandler((_request, reply) => reply.code(404).send());
  return app;
}
