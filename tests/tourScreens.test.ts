import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import { launchBrowser, sizes } from './browser';

/** The tour's screens on their gallery page. */
async function openGallery(size: keyof typeof sizes, sheet = ''): Promise<Page> {
  const page = await (await launchBrowser()).newPage(sizes[size]);
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.goto(new URL(`../../client/tour/gallery/tour.html#${sheet}`, inject('gallery')).href);
  await page.waitForSelector('.screen');
  return page;
}

/** The last row of a screen stays in sight, and may cover what is above it. */
it.each(['portrait', 'landscape', 'desktop'] as const)(
  'every button of the tour can be reached and pressed on %s',
  async (size) => {
    const page = await openGallery(size);
    const sheets = (await page.locator('body').getAttribute('data-sheets'))?.split(' ') ?? [];
    const covered = await page.evaluate((names) => {
      const isCovered = (button: HTMLElement): boolean => {
        button.focus(); // scrolls there
        const { x, y, width, height } = button.getBoundingClientRect();
        return !button.contains(document.elementFromPoint(x + width / 2, y + height / 2));
      };
      return names.flatMap((name) => {
        location.hash = name;
        dispatchEvent(new Event('hashchange'));
        const top = document.querySelector('[role="dialog"]') ?? document.querySelector('.screen');
        const buttons = [...(top?.querySelectorAll<HTMLElement>('button:enabled') ?? [])];
        return buttons.filter(isCovered).map((button) => `${name}: ${button.dataset.testid}`);
      });
    }, sheets);
    expect(covered).toEqual([]);
    await page.close();
  },
  120_000,
);

it('leads to the cities of every region, not only to where the next opponent waits', async () => {
  const page = await openGallery('desktop', 'home-europe');
  await page.getByTestId('tour-region-americas').click();
  await page.getByTestId('tour-city-new-york').click();
  await page.getByTestId('tour-play-new-york-r1').waitFor();
  await page.close();
});

it.each(['portrait', 'landscape'] as const)(
  'on %s a city opens at the opponent whose turn it is',
  async (size) => {
    for (const sheet of ['city', 'city-on']) {
      const page = await openGallery(size, sheet);
      const seen = await page.evaluate(() => {
        const box = document.querySelector('.btn-primary')?.getBoundingClientRect() ?? new DOMRect();
        const top = document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2);
        return top?.closest('button')?.textContent;
      });
      expect(seen, sheet).toBe('Play');
      await page.close();
    }
  },
);
