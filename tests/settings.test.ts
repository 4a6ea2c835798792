import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import type * as SignOutSheet from '#ui/account/signOutSheet';
import { launchBrowser, sizes } from './browser';

/** The settings and the notices on their gallery page, where every screen starts as on a first visit. */
const pages = new Map<string, Promise<Page>>();
const told: string[] = []; // what the page asked of the game since its screen was opened

async function openPage(size: keyof typeof sizes): Promise<Page> {
  const page = await (await launchBrowser()).newPage(sizes[size]);
  page.on('console', (message) => message.type() === 'info' && told.push(message.text()));
  await page.goto(`${inject('gallery')}settings.html`);
  await page.waitForSelector('.screen');
  return page;
}

async function open(screen: string, size: keyof typeof sizes = 'desktop'): Promise<Page> {
  const opened = pages.get(size) ?? openPage(size);
  pages.set(size, opened);
  const page = await opened;
  await page.evaluate((name) => {
    history.replaceState(null, '', `#${name}`);
    dispatchEvent(new Event('hashchange'));
  }, screen);
  told.length = 0;
  return page;
}

it('plays the volume when the slider is let go, and nothing while the sound is off', async () => {
  const page = await open('audio');
  const volume = page.getByTestId('settings-volume');
  await volume.evaluate((slider: HTMLInputElement) => {
    for (const value of ['75', '50']) {
      slider.value = value;
      slider.dispatchEvent(new Event('input'));
    }
  });
  expect(told.splice(0)).toEqual(['settings {"volume":0.75}', 'settings {"volume":0.5}']);
  await volume.dispatchEvent('change');
  expect(told.splice(0)).toEqual(['sound']);

  await page.getByTestId('settings-sound').click();
  expect(await volume.isDisabled()).toBe(true);
  await page.getByTestId('settings-sound').click();
  expect(await volume.isDisabled()).toBe(false);
  expect(told).toEqual(['settings {"muted":true}', 'settings {"muted":false}', 'sound']);
});

it('turns off the sounds of the cities, and makes the trail of the ball longer', async () => {
  const audio = await open('audio');
  await audio.getByTestId('settings-ambience').click();
  expect(told).toEqual(['settings {"ambience":false}']);
  const video = await open('video');
  await video.getByTestId('settings-trail-length').fill('200');
  expect(told).toEqual(['settings {"ballTrailMs":200}']);
  expect(await video.locator('.set-row', { hasText: 'Length' }).textContent()).toContain('Long');
});

it('offers High again to a device that was too slow for it', async () => {
  const page = await open('video-slow');
  const note = page.getByTestId('settings-graphics-note');
  const low = page.getByTestId('settings-graphics-low');
  expect(await low.getAttribute('aria-checked')).toBe('true');
  const reason = await note.textContent();
  await low.click();
  expect(told).toEqual([]);
  await page.getByTestId('settings-graphics-high').click();
  expect(told).toEqual(['settings {"graphics":"high","graphicsPicked":true}']);
  expect(await note.textContent()).toBe('Applies the next time the game loads.');
  await low.click();
  expect(await note.textContent()).toBe(reason);
});

it('resets the zoom, and comes back from the country picker with the new flag', async () => {
  const page = await open('gameplay');
  await page.getByTestId('settings-camera-zoom-reset').click();
  expect(await page.getByTestId('settings-camera-zoom').textContent()).toBe('100%');
  expect(await page.getByTestId('settings-camera-zoom-reset').isDisabled()).toBe(true);
  await page.getByTestId('settings-page-back').click();
  await page.getByTestId('settings-open-account').click();
  await page.getByTestId('settings-country').click();
  await page.getByTestId('country-JP').click();
  expect(await page.getByTestId('settings-country').textContent()).toContain('Japan');
});

it('tells the whole version to who holds the line down', async () => {
  const page = await open('settings');
  const line = page.getByTestId('settings-version');
  await line.click();
  await page.mouse.down();
  await expect.poll(() => line.textContent()).toBe('Game 0.1.0+abc1234 · Server 0.1.0');
  await page.mouse.up();
});

const storedConsent = (page: Page): Promise<{ analytics: boolean; ads: boolean } | null> =>
  page.evaluate(() => JSON.parse(localStorage.getItem('brimvale.consent.v1') ?? 'null'));

it('asks for consent without blocking the menus, and steps aside for a match', async () => {
  const page = await open('consent', 'portrait');
  const card = page.getByTestId('consent-card');
  await page.keyboard.press('Escape');
  await page.getByTestId('menu-single').click();
  await page.getByTestId('single-quick').click();
  await page.getByTestId('start-quick').click();
  expect(await card.isVisible()).toBe(false);
  await page.keyboard.press('x');
  expect(await card.isVisible()).toBe(true);

  await page.getByTestId('consent-settings').click();
  await page.keyboard.press('Escape');
  await page.getByTestId('consent-settings').click();
  expect(await storedConsent(page)).toBeNull();
  await page.getByTestId('consent-save').click();
  expect(await card.count()).toBe(0);
  expect(await storedConsent(page)).toMatchObject({ v: 2, analytics: false, ads: false });
});

