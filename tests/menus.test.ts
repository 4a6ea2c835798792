import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import type * as BackButton from '#client/app/backButton';
import { launchBrowser, openGame, sizes } from './browser';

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

it('starts an arcade match by the level and the rules on the screen', async () => {
  const page = await openMenus('arcade');
  await page.getByTestId('difficulty-pro').click();
  await page.getByTestId('arcade-wind-arcade').click();
  const started = page.waitForEvent('console', (message) => message.text().startsWith('quick match'));
  await page.getByTestId('start-arcade').click();
  const [, level, rules] = await Promise.all((await started).args().map((value) => value.jsonValue()));
  expect([level, rules]).toEqual(['pro', { wind: true, bigBall: false, slowMo: false }]);
});

it.each(['running', 'online', 'card', 'over'])(
  'says what it costs by now to leave an online match: pause-%s',
  async (menu) => {
    const page = await openMenus(`pause-${menu}`);
    const leave = () => page.getByTestId('quit').textContent();
    expect(await leave()).toBe('Leave match (forfeit)');
    await page.evaluate(() => dispatchEvent(new Event('news')));
    await expect.poll(leave).toBe('Leave match');
    await page.evaluate(() => dispatchEvent(new Event('news')));
    await expect.poll(leave).toBe('Leave match (forfeit)');
  },
);

it('takes the phone’s back button over a paused drill for "Resume", not for "Back to Spin Lab"', async () => {
  const page = await openMenus('pause-drill');
  const phone = await page.evaluateHandle<typeof BackButton>(`import('/src/client/app/backButton.ts')`);
  const done = await phone.evaluate(({ onBackButton }) => {
    const calls: string[] = [];
    onBackButton({
      consent: { canGoBack: false, current: null, dismiss: () => false, isShown: false },
      court: { isMatchAtStake: false, moment: 'pause' },
      menus: { root: document.body },
      pausing: { pause: () => calls.push('pause'), toggle: () => calls.push('resume') },
    });
    return calls;
  });
  expect(done).toEqual(['resume']);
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

it('leaves the new rating in sight when it tells of a new level, on a phone held sideways', async () => {
  const page = await openMenus('played-with', 'landscape');
  const [words, toast] = await page.evaluate(() => {
    const rating = document.createRange();
    rating.selectNodeContents(document.querySelector('.rating-line') ?? document);
    const level = document.querySelector('.level-toast.show') ?? document.body;
    return [rating, level].map((place) => place.getBoundingClientRect().toJSON());
  });
  expect(toast.left).toBeGreaterThan(words.right);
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

/** A new player in the real game, who has just opened it again. `onReturn` comes before that. */
async function comeBack(page: Page, name: string, onReturn: () => Promise<unknown>): Promise<void> {
  await page.getByTestId('consent-necessary').click();
  await page.getByTestId('menu-signin').click();
  await page.getByTestId('auth-toggle').click();
  await page.getByTestId('auth-username').fill(name);
  await page.getByTestId('auth-password').fill('correct horse');
  await page.getByTestId('auth-submit').click();
  await page.getByTestId('menu-account').waitFor();
  await onReturn();
  await page.reload();
}

it('asks no player to sign in whose account the server can’t tell of', async () => {
  const { page, finish } = await openGame();
  await comeBack(page, 'Patient', () => page.route('**/api/me', (route) => route.abort()));
  await page.getByTestId('menu-looks').click();
  await page.getByTestId('looks-tab-paddle').click();
  await page.getByTestId('look-paddle-cobalt').click();
  expect(await page.getByTestId('look-detail').innerText()).toContain('can’t be reached');
  await page.getByTestId('store-section-inventory').click();
  expect(await page.getByTestId('inv-body').innerText()).toContain('can’t be reached');
  await finish();
});

it('brings a gift after a failure, names it though its look is new, counts its Bolts, and leaves a closed inbox closed', async () => {
  const { page, finish } = await openGame();
  let bolts = 100;
  const gift = { kind: 'gift', title: '', body: '', bolts: 250, looks: ['paddle-koi'], seenAt: null };
  let letters = [1, 2].map((id) => ({ ...gift, id, createdAt: id }));
  let isDown = true;
  const failed = page.waitForEvent('requestfailed', (request) => request.url().endsWith('/messages'));
  await comeBack(page, 'Lucky', async () => {
    const { user } = await page.evaluate(async () => {
      const { token } = JSON.parse(localStorage.getItem('brimvale.auth.v1') ?? '{}');
      localStorage.removeItem('brimvale.catalog');
      return (await fetch('/api/me', { headers: { authorization: `Bearer ${token}` } })).json();
    });
    const me = () => ({ user: { ...user, unreadMessages: letters.length } });
    await page.route('**/api/me', (route) => route.fulfill({ json: me() }));
    await page.route('**/api/store', (route) => route.fulfill({ json: { bolts } }));
    await page.route('**/api/me/messages', (route) =>
      isDown ? route.abort() : route.fulfill({ json: { messages: letters } }),
    );
    await page.route('**/api/me/messages/1/seen', (route) => {
      letters = letters.slice(1);
      return route.fulfill({ json: me() });
    });
  });
  await failed;
  await page.getByTestId('menu-settings').click();
  isDown = false;
  await page.getByTestId('settings-back').click();
  await page.getByTestId('inbox').getByText('Koi Pond').waitFor();

  bolts = 350; // they came while the page was open
  const marked = page.waitForResponse('**/seen');
  const askedAgain = page.waitForResponse('**/api/me/messages');
  await page.keyboard.press('Escape');
  await marked;
  await page.getByTestId('menu-bolts').getByText('350').waitFor();
  await page.getByTestId('menu-settings').click();
  await page.getByTestId('settings-back').click();
  await askedAgain;
  await page.evaluate(() => new Promise(requestAnimationFrame));
  expect(await page.getByTestId('inbox').count()).toBe(0);
  await finish();
});
