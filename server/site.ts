import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyReply } from 'fastify';
import { contentPolicy } from './contentPolicy';

/** Endings that the common tables don't know, or know differently than browsers want them. */
const contentTypes: Readonly<Record<string, string>> = {
  '.ogg': 'audio/ogg',
  '.m4a': 'audio/mp4',
  '.webp': 'image/webp',
  '.hdr': 'application/octet-stream',
};

/** What never changes under its address: the build's own files carry a hash, sounds the tag of their version. */
const lastingAddress = /^\/assets\/(?:[^/?]+-[\w-]{8}\.\w+|audio\/[^/?]+\?v=[\da-f]{8})$/;

/** All else below it is the game, as the page's own entry has it. */
const consoleAddress = /^\/admin\/*(?:\?|$)/;

const startPaths = ['/', '/index.html', '/admin', '/admin/*'];

/** Serves the built site from `folder`: one start page for the game and the console, files by their names. */
export async function serveSite(
  app: FastifyInstance,
  folder: string,
  signsInWithGoogle: boolean,
): Promise<void> {
  const page = await readFile(join(folder, 'index.html'), 'utf8');
  const gamePolicy = contentPolicy(page, { google: signsInWithGoogle, analytics: true });
  const consolePolicy = contentPolicy(page, { google: false, analytics: false });
  await app.register(fastifyStatic, {
    root: folder,
    index: false,
    preCompressed: true,
    cacheControl: false,
    setHeaders(reply, path) {
      const ending = /\.\w+$/.exec(path.replace(/\.(?:br|gz)$/, ''))?.[0] ?? '';
      const type = contentTypes[ending];
      if (type) reply.header('content-type', type);
      if (ending === '.html') {
        const isConsole = consoleAddress.test(reply.request.url);
        reply.header('content-security-policy', isConsole ? consolePolicy : gamePolicy);
      }
      reply.header(
        'cache-control',
        lastingAddress.test(reply.request.url) ? 'public, max-age=31536000, immutable' : 'no-cache',
      );
    },
  });
  const startPage = (_request: unknown, reply: FastifyReply) => reply.sendFile('index.html');
  for (const path of startPaths) app.get(path, startPage);
}
