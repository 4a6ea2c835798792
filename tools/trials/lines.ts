/**
 * Whole matches between two browsers, over lines of 50, 120 and 250 ms there and back that lose 5 % of the packets:
 * both must show the same points, and neither may stand still for a second.
 *
 * npm run build && npx tsx tools/trials/lines.ts [ms there and back]
 */

import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { playMatch } from '../../tests/playMatch';
import { Device } from './Device';
import { GameServer } from './GameServer';

interface Seen {
  points: string[]; // every score that was played on from, and the last
  longestStillMs: number; // while a ball was in play
}

declare global {
  var seen: Seen;
}

const wanted = process.argv.slice(2).map(Number);
const distances = wanted.length > 0 ? wanted : [50, 120, 250];

async function watch(page: Page): Promise<void> {
  await page.evaluate(() => {
    globalThis.seen = { points: [], longestStillMs: 0 };
    let tick = 0;
    let movedAt = performance.now();
    let lookedAt = movedAt;
    setInterval(() => {
      const now = performance.now();
      const isBusy = now - lookedAt > 100; // the machine itself is: not the line's fault
      lookedAt = now;
      const view = __brim.state();
      if (!view) return;
      const score = view.score.points.join();
      const isDecided = view.phase === 'serveReady' || view.phase === 'matchOver';
      if (isDecided && seen.points.at(-1) !== score) seen.points.push(score);
      if (view.tick !== tick || isBusy) movedAt = now;
      if (view.phase === 'rally') seen.longestStillMs = Math.max(seen.longestStillMs, now - movedAt);
      tick = view.tick;
    }, 10);
  });
}

async function play(address: string, rttMs: number): Promise<boolean> {
  const line = `&lag=${rttMs / 2}&jitter=${rttMs / 10}&loss=0.05`;
  const devices = await Promise.all([Device.open(address, line), Device.open(address, line)]);
  const pages = devices.map(({ page }) => page);
  try {
    await Promise.all(pages.map(watch));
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
    await Promise.all(devices.map((device) => device.close()));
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
