import type { BrowserContextOptions } from 'playwright-core';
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

it('two players find each other and play to the end, over a poor line and a reload', async () => {
  const poorLine = { ...playable, path: '/?debug&lag=40&jitter=15&loss=0.05' };
  const games = await Promise.all(
    ['Anna_1', 'Ben_1'].map(async (name) => openGame({ ...poorLine, storageState: await signedUp(name) })),
  );
  const pages = games.map(({ page }) => page);
  const [left, right] = pages;
  for (const page of pages) await page.getByTestId('menu-multi').click();
  await playMatch(pages, () =>
    left.evaluate(() => (__brim.score()?.points ?? [0, 0]).some((points) => points > 1)),
  );
  await right.reload();
  await right.waitForFunction(() => (__brim.score()?.points ?? [0, 0]).some((points) => points > 1));

  await playMatch(pages, () => left.getByTestId('result').isVisible());
  await right.getByTestId('result').waitFor();
  const scores = await Promise.all(pages.map((page) => page.locator('.final-score').innerText()));
  expect(scores[0].split(' – ')).toEqual(scores[1].split(' – ').reverse());
  for (const page of pages) {
    const written = page.getByTestId('rating-line').filter({ hasNotText: 'Updating' });
    await written.waitFor(); // how many strokes there were decides whether it counts
  }
  await Promise.all(games.map(({ finish }) => finish()));
}, 300_000);
