import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { FastifyInstance } from 'fastify';
import { getCatalogue, installCatalogue } from '#core/catalogue/currentCatalogue';
import type { Services } from '../services';
import { picturesFolder } from './catalogueFiles';
import { publishRelease } from './publishCatalogue';

const lasting = 'public, max-age=31536000, immutable'; // their names change with what is in them

/** The looks there are, and their pictures. */
export async function catalogueRoutes(app: FastifyInstance, services: Services): Promise<void> {
  const { database, published } = services;
  let inForce = { text: '', packed: Buffer.of() };
  await publishRelease(services);
  await published.follow('catalogue', async () => {
    const { catalogue: text } = await database.db
      .selectFrom('catalogueVersions')
      .orderBy('version', 'desc')
      .limit(1)
      .select('catalogue')
      .executeTakeFirstOrThrow();
    const packed = await promisify(gzip)(text, { level: 9 });
    installCatalogue(JSON.parse(text));
    inForce = { text, packed };
  });

  app.get('/api/catalog', async ({ headers }, reply) => {
    const tag = `"${getCatalogue().hash}"`;
    reply.header('etag', tag).header('cache-control', 'no-cache').header('vary', 'origin, accept-encoding');
    if (headers['if-none-match'] === tag) return reply.code(304).send();
    reply.type('application/json; charset=utf-8');
    if (!/\bgzip\b/.test(headers['accept-encoding'] ?? '')) return reply.send(inForce.text);
    return reply.header('content-encoding', 'gzip').send(inForce.packed);
  });

  app.get<{ Params: { name: string } }>('/api/catalog/files/:name', async (request, reply) => {
    const { name } = request.params;
    const picture = /^[0-9a-f]{64}\.webp$/.test(name)
      ? await readFile(new URL(name, picturesFolder)).catch(() => null)
      : null;
    if (!picture) return reply.callNotFound();
    // The game draws them into canvases, from whichever site it runs.
    reply.header('access-control-allow-origin', '*').header('cache-control', lasting);
    return reply.type('image/webp').send(picture);
  });
}
