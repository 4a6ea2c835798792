import { expect, it } from 'vitest';
import { openGame } from './browser';
import { playable, ScriptedPlayer, type Swing } from './scriptedPlayer';

/** The strokes that the cards ask for. */
const strokes: Record<string, Swing> = {
  serve: { forward: 3 },
  return: { forward: 2.5 },
  spin: { forward: 4 },
  sidespin: { forward: 2, right: 4.5 },
};

it('the tutorial is passed by doing what its cards say', async () => {
  const { page, finish } = await openGame(playable);
  await page.getByTestId('menu-howto').click();
  const step = () => page.evaluate(() => __brim.howto()?.step);
  await page.waitForFunction(() => __brim.state() !== null);
  while ((await step()) === 'move') {
    await page.mouse.move(250, 400, { steps: 5 });
    await page.mouse.move(710, 400, { steps: 5 });
  }
  const player = new ScriptedPlayer(page);
  for (const [id, swing] of Object.entries(strokes)) {
    await player.playUntil(async () => (await step()) !== id, swing);
  }
  expect(await step()).toBe('rules');
  await page.getByTestId('howto-next').click();
  expect(await page.getByTestId('howto-done').textContent()).toContain('Progress saved.');
  expect(await page.evaluate(() => localStorage.getItem('brimvale.howto.v1'))).toContain('"done":true');
  await finish();
}, 300_000); // on a busy machine the hand often misses

it('a drill is cleared by ten returns in a row, which the device remembers', async () => {
  const { page, finish } = await openGame(playable);
  for (const entry of ['menu-single', 'single-practice', 'practice-spin-lab', 'drill-topspin']) {
    await page.getByTestId(entry).click();
  }
  await page.waitForFunction(() => __brim.state() !== null);
  await new ScriptedPlayer(page).playUntil(() => page.evaluate(() => (__brim.lab()?.best ?? 0) >= 3));
  expect(await page.getByTestId('lab-best').textContent()).toBe('3');
  expect(await page.evaluate(() => __brim.localHits())).toBeGreaterThanOrEqual(3);

  // The others without waiting for the machine, each onto the far corner of the table.
  for (let x = 100; !(await page.evaluate(() => __brim.lab()?.cleared)); x = 300 - x) {
    await page.mouse.move(x, 400); // a paddle that stands still returns nothing
    await page.evaluate(() => {
      const { rally } = __brim.state() ?? {};
      const isOnItsWay = rally?.lastHitter === 0 && rally.bounces[1] === 0;
      if (isOnItsWay) return;
      __brim.feed('deep');
      __brim.shot('corner');
    });
    await page.waitForTimeout(100);
  }
  await page.getByTestId('lab-back').click();
  expect(await page.getByTestId('drill-note-topspin').textContent()).toBe('Cleared · best 10');
  expect(await page.evaluate(() => localStorage.getItem('brimvale.spinlab.v1'))).toContain('"done":true');
  await finish();
});
