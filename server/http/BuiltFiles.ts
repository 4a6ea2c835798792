/**
 * Gives out the files of a folder, also when a crowd asks for all of them at once.
 *
 * To open and read a file costs several times what sending it does. So each stays in memory, until it changes. The folder
 * itself says at each request what there is: a new build needs no restart.
 */

import { readFile } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { posix } from 'node:path';
import { type FileSendResult, isUtf8MimeType, mime, send } from '@fastify/send';
import type { FastifyReply } from 'fastify';
import { badRequest } from './Refusal';

/** What the build has compressed lies beside the file itself. */
const compressions = [
  { encoding: 'br', ending: '.br' },
  { encoding: 'gzip', ending: '.gz' },
];
const isDense = /\.(?:jpg|m4a|ogg|png|webp|woff2)$/; // by itself

const options = { index: false, cacheControl: false };

interface Found {
  readonly file: FileSendResult;
  readonly encoding: string | null;
}

interface KeptFile {
  readonly changedAt: number;
  readonly size: number;
  readonly bytes: Promise<Buffer>; // a crowd waits for one reading
}

export class BuiltFiles {
  private readonly kept = new Map<string, KeptFile>(); // by paths

  constructor(
    private readonly folder: string,
    private readonly headersOf: (name: string, url: string) => Readonly<Record<string, string>>,
  ) {}

  /** `name` begins with a slash, as in an address. */
  async give(name: string, reply: FastifyReply): Promise<FastifyReply> {
    const { headers, raw, url } = reply.request;
    const isPart = headers.range !== undefined;
    const asked: IncomingMessage = isPart ? raw : Object.create(raw, { method: { value: 'HEAD' } }); // opens no file
    const found = await this.find(name, asked);
    if (!found) {
      reply.callNotFound();
      return reply;
    }
    const { file, encoding } = found;
    const vary = [reply.getHeader('vary') ?? [], 'accept-encoding'].flat().join(', ');
    const dense = encoding && { 'content-encoding': encoding, 'content-type': typeOf(name) };
    reply.code(file.statusCode).headers({ ...file.headers, vary, ...dense, ...this.headersOf(name, url) });
    const isWhole = !isPart && raw.method === 'GET' && file.statusCode === 200;
    return reply.send(isWhole ? await this.read(file.metadata) : file.stream);
  }

  /** In the best form that the browser takes. */
  private async find(name: string, request: IncomingMessage): Promise<Found | null> {
    if (name.includes('\\') || posix.normalize(name) !== name) throw badRequest();
    const accepted = compressions.filter(({ encoding }) => !isDense.test(name) && accepts(request, encoding));
    for (const { encoding, ending } of [...accepted, { encoding: null, ending: '' }]) {
      const file = await send(request, encodeURI(name + ending), { ...options, root: this.folder });
      if (file.type === 'file') return { file, encoding };
      if (file.type === 'error' && file.statusCode !== 404) throw file.metadata.error;
    }
    return null;
  }

  private read({ path, stat: { mtimeMs, size } }: FileSendResult['metadata']): Promise<Buffer> {
    const kept = this.kept.get(path);
    if (kept?.changedAt === mtimeMs && kept.size === size) return kept.bytes;
    if (kept) this.kept.clear(); // a new build has other names for most
    const bytes = readFile(path);
    this.kept.set(path, { changedAt: mtimeMs, size, bytes });
    bytes.catch(() => this.kept.delete(path)); // the next request tries again
    return bytes;
  }
}

function typeOf(name: string): string {
  const type = mime.getType(name) ?? 'application/octet-stream';
  return isUtf8MimeType(type) ? `${type}; charset=utf-8` : type;
}

/** A weight of 0 refuses an encoding. */
function accepts({ headers }: IncomingMessage, encoding: string): boolean {
  const named = String(headers['accept-encoding'] ?? '')
    .toLowerCase()
    .split(',');
  return named.some((part) => {
    const [name, weight = ''] = part.split(';');
    return name.trim() === encoding && !/q=0(?:\.0*)?\s*$/.test(weight);
  });
}
