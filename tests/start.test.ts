import { expect, inject, it } from 'vitest';
import { openGame } from './browser';

it('opens with a drawn canvas below the screen layer, and takes its cover away', async () => {
  const { page, finish } = await openGame();
  await page.waitForSelector('#boot', { state: 'detached' });
  await page.waitForSelector('#app:not(.scene-pending)');
  const canvas = await page.locator('#game').screenshot();
  expect(canvas.length).toBeGreaterThan(5000);
  await finish();
});

it.each([
  ['/', 200, 'text/html; charset=utf-8'],
  ['/index.html', 200, 'text/html; charset=utf-8'],
  ['/admin', 200, 'text/html; charset=utf-8'],
  ['/admin/players', 200, 'text/html; charset=utf-8'],
  ['/api/config', 200, 'application/json; charset=utf-8'],
  ['/api/nothing', 404, null],
  ['/nothing.png', 404, null],
  ['/assets/nothing-12345678.js', 404, null],
  ['/..%2f..%2fpackage.json', 404, null],
])('answers %s with %i', async (path, status, type) => {
  const reply = await fetch(inject('address') + path);
  expect([reply.status, reply.headers.get('content-type')]).toEqual([status, type]);
  if (status === 404) expect(await reply.text()).toBe('');
});

it('serves hashed files for good, and compressed', async () => {
  const page = await (await fetch(`${inject('address')}/`)).text();
  const script = /src="([^"]+\.js)"/.exec(page)?.[1];
  const reply = await fetch(inject('address') + script, { headers: { 'accept-encoding': 'br' } });
  expect(reply.headers.get('cache-control')).toContain('immutable');
  expect(reply.headers.get('content-encoding')).toBe('br');
});
