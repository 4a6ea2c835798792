import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import { launchBrowser, sizes } from './browser';

/** Google's script, as far as the game knows it. */
const toyGoogle = `google = { accounts: { id: {
  initialize: (options) => Object.assign(google, options),
  renderButton: (place) => {
    place.textContent = 'Google';
    place.onclick = () => google.callback({ credential: 'forgetful' });
  },
} } }`;

/** The account's screens on their gallery page, with the real client before a toy of a server. */
async function openScreen(name: string, size: keyof typeof sizes = 'desktop'): Promise<Page> {
  const page = await (await launchBrowser()).newPage(sizes[size]);
  await page.clock.install();
  await page.route('https://accounts.google.com/**', (route) => route.fulfill({ body: toyGoogle }));
  await page.goto(`${inject('gallery')}account.html#${name}`);
  await page.waitForSelector('.screen');
  return page;
}

/** `hold` and `release` the server's answers; `news` changes the operators' settings, which draws the screen anew. */
const happen = (page: Page, event: 'hold' | 'release' | 'news'): Promise<boolean> =>
  page.evaluate((name) => dispatchEvent(new Event(name)), event);

const shownScreen = (page: Page): Promise<string | null> =>
  page.locator('.menus > .screen').getAttribute('data-testid');

async function fill(page: Page, fields: Readonly<Record<string, string>>): Promise<void> {
  for (const [testId, text] of Object.entries(fields)) await page.getByTestId(testId).fill(text);
}

const login = { 'auth-username': 'Anna', 'auth-password': 'correct horse' };

/** What the game, or its server, is asked next. */
const nextWish = async (page: Page): Promise<string> =>
  (await page.waitForEvent('console', (message) => message.type() === 'info')).text();

it('asks no account of a friend who follows the link as a guest', async () => {
  const page = await openScreen('invite');
  const wish = nextWish(page);
  await page.getByTestId('invite-guest').click();
  expect(await wish).toBe('online {"kind":"join","code":"ABC234","guest":true}');
  await page.close();
});

it.each([
  ['the account that was forgotten', 'google-older'],
  ['a second one, if that is wanted', 'google-name-submit'],
])('Google leads an invited player into %s, and on to the friend’s room', async (_, way) => {
  const page = await openScreen('invite-mail');
  const wishes: string[] = [];
  page.on('console', (message) => wishes.push(message.text()));
  await page.locator('.google-button').click();
  await page.getByTestId(way).click();
  if (way === 'google-older') {
    await page.getByTestId('auth-forgot').click();
    expect(await page.getByTestId('forgot-email').inputValue()).toBe('marguerite@example.com');
    await page.getByTestId('forgot-back').click();
    expect(await page.getByTestId('auth-username').inputValue()).toBe('Marguerite_2nd');
    await page.keyboard.type('correct horse');
    await page.keyboard.press('Enter');
  }
  await expect.poll(() => wishes).toContain('online {"kind":"join","code":"ABC234"}');
  await page.close();
});

it('signing out asks first while the device holds tour matches that the account hasn’t got', async () => {
  const page = await openScreen('account');
  const keep = (pending: object[]) =>
    page.evaluate(
      (record) => localStorage.setItem('brimvale.tour.v2:me', record),
      JSON.stringify({ pending }),
    );
  await keep([{}]);
  await page.getByTestId('account-signout').click();
  await page.getByTestId('signout-unsent').waitFor();
  await page.getByTestId('signout-cancel').click();
  await keep([]);
  await page.getByTestId('account-signout').click();
  await page.getByTestId('menu-signin').waitFor();
  await page.close();
});

it('who signs in with Google only deletes the account by typing its name', async () => {
  const page = await openScreen('account-google');
  await page.getByTestId('account-delete-open').click();
  await fill(page, { 'account-delete-username': 'marguerite_2nd' });
  const wish = nextWish(page);
  await page.getByTestId('account-delete-confirm').click();
  expect(await wish).toBe('DELETE /api/me {"confirm":"marguerite_2nd"}');
  await page.getByTestId('account-deleted').waitFor();
  await page.close();
});

it('a sign-in that is answered after the player went back leaves the screen alone', async () => {
  const page = await openScreen('signin');
  await fill(page, login);
  await happen(page, 'hold');
  await page.getByTestId('auth-submit').click();
  await page.getByTestId('auth-back').click();
  const answered = page.waitForFunction(() => localStorage.getItem('brimvale.auth.v1')?.includes('toy'));
  await happen(page, 'release');
  await answered;
  expect(await shownScreen(page)).toBe('main-menu');
  await page.close();
});

it('news of the server change the form under the player and lose neither a letter nor the answer', async () => {
  const page = await openScreen('register');
  await fill(page, login);
  expect(await page.getByTestId('auth-email').count()).toBe(0);
  await happen(page, 'news');
  await page.keyboard.type('!'); // still in the password
  await fill(page, { 'auth-email': ' Anna@Example.com ' });
  expect(await page.getByTestId('auth-password').inputValue()).toBe('correct horse!');

  await happen(page, 'hold');
  await page.getByTestId('auth-submit').click();
  await happen(page, 'news');
  expect(await page.getByTestId('auth-submit').textContent()).toBe('Creating…');
  await happen(page, 'release');
  await page.getByTestId('account-menu').waitFor();
  await page.close();
});

