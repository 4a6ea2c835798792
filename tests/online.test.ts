import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { openGame } from './browser';
import { playable } from './scriptedPlayer';

const poorLine = { ...playable, path: '/?debug&lag=40&jitter=15&loss=0.05' };

const isShown = (page: Page, testId: string) => page.locator(`[data-testid="${testId}"]`).isVisible();

/** Whoever has the serve tosses the ball and lets it drop: a point for the other. */
async function playUntil(pages: readonly Page[], isOver: () => Promise<boolean>): Promise<void> {
  while (!(await isOver())) {
    for (const page of pages) {
      const isToServe = await page.evaluate(() => {
        const match = __brim.state();
        return match?.phase === 'serveReady' && match.rally.server === __brim.side();
      });
      if (!isToServe) continue;
      await page.mouse.move(480, 400);
      await page.mouse.down();
      await page.mouse.up();
    }
    await pages[0].waitForTimeout(100);
  }
}

const points = (page: Page) => page.evaluate(() => __brim.score()?.points ?? null);

it('two strangers play a whole match, over a poor line and a reload', async () => {
  const games = await Promise.all([openGame(poorLine), openGame(poorLine)]);
  const pages = games.map(({ page }) => page);
  const [left, right] = pages;
  for (const page of pages) await page.locator('[data-testid="menu-multi"]').click();
  await Promise.all(pages.map((page) => page.waitForFunction(() => __brim.state() !== null)));
  expect(new Set(await Promise.all(pages.map((page) => page.evaluate(() => __brim.side()))))).toEqual(
    new Set([0, 1]),
  );

  const played = async () => (await points(left))?.reduce((sum, side) => sum + side, 0) ?? 0;
  await playUntil(pages, async () => (await played()) >= 3);
  await right.reload();
  await right.waitForFunction(() => (__brim.score()?.points ?? [0, 0]).some((points) => points > 0));

  await playUntil(pages, () => isShown(left, 'result'));
  await right.locator('[data-testid="result"]').waitFor();
  const [won, lost] = await Promise.all(
    pages.map(async (page) => (await page.locator('.final-score').textContent())?.split(' – ')),
  );
  expect(won).toEqual(lost?.reverse());
  await Promise.all(games.map(({ finish }) => finish()));
}, 300_000);