it('hides the privacy card, whose buttons would take no press, while another question has the page', async () => {
  const page = await open('consent', 'portrait');
  const card = page.getByTestId('consent-card');
  const account = await page.evaluateHandle<typeof SignOutSheet>(`import('/src/ui/account/signOutSheet.ts')`);
  await account.evaluate(({ confirmSignOut }) => confirmSignOut(document.body, null, () => {}, true));
  expect(await card.isVisible()).toBe(false);
  await page.getByTestId('signout-cancel').click();
  expect(await card.isVisible()).toBe(true);
});

it('measures nobody who allows only what is necessary', async () => {
  const page = await open('consent');
  const isMeasured = () => page.evaluate(() => globalThis.__brimAnalytics !== undefined);
  await page.evaluate(() => {
    globalThis.__brimAnalytics = undefined; // of an earlier visit
  });
  await page.getByTestId('consent-necessary').click();
  expect(await isMeasured()).toBe(false);
  await open('consent');
  await page.getByTestId('consent-accept').click();
  expect(await isMeasured()).toBe(true);
});

it('hands the focus back once the privacy card is answered', async () => {
  const page = await open('consent');
  await page.getByTestId('menu-settings').focus();
  await page.getByTestId('consent-necessary').focus();
  await page.keyboard.press('Enter');
  expect(await page.evaluate(() => document.activeElement?.getAttribute('data-testid'))).toBe(
    'menu-settings',
  );
});

it('keeps the page under the privacy choices out of reach until they are made', async () => {
  const page = await open('choices');
  const isInert = (): Promise<boolean> => page.evaluate(() => document.querySelector('#app[inert]') !== null);
  await page.keyboard.press('Escape');
  expect(await isInert()).toBe(true);
  await page.getByTestId('consent-analytics').click();
  await page.getByTestId('consent-save').click();
  expect(await isInert()).toBe(false);
  const consent = await storedConsent(page);
  expect(consent).toMatchObject({ analytics: true, ads: false });
  expect(told).toEqual([`consent ${JSON.stringify(consent)}`]);

  await page.getByTestId('settings-privacy-choices').click();
  expect(await page.getByTestId('consent-analytics').getAttribute('aria-checked')).toBe('true');
  await page.getByTestId('consent-analytics').click();
  await page.keyboard.press('Escape');
  expect(await isInert()).toBe(false);
  expect(await storedConsent(page)).toEqual(consent);
  expect(await page.evaluate(() => document.activeElement?.getAttribute('data-testid'))).toBe(
    'settings-privacy-choices',
  );
});

it('forgets no closed message while the tab lives', async () => {
  const page = await open('notices');
  const banners = page.getByTestId('service-banner');
  expect(await banners.count()).toBe(2);
  await page.getByTestId('banner-dismiss').first().click();
  expect(await banners.count()).toBe(1);
  expect(await page.evaluate(() => sessionStorage.getItem('brimvale.bannerDismissed'))).toMatch(
    /^[0-9a-z]+$/,
  );
});

it('opens the statistics by key for those who may see them', async () => {
  const page = await open('stats-menu');
  const body = page.locator('.stats-body');
  expect(await body.isVisible()).toBe(false);
  await page.keyboard.press('`');
  expect(await body.isVisible()).toBe(true);

  await open('settings');
  await page.keyboard.press('`');
  expect(await page.evaluate(() => localStorage.getItem('brimvale.stats.v1'))).toBe('on');
});

it('offers Retry once the graphics take long to come back', async () => {
  const page = await open('graphics-reset');
  const retry = page.getByTestId('gfx-reset-retry');
  expect(await retry.isVisible()).toBe(false);
  await retry.waitFor();
});

it.each(['portrait', 'landscape', 'desktop'] as const)('fits every screen on %s', async (size) => {
  const page = await open('settings', size);
  const sheets = (await page.locator('body').getAttribute('data-sheets'))?.split(' ') ?? [];
  const faults: string[] = [];
  for (const sheet of sheets) {
    await open(sheet, size);
    const { tooTall, tooWide } = await page.evaluate(() => {
      const screen = document.querySelector('.screen');
      return {
        tooTall: !!screen && screen.scrollHeight > screen.clientHeight + 1,
        tooWide: !!screen && screen.scrollWidth > screen.clientWidth + 1,
      };
    });
    const grows = sheet === 'changelog'; // with every release
    if (tooWide || (tooTall && !grows)) faults.push(sheet);
  }
  expect(faults).toEqual([]);
});
