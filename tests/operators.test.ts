import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { openGame } from './browser';
import { startSite } from './site';

it('a kill switch sends searching players home, and what operators edit at the same time adds up', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-console-'));
  const site = await startSite({ DATA_DIR: dataDir });
  const ask = async (method: string, path: string, body: object | null, token = '') => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
    const reply = await fetch(site.address + path, { method, headers, body: body && JSON.stringify(body) });
    return reply.json();
  };
  const olga = { username: 'Olga', password: 'correct horse' };
  const { token } = await ask('POST', '/api/auth/register', { ...olga, country: 'GB' });
  const env = { ...process.env, DATA_DIR: dataDir };
  execFileSync(process.execPath, ['dist/server/main.js', 'owner', olga.username], { env });

  const game = await openGame({ path: site.address });
  await game.page.getByTestId('menu-multi').dispatchEvent('click');
  await game.page.getByText('Looking for another guest').waitFor();

  const operator = await openGame({ path: `${site.address}/admin#settings` });
  const control = (testId: string) => operator.page.getByTestId(testId);
  await control('admin-username').fill(olga.username);
  await control('admin-password').fill(olga.password);
  await control('admin-login').click();
  await control('admin-banner-on').check();
  await control('admin-banner-text').fill('Cup on Sunday');

  await control('admin-switch-guests').click();
  await control('reason-ok').click();
  await game.page.getByText('Guest play is off right now.').waitFor();
  await game.finish();

  await ask('PUT', '/api/admin/config', { patch: { xp: { onlineWin: 120 } }, note: null }, token);
  await control('admin-settings-save').click();
  await operator.page.getByText('Settings saved.').waitFor();
  expect(await control('admin-config-onlineWin').inputValue()).toBe('120');
  expect(await ask('GET', '/api/admin/config', null, token)).toMatchObject({
    config: { banner: { text: 'Cup on Sunday' }, disabled: { guests: true }, xp: { onlineWin: 120 } },
  });
  await operator.finish();
  await site.stop();
  rmSync(dataDir, { recursive: true });
});
