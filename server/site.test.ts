import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import Fastify, { type FastifyInstance } from 'fastify';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { serveSite } from './site';

let folder: string;
let app: FastifyInstance;
const write = (name: string, content: string | Buffer) => writeFileSync(join(folder, name), content);

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'kestrova-'));
  write('index.html', '<!doctype html>');
  write('game.js', 'play()');
  write('game.js.br', brotliCompressSync('play()'));
  write('game.js.gz', gzipSync('play()'));
  write('ball.webp', 'a picture');
  write('.key', 'hidden');
  app = Fastify();
  await serveSite(app, folder, true);
});
afterEach(async () => {
  await app.close();
  rmSync(folder, { recursive: true });
});

test('the game may load the sign-in with Google, the console nothing of others', async () => {
  const hasGoogle = async (url: string) => {
    const { headers } = await app.inject(url);
    return String(headers['content-security-policy']).includes('google');
  };
  for (const url of ['/', '/?join=AB2CD3', '/admin/players']) expect(await hasGoogle(url)).toBe(true);
  for (const url of ['/admin', '/admin/', '/admin?x']) expect(await hasGoogle(url)).toBe(false);
});

const js = 'application/javascript; charset=utf-8';

test.each<[string, Record<string, string>, number, object]>([
  ['/game.js', {}, 200, { 'content-type': js, 'content-length': '6', vary: 'accept-encoding' }],
  ['/game.js?x', { 'accept-encoding': 'gzip, BR' }, 200, { 'content-type': js, 'content-encoding': 'br' }],
  ['/game.js', { 'accept-encoding': 'br;q=0, gzip;q=0.5' }, 200, { 'content-encoding': 'gzip' }],
  ['/game.js', { range: 'bytes=1-3' }, 206, { 'content-range': 'bytes 1-3/6', 'content-length': '3' }],
  ['/game.js', { 'if-modified-since': 'Fri, 01 Jan 2100 00:00:00 GMT' }, 304, {}],
  ['/ball.webp', { 'accept-encoding': 'br' }, 200, { 'content-type': 'image/webp', 'content-length': '9' }],
  ['/other.js', {}, 404, {}],
  ['/.key', {}, 404, {}],
  ['/..%2fgame.js', {}, 404, {}],
  ['//game.js', {}, 400, {}],
])('%s with %j is answered with %i %j', async (url, headers, status, expected) => {
  for (const time of ['first', 'next']) {
    const reply = await app.inject({ url, headers });
    expect(reply.statusCode, time).toBe(status);
    expect(reply.headers, time).toMatchObject(expected);
    const head = await app.inject({ url, headers, method: 'HEAD' });
    expect([head.statusCode, head.body, head.headers.etag], time).toEqual([status, '', reply.headers.etag]);
  }
});

test('a new build is there at once, and the old one gone', async () => {
  const read = async (url: string) => (await app.inject(url)).body;
  expect([await read('/'), await read('/game.js')]).toEqual(['<!doctype html>', 'play()']);
  write('index.html', '<!doctype html>new');
  write('next.js', 'next()');
  rmSync(join(folder, 'game.js'));
  expect([await read('/'), await read('/next.js')]).toEqual(['<!doctype html>new', 'next()']);
  expect((await app.inject('/game.js')).statusCode).toBe(404);
});
