import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openGame, sizes } from './browser';
import { type Site, startSite } from './site';

const olga = { username: 'Olga', password: 'correct horse' };
const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-console-'));
let site: Site;
let token = '';

const ask = async (method: string, path: string, body: object | null) => {
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
  const reply = await fetch(site.address + path, { method, headers, body: body && JSON.stringify(body) });
  return reply.json();
};

beforeAll(async () => {
  site = await startSite({ DATA_DIR: dataDir });
  ({ token } = await ask('POST', '/api/auth/register', { ...olga, country: 'GB' }));
  const env = { ...process.env, DATA_DIR: dataDir };
  execFileSync(process.execPath, ['dist/server/main.js', 'owner', olga.username], { env });
});

afterAll(async () => {
  await site.stop();
  rmSync(dataDir, { recursive: true });
});

async function openConsole(tab: string) {
  const { page, finish } = await openGame({ path: `${site.address}/admin#${tab}` });
  const control = (testId: string) => page.getByTestId(testId);
  const signIn = async () => {
    await control('admin-username').fill(olga.username);
    await control('admin-password').fill(olga.password);
    await control('admin-login').click();
  };
  return { page, control, signIn, finish };
}

it('the server’s clock counts, a kill switch sends searching players home, and what operators edit at the same time adds up', async () => {
  const hour = 3_600_000;
  const now = Date.now();
  const banner = { text: 'Cup today', link: null, startsAt: now - hour, endsAt: null };
  const maintenance = { startsAt: now - 3 * hour, endsAt: now - hour };
  await ask('PUT', '/api/admin/config', { patch: { banner, maintenance }, note: null });
  const game = await openGame({ path: site.address, clock: now - 2 * hour });
  await game.page.getByText('Cup today').waitFor();
  await game.page.getByTestId('menu-multi').dispatchEvent('click');
  await game.page.getByText('Looking for another guest').waitFor();

  const { page, control, signIn, finish } = await openConsole('settings');
  await signIn();
  await control('admin-banner-on').check();
  await control('admin-banner-text').fill('Cup on Sunday');

  const anotherChanges = (patch: object) => ask('PUT', '/api/admin/config', { patch, note: null });
  await anotherChanges({ disabled: { friendRooms: true } });
  await control('admin-switch-ranked').click();
  await control('reason-cancel').click();
  await control('admin-switch-guests').click();
  await control('reason-ok').click();
  await game.page.getByText('Guest play is off right now.').waitFor();
  await game.finish();

  await anotherChanges({ disabled: { google: true }, xp: { onlineWin: 120 } });
  await control('admin-settings-save').click();
  await page.getByText('Settings saved.').waitFor();
  expect(await control('admin-config-onlineWin').inputValue()).toBe('120');
  expect(await ask('GET', '/api/admin/config', null)).toMatchObject({
    config: {
      banner: { text: 'Cup on Sunday' },
      disabled: { friendRooms: true, guests: true, google: true, ranked: false },
      xp: { onlineWin: 120 },
    },
  });
  await finish();
});

it('on a flag’s page operators undo nothing of each other’s, save nothing half-typed and pick no wrong player', async () => {
  const flag = '/api/admin/flags/menu.play_now';
  const on = {
    kind: 'boolean',
    description: 'Big door',
    enabled: true,
    default: true,
    rules: [],
    rolloutBp: 0,
    salt: 'salt',
    serve: false,
    serverOnly: false,
    owner: null,
    expiresAt: null,
  };
  await ask('POST', '/api/admin/flags', { key: 'menu.play_now', body: on });
  const { page, control, signIn, finish } = await openConsole('flags/menu.play_now');
  await signIn();
  await control('admin-flag-kill').click();
  const off = { ...on, enabled: false, description: 'Big door: hides the others' };
  await ask('PUT', flag, { body: off, expectedVersion: 1 });
  await control('reason-ok').click();
  expect(await control('admin-toast').textContent()).toContain('Someone saved this flag meanwhile');
  expect(await ask('GET', flag, null)).toMatchObject({ flag: off });

  const killSwitch = (checked: boolean) => page.getByRole('switch', { checked });
  await killSwitch(false).waitFor();
  await control('admin-flag-description').fill('Big door: hi');
  await killSwitch(false).click();
  await control('reason-ok').click();
  await killSwitch(true).waitFor();
  expect(await ask('GET', flag, null)).toMatchObject({ flag: { ...off, enabled: true } });

  const search = control('admin-flag-override-search');
  await search.fill('Olga');
  await control('admin-flag-override-search-result').waitFor();
  await search.fill('Otto');
  await search.press('Enter');
  expect(await control('admin-flag-override-who').textContent()).toBe('No player picked.');
  await finish();
});

