/*
 * Tests the engine host from outside, through the messages that it takes and posts. `Bench` plays
 * the worker: it owns a clock, a single timer slot and the list of posted frames. Time passes only
 * in `run` and `sleep`, so minutes of play need no waiting and each run goes the same way. A test
 * opens a bench with an init message, sends further ones, lets time pass and then reads the
 * returned events or the latest `view`.
 */
import { expect, it } from 'vitest';
import type { MatchEvent } from '#core/match/matchState';
import { type Vec3, vec } from '#core/maths/vec3';
import { aiPresets } from '#core/opponent/aiProfile';
import type { RacketPose } from '#core/physics/physicsConfig';
import { DrillJudge } from '#core/practice/DrillJudge';
import { drillById, spinLabDrills } from '#core/practice/drills';
import {
  type EngineFrame,
  type InitSingle,
  newPoseBatch,
  packPose,
  type ToWorker,
} from '#wire/engineProtocol';
import { EngineHost } from './EngineHost';

const tickMs = 1000 / 120;

/** A worker whose clock only runs when told to. */
class Bench {
  now = 1_000_000;
  frames: EngineFrame[] = [];
  isClosed = false;
  /**
   * Good for one failure: `post` resets it before it throws.
   */
  failNextPost = false;
  timer: { callback: () => void; due: number } | null = null;

  /**
   * A field, so it is ready before the constructor sends the first message.
   */
  readonly host = new EngineHost({
    now: () => this.now,
    setTimer: (callback, delayMs) => {
      this.timer = { callback, due: this.now + delayMs };
      // The same id each time will do, since there is one slot and `clearTimer` empties it
      // whatever the id.
      return 1;
    },
    clearTimer: () => {
      this.timer = null;
    },
    post: (message) => {
      if (this.failNextPost) {
        this.failNextPost = false;
        throw new Error('lost');
      }
      if (message.k === 'frame') this.frames.push(message);
    },
    random: () => 0,
    close: () => {
      this.isClosed = true;
    },
  });

  constructor(init: ToWorker) {
    this.send(init);
  }

  send(message: ToWorker): void {
    this.host.dispatchEngineMessage(message);
  }

  /**
   * Jumps the clock from one due timer to the next, then on to the end, and returns the events of
   * the frames posted meanwhile.
   */
  run(ms: number): MatchEvent[] {
    const before = this.frames.length;
    const end = this.now + ms;
    // A fired timer stays in the slot, so the callback has to set a new one or clear it; otherwise
    // this loop would fire it for ever.
    while (this.timer && this.timer.due <= end) {
      const { callback, due } = this.timer;
      this.now = due;
      callback();
    }
    this.now = end;
    return this.frames.slice(before).flatMap(({ events }) => events);
  }

  /** The machine sleeps: time passes and no timer fires. */
  sleep(ms: number): void {
    this.now += ms;
    // The timer is due at the moment of waking, so the next `run` fires it first.
    if (this.timer) this.timer.due = this.now;
  }

  /** Until an event of the type comes; returns all up to it. */
  runUntil(type: MatchEvent['type'], limitMs = 20_000): MatchEvent[] {
    const events: MatchEvent[] = [];
    // Goes one tick at a time to stop close behind the event. At the limit it returns what it has,
    // and the caller's expectation then fails.
    for (let ms = 0; ms < limitMs && !events.some((event) => event.type === type); ms += tickMs) {
      events.push(...this.run(tickMs));
    }
    return events;
  }

  movePaddle(pose: RacketPose): void {
    const data = newPoseBatch();
    packPose(data, 0, this.now, pose);
    this.send({ k: 'poses', n: 1, data });
  }

  /**
   * The state in the latest frame; it needs at least one, which the init message brings.
   */
  get view() {
    return this.frames[this.frames.length - 1].view;
  }
}

const match: InitSingle = {
  k: 'init-single',
  practice: false,
  servePractice: false,
  ai: aiPresets.medium,
  firstServer: 0,
  seed: 5,
  spinResponse: 0.5,
  physics: 'measured',
};

it('answers the first message with the opening serve', () => {
  const { frames } = new Bench(match);
  expect(frames).toHaveLength(1);
  expect(frames[0].events).toEqual([{ type: 'serveReady', server: 0 }]);
  expect(frames[0].view).toMatchObject({ tick: 0, time: 1_000_000, phase: 'serveReady' });
});

