/**
 * What a picture costs the main thread while a rally runs: the built game in a real browser, 1280 × 720: in the
 * plain room, with every effect that looks can add, and with those in a city of the World Tour. An automatic player
 * returns the balls of a drill, with so many mistakes that it never clears it.
 *
 * It plays some stretches, and the best figure of them counts. So other work of the machine doesn't, nor memory that is
 * taken once: what leaks does so in every stretch.
 */
import { type CDPSession, chromium, type Page } from 'playwright-core';
import type { LooksHandle } from '../src/looks/looksHandle';
import { findBrowser } from '../tests/findBrowser.mjs';
import { startSite } from '../tests/site';
import type { Figure } from './run';

const warmUpMs = 25_000; // code is still being compiled, which takes memory
const stretches = 3;
const stretchMs = 20_000;

declare global {
  var frameLog: { times: Float64Array; count: number }; // script time of each animation frame, ms
  var __brimScene: { info(): { calls: number } };
  var __brimLooks: LooksHandle;
  var __brimTour: { scene(id: string): Promise<unknown> };
}

/** Runs in the page, before the game. The log takes its memory at once, so that it adds nothing to the heap. */
function timeFrames(): void {
  globalThis.frameLog = { times: new Float64Array(60 * 240), count: 0 };
  const { frameLog } = globalThis;
  const request = globalThis.requestAnimationFrame.bind(globalThis);
  globalThis.requestAnimationFrame = (callback) =>
    request((time) => {
      const startedAt = performance.now();
      callback(time);
      frameLog.times[frameLog.count++ % frameLog.times.length] = performance.now() - startedAt;
    });
}

/** The looks of each kind that draw the most. */
const lavish = {
  paddle: 'paddle-koi',
  ball: 'ball-saturn',
  trail: 'trail-clockwork',
  table: 'table-lagoon',
  net: 'net-ribbon',
  background: 'background-garden-lanterns',
};

interface Setting {
  name: string;
  isLavish: boolean;
  city: string | null;
}

const settings: readonly Setting[] = [
  { name: '', isLavish: false, city: null },
  { name: ', lavish looks', isLavish: true, city: null },
  { name: ', the same in a city', isLavish: true, city: 'beijing' }, // which has the most props
];

async function dressUp(page: Page): Promise<void> {
  await page.evaluate(async (looks) => {
    __brimLooks.installCatalogue(await (await fetch('/api/catalog')).json());
    for (const side of [0, 1] as const) __brimLooks.setLooks(side, looks);
    __brimLooks.setOwnLooks(looks);
  }, lavish);
}

async function startDrill(page: Page): Promise<void> {
  for (const button of ['menu-single', 'single-practice', 'practice-spin-lab', 'drill-topspin'])
    await page.getByTestId(button).click();
}

/** With the game at rest: messages on their way would count. */
async function heapBytes(page: Page, session: CDPSession): Promise<number> {
  await page.evaluate(() => __brim.freeze(true));
  await page.waitForTimeout(500);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await page.evaluate(() => __brim.freeze(false));
  return usedSize;
}

async function mostCalls(page: Page, forMs: number): Promise<number> {
  let most = 0;
  for (const end = Date.now() + forMs; Date.now() < end; ) {
    most = Math.max(most, await page.evaluate(() => __brimScene.info().calls));
    await page.waitForTimeout(200);
  }
  return most;
}

interface Stretch {
  scriptMs: number; // of the usual frame
  calls: number; // of the frame with the most
  heapGrowth: number; // bytes
}

async function playStretch(page: Page, session: CDPSession): Promise<Stretch> {
  const heapBefore = await heapBytes(page, session);
  await page.evaluate(() => {
    frameLog.count = 0;
  });
  const calls = await mostCalls(page, stretchMs);
  const times = await page.evaluate(() => [...frameLog.times.subarray(0, frameLog.count)]);
  return { scriptMs: median(times), calls, heapGrowth: (await heapBytes(page, session)) - heapBefore };
}

export async function run(): Promise<Figure[]> {
  const site = await startSite();
  try {
    const figures: Figure[] = [];
    for (const setting of settings) figures.push(...(await playDrill(site.address, setting)));
    return figures;
  } finally {
    await site.stop();
  }
}

async function playDrill(address: string, { name, isLavish, city }: Setting): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath: findBrowser() });
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 720 } });
    await page.addInitScript(timeFrames);
    await page.goto(`${address}/?debug&gfx=${isLavish ? 'high' : 'low'}&labbot=0.4`);
    await startDrill(page);
    if (isLavish) await dressUp(page);
    if (city) await page.evaluate((id) => __brimTour.scene(id), city);
    await page.waitForTimeout(warmUpMs);

    const session = await page.context().newCDPSession(page);
    const played: Stretch[] = [];
    for (let i = 0; i < stretches; i++) played.push(await playStretch(page, session));
    const all = (key: keyof Stretch): number[] => played.map((each) => each[key]);
    const heapGrowth = Math.min(...all('heapGrowth')) * (60_000 / stretchMs);
    return [
      { name: `script time of a frame${name}`, value: Math.min(...all('scriptMs')), unit: 'ms', limit: 2 },
      {
        name: `draw calls of a frame, at most${name}`,
        value: Math.max(...all('calls')),
        unit: 'calls',
        limit: 60,
      },
      { name: `heap growth in a minute of play${name}`, value: heapGrowth / 1000, unit: 'kB', limit: 250 },
    ];
  } finally {
    await browser.close();
  }
}

const median = (values: readonly number[]) =>
  [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)];
