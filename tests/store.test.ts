import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import type { LooksHandle } from '#looks/looksHandle';
import { launchBrowser, openGame, until } from './browser';

declare global {
  var __brimLooks: LooksHandle;
}

/** The Store on its gallery page, where a toy of a server sells. The player has 1,250 Bolts; Lava costs 500. */
async function openStore(sheet: string): Promise<Page> {
  const page = await (await launchBrowser()).newPage();
  await page.goto(`${inject('gallery')}../../looks/store/gallery/store.html#${sheet}`);
  await page.getByTestId('looks-menu').waitFor();
  return page;
}

const setToy = (page: Page, change: object): Promise<unknown> =>
  page.evaluate((values) => Object.assign(Reflect.get(window, 'toy'), values), change);

const press = (page: Page, testId: string): Promise<void> => page.getByTestId(testId).click();
const textOf = (page: Page, testId: string): Promise<string> => page.getByTestId(testId).innerText();

it('sells at no other price than the one that the player agreed to, and nothing else', async () => {
  const page = await openStore('paddles');
  await page.evaluate(() => {
    // A double press: the second half agrees to nothing.
    for (const on of ['store-buy', 'store-buy-confirm']) {
      document.querySelector<HTMLElement>(`[data-testid="${on}"]`)?.click();
    }
  });
  await setToy(page, { priceRise: 100 });
  await press(page, 'store-buy-confirm');
  expect(await textOf(page, 'looks-error')).toBe('The price has changed. Look again.');
  expect(await textOf(page, 'store-balance')).toBe('1,250');

  expect(await textOf(page, 'store-buy')).toContain('600'); // asks anew
  await press(page, 'store-buy');
  await press(page, 'store-buy-confirm');
  expect(await textOf(page, 'store-bought')).toBe('Lava is yours.');
  expect(await textOf(page, 'store-balance')).toBe('650');

  await press(page, 'looks-tab-featured');
  await press(page, 'store-buy');
  await setToy(page, { daysPassed: 1 }); // another deal at the same price
  await press(page, 'store-buy-confirm');
  await page.getByTestId('looks-error').waitFor();
  expect(await page.getByTestId('store-buy-confirm').count()).toBe(0);
});

it('knows a purchase whose answer was lost, and sells nothing twice', async () => {
  const page = await openStore('paddles');
  await setToy(page, { losesAnswers: true });
  await press(page, 'store-buy');
  await press(page, 'store-buy-confirm');
  expect(await textOf(page, 'store-bought')).toBe('Lava is yours.');
  expect(await textOf(page, 'store-balance')).toBe('750');
  expect(await page.getByTestId('store-buy').count()).toBe(0);
});

it('keeps the shelf and the focus where they were while the player tries looks on, and while Bolts come in', async () => {
  const page = await openStore('paddles');
  const scrolled = (): Promise<number> => page.getByTestId('looks-grid').evaluate((shelf) => shelf.scrollTop);
  await page.getByTestId('look-paddle-phoenix').focus();
  const before = await scrolled();
  expect(before).toBeGreaterThan(0);
  await page.keyboard.press('Enter');
  expect(await page.getByTestId('look-detail').innerText()).toContain('Phoenix');
  await page.evaluate('toy.bolts = 1300, toy.refreshStore()'); // the last match was counted late
  await page.getByTestId('store-balance').getByText('1,300').waitFor();
  expect(await scrolled()).toBe(before);
  expect(await page.evaluate(() => document.activeElement?.getAttribute('data-testid'))).toBe(
    'look-paddle-phoenix',
  );
});

it('sells a set, and the Inventory puts on what is owned', async () => {
  const page = await openStore('featured');
  await page.locator('[data-testid^="store-set-"]').first().click();
  await press(page, 'store-buy');
  await press(page, 'store-buy-confirm');
  expect(await textOf(page, 'store-bought')).toContain('set is yours');
  await press(page, 'store-section-inventory');
  await press(page, 'inv-tab-ball');
  await press(page, 'inv-ball-pearl');
  await press(page, 'look-equip');
  await page.getByTestId('look-equipped').waitFor();
});

async function signUp(page: Page, name: string): Promise<void> {
  await press(page, 'auth-toggle');
  await page.getByTestId('auth-username').fill(name);
  await page.getByTestId('auth-password').fill('correct horse');
  await press(page, 'auth-submit');
}

it('a new player buys a first look, wears it in a match, and the opponent sees it', async () => {
  const { page: buyer, finish } = await openGame({ path: '/?debug' });
  await press(buyer, 'consent-necessary');
  await press(buyer, 'menu-looks');
  await press(buyer, 'looks-signin');
  await signUp(buyer, 'Shopper');
  await press(buyer, 'looks-tab-paddle');
  await press(buyer, 'look-paddle-cobalt');
  const price = Number(/\d+/.exec(await textOf(buyer, 'store-buy'))); // less on some days
  await press(buyer, 'store-buy');
  await press(buyer, 'store-buy-confirm');
  expect(await textOf(buyer, 'store-bought')).toBe('Cobalt is yours.');
  expect(await textOf(buyer, 'store-balance')).toBe(String(100 - price));
  await press(buyer, 'look-equip');
  await buyer.getByTestId('look-equipped').waitFor();
  await press(buyer, 'looks-back');

  const { page: opponent, finish: finishOpponent } = await openGame({ path: '/?debug' });
  await press(opponent, 'consent-necessary');
  await press(opponent, 'menu-signin');
  await signUp(opponent, 'Onlooker');
  await opponent.getByTestId('menu-account').waitFor();
  for (const page of [buyer, opponent]) await press(page, 'menu-multi');
  for (const page of [buyer, opponent]) {
    await until(page, '__brim.state() !== null');
    const paddles = await page.evaluate(
      '[__brim.side(), 1 - __brim.side()].map((side) => __brimLooks.shown().sides[side].paddle)',
    );
    const bought = ['paddle-cobalt', 'paddle-classic'];
    expect(paddles).toEqual(page === buyer ? bought : bought.toReversed());
  }
  await Promise.all([finish(), finishOpponent()]);
});