it('plays 120 ticks a second', () => {
  const bench = new Bench(match);
  // Tick 120 is due after 1000 ms and tick 121 after 1008.3 ms, so 1002 ms lies between the two.
  bench.run(1002);
  expect(bench.view.tick).toBe(120);
  expect(bench.view.time).toBeCloseTo(1_001_000);
});

it('plays a whole match that the player only serves in', () => {
  const bench = new Bench(match);
  const events: MatchEvent[] = [];
  // The paddle never moves, so the computer should win. The limit of 400 s of play ends the loop
  // if no match event comes.
  for (let ms = 0; ms < 400_000 && !events.some(({ type }) => type === 'match'); ms += 100) {
    if (bench.view.phase === 'serveReady') bench.send({ k: 'serve', toss: 0 });
    events.push(...bench.run(100));
  }
  expect(events.at(-1)).toEqual({ type: 'match', winner: 1 });
  expect(bench.view.score).toMatchObject({ winner: 1, games: [0, 1] });
});

it('goes on where it was after the machine slept', () => {
  const bench = new Bench(match);
  bench.run(500);
  const { tick } = bench.view;
  bench.sleep(10_000);
  bench.run(100);
  // 100 ms are 12 ticks, and the bounds leave a little room. Catching up on the sleep would add
  // another 1200.
  expect(bench.view.tick).toBeGreaterThan(tick + 8);
  expect(bench.view.tick).toBeLessThan(tick + 14);
  expect(bench.now - bench.view.time).toBeLessThan(tickMs + 2);
});

it('stands still during a pause', () => {
  const bench = new Bench(match);
  bench.run(500);
  const { tick, time } = bench.view;
  bench.send({ k: 'pause', paused: true });
  // Sent twice on purpose: a repeated pause must change nothing, and one message must be enough to
  // go on.
  bench.send({ k: 'pause', paused: true });
  expect(bench.run(10_000)).toEqual([]);
  expect(bench.view.tick).toBe(tick);
  bench.send({ k: 'pause', paused: false });
  bench.run(100);
  const played = bench.view.tick - tick;
  expect(played).toBeLessThan(14);
  // The pause moves the frame's time on by its 10,000 ms but adds no ticks.
  expect(bench.view.time - time).toBeCloseTo(10_000 + played * tickMs);
});

it('goes on after a failure', () => {
  const bench = new Bench(match);
  bench.failNextPost = true;
  // The error of `post` comes out through the timer callback. The next `run` shows that the engine
  // still has a timer to go on with.
  expect(() => bench.run(100)).toThrow('lost');
  bench.run(1000);
  expect(bench.view.tick).toBeGreaterThan(110);
});

it("tosses when asked, but only on the player's own serve", () => {
  const own = new Bench(match);
  own.send({ k: 'serve', toss: 1 });
  expect(own.runUntil('toss')).toEqual([{ type: 'toss', side: 0, height: 1 }]);

  const theirs = new Bench({ ...match, firstServer: 1 });
  theirs.send({ k: 'serve', toss: 1 });
  // The request went unheeded: the first toss to come is that of side 1, in its own time.
  expect(theirs.runUntil('toss').at(-1)).toMatchObject({ type: 'toss', side: 1 });
});

it('strikes the ball from the hand with a forward swipe, while the pointer is held', () => {
  const serveWith = (held: boolean) => {
    const bench = new Bench(match);
    bench.send({ k: 'swipe', on: held });
    bench.run(500);
    const { pos } = bench.view.ball;
    // Puts the paddle right on the held ball, moving towards -z, which is forward for the player.
    // Only the held pointer differs between the two runs.
    bench.movePaddle({ pos, vel: vec(0, 0, -4), normal: vec(0, 0, -1) });
    return bench.run(50).map(({ type }) => type);
  };
  expect(serveWith(true)).toEqual(['toss', 'hit']);
  expect(serveWith(false)).toEqual([]);
});

it('lets a newer match take over without a second timer', () => {
  const bench = new Bench(match);
  bench.run(500);
  // A second init to the same host replaces the running match.
  bench.send({ ...match, firstServer: 1 });
  expect(bench.run(2)).toEqual([{ type: 'serveReady', server: 1 }]);
  bench.send({ k: 'dispose' });
  expect(bench.isClosed).toBe(true);
  expect(bench.run(1000)).toEqual([]);
});

