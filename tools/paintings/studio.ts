/** Runs painters in a headless browser, where they have a canvas, and hands back the pictures as WebP files. */
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { build } from 'vite';
import { findBrowser } from '../../tests/findBrowser.mjs';

export interface Painting {
  quality: number; // 1 loses nothing
  paint(): HTMLCanvasElement;
}

export type Paintings = Record<string, Painting>;

declare global {
  var paintings: Paintings; // put there by the module that the studio opens
}

/** Paints all that a module offers, or those whose names contain one of the texts. */
export async function paintAll(
  module: string,
  wanted: readonly string[],
  save: (name: string, picture: Buffer) => void,
): Promise<void> {
  const browser = await chromium.launch({ executablePath: findBrowser() });
  try {
    const page = await browser.newPage();
    page.on('pageerror', (error) => console.error(error));
    await page.addScriptTag({ content: await bundle(module), type: 'module' });
    await page.waitForFunction(() => 'paintings' in globalThis);
    const names = await page.evaluate(() => Object.keys(globalThis.paintings));
    for (const name of names) {
      if (wanted.length > 0 && !wanted.some((text) => name.includes(text))) continue;
      const picture = await page.evaluate((painting) => {
        const { paint, quality } = globalThis.paintings[painting];
        return paint().toDataURL('image/webp', quality);
      }, name);
      save(name, Buffer.from(picture.split(',')[1], 'base64'));
    }
  } finally {
    await browser.close();
  }
}

async function bundle(module: string): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      minify: false,
      target: 'esnext',
      rolldownOptions: { input: fileURLToPath(new URL(module, import.meta.url)) },
    },
  });
  const [{ output }] = [result].flat().filter((each) => 'output' in each);
  return output[0].code;
}
