import { expect, inject, it } from 'vitest';
import { openGame } from './browser';

it('a Store that is opened before the account is known fills once it is', async () => {
  const address = inject('address');
  const reply = await fetch(new URL('/api/auth/register', address), {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ username: 'Early_Bird', password: 'correct horse', country: 'GB' }),
  });
  const { token }: { token: string } = await reply.json();
  const { page, finish } = await openGame();
  await page.evaluate((value) => localStorage.setItem('brimvale.auth.v1', value), JSON.stringify({ token }));
  let answer = (): void => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await page.route('**/api/me', async (route) => {
    await answered;
    await route.continue();
  });
  await page.reload();
  await page.getByTestId('menu-looks').click();
  const shelf = page.getByTestId('store-featured');
  await expect.poll(() => shelf.innerText()).toBe('Loading your looks');
  answer();
  await expect.poll(() => shelf.innerText()).toContain('Deal of the day');
  await finish();
});