it.each([
  ['inverted', true],
  ['longPips', false], // which would turn it round
] as const)('the computer sends topspin to a paddle with %s: %s', (rubber, isSent) => {
  const ai = { ...aiPresets.pro, rubberSense: 1 };
  const bench = new Bench({ ...match, ai, rubbers: [rubber, 'inverted'] });
  // Flies from the player's half towards -z, so it is the computer's turn to strike.
  bench.send({ k: 'debugFeed', side: 0, ball: { pos: vec(0, 1, 1.2), vel: vec(0, 1.6, -5), spin: vec() } });
  bench.run(2000);
  const returned = bench.frames.find(({ view }) => view.rally.lastHitter === 1);
  // The return flies towards +z, where topspin is a positive turn about x. If no return is found,
  // the value is undefined, which fits neither true nor false, so both cases fail.
  expect(returned && returned.view.ball.spin.x > 50).toBe(isSent);
});

it.each(spinLabDrills.map(({ id }) => id))(
  "feeds the drill %s onto the player's half, in either engine",
  (drill) => {
    // Once without `physics` and once with the measured model, as each flies the ball in its own
    // way.
    for (const engine of [{}, { physics: 'measured' } as const]) {
      const bench = new Bench({ k: 'init-lab', drill, seed: 3, ...engine });
      bench.movePaddle({ pos: vec(1.8, 1, 3), vel: vec(), normal: vec(0, 0, -1) }); // out of the way
      const untilFeed = bench.runUntil('hit');
      // A feed is reported as a hit by the machine's side, though its racket never strikes.
      expect(untilFeed.at(-1)).toMatchObject({ type: 'hit', side: 1 });
      const untilPoint = bench.runUntil('point');
      // Nobody plays it, so a good ball wins the machine the point.
      expect(untilPoint.find(({ type }) => type === 'point')).toMatchObject({ winner: 1 });
    }
  },
);

it.each([
  { drill: 'smash-lob', swing: vec(0, 0, -5), isTime: ({ y }: Vec3) => y > 1.2 },
  { drill: 'drop-shot', swing: vec(0, 0, -1), isTime: () => true },
  { drill: 'flick', swing: vec(0, 0, -4), isTime: () => true },
  { drill: 'lob-deep', swing: vec(0, 0.5, -1.5), isTime: ({ z }: Vec3) => z > 2.25 },
])('the drill $drill counts returns with the stroke that it asks for', ({ drill, swing, isTime }) => {
  const bench = new Bench({ k: 'init-lab', drill, seed: 3, physics: 'measured' });
  const judge = new DrillJudge(0, undefined, drillById(drill)?.want);
  const verdicts: (string | undefined)[] = [];
  for (let ms = 0; ms < 20_000 && verdicts.length < 4; ms += tickMs) {
    const { ball, rally } = bench.view;
    // The ball may be met once the machine has played it and it has bounced once on the player's
    // half; `isTime` then waits for the height or depth that the stroke needs. Until then the
    // paddle stays beside the table at x = 1.8.
    const isMet = rally.lastHitter === 1 && rally.bounces[0] === 1 && isTime(ball.pos);
    bench.movePaddle({ pos: isMet ? ball.pos : vec(1.8, 1, 3), vel: swing, normal: vec(0, 0, -1) });
    // The judge gets the ball as it was before this tick, and events on which it has no verdict
    // are filtered out below.
    const heard = bench.run(tickMs).map((event) => judge.onEvent(event, ball.pos, ball)?.kind);
    verdicts.push(...heard.filter(Boolean));
  }
  // Two feeds, each answered by a return that counts. A return with the wrong stroke would break
  // the pattern.
  expect(verdicts).toEqual(['feed', 'return', 'feed', 'return']);
});

it("returns a drill's balls by itself when asked to", () => {
  // `bot: 0` means an error rate of zero, not that the bot is off.
  const bench = new Bench({ k: 'init-lab', drill: 'topspin', seed: 3, bot: 0, physics: 'measured' });
  const events = bench.run(30_000);
  const returns = events.filter((event) => event.type === 'hit' && event.side === 0);
  const points = events.filter((event) => event.type === 'point');
  expect(points.length).toBeGreaterThan(5);
  // At least one return for each point, so the points are not won by failed feeds alone.
  expect(returns.length).toBeGreaterThanOrEqual(points.length);
  expect(points.every((event) => event.type === 'point' && event.winner === 0)).toBe(true);
});
