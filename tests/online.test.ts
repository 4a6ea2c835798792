import type { BrowserContextOptions, Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import { openGame } from './browser';
import { playMatch } from './playMatch';
import { playable } from './scriptedPlayer';

/** A new account, as a browser remembers it. */
async function signedUp(username: string): Promise<BrowserContextOptions['storageState']> {
  const address = inject('address');
  const reply = await fetch(new URL('/api/auth/register', address), {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ username, password: 'correct horse', country: 'GB' }),
  });
  const { token }: { token: string } = await reply.json();
  const localStorage = [{ name: 'brimvale.auth.v1', value: JSON.stringify({ token }) }];
  return { cookies: [], origins: [{ origin: new URL(address).origin, localStorage }] };
}

async function reload(page: Page): Promise<void> {
  await page.reload();
  await page.waitForFunction(() => '__brim' in window); // the game loads after its page
  await page.waitForFunction(() => (__brim.score()?.points ?? [0, 0]).some((points) => points > 1));
}

it('a friend follows the link, and both play to the end, over a poor line and reloads', async () => {
  const poorLine = '/?debug&lag=40&jitter=15&loss=0.05';
  const visit = async (username: string, path: string) =>
    openGame({ ...playable, path, storageState: await signedUp(username) });

  const host = await visit('Anna_1', poorLine);
  const left = host.page;
  for (const button of ['menu-multi', 'lobby-friend', 'online-create'])
    await left.getByTestId(button).click();
  const code = await left.getByTestId('room-code').innerText();
  const friend = await visit('Ben_1', `${poorLine}&join=${code}`);
  const right = friend.page;
  await right.getByTestId('online-join').click();

  const pages = [left, right];
  await playMatch(pages, () =>
    left.evaluate(() => (__brim.score()?.points ?? [0, 0]).some((points) => points > 1)),
  );
  await reload(right);
  await Promise.all(pages.map(reload)); // now only the pages know the score

  await playMatch(pages, () => left.getByTestId('result').isVisible());
  await right.getByTestId('result').waitFor();
  const scores = await Promise.all(pages.map((page) => page.locator('.final-score').innerText()));
  expect(scores[0].split(' – ')).toEqual(scores[1].split(' – ').reverse());
  for (const page of pages) await page.getByTestId('xp-line').waitFor(); // the server has written it down
  await Promise.all([host.finish(), friend.finish()]);
}, 300_000);