it('a voided match leaves its XP to the player when the operator says so', async () => {
  const win = { mode: 'quick', difficulty: 'pro', won: true, scoreFor: 11, scoreAgainst: 3, durationS: 60 };
  const { xp } = await ask('POST', '/api/me/results', win);
  const { items } = await ask('GET', '/api/admin/matches', null);
  const { control, signIn, finish } = await openConsole(`matches/${items[0].id}`);
  await signIn();
  await control('admin-match-void').click();
  await control('admin-void-reverse').uncheck();
  await control('reason-text').fill('Played by a script');
  await control('reason-typed').fill('void');
  await control('reason-ok').click();
  await control('admin-match-voided').waitFor();
  expect((await ask('GET', '/api/me', null)).user.xp).toBe(xp.gained);
  await finish();
});

it('a ban whose answer got lost stands there at once, and nobody gives a second one unawares', async () => {
  const { user } = await ask('POST', '/api/auth/register', { ...olga, username: 'Pia', country: 'GB' });
  const { page, control, signIn, finish } = await openConsole(`players/${user.id}`);
  await page.route('**/bans', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await signIn();
  await control('admin-ban-reason').fill('Rude');
  await control('admin-ban-create').click();
  await control('reason-cancel').click();
  await control('admin-ban-create').click();
  await control('reason-text').fill('Seen by Olga');
  await control('reason-ok').click();
  await control('admin-bans-active').getByText('Rude').first().waitFor();
  await control('admin-ban-create').click();
  await page.getByText('Pia is banned already.').waitFor();
  const { player } = await ask('GET', `/api/admin/players/${user.id}`, null);
  expect(player.bans).toMatchObject([{ reason: 'Rude', note: 'Seen by Olga', endsAt: expect.any(Number) }]);
  await finish();
});

it('no single press gives an account to another address, or ends a World Tour', async () => {
  const { user } = await ask('POST', '/api/auth/register', { ...olga, username: 'Quin', country: 'GB' });
  const player = `/api/admin/players/${user.id}`;
  await ask('POST', `${player}/email`, { email: 'quin@example.org' });
  const { page, control, signIn, finish } = await openConsole(`players/${user.id}`);
  const json = { stars: 3, bosses: 0, results: { 'new-york-r1': { best: 3, wins: 1 } } };
  await page.route('**/tour', (route) => route.fulfill({ json }));
  await page.route(`**${player}`, async (route) => {
    const answer = await (await route.fetch()).json();
    await route.fulfill({ json: { player: { ...answer.player, pendingEmail: 'thief@example.org' } } });
  });
  await signIn();
  await control('admin-email-confirm').click();
  await control('confirm-cancel').click();
  await control('admin-email-input').fill('thief@example.org');
  await control('admin-email-set').click();
  await control('confirm').getByText('Quin: quin@example.org → thief@example.org').waitFor();
  await control('confirm-cancel').click();
  await control('admin-tour-reset-all').click();
  await control('reason-text').fill('Wrong player');
  await control('reason-typed').fill('Quin');
  await control('reason-ok').click();
  await page.getByText('Tour reset.').waitFor();
  expect(await ask('GET', player, null)).toMatchObject({ player: { email: 'quin@example.org' } });
  await finish();
});

it('a new sort or filter of the players begins at page 1', async () => {
  const { page, control, signIn, finish } = await openConsole('players');
  await page.route('**/api/admin/players?*', async (route) => {
    const response = await route.fetch();
    const asked = Number(new URL(route.request().url()).searchParams.get('page'));
    await route.fulfill({ response, json: { ...(await response.json()), page: asked, total: 500 } });
  });
  await signIn();
  const isAt = (first: number) =>
    control('admin-players-count')
      .getByText(RegExp(`^${first}–`))
      .waitFor();
  const sort = () => control('admin-players-sort').selectOption('rating');
  const filter = () => control('admin-players-search').press('Enter');
  for (const narrow of [sort, filter]) {
    await control('admin-players-next').click();
    await isAt(51);
    await narrow();
    await isAt(1);
  }
  await finish();
});

it('with thousands online the Live tab draws as many as an operator wants to see', async () => {
  const { page, control, signIn, finish } = await openConsole('live');
  await page.route('**/api/admin/stats', async (route) => {
    const response = await route.fetch();
    const stats = await response.json();
    const guest = { state: 'lobby', connectedAt: 0, player: null, side: null, report: null, opponent: null };
    const line = { room: null, serverRttMs: null, ip: '10.0.0.1', userAgent: '' };
    stats.live.connections = Array.from({ length: 3000 }, (_, id) => ({ id: `${id}`, ...guest, ...line }));
    await route.fulfill({ response, json: stats });
  });
  await signIn();
  await control('admin-online').getByText('3000 connections').waitFor();
  const rows = control('admin-live-disconnect');
  expect(await rows.count()).toBe(200);
  await page.getByText('and 2,800 more').click();
  await page.getByText('and 2,600 more').waitFor();
  expect(await rows.count()).toBe(400);

  const phone = sizes.portrait.viewport;
  await page.setViewportSize(phone);
  const button = await rows.first().boundingBox();
  expect(button && button.x + button.width, 'in view, though the table is wider').toBeLessThan(phone.width);
  await finish();
});
