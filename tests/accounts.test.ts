import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { DebugApi } from '#client/app/debugApi';
import { openGame, sizes, until } from './browser';
import { startSite } from './site';

declare global {
  var __brim: DebugApi;
}

/** Presses one after the other, each as soon as it is there. */
async function press(page: Page, ...testIds: string[]): Promise<void> {
  for (const testId of testIds) await page.getByTestId(testId).dispatchEvent('click');
}

async function fill(page: Page, fields: Readonly<Record<string, string>>): Promise<void> {
  for (const [testId, text] of Object.entries(fields)) await page.getByTestId(testId).fill(text);
}

const anna = { 'auth-username': 'Anna', 'auth-password': 'correct horse ' }; // the last space counts

it('a new player earns XP with the first match, though its report is lost at first, and finds it and the chosen paddle on another device', async () => {
  const { page, finish } = await openGame({ path: '/?debug' });
  let reports = 0;
  await page.route('**/api/me/results', (route) => {
    if (++reports === 1) return route.abort();
    const result = route.request().postDataJSON();
    return route.continue({ postData: { ...result, durationS: 60 } }); // the shortest ones don't count
  });
  await press(page, 'menu-signin', 'auth-toggle');
  await fill(page, anna);
  await press(page, 'auth-submit');
  await page.getByTestId('menu-account').waitFor();
  await press(page, 'menu-single', 'single-quick', 'difficulty-easy', 'paddle-control-quick', 'start-quick');
  await page.waitForFunction(() => __brim.state() !== null);
  await page.evaluate(() => {
    __brim.setScore([0, 10]);
    __brim.shot('side'); // hits the side of the table: the player's fault
  });
  await page.getByText('+4 XP').waitFor();
  await press(page, 'result-menu');
  expect(await page.getByTestId('xp-label').textContent()).toBe('4/250 XP');
  await finish();

  const other = await openGame(sizes.portrait);
  await press(other.page, 'menu-signin');
  await fill(other.page, anna);
  await press(other.page, 'auth-submit');
  expect(await other.page.getByTestId('xp-label').textContent()).toBe('4/250 XP');
  await press(other.page, 'menu-single', 'single-quick');
  expect(await other.page.getByTestId('paddle-control-quick').getAttribute('aria-checked')).toBe('true');
  await other.finish();
});

it('a match counts whose player closes the page right after the last point', async () => {
  const { page, finish } = await openGame({ path: '/?debug' });
  await press(page, 'menu-signin', 'auth-toggle');
  await fill(page, { ...anna, 'auth-username': 'Hasty' });
  await press(page, 'auth-submit');
  await page.getByTestId('menu-account').waitFor();
  await press(page, 'menu-playnow');
  await page.waitForFunction(() => __brim.state() !== null);
  await page.evaluate(() => {
    const send = window.fetch;
    window.fetch = (url, { body, ...rest } = {}) => {
      const told = String(body).replace(/"durationS":[\d.]+/, '"durationS":60'); // the shortest ones don't count
      return send(url, body ? { ...rest, body: told } : rest);
    };
    __brim.setScore([0, 10]);
    __brim.shot('side');
  });
  await page.waitForFunction(() => __brim.state()?.score.winner === 1);
  await page.close({ runBeforeUnload: true }); // of a browser that stays open

  const later = await openGame();
  await press(later.page, 'menu-signin');
  await fill(later.page, { ...anna, 'auth-username': 'Hasty' });
  await press(later.page, 'auth-submit');
  expect(await later.page.getByTestId('xp-label').textContent()).toBe('4/250 XP');
  await later.finish();
  await finish();
});

it('a browser that deletes what a page has stored signs nobody out, and nobody in again', async () => {
  const { page, finish } = await openGame();
  const comeBack = async () => {
    await page.evaluate(() => localStorage.clear());
    await page.reload();
  };
  await press(page, 'menu-signin', 'auth-toggle');
  await fill(page, { ...anna, 'auth-username': 'Rare_guest' });
  await press(page, 'auth-submit');
  await page.getByTestId('menu-account').waitFor();
  await comeBack();
  await page.getByTestId('menu-account').getByText('Rare_guest').waitFor();

  await page.route('**/api/auth/logout', (route) => route.abort()); // the server never hears of it
  await press(page, 'menu-settings', 'settings-open-account', 'account-signout');
  await page.getByTestId('account-signout').waitFor({ state: 'detached' });
  const asked: string[] = [];
  page.on('request', (request) => asked.push(new URL(request.url()).pathname));
  await comeBack();
  await page.getByTestId('menu-signin').waitFor();
  await page.waitForLoadState('networkidle');
  expect(asked.filter((path) => /^\/api\/(auth|me)/.test(path))).toEqual([]); // nor of a first visit
  await finish();
});

/** The game for one player, who is asked for an address. It ends with the test. */
async function startMailSite() {
  const outbox = mkdtempSync(join(tmpdir(), 'kestrova-mail-'));
  const site = await startSite({ MAIL_OUTBOX: outbox });
  onTestFinished(async () => {
    await site.stop();
    rmSync(outbox, { recursive: true });
  });
  return {
    address: site.address,
    /** The secret in the link of the first mail of a kind, or of a later one. */
    linkOf: (kind: 'confirm' | 'reset', number = 1) =>
      vi.waitFor(
        () => {
          const mails = readdirSync(outbox)
            .toSorted()
            .map((name) => readFileSync(join(outbox, name), 'utf8'));
          const token = mails.flatMap((mail) => mail.match(`${kind}=(\\S+)`)?.[1] ?? [])[number - 1];
          if (!token) throw new Error(`No such ${kind} link in the mails.`);
          return token;
        },
        { timeout: 30_000, interval: 100 },
      ),
  };
}

