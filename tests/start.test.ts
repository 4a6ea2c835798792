import type { Route } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import { launchBrowser, openGame } from './browser';

it('opens with a drawn canvas below the screen layer, and takes its cover away', async () => {
  const { page, finish } = await openGame();
  await page.waitForSelector('#boot', { state: 'detached' });
  await page.waitForSelector('#app:not(.scene-pending)');
  const canvas = await page.locator('#game').screenshot();
  expect(canvas.length).toBeGreaterThan(5000);
  await finish();
});

it('reads the base style sheet before those of the screens, which may differ from it', async () => {
  const { page, finish } = await openGame();
  await page.getByTestId('main-menu').waitFor();
  const layers = await page.evaluate(() =>
    [...document.styleSheets]
      .filter((sheet) => sheet.href)
      .map((sheet) => [...sheet.cssRules].some((rule) => rule instanceof CSSLayerBlockRule)),
  );
  expect(layers.indexOf(true)).toBe(0);
  expect(layers.length).toBeGreaterThan(1);
  await finish();
});

const script = /\/assets\/index-.+\.js$/;
const game = /\/assets\/game-.+\.js$/;
const styles = /\/assets\/shared-.+\.css$/;
const answerWith = (body: string) => (route: Route) =>
  route.fulfill({ contentType: 'text/javascript', headers: { 'access-control-allow-origin': '*' }, body });

it.each([
  ['a script that is gone', script, (route: Route) => route.fulfill({ status: 404 }), 'did not load'],
  ['a part of the game that is gone', game, (route: Route) => route.fulfill({ status: 404 }), 'did not load'],
  ['a style sheet that does not load', styles, (route: Route) => route.abort(), 'did not load'],
  ['a start that throws', script, answerWith('throw new Error("no luck")'), 'could not start'],
  ['a start that fails later', script, answerWith('Promise.reject(new Error("no luck"))'), 'could not start'],
  ['a script in a newer language', script, answerWith('let a = <-;'), 'too old'],
  ['a game in a newer language', game, answerWith('let a = <-;'), 'too old'],
])('tells of %s, and starts on Reload', async (_what, file, answer, words) => {
  const page = await (await launchBrowser()).newPage();
  await page.route(file, answer);
  await page.goto(`${inject('address')}/?gfx=low`);
  await page.getByRole('alert').getByText(words).waitFor();
  await page.unroute(file);
  await page.getByRole('link', { name: 'Reload' }).click();
  await page.getByTestId('main-menu').waitFor();
  await page.close();
});

it.each([
  ['script', script],
  ['style sheet', styles],
])('tells of a %s that never comes', async (_what, file) => {
  const page = await (await launchBrowser()).newPage();
  await page.clock.install();
  await page.route(file, () => {});
  await page.goto(inject('address'), { waitUntil: 'commit' });
  await page.locator('#boot .boot-spin').waitFor();
  await page.clock.fastForward(20_000);
  await page.getByRole('alert').getByText('did not load').waitFor();
  await page.close();
});

it('opens the console on its own path, without any file of the game', async () => {
  const page = await (await launchBrowser()).newPage();
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  await page.goto(`${inject('address')}/admin`);
  await page.getByText('Kestrova').first().waitFor();
  await page.waitForLoadState('networkidle');
  expect(asked.filter((url) => /\/(?:three|game|engine)\b/.test(url))).toEqual([]);
  await page.close();
});

it('tells a browser without scripts what it needs', async () => {
  const page = await (await launchBrowser()).newPage({ javaScriptEnabled: false });
  await page.goto(inject('address'));
  await page.getByRole('link', { name: 'Reload' }).waitFor();
  expect(await page.locator('.boot-trouble').textContent()).toContain('needs JavaScript');
  await page.close();
});

it.each([
  ['/', 200, 'text/html; charset=utf-8'],
  ['/index.html', 200, 'text/html; charset=utf-8'],
  ['/admin', 200, 'text/html; charset=utf-8'],
  ['/admin/players', 200, 'text/html; charset=utf-8'],
  ['/api/config', 200, 'application/json; charset=utf-8'],
  ['/api/nothing', 404, 'application/json; charset=utf-8'],
  ['/nothing.png', 404, null],
  ['/assets/nothing-12345678.js', 404, null],
  ['/..%2f..%2fpackage.json', 404, null],
])('answers %s with %i', async (path, status, type) => {
  const reply = await fetch(inject('address') + path);
  expect([reply.status, reply.headers.get('content-type')]).toEqual([status, type]);
  if (status === 404) expect(await reply.text()).not.toContain('<'); // a page would count as a broken file
});

it('serves hashed files for good, and compressed', async () => {
  const page = await (await fetch(`${inject('address')}/`)).text();
  const script = /"(assets\/game-[^"]+\.js)"/.exec(page)?.[1];
  const reply = await fetch(`${inject('address')}/${script}`, { headers: { 'accept-encoding': 'br' } });
  expect(reply.headers.get('cache-control')).toContain('immutable');
  expect(reply.headers.get('content-encoding')).toBe('br');
});
