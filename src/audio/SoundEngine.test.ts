import { beforeEach, expect, it, vi } from 'vitest';
import { FakeGraph } from './fakeGraph';
import { SoundEngine } from './SoundEngine';

let graph: FakeGraph;
let now: number; // ms

beforeEach(() => {
  graph = new FakeGraph();
  now = 10_000;
  vi.stubGlobal('AudioContext', function AudioContext() {
    return graph;
  });
  vi.stubGlobal('performance', { now: () => now });
});

function awake(): SoundEngine {
  const engine = new SoundEngine();
  engine.unlock();
  return engine;
}

function soundsOf(play: () => void): number {
  graph.sounding = [];
  play();
  return graph.sounding.length;
}

const effects: [string, (engine: SoundEngine) => void][] = [
  ['stroke', (engine) => engine.paddle(5)],
  ['smash', (engine) => engine.smash(12, true)],
  ['tornado', (engine) => engine.tornado(false)],
  ['lob', (engine) => engine.whoosh(true)],
  ['bounce', (engine) => engine.table(true, 'kick')],
  ['net cord', (engine) => engine.net()],
  ['point', (engine) => engine.point(false)],
  ['match', (engine) => engine.matchEnd(true)],
  ['click', (engine) => engine.ui('ui-click')],
];

it.each(effects)('plays a %s without any sample, unless it is muted', (_, play) => {
  const engine = awake();
  expect(soundsOf(() => play(engine))).toBeGreaterThan(0);
  engine.muted = true;
  expect(soundsOf(() => play(engine))).toBe(0);
});

it('stays silent on a device without sound', () => {
  vi.stubGlobal('AudioContext', undefined);
  const engine = awake();
  for (const [, play] of effects) play(engine);
  expect(engine.running).toBe(false);
  expect(engine.graph()).toBeNull();
});

it.each([
  'suspended',
  'interrupted', // by a call
] as const)('does not save up the sounds of a graph that is %s for the press that wakes it', (state) => {
  graph.state = state;
  const engine = awake();
  expect(soundsOf(() => engine.ui('ui-click'))).toBeGreaterThan(0); // the press itself
  now += 5000;
  expect(soundsOf(() => engine.paddle(5))).toBe(0);
  engine.unlock();
  expect(soundsOf(() => engine.paddle(5))).toBeGreaterThan(0);
});

it('makes one sound of errors that come together', () => {
  const engine = awake();
  const heardAfter = (gapMs: number) => {
    now += gapMs;
    return soundsOf(() => engine.error()) > 0;
  };
  expect([0, 300, 100, 399, 400].map(heardAfter)).toEqual([true, false, true, false, true]);
});

it('sets the volume, and tells when it is muted or unmuted', () => {
  const engine = new SoundEngine();
  const told = vi.fn();
  engine.onChange(told);
  engine.volume = 1.5;
  engine.unlock();
  expect(told).toHaveBeenCalledTimes(1);
  expect(engine.graph()?.out).toMatchObject({ gain: { value: 0.8 } });
  engine.volume = 0.5;
  expect(engine.graph()?.out).toMatchObject({ gain: { value: 0.4 } });
  engine.muted = true;
  engine.muted = true;
  expect(told).toHaveBeenCalledTimes(2);
  expect(engine.graph()?.out).toMatchObject({ gain: { value: 0 } });
});

it('plays the sample of a far stroke at the rim softer, lower and duller', async () => {
  vi.stubGlobal('fetch', async () => new Response(new Uint8Array([50])));
  vi.stubGlobal('navigator', {});
  vi.stubGlobal('document', {
    readyState: 'complete',
    createElement: () => ({ canPlayType: () => 'maybe' }),
  });
  vi.stubGlobal('requestAnimationFrame', (step: () => void) => setTimeout(step));
  vi.stubGlobal('requestIdleCallback', (step: () => void) => step());
  vi.spyOn(Math, 'random').mockReturnValue(0.5); // no jitter
  const engine = awake();
  engine.loadSamplesAfterFirstFrame();
  now += 5000;
  await vi.waitFor(() => expect(soundsOf(() => engine.paddle(6, { near: false, rim: 1 }))).toBe(1));
  const [source, lowpass, volume] = graph.sounding[0].road();
  expect(source.playbackRate.value).toBeCloseTo(0.97 * 0.8);
  expect(lowpass.frequency.value).toBe(1800);
  expect(volume.gain.value).toBeCloseTo(1.35 * 0.725 * 0.75 * 0.85);
  vi.restoreAllMocks();
});
