import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Fastify from 'fastify';
import { expect, test } from 'vitest';
import { serveSite } from './site';

test('the game may load the sign-in with Google, the console nothing of others', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-'));
  writeFileSync(join(folder, 'index.html'), '<!doctype html>');
  const app = Fastify();
  try {
    await serveSite(app, folder, true);
    const hasGoogle = async (url: string) => {
      const { headers } = await app.inject(url);
      return String(headers['content-security-policy']).includes('google');
    };
    for (const url of ['/', '/?join=AB2CD3', '/admin/players']) expect(await hasGoogle(url)).toBe(true);
    for (const url of ['/admin', '/admin/', '/admin?x']) expect(await hasGoogle(url)).toBe(false);
  } finally {
    await app.close();
    rmSync(folder, { recursive: true });
  }
});
