import { readFile } from 'node:fs/promises';
import type { FastifyInstance } from 'fastify';
import type { Services } from '../services';
import { picturesFolder } from './catalogueFiles';
import { publishCatalogue } from './publishCatalogue';

const lasting = 'public, max-age=31536000, immutable'; // their names change with what is in them

/** The looks there are, and their pictures. */
export async function catalogueRoutes(app: FastifyInstance, services: Services): Promise<void> {
  const catalogue = await publishCatalogue(services);
  const text = JSON.stringify(catalogue);
  const tag = `"${catalogue.hash}"`;

  app.get('/api/catalog', async (request, reply) => {
    reply.header('etag', tag).header('cache-control', 'no-cache');
    if (request.headers['if-none-match'] === tag) return reply.code(304).send();
    return reply.type('application/json; charset=utf-8').send(text);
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
