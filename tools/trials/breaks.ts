/**
 * One ranked match between two browsers in which everything breaks once. After each break both must go on at the same
 * score, and in the end both accounts must have what the match was worth, once.
 *
 * npm run build && npx tsx tools/trials/breaks.ts
 */

import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { openDatabase } from '../../server/database/openDatabase';
import { playMatch } from '../../tests/playMatch';
import { faultsIn } from './addsUp';
import { Device } from './Device';
import { GameServer } from './GameServer';

const scoreOf = (page: Page) => page.evaluate(() => __brim.score()?.points ?? [0, 0]);
const sum = ([near, far]: readonly number[]) => near + far;

const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-'));
const server = new GameServer({ DATA_DIR: dataDir });
await server.start();
const devices = await Promise.all([Device.open(server.address), Device.open(server.address)]);
const [left, right] = devices;
const pages = devices.map(({ page }) => page);

const restart = async (downMs: number) => {
  await server.end('SIGKILL');
  await wait(downMs);
  await server.start();
};
const sleep = async (device: Device) => {
  device.sleep();
  await wait(10_000);
  device.wake();
};
const breaks: readonly [what: string, happen: () => Promise<unknown>][] = [
  ['the server is killed', () => restart(3000)],
  ['one page is loaded anew', () => left.page.reload()],
  [
    'the server is killed as soon as the other page is loaded anew',
    () => right.page.reload().then(() => restart(2000)),
  ],
  ['one device sleeps for ten seconds', () => sleep(right)],
];

/** Both play on. */
async function untilBothPlay(): Promise<void> {
  const isPlaying = () => '__brim' in globalThis && __brim.state() !== null;
  await Promise.all(pages.map((page) => page.waitForFunction(isPlaying)));
  const ticks = () => Promise.all(pages.map((page) => page.evaluate(() => __brim.state()?.tick ?? 0)));
  for (let before = await ticks(); ; before = await ticks()) {
    await wait(500);
    if ((await ticks()).every((tick, side) => tick > before[side] && before[side] > 0)) return;
  }
}

try {
  for (const page of pages) await page.getByTestId('menu-multi').click();
  for (const [what, happen] of breaks) {
    await untilBothPlay();
    const start = sum(await scoreOf(left.page));
    await playMatch(pages, async () => sum(await scoreOf(left.page)) > start);
    await wait(1000);
    const before = await scoreOf(left.page);
    await happen();
    await untilBothPlay();
    console.info(`${what}: ${before} before, ${(await Promise.all(pages.map(scoreOf))).join(' and ')} after`);
  }

  await playMatch(pages, async () => Math.max(...(await scoreOf(left.page))) === 10);
  await server.end('SIGKILL');
  await playMatch(pages, () => left.page.getByTestId('result').isVisible());
  await server.start();
  const lines = pages.map(async (page) => {
    const written = page.getByTestId('rating-line').filter({ hasNotText: 'Updating' });
    return written.innerText();
  });
  console.info(`the server is away for the last point: ${(await Promise.all(lines)).join(' and ')}`);
  const { db, close } = await openDatabase(join(dataDir, 'kestrova.db'), console.error);
  const faults = await faultsIn(db);
  await close();
  for (const fault of faults) console.info(fault);
  process.exitCode = faults.length === 0 ? 0 : 1;
} finally {
  await Promise.all(devices.map((device) => device.close()));
  await server.end();
  rmSync(dataDir, { recursive: true });
}
