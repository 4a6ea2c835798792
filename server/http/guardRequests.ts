import cors from '@fastify/cors';
import rateLimit from '@fastify/rate-limit';
import type { FastifyInstance } from 'fastify';
import type { ServerSettings } from '../settings';

const minute = 60_000;

/** For routes that check a secret, send mail or make an account: each address has so many tries a minute. */
export const fewTries = { config: { rateLimit: { max: 20, timeWindow: minute } } };

/** Who may call the API, and how often. Before the first route. */
export async function guardRequests(app: FastifyInstance, settings: ServerSettings): Promise<void> {
  await app.register(cors, {
    origin: settings.allowedOrigins,
    methods: ['GET', 'POST', 'PUT', 'DELETE'],
    allowedHeaders: ['authorization', 'content-type'],
    maxAge: 86_400,
  });
  // A whole school may share one address.
  await app.register(rateLimit, {
    max: 3000,
    timeWindow: minute,
    allowList: (request) => !request.url.startsWith('/api/'),
    addHeaders: noHeaders,
    addHeadersOnExceeding: noHeaders,
  });
  app.addHook('onRequest', async (request, reply) => {
    reply.header('x-content-type-options', 'nosniff');
    reply.header('referrer-policy', 'strict-origin-when-cross-origin'); // links in mails hold secrets
    if (request.url.startsWith('/api/')) reply.header('cache-control', 'no-store');
  });
}

const noHeaders = {
  'x-ratelimit-limit': false,
  'x-ratelimit-remaining': false,
  'x-ratelimit-reset': false,
};
