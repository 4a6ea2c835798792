import cors from '@fastify/cors';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { HouseholdLimiter } from '../HouseholdLimiter';
import { Limiter } from '../Limiter';
import { own, shared } from '../limits';
import type { Services } from '../services';
import { manySignIns, tooMany } from './Refusal';
import { SignInLine } from './SignInLine';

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
  const signInLine = new SignInLine(world);
  const tries = new HouseholdLimiter(...shared.fewTries, world);
  const takeTry = async ({ ip, routeOptions }: FastifyRequest, { raw }: FastifyReply) => {
    const route = `${routeOptions.method} ${routeOptions.url}`;
    const kind = routeOptions.config.tries;
    if (kind === 'signIns' && !(await signInLine.stand(ip, route, raw))) throw manySignIns();
    if (kind === 'fewTries' && !tries.take(ip, 1, route)) throw tooMany();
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
    // Refused tries are no calls, or whoever signs up without end would cut off the neighbours.
    await takeTry(request, reply);
    if (!calls.take(request.ip) && !(await hasOwn(request))) throw tooMany();
  });
}