it('says at the field what the server refused, and lets the player try again', async () => {
  const page = await openScreen('register');
  await fill(page, { ...login, 'auth-username': 'taken' });
  await page.getByTestId('auth-password').press('Enter');
  await page.getByText('That name is taken.').waitFor();
  expect(await page.evaluate(() => document.activeElement?.id)).toBe('auth-username');
  expect(await page.getByTestId('auth-password').inputValue()).toBe('correct horse');
  await fill(page, { 'auth-username': 'free' });
  expect(await page.getByTestId('auth-username-error').count()).toBe(0);
  await page.getByTestId('auth-submit').click();
  await page.getByTestId('account-menu').waitFor();
  await page.close();
});

it('gives the button back when the server does not answer, and still takes a late answer', async () => {
  const page = await openScreen('signin');
  await fill(page, login);
  await happen(page, 'hold');
  await page.getByTestId('auth-submit').click();
  expect(await page.getByTestId('auth-submit').isDisabled()).toBe(true);
  await page.clock.fastForward(60_000);
  expect(await page.getByTestId('auth-error').textContent()).toContain('not answered');
  expect(await page.getByTestId('auth-submit').isEnabled()).toBe(true);
  await happen(page, 'release');
  await page.getByTestId('account-menu').waitFor();
  await page.close();
});

it('a look at "Forgot password?" does not change where the sign-in leads', async () => {
  const page = await openScreen('signin');
  for (const button of ['auth-forgot', 'forgot-back']) await page.getByTestId(button).click();
  await fill(page, login);
  await page.getByTestId('auth-submit').click();
  await page.getByTestId('account-menu').waitFor();
  await page.close();
});

it.each([
  ['email-wall', 'email', 'main-menu'],
  ['invited-wall', 'email', 'friend-menu'],
  ['email-change', 'email', 'main-menu'],
  ['email', 'account-email', 'account-email-change'],
])(
  'a new address on "%s" that needs proof is taken with the password, asked for right there',
  async (screen, field, returnsTo) => {
    const page = await openScreen(screen);
    await fill(page, { [`${field}-input`]: 'new@example.com' });
    await page.getByTestId(`${field}-submit`).press('Enter');
    const password = page.getByLabel('Password of Marguerite_2nd');
    await password.fill('wrong');
    await password.press('Enter');
    await page.getByText('Wrong username or password.').waitFor();
    await password.fill('correct horse');
    await password.press('Enter');
    await page.getByTestId(returnsTo).waitFor();
    await page.close();
  },
);

it.each([
  ['Anna', 'email-wall'],
  ['Somebody', 'main-menu'],
])(
  'who has no password signs in again for a new address, stays signed in until then, and as "%s" goes on to "%s"',
  async (name, leadsTo) => {
    const page = await openScreen('email-wall-google');
    await fill(page, { 'email-input': 'new@example.com' });
    const signInAgain = async (): Promise<void> => {
      for (const button of ['email-submit', 'email-reauth']) await page.getByTestId(button).click();
    };
    await signInAgain();
    await page.getByTestId('auth-back').click();
    expect(await page.getByTestId('email-wall-name').textContent()).toBe('Marguerite_2nd');
    expect(await page.getByTestId('email-input').inputValue()).toBe('new@example.com');
    await signInAgain();
    await fill(page, { ...login, 'auth-username': name });
    await page.getByTestId('auth-submit').click();
    await page.getByTestId(leadsTo).waitFor();
    await page.close();
  },
);

it('"Later" leads past the wall for this visit, and online play offers to add the address', async () => {
  const page = await openScreen('email-wall');
  for (const button of ['email-wall-later', 'menu-multi']) await page.getByTestId(button).click();
  expect(await page.getByTestId('online-locked').textContent()).toContain('Add your email to play online.');
  for (const button of ['email-change', 'email-change-back', 'multi-back']) {
    await page.getByTestId(button).click();
  }
  expect(await shownScreen(page)).toBe('main-menu');
  await page.close();
});

it.each([
  ['invited-walls', 'rename-wall'],
  ['invited-wall', 'locked-guest-offer'],
])('"Later" on "%s" leads on to "%s"', async (screen, leadsTo) => {
  const page = await openScreen(screen);
  await page.getByTestId('email-wall-later').click();
  await page.getByTestId(leadsTo).waitFor();
  await page.close();
});

it('the account page keeps what was typed when the account changes, and what was ticked when the server refuses', async () => {
  const page = await openScreen('rename');
  await page.keyboard.type('Newcomer');
  await happen(page, 'news');
  expect(await page.getByTestId('rename-input').inputValue()).toBe('Newcomer');
  await page.getByTestId('rename-submit').click();
  await page.getByTestId('rename-open').waitFor();
  expect(await page.getByTestId('account-name').textContent()).toBe('Newcomer');
  const news = page.getByTestId('account-news');
  for (const _ of ['accepted', 'refused']) {
    await news.click();
    await expect.poll(() => news.isEnabled()).toBe(true);
    expect(await news.isChecked()).toBe(true);
  }
  await page.close();
});

it('keeps the field in use, and the button below it, above the soft keyboard', async () => {
  const page = await openScreen('register-mail', 'portrait');
  await page.getByTestId('auth-password').focus();
  // As on phones: the page keeps its height, and the keyboard lies over its lower half.
  await page.evaluate(() => {
    const viewport = window.visualViewport ?? new EventTarget();
    Object.defineProperty(viewport, 'height', { value: 420 });
    viewport.dispatchEvent(new Event('resize'));
  });
  await page.waitForSelector('.kbd-open .screen');
  await page.clock.runFor(100);
  const field = await page.getByTestId('auth-password').boundingBox();
  const button = await page.getByTestId('auth-submit').boundingBox();
  expect(field?.y).toBeGreaterThan(0);
  expect(button && button.y + button.height).toBeLessThanOrEqual(420);
  await page.close();
});
