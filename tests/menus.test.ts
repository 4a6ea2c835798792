import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import { launchBrowser, sizes } from './browser';

/** The menus alone, on their gallery page: no match, no server, every screen one address away. */
const pages = new Map<string, Promise<Page>>();

async function openPage(size: keyof typeof sizes): Promise<Page> {
  const page = await (await launchBrowser()).newPage(sizes[size]);
  await page.goto(`${inject('gallery')}menus.html`);
  await page.waitForSelector('.screen');
  return page;
}

async function openMenus(screen: string, size: keyof typeof sizes = 'desktop'): Promise<Page> {
  const opened = pages.get(size) ?? openPage(size);
  pages.set(size, opened);
  const page = await opened;
  await page.evaluate((name) => {
    history.replaceState(null, '', `#${name}`);
    dispatchEvent(new Event('hashchange')); // at once, also when it is the same screen again
  }, screen);
  return page;
}

const focused = (page: Page): Promise<string | null | undefined> =>
  page.evaluate(() => document.activeElement?.getAttribute('data-testid'));

async function tabTo(page: Page, testId: string): Promise<void> {
  for (let presses = 0; presses < 20; presses++) {
    await page.keyboard.press('Tab');
    if ((await focused(page)) === testId) return;
  }
  throw new Error(`${testId} is out of reach for the keyboard`);
}

it('leads to a match by keyboard alone', async () => {
  const page = await openMenus('main');
  const started = page.waitForEvent('console', (message) => message.text().startsWith('quick match'));
  for (const [step, key] of [
    ['menu-single', 'Enter'],
    ['single-quick', 'Enter'],
    ['difficulty-medium', 'ArrowRight'],
    ['start-quick', 'Enter'],
  ] as const) {
    await tabTo(page, step);
    await page.keyboard.press(key);
  }
  expect((await started).text()).toBe('quick match hard');
});

it('stops once among the countries, at the chosen one', async () => {
  const page = await openMenus('country');
  await tabTo(page, 'country-RO');
  await page.keyboard.press('ArrowRight');
  expect(await focused(page)).toBe('country-RU');
  await page.keyboard.press('Tab');
  expect(await focused(page)).toBe('country-back');
});

it('leads a locked choice to the sign-in, and back to that choice', async () => {
  const page = await openMenus('locked');
  await page.getByTestId('difficulty-pro').click();
  await page.getByTestId('auth-username').fill('Anna');
  await page.getByTestId('auth-password').fill('secret');
  await page.keyboard.press('Enter');
  expect(await page.getByTestId('difficulty-pro').getAttribute('aria-checked')).toBe('true');
});

it('keeps the focus in a card over the page, and hands it to the screen that came up behind', async () => {
  const page = await (await launchBrowser()).newPage(sizes.portrait);
  await page.addInitScript(() => {
    for (const name of ['fullscreenEnabled', 'webkitFullscreenEnabled']) {
      Object.defineProperty(document, name, { value: false });
    }
  });
  await page.goto(`${inject('gallery')}menus.html`);
  await page.getByTestId('menu-fullscreen').click();
  await page.evaluate(() => {
    location.hash = 'pause'; // as a match does that goes on behind the card
  });
  await page.getByTestId('pause-menu').waitFor();
  expect(await focused(page)).toBe('fs-help-close');
  await page.keyboard.press('Escape');
  expect(await focused(page)).toBe('pause-menu');
  await page.close();
});

it('redraws the main menu under the player without moving the focus', async () => {
  const page = await openMenus('main');
  await tabTo(page, 'menu-settings');
  await page.evaluate(() => {
    document.querySelector('.screen')?.setAttribute('data-old', '');
    dispatchEvent(new Event('resize')); // the gallery draws its screen anew
  });
  expect(await page.locator('[data-old]').count()).toBe(0);
  expect(await focused(page)).toBe('menu-settings');
});

it('says once that a match was too short, whichever news came first', async () => {
  const page = await openMenus('forfeit');
  expect(await page.getByTestId('xp-line').textContent()).toBe('No XP or Bolts: match too short');
  expect(await page.getByTestId('bolts-line').isVisible()).toBe(false);
});

it('names no loser of a match that never was', async () => {
  const page = await openMenus('no-match');
  expect(await page.getByRole('heading').allTextContents()).toEqual(['No match']);
});

it.each(['portrait', 'landscape', 'desktop'] as const)(
  'fits every screen that is no long list on %s, with a way back',
  async (size) => {
    const page = await openMenus('main', size);
    const screens = (await page.locator('body').getAttribute('data-sheets'))?.split(' ') ?? [];
    const faults: string[] = [];
    for (const screen of screens) {
      await openMenus(screen, size);
      const { tooTall, tooWide, ways } = await page.evaluate(() => {
        const sheet = document.querySelector('.screen');
        const ways =
          '[data-testid$="-back"], [data-testid="resume"], [data-testid="quit"], [data-testid="result-menu"]';
        return {
          tooTall: !!sheet && sheet.scrollHeight > sheet.clientHeight + 1,
          tooWide: !!sheet && sheet.scrollWidth > sheet.clientWidth + 1,
          ways: document.querySelectorAll(ways).length,
        };
      });
      const long = ['drills', 'country', 'pieces'].includes(screen);
      if (tooWide || (tooTall && !long)) faults.push(`${screen} doesn't fit`);
      const top =
        ['main', 'main-out', 'newcomer', 'pieces'].includes(screen) ||
        (screen === 'playnow' && size === 'desktop');
      if (ways === 0 && !top) faults.push(`${screen} has no way back`);
    }
    expect(faults).toEqual([]);
  },
);
