import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import type * as UiSounds from '#audio/uiSounds';
import { launchBrowser, sizes } from './browser';

/** The screens of online play on their gallery page, where an event plays the server's next word. */
async function openOnline(screen: string, freeze = false): Promise<Page> {
  const page = await (await launchBrowser()).newPage(sizes.desktop);
  if (freeze) await page.clock.install();
  await page.goto(`${inject('gallery')}online.html#${screen}`);
  await page.waitForFunction((name) => document.title === name, screen);
  return page;
}

const hearNews = (page: Page): Promise<boolean> => page.evaluate(() => dispatchEvent(new Event('news')));

const focused = (page: Page): Promise<string | null | undefined> =>
  page.evaluate(() => document.activeElement?.getAttribute('data-testid'));

it('tells who gets no match why, and what to do; a failure also sounds', async () => {
  const page = await openOnline('blocked');
  const sounds = await page.evaluateHandle<typeof UiSounds>(`import('/src/audio/uiSounds.ts')`);
  const alarms = await sounds.evaluateHandle(({ bindUiSounds }) => {
    const screens: string[] = [];
    bindUiSounds(document.body, { ui() {}, error: () => screens.push(document.title) });
    return screens;
  });
  const screens: Readonly<Record<string, readonly string[]>> = {
    blocked: ['online-notice', 'account-bar', 'multi-back'],
    'blocked-ban': ['online-ban'],
    'blocked-email': ['online-locked'],
    'blocked-guest': ['online-notice', 'multi-signin'],
    'friend-locked': ['online-locked', 'friend-guest-join'],
    'friend-paused': ['online-notice', 'friend-back'],
    cancelled: ['lobby-back', 'lobby-search-again'],
    error: ['lobby-reload', 'lobby-back'],
    'error-guest': ['lobby-back', 'lobby-signin'],
    failed: ['lobby-leave', 'lobby-retry'],
    taken: ['lobby-back', 'lobby-again'],
  };
  for (const [screen, parts] of Object.entries(screens)) {
    await page.evaluate((name) => {
      location.hash = name;
    }, screen);
    await page.waitForFunction((name) => document.title === name, screen);
    for (const part of parts)
      expect(await page.getByTestId(part).isVisible(), `${screen}: ${part}`).toBe(true);
  }
  expect(await alarms.jsonValue()).toEqual(['cancelled', 'error', 'error-guest', 'failed', 'taken']);
  const waitsOn = page.waitForEvent('console', (message) => message.text().startsWith('online'));
  await page.getByTestId('lobby-again').click();
  expect((await waitsOn).text()).toBe('online {"kind":"join","code":"WKM234"}');
  await page.close();
});

it('keeps a press that is under way when the server tells more of the search', async () => {
  const page = await openOnline('searching');
  expect(await page.getByTestId('search-offer').isVisible()).toBe(false);
  await hearNews(page);
  const left = page.waitForEvent('console', (message) => message.text() === 'search left');
  await page.getByTestId('offer-quick').hover();
  await page.mouse.down();
  await hearNews(page);
  expect(await focused(page)).toBe('offer-quick');
  await page.mouse.up();
  await left;
  await page.getByTestId('quick-menu').waitFor();
  await page.close();
});

it('keeps the code that is being typed when the screen is drawn anew', async () => {
  const page = await openOnline('friend');
  const code = page.getByTestId('join-code');
  await code.fill('Play me! https://play.example/?join=WKM234');
  expect(await code.inputValue()).toBe('WKM234');
  await code.clear();
  await code.pressSequentially('ab-c 1');
  await page.keyboard.press('Enter');
  expect(await focused(page)).toBe('join-code'); // too short to join
  await hearNews(page);
  await page.keyboard.type('2x9');
  expect(await code.inputValue()).toBe('ABC12X');
  const joined = page.waitForEvent('console', (message) => message.text().startsWith('online'));
  await page.keyboard.press('Enter');
  expect((await joined).text()).toBe('online {"kind":"join","code":"ABC12X"}');
  await page.close();
});

it('copies a link into the room that other devices can open, or shows it', async () => {
  const page = await openOnline('waiting');
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const link = /^http:\/\/192\.168\.1\.20:8080\/.*\?join=WKM234$/;
  const copied = () => page.evaluate(() => navigator.clipboard.readText());
  const copy = page.getByTestId('copy-invite');
  await copy.click();
  await page.getByText('Copied!').waitFor();
  expect(await copied()).toMatch(link);
  await page.evaluate(async () => {
    await navigator.clipboard.writeText('');
    navigator.clipboard.writeText = () => Promise.reject(); // as at a plain http address, where there is none
  });
  await copy.click();
  await expect.poll(copied).toMatch(link);
  await page.evaluate(() => {
    document.execCommand = () => false;
  });
  await copy.click();
  await page.getByTestId('invite-link').waitFor();
  expect(await page.evaluate(() => String(getSelection()))).toMatch(link);
  await page.close();
});

it('shows whose looks are played with until the match starts', async () => {
  const page = await openOnline('roll', true);
  expect(await page.getByTestId('roll-winner-table').textContent()).toBe('Bartholomew_1999');
  expect(await page.getByTestId('roll-winner-net').textContent()).toBe('Yours');
  const left = Number(await page.getByTestId('roll-count').textContent());
  await page.clock.runFor((left - 2) * 1000);
  expect(await page.getByTestId('roll-count').textContent()).toBe('2');
  await page.clock.runFor(2200);
  expect(await page.getByTestId('roll-overlay').count()).toBe(0);
  await page.close();
});
