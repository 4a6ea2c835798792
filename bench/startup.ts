/**
 * What a first visit costs: the built game from its own server, in a browser that has nothing of it yet. The server is
 * on the same machine, so the times are those of the page's own work, and the best of some visits counts.
 *
 * The menu counts as usable when a press of its first button leads on. That has to work while the scene is hidden.
 */
import { chromium, type Page } from 'playwright-core';
import { findBrowser } from '../tests/findBrowser.mjs';
import { startSite } from '../tests/site';
import type { Figure } from './run';

const visits = 5;

interface Visit {
  menuAt: number; // ms since the page was asked for
  frameAt: number;
  scriptBytes: number; // as they came over the wire
  otherBytes: number;
  requests: number;
}

declare global {
  var startLog: {
    menuAt: number; // 0 while it hasn't happened
    frameAt: number;
    worksHidden: boolean;
    watchMenu(): void;
  };
}

/** Runs in the page, before the game. */
function watchStart(): void {
  globalThis.startLog = {
    menuAt: 0,
    frameAt: 0,
    worksHidden: false,
    watchMenu() {
      const button = document.querySelector<HTMLElement>('[data-testid="menu-single"]');
      const { x = 0, y = 0, width = 0, height = 0 } = button?.getBoundingClientRect() ?? {};
      const isOnTop = button?.contains(document.elementFromPoint(x + width / 2, y + height / 2));
      requestAnimationFrame((time) => {
        if (!isOnTop) {
          this.watchMenu();
          return;
        }
        this.menuAt = time; // the frame that showed it is over
        button?.click();
        const next = document.querySelector('#app.scene-pending [data-testid="single-practice"]');
        this.worksHidden = next !== null;
      });
    },
  };
  requestAnimationFrame(() => startLog.watchMenu());

  const context = WebGL2RenderingContext.prototype;
  const { drawElements } = context;
  context.drawElements = function (...call) {
    context.drawElements = drawElements;
    drawElements.apply(this, call);
    requestAnimationFrame((time) => {
      startLog.frameAt = time;
    });
  };
}

/** What was asked for before the menu could be used, the page itself included. */
async function fetchedUntil(page: Page, time: number): Promise<{ name: string; bytes: number }[]> {
  const all = await page.evaluate(() =>
    performance
      .getEntries()
      .filter((entry) => entry instanceof PerformanceResourceTiming)
      .map(({ name, startTime, encodedBodySize: bytes }) => ({ name, startTime, bytes })),
  );
  return all.filter(({ startTime }) => startTime < time);
}

const sumBytes = (files: readonly { bytes: number }[]): number =>
  files.reduce((sum, { bytes }) => sum + bytes, 0);

/** In a browser of its own: another visit's graphics process would still be drawing for the one before. */
async function visit(address: string): Promise<Visit> {
  const browser = await chromium.launch({ executablePath: findBrowser() });
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 720 } });
    await page.addInitScript(watchStart);
    await page.goto(address);
    await page.waitForFunction(() => startLog.frameAt > 0);
    const { menuAt, frameAt, worksHidden } = await page.evaluate(() => startLog);
    if (!worksHidden) throw new Error('The menu could not be used while the scene was hidden.');
    const fetched = await fetchedUntil(page, menuAt);
    const scriptBytes = sumBytes(fetched.filter(({ name }) => name.endsWith('.js')));
    const otherBytes = sumBytes(fetched) - scriptBytes;
    return { menuAt, frameAt, scriptBytes, otherBytes, requests: fetched.length };
  } finally {
    await browser.close();
  }
}

export async function run(): Promise<Figure[]> {
  const site = await startSite();
  try {
    const all: Visit[] = [];
    for (let i = 0; i < visits; i++) all.push(await visit(site.address));
    const best = (key: keyof Visit): number => Math.min(...all.map((each) => each[key]));
    return [
      { name: 'script for the menu, compressed', value: best('scriptBytes') / 1000, unit: 'kB', limit: 350 },
      { name: 'page, styles, fonts and pictures for it', value: best('otherBytes') / 1000, unit: 'kB' },
      { name: 'requests for it', value: best('requests'), unit: 'requests' },
      { name: 'time to a usable menu', value: best('menuAt'), unit: 'ms' },
      { name: 'time to the first drawn frame', value: best('frameAt'), unit: 'ms' },
    ];
  } finally {
    await site.stop();
  }
}
