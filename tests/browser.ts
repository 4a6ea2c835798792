import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { afterAll, expect, inject } from 'vitest';

export const sizes = {
  desktop: { viewport: { width: 1280, height: 720 } },
  portrait: { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true },
  landscape: { viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true },
} satisfies Record<string, BrowserContextOptions>;

/** Asked from outside: the page's content policy lets it evaluate no text by itself. */
export const until = (page: Page, condition: string) =>
  expect.poll(() => page.evaluate(condition)).toBe(true);

let browser: Promise<Browser> | null = null;

export function launchBrowser(): Promise<Browser> {
  browser ??= chromium.launch({
    executablePath: inject('browser'),
    chromiumSandbox: process.getuid?.() !== 0,
    args: ['--disable-background-networking', '--autoplay-policy=no-user-gesture-required'],
  });
  return browser;
}

afterAll(async () => {
  await (await browser)?.close();
  browser = null;
});

interface OpenOptions extends BrowserContextOptions {
  path?: string; // page address within the site
  refused?: RegExp; // addresses that this run itself refuses
  clock?: number; // what the device takes for the time, in ms since the epoch
}

/** The browser's own line for a request that failed; the game logs nothing of its own for it. */
const refusedLine = /^Failed to load resource/;

/**
 * Opens the game on a clean profile. `finish` closes it and fails on every error that the page logged, but for
 * the browser's line about refused requests under /api/ or those that the run refuses itself.
 */
export async function openGame(options: OpenOptions = {}): Promise<{ page: Page; finish(): Promise<void> }> {
  const { path = '/', refused, clock, ...contextOptions } = options;
  const context = await (await launchBrowser()).newContext({
    ...sizes.desktop,
    deviceScaleFactor: 0.25, // few pixels, which software draws as fast as a hand needs it; the screens stay their size
    ...contextOptions,
  });
  context.setDefaultTimeout(60_000); // 3D in software, on a machine that may have other work
  const page = await context.newPage();
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error.stack ?? error)));
  page.on('console', (message) => {
    if (message.type() !== 'error') return;
    const { url } = message.location();
    const expected = new URL(url || 'about:blank').pathname.startsWith('/api/') || refused?.test(url);
    if (refusedLine.test(message.text()) && expected) return;
    errors.push(`${message.text()} (${url})`);
  });
  if (refused) await context.route(refused, (route) => route.abort());
  if (clock !== undefined) await page.clock.install({ time: clock });
  const address = new URL(path, inject('address'));
  // The detailed room takes seconds to prepare in software; whoever tests it asks for it.
  if (!address.searchParams.has('gfx')) address.searchParams.set('gfx', 'low');
  await page.goto(address.href);
  return {
    page,
    async finish() {
      await context.close();
      expect(errors).toEqual([]);
    },
  };
}
