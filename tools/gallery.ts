/**
 * Pictures of every screen at the four sizes that count, and one sheet a size with all of them side by side:
 * `npx tsx tools/gallery.ts [page] [folder] [screen …]`, such as `tools/gallery.ts menus /tmp/gallery quick arcade`.
 * A page stands in src/ui/gallery/, or is named by its path, such as src/client/tour/gallery/tour. It lists its screens
 * in the body's `data-sheets`.
 */

import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { type BrowserContextOptions, chromium } from 'playwright-core';
import { createServer } from 'vite';
import { findBrowser } from '../tests/findBrowser.mjs';

const [name = 'menus', folder = '/tmp/gallery', ...wanted] = process.argv.slice(2);

const sizes: Readonly<Record<string, BrowserContextOptions>> = {
  desktop: { viewport: { width: 1280, height: 720 } },
  portrait: { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true },
  landscape: { viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true },
  small: { viewport: { width: 360, height: 640 }, hasTouch: true, isMobile: true },
};

mkdirSync(folder, { recursive: true });
const server = await createServer({
  logLevel: 'error',
  server: { port: 0, hmr: false, watch: null },
});
await server.listen();
const address = `${server.resolvedUrls?.local[0]}${name.includes('/') ? name : `src/ui/gallery/${name}`}.html`;
const browser = await chromium.launch({
  executablePath: findBrowser(),
  chromiumSandbox: process.getuid?.() !== 0,
});

async function takePictures(size: string, options: BrowserContextOptions): Promise<void> {
  const context = await browser.newContext(options);
  const page = await context.newPage();
  page.on('pageerror', (error) => console.error(size, error.message));
  page.on('console', (message) => message.type() === 'error' && console.error(size, message.text()));
  await page.goto(address);
  await page.waitForSelector('body[data-sheets]', { state: 'attached' });
  const all = (await page.locator('body').getAttribute('data-sheets'))?.split(' ') ?? [];
  const pictures: string[] = [];
  for (const sheet of wanted.length > 0 ? wanted : all) {
    await page.goto('about:blank');
    await page.goto(`${address}#${sheet}`);
    await page.waitForSelector('body[data-sheets]', { state: 'attached' });
    await page.evaluate(() => document.fonts.ready);
    await page.waitForTimeout(450); // entrances are over
    const tall = await page.evaluate(() => {
      const screen = document.querySelector('.screen');
      return screen ? screen.scrollHeight - screen.clientHeight : 0;
    });
    if (tall > 0) console.info(`${size} ${sheet}: ${tall} px to scroll`);
    const picture = await page.screenshot({ path: join(folder, `${size}-${sheet}.png`) });
    pictures.push(`<img src="data:image/png;base64,${picture.toString('base64')}">`);
  }
  await context.close();

  const sheet = await browser.newPage({ viewport: { width: 1920, height: 1080 } });
  const width = ['portrait', 'small'].includes(size) ? 300 : 620;
  await sheet.setContent(
    `<style>body{margin:8px;background:#888;display:flex;flex-wrap:wrap;gap:8px}img{width:${width}px}</style>${pictures.join('')}`,
  );
  await sheet.screenshot({ path: join(folder, `all-${size}.png`), fullPage: true });
  await sheet.close();
}

await Promise.all(Object.entries(sizes).map(([size, options]) => takePictures(size, options)));
await browser.close();
await server.close();
console.info(`The pictures are in ${folder}.`);
