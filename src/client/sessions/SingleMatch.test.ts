import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TestPlace } from '#client/presenter/testPlace';
import { aiPresets } from '#core/opponent/aiProfile';
import { EngineHost } from '#engine/EngineHost';
import { wallClockMs } from '#engine/wallClock';
import type { FromWorker, ToWorker } from '#wire/engineProtocol';
import { SingleMatch, type SingleMatchOptions } from './SingleMatch';

let inits: ToWorker[] = [];

/** The real engine, on the page's own thread. */
class EngineHere {
  onmessage: ((event: { data: FromWorker }) => void) | null = null;
  private readonly host = new EngineHost({
    now: wallClockMs,
    setTimer: (callback, delayMs) => Number(setTimeout(callback, delayMs)),
    clearTimer: (timer) => clearTimeout(timer),
    post: (data) => this.onmessage?.({ data }),
    close: () => {},
    random: Math.random,
  });

  postMessage(message: ToWorker): void {
    if (message.k.startsWith('init')) inits.push(message);
    setTimeout(() => this.host.dispatchEngineMessage(message));
  }

  terminate(): void {}
}

const frameMs = 16;
let place: TestPlace;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  vi.stubGlobal('performance', { timeOrigin: 0, now: () => Date.now() });
  vi.stubGlobal('Worker', EngineHere);
  inits = [];
  place = new TestPlace();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function start(options: Partial<SingleMatchOptions> = {}): SingleMatch {
  return new SingleMatch(
    {
      mode: 'quick',
      ai: aiPresets.pro,
      playerCountry: 'SE',
      opponentCountry: 'KR',
      opponentName: 'Ada',
      spinResponse: 0.8,
      seed: 7,
      ...options,
    },
    ...place.place,
  );
}

/** Runs the match with a player who only tosses the ball. */
function run(match: SingleMatch, seconds: number): void {
  for (let ms = 0; ms < seconds * 1000; ms += frameMs) {
    place.action = { toss: 0 };
    match.frame(frameMs / 1000);
    vi.advanceTimersByTime(frameMs);
  }
}

it('goes on to its end, which it tells once', () => {
  const match = start();
  const onEnd = vi.fn();
  match.onEnd = onEnd;
  const onDecided = vi.fn(() => expect(onEnd).not.toHaveBeenCalled());
  match.onDecided = onDecided;
  run(match, 2);
  match.presenter.debugScore([4, 9]);
  run(match, 25);
  expect(onEnd.mock.calls).toEqual([[{ won: false, score: [4, 11], durationS: expect.any(Number) }]]);
  expect(onDecided.mock.calls).toEqual(onEnd.mock.calls);
  expect(place.asked('setScore')).toEqual([[[0, 0], false], [[4, 10]], [[4, 11]]]);
  expect(place.asked('matchEnd')).toEqual([[false]]);
  match.dispose();
});

it('stands still while paused, and goes on from there', () => {
  const match = start();
  run(match, 1);
  match.setPaused(true);
  run(match, 0.1);
  const tick = match.presenter.view?.tick ?? 0;
  run(match, 5);
  expect(match.presenter.view?.tick).toBe(tick);
  match.setPaused(false);
  run(match, 1);
  expect((match.presenter.view?.tick ?? 0) - tick).toBeLessThanOrEqual(121);
  expect((match.presenter.view?.tick ?? 0) - tick).toBeGreaterThan(110);
  match.dispose();
});

it('waits for its picture, paused meanwhile or not, and only then says who serves', async () => {
  let show = (): void => {};
  const match = start();
  const begun = match.beginAfter(
    new Promise((resolve) => {
      show = resolve;
    }),
  );
  run(match, 1);
  match.setPaused(true);
  match.setPaused(false);
  run(match, 9);
  expect(match.presenter.view?.phase).toBe('serveReady');
  expect(place.asked('message')).toEqual([]);
  show();
  await begun;
  run(match, 0.1);
  expect(place.asked('message').map(([text]) => text)).toEqual(['Ada to serve']);
  match.dispose();
});

it.each([
  { seed: 7, first: 'Ada to serve' },
  { seed: 8, first: 'Your serve' },
])('with seed $seed it opens with "$first"', ({ seed, first }) => {
  const match = start({ seed });
  run(match, 0.1);
  expect(place.asked('message')[0][0]).toBe(first);
  match.dispose();
});

it('practice knows no score, no arcade rules and no server but the player', () => {
  const arcade = { wind: true, bigBall: true, slowMo: true };
  const match = start({ mode: 'practice', arcade });
  run(match, 20);
  expect(inits[0]).not.toHaveProperty('arcade');
  expect(place.asked('arcade.setMode')[0][0]).toBe(false);
  expect(place.asked('setScoreVisible')).toEqual([[false]]);
  expect(place.asked('setScore')).toHaveLength(1);
  const servers = place.asked('setServer').map(([side]) => side);
  expect(servers.length).toBeGreaterThan(2);
  expect(new Set(servers)).toEqual(new Set([0]));
  match.dispose();
});

it('only a city has a crowd', () => {
  const sink = { rally: vi.fn(), point: vi.fn(), matchEnd: vi.fn() };
  const crowd = { sink, boss: true };
  const quick = start({ crowd });
  run(quick, 8);
  quick.dispose();
  expect(sink.rally).not.toHaveBeenCalled();
  const tour = start({ mode: 'tour', crowd });
  run(tour, 8);
  tour.dispose();
  expect(sink.point.mock.calls[0]).toEqual([
    'opponent',
    {
      rallyHits: 1,
      scoreFor: expect.any(Number),
      scoreAgainst: expect.any(Number),
      gamePoint: false,
      boss: true,
    },
  ]);
});
