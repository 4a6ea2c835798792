import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { DebugApi } from '#client/app/debugApi';
import { openGame, sizes } from './browser';

declare global {
  var __brim: DebugApi;
}

const press = (page: Page, ...testIds: string[]) =>
  page.evaluate((ids) => {
    for (const id of ids) document.querySelector<HTMLElement>(`[data-testid="${id}"]`)?.click();
  }, testIds);

const untilPlaying = (page: Page) => page.waitForFunction(() => __brim.state() !== null);

it('a match goes from the menu through a pause to its result and a rematch', async () => {
  const { page, finish } = await openGame({ path: '/?debug' });
  await page.waitForSelector('[data-testid="main-menu"]');
  await press(page, 'menu-single', 'single-quick', 'difficulty-medium', 'start-quick');
  await untilPlaying(page);
  await page.waitForSelector('#app:not(.scene-pending)');
  expect(await page.locator('[data-testid="scoreboard"]').textContent()).toContain('(Medium)');

  await page.keyboard.press('p');
  await page.waitForSelector('[data-testid="pause-menu"]');
  const tick = await page.evaluate(() => __brim.state()?.tick);
  await page.waitForTimeout(300);
  expect(await page.evaluate(() => __brim.state()?.tick)).toBe(tick);
  await page.keyboard.press('Escape');
  await page.waitForFunction((before = 0) => (__brim.state()?.tick ?? 0) > before, tick);

  await page.evaluate(() => {
    __brim.setScore([0, 10]);
    __brim.shot('side'); // hits the side of the table: the player's fault
  });
  const result = await page.waitForSelector('[data-testid="result"]');
  expect(await result.textContent()).toContain('0 – 11');
  await press(page, 'result-primary');
  await page.waitForFunction(() => __brim.score()?.points.every((points) => points === 0));
  await page.keyboard.press('p');
  await press(page, 'quit');
  await page.waitForSelector('[data-testid="main-menu"]');
  expect(await page.evaluate(() => __brim.state())).toBeNull();
  await finish();
});

it('the mouse moves the paddle, and a click tosses the ball', async () => {
  const { page, finish } = await openGame({ path: '/?debug' });
  await page.waitForSelector('[data-testid="main-menu"]');
  await press(page, 'menu-single', 'single-practice', 'start-practice');
  await untilPlaying(page);
  const paddleX = () => page.evaluate(() => __brim.racket()?.pos.x ?? 0);
  await page.mouse.move(400, 600);
  await expect.poll(paddleX).toBeLessThan(-0.25);
  await page.mouse.move(880, 600, { steps: 5 });
  await expect.poll(paddleX).toBeGreaterThan(0.25);
  await page.waitForFunction(() => (__brim.state()?.phaseTick ?? 0) > 0); // before, a click does nothing
  await page.mouse.down();
  await page.mouse.up();
  await page.waitForFunction(() => __brim.tossRequests() === 1 && __brim.state()?.phase !== 'serveReady');
  await page.waitForFunction(() => document.pointerLockElement !== null);
  await page.evaluate(() => document.exitPointerLock()); // as Escape does, which browsers keep to themselves
  await page.getByTestId('pause-menu').waitFor();
  await finish();
});

it('a drill remembers its best streak', async () => {
  const { page, finish } = await openGame({ path: '/?debug&labbot', ...sizes.landscape });
  const openDrills = async () => {
    await page.waitForSelector('[data-testid="main-menu"]');
    await press(page, 'menu-single', 'single-practice', 'practice-spin-lab');
  };
  await openDrills();
  await press(page, 'drill-topspin');
  await page.waitForFunction(() => (__brim.lab()?.streak ?? 0) >= 2);
  await page.reload();
  await openDrills();
  expect(await page.locator('[data-testid="drill-note-topspin"]').textContent()).toMatch(/^Best \d \/ 10$/);
  await finish();
});
