import type { Page } from 'playwright-core';
import { expect, it, vi } from 'vitest';
import { openGame, sizes } from './browser';

interface Place {
  x: number; // CSS px
  y: number;
}

async function centreOf(page: Page, testId: string): Promise<Place & { height: number }> {
  // None while the menu is being drawn anew.
  const box = await vi.waitUntil(() => page.getByTestId(testId).boundingBox(), { timeout: 10_000 });
  const { x, y, width, height } = box;
  return { x: x + width / 2, y: y + height / 2, height };
}

/** One finger, as a phone reports it. */
async function makeFinger(page: Page) {
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Place[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  return {
    async tap({ x, y }: Place) {
      await touch('touchStart', { x, y });
      await touch('touchEnd');
    },
    /** In one breath, however slowly the page answers. Settles once the page has heard both. */
    async doubleTap({ x, y }: Place) {
      const clicks = await page.evaluateHandle(() => {
        let left = 2;
        return {
          heard: new Promise<void>((resolve) => {
            addEventListener('click', () => --left || resolve(), { capture: true });
          }),
        };
      });
      const tap = () => [touch('touchStart', { x, y }), touch('touchEnd')];
      await Promise.all([...tap(), ...tap()]);
      await clicks.evaluate(({ heard }) => heard);
    },
    /** At a hand's pace, however slowly the page answers. */
    async flick({ x, y }: Place, by: Place) {
      const moves = [touch('touchStart', { x, y })];
      await page.waitForTimeout(100);
      for (let step = 1; step <= 8; step++) {
        moves.push(touch('touchMove', { x: x + (by.x * step) / 8, y: y + (by.y * step) / 8 }));
        await page.waitForTimeout(12);
      }
      await Promise.all(moves);
      await touch('touchEnd');
    },
  };
}

it.each([
  { control: 'drag', on: 'hud', share: 0.25 },
  { control: 'pad', on: 'touch-pad', share: 0.5 },
])('a finger serves by $control, also after the phone was turned in the rally', async (how) => {
  const { page, finish } = await openGame({ path: '/?debug', ...sizes.portrait });
  await page.getByTestId('menu-single').waitFor();
  await page.evaluate(
    (testIds) => {
      for (const id of testIds) document.querySelector<HTMLElement>(`[data-testid="${id}"]`)?.click();
    },
    ['menu-single', 'single-practice', 'serve-practice', `control-${how.control}`, 'start-practice'],
  );

  const finger = await makeFinger(page);
  const serves = () => page.evaluate(() => __brim.localHits() ?? 0);
  const serve = async () => {
    const before = await serves();
    while ((await serves()) === before) {
      await page.waitForFunction(() => {
        const view = __brim.state();
        return view?.phase === 'serveReady' && view.phaseTick > 60; // the hand holds the ball for a moment
      });
      const { height, ...place } = await centreOf(page, how.on);
      await finger.tap(place);
      await page.waitForFunction(() => __brim.state()?.phase !== 'serveReady');
      await finger.flick(place, { x: 0, y: -height * how.share });
      await page.waitForFunction(() => __brim.state()?.phase !== 'toss');
    }
  };

  await serve();
  await page.setViewportSize(sizes.landscape.viewport);
  await serve();
  expect(await page.locator('#game').boundingBox()).toEqual({ x: 0, y: 0, ...sizes.landscape.viewport });
  await finish();
});

it('a swipe in the menus does not leave the game', async () => {
  const { page, finish } = await openGame(sizes.portrait);
  await page.getByTestId('menu-settings').waitFor();
  await page.evaluate(() => history.pushState(null, '', '#menu'));
  const finger = await makeFinger(page);
  await finger.flick({ x: 80, y: 400 }, { x: 250, y: 0 });
  await page.getByTestId('menu-settings').click();
  await page.getByTestId('settings').waitFor();
  expect(new URL(page.url()).hash).toBe('#menu');
  await finish();
});

it('a double tap opens one screen, and two on "Back" lead back twice', async () => {
  const { page, finish } = await openGame(sizes.portrait);
  const finger = await makeFinger(page);
  const doubleTap = async (testId: string) => finger.doubleTap(await centreOf(page, testId));
  const shown = () => page.locator('.screen').getAttribute('data-testid');
  await page.getByTestId('menu-single').waitFor();
  await doubleTap('menu-single');
  expect(await shown()).toBe('single-menu'); // though another door lies under the finger now
  await page.getByTestId('single-quick').dispatchEvent('click');
  await doubleTap('quick-back');
  expect(await shown()).toBe('main-menu');
  await finish();
});
