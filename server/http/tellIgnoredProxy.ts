import { compile } from '@fastify/proxy-addr';
import type { FastifyInstance } from 'fastify';
import type { Services } from '../services';
import { networkNames } from '../settings';

const isNear = compile(networkNames);
const isLoopback = compile('loopback');

/**
 * Says once that a proxy near by names the players' addresses in vain. Nothing else would show it, until many play at
 * once and are refused together.
 */
export function tellIgnoredProxy(app: FastifyInstance, { log, settings: { trustProxy } }: Services): void {
  const isTrusted = compile(trustProxy);
  let isTold = false;
  app.addHook('onRequest', async ({ headers, socket }) => {
    const from = socket.remoteAddress;
    if (isTold || from === undefined || headers['x-forwarded-for'] === undefined) return;
    if (!isNear(from, 0) || isTrusted(from, 0)) return;
    isTold = true;
    const name = isLoopback(from, 0) ? 'loopback' : from.replace('::ffff:', '');
    log(
      `All players behind the proxy at ${from} share one player's limits, since it isn't trusted to name their addresses. If it is yours, set TRUST_PROXY=${[...trustProxy, name].join()}.`,
    );
  });
}
