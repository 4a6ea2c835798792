import type { FastifyInstance } from 'fastify';

/**
 * When the server ends, whoever is being answered gets the answer; then every connection is cut. Browsers hold
 * some open just in case, and would keep the server from ending for a minute.
 */
export function endInOrder(app: FastifyInstance): void {
  let underWay = 0;
  let isEnding = false;
  const cutWhenDone = () => {
    if (isEnding && underWay === 0) setImmediate(() => app.server.closeAllConnections());
  };
  app.addHook('onRequest', async (_, reply) => {
    underWay += 1;
    // Comes after the answer, and also when the other side hangs up before it.
    reply.raw.once('close', () => {
      underWay -= 1;
      cutWhenDone();
    });
  });
  app.addHook('preClose', async () => {
    isEnding = true;
    cutWhenDone();
  });
}
