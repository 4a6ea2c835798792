import { once } from 'node:events';
import { type AddressInfo, connect } from 'node:net';
import Fastify from 'fastify';
import { expect, test } from 'vitest';
import { endInOrder } from './endInOrder';

test('who hung up before the answer does not keep the server from ending', async () => {
  const app = Fastify({ forceCloseConnections: 'idle' });
  endInOrder(app);
  app.get('/never', () => new Promise(() => {}));
  await app.listen({ host: '127.0.0.1', port: 0 });
  const { port } = app.server.address() as AddressInfo;

  const impatient = connect(port, '127.0.0.1');
  impatient.write('GET /never HTTP/1.1\r\nhost: x\r\n\r\n');
  await once(app.server, 'request');
  impatient.destroy();
  const silent = connect(port, '127.0.0.1');
  await once(app.server, 'connection');

  const cut = once(silent, 'close');
  await app.close();
  expect(await cut).toEqual([false]);
});
