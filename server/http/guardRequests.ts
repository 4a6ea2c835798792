import cors from '@fastify/cors';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { HouseholdLimiter } from '../HouseholdLimiter';
import { Limiter } from '../Limiter';
import { own, shared } from '../limits';
import type { Services } from '../services';
import { tooMany } from './Refusal';

declare module 'fastify' {
  interface FastifyContextConfig {
    tries?: 'signIns' | 'fewTries';
  }
}

/** For routes that check a secret, send mail or make an account. */
export const fewTries = { config: { tries: 'fewTries' } } as const;

/** For those among them that a whole hall may use together. */
export const signIns = { config: { tries: 'signIns' } } as const;

/** Who may call the API, and how often. Before the first route. */
export async function guardRequests(
  app: FastifyInstance,
  { sessions, settings, world }: Services,
): Promise<void> {
  await app.register(cors, {
    origin: settings.allowedOrigins,
    methods: ['GET', 'POST', 'PUT', 'DELETE'],
    allowedHeaders: ['authorization', 'content-type'],
    maxAge: 86_400,
  });
  const calls = new HouseholdLimiter(...shared.calls, world);
  const ownCalls = new Limiter(...own.calls, world);
  const tries = {
    signIns: new HouseholdLimiter(...shared.signIns, world),
    fewTries: new HouseholdLimiter(...shared.fewTries, world),
  };
  const hasOwn = async (request: FastifyRequest) => {
    const signedIn = await sessions.find(request);
    return signedIn !== null && ownCalls.take(signedIn.account.id);
  };
  app.addHook('onRequest', async (request, reply) => {
    reply.header('x-content-type-options', 'nosniff');
    reply.header('referrer-policy', 'strict-origin-when-cross-origin'); // links in mails hold secrets
    if (!request.url.startsWith('/api/')) return;
    reply.header('cache-control', 'no-store');
    const { config, method, url } = request.routeOptions;
    const isAllowed =
      (calls.take(request.ip) || (await hasOwn(request))) &&
      (!config.tries || tries[config.tries].take(request.ip, 1, `${method} ${url}`));
    if (!isAllowed) throw tooMany();
  });
}
