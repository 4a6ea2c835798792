import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import { launchBrowser, openGame, sizes } from './browser';

/** What comes between the player and the game. */

const press = (page: Page, ...testIds: string[]) =>
  page.evaluate((ids) => {
    for (const id of ids) document.querySelector<HTMLElement>(`[data-testid="${id}"]`)?.click();
  }, testIds);

const startMatch = async (page: Page) => {
  await page.waitForSelector('[data-testid="main-menu"]');
  await press(page, 'menu-single', 'single-quick', 'start-quick');
};

it('tells when the engine of a match does not load, reloads only where that helps, and leads back', async () => {
  const { page, finish } = await openGame({ path: '/?debug', refused: /engine\.worker/ });
  await startMatch(page);
  await page.waitForSelector('[data-testid="load-failed"]');
  await page.evaluate(() => {
    window.fetch = () => Promise.reject(new Error('Nobody answers.'));
  });
  await press(page, 'load-failed-reload');
  await page.getByText('You have no connection').waitFor();
  await press(page, 'load-failed-back');
  await page.waitForSelector('[data-testid="main-menu"]');
  expect(await page.getByTestId('hud').isVisible()).toBe(false);
  await finish();
});

it('plays a match that begins after the connection was lost', async () => {
  const { page, finish } = await openGame({ path: '/?debug', refused: /favicon|\/audio\/|liveEffects/ });
  const engine = page.workers()[0] ?? (await page.waitForEvent('worker'));
  await engine.evaluate(() => 'loaded');
  await page.context().setOffline(true);
  await startMatch(page);
  await page.waitForFunction(() => __brim.state() !== null);
  await finish();
});

it('pauses a match whose picture is lost or whose player is in another tab, and goes on with it in full view', async () => {
  const { page, finish } = await openGame({ path: '/?debug', ...sizes.landscape });
  await startMatch(page);
  await page.waitForFunction(() => __brim.state() !== null);
  const context = await page.evaluateHandle(() =>
    document
      .querySelector<HTMLCanvasElement>('#game')
      ?.getContext('webgl2')
      ?.getExtension('WEBGL_lose_context'),
  );
  await context.evaluate((extension) => extension?.loseContext());
  await page.waitForSelector('[data-testid="gfx-reset"]');
  expect(await page.evaluate(() => __brim.paused())).toBe(true);
  await context.evaluate((extension) => extension?.restoreContext());
  await page.waitForSelector('[data-testid="gfx-reset"]', { state: 'detached' });
  const tick = await page.evaluate(() => __brim.state()?.tick);
  await press(page, 'resume');
  await page.waitForFunction((before = 0) => (__brim.state()?.tick ?? 0) > before, tick);
  await page.getByTestId('scoreboard').waitFor({ state: 'hidden' }); // it would cover the play on a phone
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true }); // a browser without a window hides no tab
    document.dispatchEvent(new Event('visibilitychange'));
  });
  expect(await page.evaluate(() => __brim.paused())).toBe(true);
  await finish();
});

it('keeps the keys of a lesson from working behind its pause menu', async () => {
  const { page, finish } = await openGame({ path: '/?debug' });
  await page.waitForSelector('[data-testid="main-menu"]');
  await press(page, 'menu-howto');
  const step = () => page.evaluate(() => __brim.howto()?.step);
  await page.waitForFunction(() => __brim.howto() !== null);
  while ((await step()) !== 'rules') await page.keyboard.press('Shift+S');
  await page.keyboard.press('p');
  await page.waitForSelector('[data-testid="pause-menu"]');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Shift+S');
  expect(await step()).toBe('rules');
  await page.keyboard.press('p');
  await page.keyboard.press('Enter');
  await page.waitForSelector('[data-testid="howto-done"]');
  await finish();
});

it('tells who lost the graphics twice what brings them back', async () => {
  const browser = await launchBrowser();
  const page = await browser.newPage();
  const control = await browser.newBrowserCDPSession();
  await page.goto(`${inject('address')}/?gfx=low`);
  await page.getByTestId('main-menu').waitFor();
  const restored = page.waitForEvent('console', (message) => message.text().includes('Context Restored'));
  await control.send('Browser.crashGpuProcess');
  await restored;
  await control.send('Browser.crashGpuProcess');
  await page.getByTestId('gfx-reset-retry').click();
  await page.getByTestId('gfx-fail').getByText('reload button').waitFor();
  await page.reload();
  await page.getByTestId('main-menu').waitFor();
  await page.close();
});
