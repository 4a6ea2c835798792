/*
 * Checks the statistics panel as plain data, without drawing it. The sections() helper builds a
 * readout from sample frames and fixed frame times, rowsOf() finds its rows by label, and scaled()
 * varies the render scale. The rates are tested apart, on a NetRates fed by hand.
 */
import { expect, it } from 'vitest';
import { sampleFrame, sampleGraphics } from '#ui/gallery/sampleStats';
import type { StatsFrame } from '#ui/StatsPanel';
import type { GraphicsDiagnostics, RenderScaleInfo } from '#view/graphicsDiagnostics';
import { NetRates } from './NetRates';
import { type StatsRow, type StatsSection, statsSections, statsText } from './statsSections';

function sections(frame: StatsFrame, graphics: GraphicsDiagnostics = sampleGraphics): StatsSection[] {
  return statsSections({
    frame,
    graphics,
    versions: { fe: '0.1.0', be: '–' },
    frameTimes: new Float64Array(120).fill(16.7),
    rates: new NetRates(),
    page: { innerWidth: 1280, innerHeight: 720, devicePixelRatio: 2, screen: { width: 1920, height: 1080 } },
  });
}

/**
 * All sections share one map, so of two rows with the same label the later would win.
 */
const rowsOf = (all: readonly StatsSection[]): Map<string, StatsRow> =>
  new Map(all.flatMap(({ rows }) => rows.map((row) => [row.label, row])));

/**
 * Copies both levels, so the shared sample stays as it is for the other tests.
 */
const scaled = (change: Partial<RenderScaleInfo>): GraphicsDiagnostics => ({
  ...sampleGraphics,
  scale: { ...sampleGraphics.scale, ...change },
});

it('shows only what there is to tell of', () => {
  const titles = (frame: StatsFrame): string[] => sections(frame).map(({ title }) => title);
  const inMenu = ['Version', 'Performance', 'Graphics', 'Input'];
  expect(titles(sampleFrame('menu'))).toEqual(inMenu);
  expect(titles(sampleFrame('single'))).toEqual([...inMenu, 'Simulation']);
  expect(titles(sampleFrame('online'))).toEqual([...inMenu, 'Simulation', 'Network']);
});

// 1000 / 16.7 is 59.9, shown as 60: under 100 but over 55, so 'ok'. The worst frame, 16.7 ms, is
// within 20, so 'good'.
it('judges the frame rate by its mean and the frames by the worst', () => {
  const rows = rowsOf(sections(sampleFrame('menu')));
  expect(rows.get('FPS')).toMatchObject({ value: '60', tone: 'ok' });
  expect(rows.get('Frame')).toMatchObject({ value: '16.7 ms (worst 16.7)', tone: 'good' });
});

it.each<[Partial<RenderScaleInfo>, string]>([
  [{}, '77 % (budget 90 % × auto 85 %)'],
  [{ scale: 1, budget: 1, base: 1, factor: 1 }, '100 % (full, auto)'],
  [
    { scale: 0.6, budget: 0.9, base: 0.6, factor: 1, resolution: 'fast' },
    '60 % (budget 90 % × setting fast 60 %)',
  ],
])('tells what the picture was scaled by: %o', (change, text) => {
  expect(rowsOf(sections(sampleFrame('menu'), scaled(change))).get('Render scale')?.value).toBe(text);
});

it('tells the steps of the dynamic resolution', () => {
  const value = (change: Partial<RenderScaleInfo>): string | undefined =>
    rowsOf(sections(sampleFrame('menu'), scaled(change))).get('Dynamic res')?.value;
  // One step up that held and one undone read as 'up 2 (1 undone)'.
  expect(value({ level: 2, downs: 3, ups: 1, upsUndone: 1, waiting: true })).toBe(
    'step 2; down 3 (0 undone), up 2 (1 undone) (trial) (waits for the room); 16.7 ms',
  );
  expect(value({ dynamic: false, resolution: 'sharp', meanMs: null })).toBe('off (sharp); – ms');
});

it('has nothing to tell of a peer link that is down', () => {
  const frame = sampleFrame('online');
  const rows = rowsOf(sections({ ...frame, online: frame.online && { ...frame.online, linkUp: false } }));
  for (const label of ['Opp. racket', 'Packet gap', 'Packets', 'Data']) {
    expect(rows.get(label)).toMatchObject({ value: '–', tone: undefined });
  }
  // The correction doesn't depend on the link, so it keeps its figure and tone.
  expect(rows.get('Correction')).toMatchObject({ value: '6 mm (max 42 mm)', tone: 'good' });
});

it('copies one line a figure, the sections apart', () => {
  const text = statsText(sections(sampleFrame('menu')));
  expect(text).toMatch(/^Version\nGame \(FE\): 0\.1\.0\nServer \(BE\): –\n\nPerformance\nFPS: 60\n/);
  expect(text).toBe(text.trim());
});

it('measures rates over a second or more', () => {
  const rates = new NetRates();
  const sample = (packetsIn: number, now: number): number => {
    rates.sample({ packetsIn, packetsOut: 0, bytesIn: packetsIn * 512, bytesOut: 0 }, now);
    return rates.pktIn;
  };
  // The first call has nothing to compare with. The second comes 999 ms later and is skipped, so
  // the third counts from 700: 240 packets in 2 s make 120.
  expect([sample(700, 5000), sample(800, 5999), sample(940, 7000)]).toEqual([0, 0, 120]);
  // 240 packets of 512 bytes are 120 KB, over 2 s.
  expect(rates.kbIn).toBe(60);
  expect(sample(30, 8000)).toBe(0); // the next match
});
