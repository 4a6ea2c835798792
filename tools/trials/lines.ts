/**
 * Whole matches between two browsers, over lines of 50, 120 and 250 ms there and back that lose 5 % of the packets:
 * both must show the same points, and neither may stand still for a second.
 *
 * npm run build && npx tsx tools/trials/lines.ts [ms there and back]
 */

import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { findBrowser } from '../../tests/findBrowser.mjs';
import { playMatch } from '../../tests/playMatch';
import { GameServer } from './GameServer';

interface Seen {
  points: string[]; // every score that the page had, in order
  longestStillMs: number; // while a ball was in play
}

declare global {
  var seen: Seen;
}

const wanted = process.argv.slice(2).map(Number);
const distances = wanted.length > 0 ? wanted : [50, 120, 250];

/** Browsers of their own, as two players have them. */
async function openPage(address: string, rttMs: number): Promise<Page> {
  const browser = await chromium.launch({
    executablePath: findBrowser(),
    chromiumSandbox: process.getuid?.() !== 0,
  });
  const page = await browser.newPage({ viewport: { width: 960, height: 540 }, deviceScaleFactor: 0.25 });
  page.setDefaultTimeout(120_000);
  await page.addInitScript('globalThis.__name = (named) => named'); // tsx calls it in whatever goes to the page
  await page.goto(`${address}/?debug&gfx=low&lag=${rttMs / 2}&jitter=${rttMs / 10}&loss=0.05`);
  await page.evaluate(() => {
    globalThis.seen = { points: [], longestStillMs: 0 };
    let tick = 0;
    let movedAt = performance.now();
    setInterval(() => {
      const view = __brim.state();
      if (!view) return;
      const score = view.score.points.join();
      if (seen.points.at(-1) !== score) seen.points.push(score);
      const now = performance.now();
      if (view.phase === 'rally') seen.longestStillMs = Math.max(seen.longestStillMs, now - movedAt);
      if (view.tick !== tick) movedAt = now;
      tick = view.tick;
    }, 10);
  });
  return page;
}

async function play(address: string, rttMs: number): Promise<boolean> {
  const pages = await Promise.all([openPage(address, rttMs), openPage(address, rttMs)]);
  try {
    for (const page of pages) await page.getByTestId('menu-multi').click();
    await playMatch(pages, () => pages[0].getByTestId('result').isVisible());
    await pages[1].getByTestId('result').waitFor();
    const [left, right] = await Promise.all(pages.map((page) => page.evaluate(() => seen)));
    const isSame = left.points.join(' ') === right.points.join(' ');
    const stills = [left, right].map(({ longestStillMs }) => Math.round(longestStillMs));
    console.info(
      `${rttMs} ms: ${isSame ? 'the same points' : `${left.points} against ${right.points}`},`,
      `${left.points.at(-1)} in the end; stood still for ${stills.join(' and ')} ms at most`,
    );
    return isSame && Math.max(...stills) < 1000;
  } finally {
    await Promise.all(pages.map((page) => page.context().browser()?.close()));
  }
}

const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-'));
const server = new GameServer({ DATA_DIR: dataDir });
await server.start();
try {
  for (const rttMs of distances) if (!(await play(server.address, rttMs))) process.exitCode = 1;
} finally {
  await server.end();
  rmSync(dataDir, { recursive: true });
}
