import cors from '@fastify/cors';
import type { FastifyInstance } from 'fastify';
import { HouseholdLimiter, household } from '../HouseholdLimiter';
import { Limiter } from '../Limiter';
import type { Services } from '../services';
import { tooMany } from './Refusal';

declare module 'fastify' {
  interface FastifyContextConfig {
    fewTries?: true;
  }
}

/** For routes that check a secret, send mail or make an account: each household has few tries a minute. */
export const fewTries = { config: { fewTries: true } } as const;

const minute = 60_000;
const requestsAMinute = 3000; // a whole school may share one address
const triesAMinute = 20; // of each such route

/** Who may call the API, and how often. Before the first route. */
export async function guardRequests(app: FastifyInstance, { settings, world }: Services): Promise<void> {
  await app.register(cors, {
    origin: settings.allowedOrigins,
    methods: ['GET', 'POST', 'PUT', 'DELETE'],
    allowedHeaders: ['authorization', 'content-type'],
    maxAge: 86_400,
  });
  const requests = new Limiter(requestsAMinute, minute, world);
  const tries = new HouseholdLimiter(triesAMinute, minute, world);
  app.addHook('onRequest', async (request, reply) => {
    reply.header('x-content-type-options', 'nosniff');
    reply.header('referrer-policy', 'strict-origin-when-cross-origin'); // links in mails hold secrets
    if (!request.url.startsWith('/api/')) return;
    reply.header('cache-control', 'no-store');
    const { config, method, url } = request.routeOptions;
    const isAllowed =
      requests.take(household(request.ip)) &&
      (!config.fewTries || tries.take(request.ip, 1, `${method} ${url}`));
    if (!isAllowed) throw tooMany();
  });
}
