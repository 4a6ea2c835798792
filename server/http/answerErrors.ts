import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { Services } from '../services';
import { badRequest, Refusal } from './Refusal';

/** Refusals of the web server itself, in words for players. */
const refusals: Readonly<Record<number, Refusal>> = {
  408: new Refusal(408, 'too-slow', 'That took too long. Try again.'),
  413: new Refusal(413, 'too-large', 'That is too much for one request.'),
};

const trouble = new Refusal(500, 'error', 'Something went wrong on our side. Try again in a moment.');

/** Every failed request ends here. Nothing of its headers or body is logged: they hold passwords and tokens. */
export function errorAnswer({ tellFault }: Services) {
  return (error: unknown, request: FastifyRequest, reply: FastifyReply): void => {
    const refusal = asRefusal(error);
    if (refusal === trouble) tellFault(error, `${request.method} ${request.routeOptions.url ?? 'unknown'}`);
    const { status, code, message, nextAt } = refusal;
    reply.code(status).send({ error: code, message, ...(nextAt !== undefined && { nextAt }) });
  };
}

export function answerMissing(app: FastifyInstance): void {
  app.setNotFoundHandler((request, reply) => {
    reply.code(404);
    if (!request.url.startsWith('/api/')) return reply.send();
    return reply.send({ error: 'not-found', message: 'There is nothing here.' });
  });
}

function asRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  const status = error instanceof Error && 'statusCode' in error ? Number(error.statusCode) : 500;
  return refusals[status] ?? (status >= 400 && status < 500 ? badRequest() : trouble);
}
