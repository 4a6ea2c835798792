import { expect, it } from 'vitest';
import { openGame } from './browser';
import { playable, ScriptedPlayer } from './scriptedPlayer';

it('a newcomer presses Play now, and wins the match with the mouse', async () => {
  const { page, finish } = await openGame(playable);
  await page.getByTestId('menu-playnow').click();
  await page.waitForFunction(() => __brim.state() !== null);
  await page.evaluate(() => __brim.setScore([10, 0]));
  await new ScriptedPlayer(page).playUntil(() => page.evaluate(() => __brim.state()?.phase === 'matchOver'), {
    forward: 5,
  });
  const points = await page.evaluate(() => __brim.score()?.points);
  const result = await page.getByTestId('result').textContent();
  expect(result).toContain('You win!');
  expect(result).toContain(points?.join(' – '));
  await finish();
});

it('begins no match before its picture shows', async () => {
  const { page, finish } = await openGame(playable);
  await page.getByTestId('menu-playnow').click();
  const isShown = await page.evaluate(async () => {
    const words = (): string => document.querySelector('[data-testid="banner"]')?.textContent ?? '';
    while (!words().includes('serve')) await new Promise(requestAnimationFrame);
    return document.querySelector('.scene-pending') === null;
  });
  expect(isShown).toBe(true);
  await finish();
});
