import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { openGame, until } from './browser';

const viewport = { width: 480, height: 270 };

/** Colours of both walls' sides, the floor near and far, the table and its shadow. */
const picture = (page: Page) =>
  page.evaluate('__brimScene.probe([[40, 35], [440, 35], [40, 90], [90, 240], [240, 130], [240, 180]])');

it('the detailed room takes the place of the plain one, and outlives a lost picture', async () => {
  const low = await openGame({ path: '/?debug&gfx=low', viewport });
  await until(low.page, '__brimScene.info().calls > 0');
  const plain = await picture(low.page);
  await low.finish();

  const { page, finish } = await openGame({ path: '/?debug&gfx=high', viewport });
  await until(page, "__brimScene.state() === 'kept'");
  const detailed = await picture(page);
  expect(detailed).not.toEqual(plain);

  await page.evaluate('__brimScene.loseContext()');
  await until(page, '__brimScene.contextLost()');
  await page.evaluate('__brimScene.restoreContext()');
  await until(page, '!__brimScene.contextLost()');
  expect(await picture(page)).toEqual(detailed);
  await finish();
});