it('who follows a friend’s link plays as a guest until the address is confirmed, and then no tab asks for it', async () => {
  const site = await startMailSite();
  const { page, finish } = await openGame({ path: `${site.address}/?join=ABC234` });
  await fill(page, {
    'invite-email': 'Ben@example.com',
    'invite-username': 'Ben',
    'invite-password': ' correct horse ',
  });
  const signUp = page.waitForRequest(/\/api\/auth\/register$/);
  await press(page, 'invite-submit');
  // And no wish for news, which nobody has asked about.
  const told = { username: 'Ben', email: 'ben@example.com', password: ' correct horse ' };
  expect((await signUp).postDataJSON()).toEqual({ ...told, country: expect.any(String) });
  await press(page, 'friend-guest-join');
  await page.getByText('There is no game with that code.').waitFor(); // by the server, which lets guests ask
  await press(page, 'lobby-back', 'friend-back');
  const banner = '[data-testid="email-banner"]';
  await page.waitForSelector(banner);

  const tab = await page.context().newPage();
  await tab.goto(`${site.address}/?gfx=low&confirm=${await site.linkOf('confirm')}`);
  await press(tab, 'email-continue');
  await tab.getByTestId('main-menu').waitFor();
  expect(await tab.locator(banner).count()).toBe(0);
  await tab.close();
  // Back in the first one:
  await until(page, `dispatchEvent(new Event('focus')) && !document.querySelector('${banner}')`);
  await finish();
});

it('who sets a new password before opening the link is offered another, and puts off an address once a visit', async () => {
  const site = await startMailSite();
  const { page, finish } = await openGame({ path: site.address });
  const signIn = async (): Promise<void> => {
    await press(page, 'menu-signin');
    await fill(page, anna);
    await press(page, 'auth-submit');
  };
  await fetch(`${site.address}/api/auth/register`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ username: 'Anna', password: anna['auth-password'], country: 'GB' }),
  });
  await signIn();
  await press(page, 'email-wall-later', 'menu-settings', 'settings-open-account', 'account-signout');
  await signIn();
  await press(page, 'menu-settings', 'settings-open-account', 'account-email-change');
  await fill(page, { 'account-email-input': 'anna@example.com' });
  await press(page, 'account-email-submit');
  const link = (secret: string): string => `${site.address}/?gfx=low&confirm=${secret}`;
  const first = await site.linkOf('confirm');
  await press(page, 'account-password-open');
  await fill(page, {
    'account-password-current': anna['auth-password'],
    'account-password-new': 'battery staple',
    'account-password-confirm': 'battery staple',
  });
  await press(page, 'account-password-submit');
  await page.getByTestId('account-password-done').waitFor();

  await page.goto(link(first));
  await page.getByText('a•••@example.com is not confirmed yet').waitFor();
  await press(page, 'email-resend');
  await page.goto(link(await site.linkOf('confirm', 2)));
  await page.getByTestId('email-confirmed').waitFor();
  await finish();
});

it('a forgotten password is replaced by a link in the mail, which works once, though the address was never confirmed and the account is deleted', async () => {
  const site = await startMailSite();
  const { linkOf } = site;
  const email = 'anna@example.com';
  const password = 'correct horse';
  const call = async (method: string, path: string, body: object, token = '') => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
    return (await fetch(site.address + path, { method, headers, body: JSON.stringify(body) })).json();
  };
  const signUp = { username: 'Anna', email, password, country: 'GB' };
  const { token } = await call('POST', '/api/auth/register', signUp);
  await call('DELETE', '/api/me', { password }, token);

  const { page, finish } = await openGame({ path: site.address });
  await press(page, 'menu-signin', 'auth-forgot');
  await fill(page, { 'forgot-email': email });
  await press(page, 'forgot-submit');
  await page.getByTestId('forgot-sent').waitFor();

  const link = `${site.address}/?gfx=low&reset=${await linkOf('reset')}`;
  await page.goto(link);
  await fill(page, { 'reset-password': 'battery staple', 'reset-password2': 'battery staple' });
  expect(page.url()).not.toContain('reset');
  expect(await page.getByTestId('reset-menu').textContent()).toContain('For Anna.');
  await press(page, 'reset-submit', 'reset-continue', 'deletion-cancelled-ok');
  expect(await page.getByTestId('menu-account').textContent()).toContain('Anna');
  const tab = await page.context().newPage();
  await tab.goto(`${site.address}/?gfx=low`);
  await tab.getByTestId('menu-account').waitFor();
  await press(page, 'menu-settings', 'settings-open-account', 'account-password-open');
  await fill(page, {
    'account-password-current': 'battery staple',
    'account-password-new': 'correct horse',
    'account-password-confirm': 'correct horse',
  });
  await press(page, 'account-password-submit');
  await page.getByTestId('account-password-done').waitFor();
  const wallet = tab.waitForResponse(/\/api\/store$/);
  await press(tab, 'menu-looks');
  await wallet;
  await press(tab, 'looks-back');
  await tab.getByTestId('menu-account').waitFor(); // it goes on with the new sign-in
  await tab.close();
  await page.goto(link);
  await page.getByTestId('reset-expired').waitFor();
  await finish();
});
