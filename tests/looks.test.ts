import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { openGame, until } from './browser';

/** Painted looks, looks from pictures, and effects of all kinds. */
const dresses = [
  'paddle-phoenix ball-supernova trail-silk table-aurora net-honeycomb background-midnight',
  'paddle-moon ball-saturn trail-soap table-hearth net-ribbon background-alps',
];
const classic = 'paddle-classic ball-classic trail-classic table-classic net-classic background-classic';

async function wear(page: Page, dress: string): Promise<void> {
  const looks = JSON.stringify(Object.fromEntries(dress.split(' ').map((id) => [id.split('-')[0], id])));
  await page.evaluate(`__brimLooks.setLooks(0, ${looks}), __brimLooks.setOwnLooks(${looks})`);
}

const memory = (page: Page) =>
  page.evaluate(`({ textures: __brimScene.info().textures, geometries: __brimScene.info().geometries,
    looks: __brimLooks.shown().textures })`);

it('the arena dresses in many looks, and gives back all that they took', async () => {
  const { page, finish } = await openGame({
    path: '/?debug&gfx=high',
    viewport: { width: 480, height: 270 },
  });
  await until(page, "__brimScene.state() === 'kept' && __brimScene.textureJobs() === 0");
  await page.evaluate(
    "fetch('/api/catalog').then((answer) => answer.json()).then(__brimLooks.installCatalogue)",
  );

  const bare = await memory(page);
  for (const dress of dresses) {
    const painted = await page.evaluate('__brimScene.textureStats().jobs');
    await wear(page, dress);
    await until(page, `__brimScene.textureStats().jobs > ${painted} && __brimScene.textureJobs() === 0`);
    expect(await page.evaluate('__brimLooks.shown().textures.length')).toBeGreaterThan(3);
  }
  await wear(page, classic);
  await expect.poll(() => memory(page)).toEqual(bare);

  await wear(page, dresses[1]);
  const snows = "__brimLooks.weather()?.kind === 'snow'";
  await until(page, snows);
  await page.evaluate("__brimTour.scene('rio')"); // a city has a backdrop of its own
  expect(await page.evaluate(snows)).toBe(false);
  await page.evaluate('__brimTour.scene()');
  await until(page, snows);
  await finish();
});

it('looks of the page’s address show in the menus, also after the Store, where another one was tried on', async () => {
  const { page, finish } = await openGame({ path: '/?debug&looks=table-walnut' });
  await page.getByTestId('main-menu').waitFor();
  await page.evaluate(
    "document.body.append(document.createElement('i')), __brimScene.showcase(document.body.lastChild, 'table-carbon')",
  );
  expect(await page.evaluate('__brimLooks.shown().table')).toBe('table-carbon');
  await page.evaluate('document.body.lastChild.remove()');
  await until(page, "__brimLooks.shown().table === 'table-walnut'");
  await finish();
});
