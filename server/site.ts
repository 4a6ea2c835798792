import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import type { FastifyInstance } from 'fastify';
import { contentPolicy } from './contentPolicy';
import { BuiltFiles } from './http/BuiltFiles';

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
  const files = new BuiltFiles(folder, (name, url) => {
    const type = contentTypes[extname(name)];
    const isPage = name.endsWith('.html');
    return {
      'cache-control': lastingAddress.test(url) ? 'public, max-age=31536000, immutable' : 'no-cache',
      ...(type && { 'content-type': type }),
      ...(isPage && { 'content-security-policy': consoleAddress.test(url) ? consolePolicy : gamePolicy }),
    };
  });
  for (const path of startPaths) app.get(path, (_, reply) => files.give('/index.html', reply));
  app.route({
    method: ['GET', 'HEAD'],
    url: '/*',
    handler: ({ url }, reply) => files.give(decodeURI(url.replace(/\?.*/, '')), reply),
  });
}
