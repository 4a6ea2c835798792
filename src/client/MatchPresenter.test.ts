import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { HitEvent, MatchEvent, PointEvent } from '#core/match/matchState';
import { type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import { wallClockMs } from '#engine/wallClock';
import type { FrameView, ToWorker } from '#wire/engineProtocol';
import { EngineWorkerClient } from './EngineWorkerClient';
import { MatchPresenter } from './MatchPresenter';
import type { PresenterOptions } from './presenter/presenterOptions';
import { stats, TestPlace } from './presenter/testPlace';

function viewOf(change: Partial<FrameView> = {}, vel: Vec3 = vec(), spin: Vec3 = vec()): FrameView {
  const racket = { pos: vec(0, 1, -1.7), vel: vec(), normal: vec(0, 0, 1) };
  return {
    tick: 0,
    time: wallClockMs(),
    corrections: 0,
    phase: 'rally',
    phaseTick: 0,
    ball: { pos: vec(0, 1, 0), vel, spin },
    rackets: [racket, racket],
    rally: { server: 0, lastHitter: 1, bounces: [0, 0] },
    score: { points: [3, 11], games: [0, 0], firstServer: 0, winner: null },
    ...change,
  };
}

const serveReady = (server: Side): MatchEvent => ({ type: 'serveReady', server });
const toss = (side: Side): MatchEvent => ({ type: 'toss', side });
const hit = (side: Side, more: Partial<HitEvent> = {}): HitEvent => ({
  type: 'hit',
  side,
  speed: 5,
  spin: 0,
  pos: vec(),
  ...more,
});
const bounce = (side: Side, more: object = {}): MatchEvent => ({
  type: 'bounce',
  side,
  pos: vec(),
  vIn: vec(0, -2, 3),
  vOut: vec(0, 2, 3),
  ...more,
});
const point = (winner: Side, more: Partial<PointEvent> = {}): PointEvent => ({
  type: 'point',
  winner,
  reason: 'not-returned',
  score: [0, 1],
  ...more,
});

let place: TestPlace;
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.stubGlobal('performance', { timeOrigin: 0, now: () => 50_000 });
  place = new TestPlace();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function present(options: Partial<PresenterOptions> = {}) {
  const presenter = new MatchPresenter({ localSide: 0, opponentName: 'Ada', ...options }, ...place.place);
  const posted: ToWorker[] = [];
  const port = {
    postMessage: (message: ToWorker) => posted.push(message),
    onmessage: null,
    terminate: () => {},
  };
  const listener = { frame: presenter.onFrame.bind(presenter) };
  presenter.attach(new EngineWorkerClient({ k: 'init-lab', drill: '', seed: 0 }, listener, port));
  posted.length = 0;
  place.notes.length = 0;
  const play = (events: MatchEvent[], view = viewOf()) => presenter.onFrame(view, events, stats);
  return { presenter, posted, play };
}

const messages = () => place.asked('message').map(([title]) => title);
const toasts = () => place.asked('toast').map(([text]) => text);

it('draws a hidden ball and the own paddle twice before the worker has spoken', () => {
  const { presenter } = present();
  presenter.frame(0.016, true);
  const { current } = presenter.local;
  expect(place.frame).toMatchObject({
    ball: { x: 0, y: 1.2, z: 0 },
    ballVisible: false,
    rackets: [current, current],
    between: true,
  });
});

it.each([
  { phase: 'rally', ageMs: 5, running: true, ahead: 0.05 },
  { phase: 'rally', ageMs: 40, running: true, ahead: 0.125 },
  { phase: 'rally', ageMs: 40, running: false, ahead: 0 },
  { phase: 'serveReady', ageMs: 40, running: true, ahead: 0 },
] as const)('draws a ball $ageMs ms old, in $phase, $ahead m ahead', ({ phase, ageMs, running, ahead }) => {
  const { presenter, play } = present();
  play([], viewOf({ phase, time: wallClockMs() - ageMs }, vec(0, 0, 10)));
  presenter.frame(0.016, running);
  expect(place.frame?.ball.z).toBeCloseTo(ahead);
  expect(place.frameS).toBe(running ? 0.016 : 0);
});

it.each([
  { where: 'up to the ball that it serves', x: 0, height: 1.25 },
  { where: 'where it is while the ball falls beside it', x: 0.6, height: 1 },
])('draws the opponent’s paddle $where', ({ x, height }) => {
  const { presenter, play } = present();
  const ball = { pos: vec(x, 1.25, -1.7), vel: vec(0, -2, 0), spin: vec() };
  play([toss(1)], viewOf({ phase: 'toss', ball, rally: { server: 1, lastHitter: null, bounces: [0, 0] } }));
  presenter.frame(0.016, true);
  expect(place.frame?.rackets[1].pos).toEqual(vec(0, height, -1.7));
});

it('serves only when it is the player’s turn, and lets nothing through while paused', () => {
  const { presenter, posted, play } = present({ arcade: { wind: false, bigBall: false, slowMo: false } });
  const doAll = (server: Side, running = true) => {
    posted.length = 0;
    place.notes.length = 0;
    Object.assign(place, { action: { toss: 0.6 }, arm: true });
    play([], viewOf({ phase: 'serveReady', rally: { server, lastHitter: null, bounces: [0, 0] } }));
    presenter.frame(0.016, running);
    place.sample?.(0.1, 0, wallClockMs(), true);
    return ['serve', 'arm', 'poses'].filter((k) => posted.some((sent) => sent.k === k));
  };
  expect(doAll(0)).toEqual(['serve', 'arm', 'poses']);
  expect(posted).toContainEqual({ k: 'serve', toss: 0.6 });
  expect(doAll(1)).toEqual(['arm', 'poses']);
  expect(place.asked('unlock')).toHaveLength(1);
  expect(doAll(0, false)).toEqual([]);
  presenter.frame(0.016, true);
  expect(posted).not.toContainEqual(expect.objectContaining({ k: 'serve' })); // nothing asked for in the pause comes after it
});

it('announces the match, then the serve, and the next serve takes the place of the point', () => {
  const arcade = { wind: true, bigBall: false, slowMo: false };
  const { play } = present({ arcade, rubbers: ['inverted', 'anti'], localSide: 1 });
  play([serveReady(1), point(0, { reason: 'missed-table' }), serveReady(0), serveReady(1)]);
  expect(toasts()).toEqual(['Arcade · Wind', 'Control vs Spin']);
  expect(messages()).toEqual(['Your serve', 'Out!', 'Ada to serve', 'Your serve']);
  expect(place.asked('setServer')).toEqual([[0], [1], [0]]);
  expect(place.asked('setScore')).toEqual([[[1, 0]]]);
});

it('says again whose serve it is once an interruption before it is over', () => {
  const { presenter, play } = present();
  play([], viewOf({ phase: 'serveReady' }));
  presenter.resumed();
  play([], viewOf({ phase: 'rally' }));
  presenter.resumed();
  expect(messages()).toEqual(['Your serve']);
});

it('leaves the talking to a lesson, but for what only the play can tell', () => {
  const events = [
    serveReady(0),
    toss(0),
    hit(0, { tornado: true }),
    bounce(1, { edge: true }),
    { type: 'let' } as const,
    point(1),
  ];
  const loud = present();
  loud.play(events);
  expect([messages(), toasts()]).toEqual([
    ['Your serve', 'Let', 'Missed it'],
    ['Tornado!', 'Edge!'],
  ]);
  const quiet = present({ quiet: true, servePractice: true });
  quiet.play(events);
  expect([messages(), toasts()]).toEqual([['Good serve!', 'Let'], ['Edge!']]);
});

it.each<{ how: string; options: Partial<PresenterOptions>; event: PointEvent; says: unknown[] }>([
  {
    how: 'with the spin that was misread',
    options: { spinReasons: true },
    event: point(1, { spinFault: 'long', reason: 'missed-table' }),
    says: ['Long', 'Close the blade against topspin', 1900, 'lost'],
  },
  {
    how: 'without it for those who know',
    options: {},
    event: point(1, { spinFault: 'long', reason: 'missed-table' }),
    says: ['Out!', '', 1100, 'lost'],
  },
  {
    how: 'as won, when the opponent misread it',
    options: { spinReasons: true },
    event: point(0, { spinFault: 'long', reason: 'missed-table' }),
    says: ['Out!', '', 1100, 'won'],
  },
])('explains a point $how', ({ options, event, says }) => {
  present(options).play([event]);
  expect(place.asked('message')).toEqual([says]);
});

it('names heavy spin of the player’s strokes only', () => {
  const { play } = present();
  const topspin = viewOf({}, vec(0, 0, -5), vec(-320, 0, 0));
  play([hit(1)], topspin);
  expect(toasts()).toEqual([]);
  play([hit(0)], topspin);
  expect(place.asked('toast')).toEqual([['Heavy Topspin!', 'top']]);
  expect(place.asked('spinBurst')).toEqual([
    ['top', 1, 320],
    ['top', 1, 320],
  ]);
});

it('calls a power shot by its own name, whatever its spin', () => {
  const { play } = present();
  play([hit(0, { tornado: true })], viewOf({}, vec(0, 0, -5), vec(0, 0, -320)));
  expect(toasts()).toEqual(['Tornado!']);
});

it.each([
  ['cork', vec(0, 0, 100)],
  ['float', vec(-5, 0, 0)],
])('tells a computer’s stroke by its spin: %s', (shot, spin) => {
  const { play } = present();
  play([hit(1)], viewOf({}, vec(0, 0, 5), spin));
  expect(place.asked('hitFx')).toEqual([[expect.objectContaining({ shot })]]);
});

it('plays strokes at their real speed, which slow motion of the simulation hides', () => {
  const { play } = present();
  play([hit(0, { shape: 'smash', speed: 8.79 }), hit(1, { speed: 0.879 })]);
  expect(place.asked('smash')[0][0]).toBeCloseTo(10);
  expect(place.asked('paddle')[0][0]).toBeCloseTo(1);
});

it('tells of the first return once it has landed', () => {
  const { presenter, play } = present();
  const onFirstReturn = vi.fn();
  presenter.onFirstReturn = onFirstReturn;
  play([toss(0), hit(0), bounce(0), bounce(1)]); // a serve is no return
  play([hit(1), bounce(0), hit(0), point(1)]); // into the net
  play([hit(1), bounce(0), hit(0), bounce(0)]); // onto the own half
  expect(onFirstReturn).not.toHaveBeenCalled();
  play([hit(1), bounce(0), hit(0), bounce(1), hit(1), hit(0), bounce(1)]);
  expect(onFirstReturn).toHaveBeenCalledOnce();
});

it('counts rallies without those that a let ended', () => {
  const { presenter, play } = present();
  play([serveReady(0), toss(0), hit(0), { type: 'let' }]);
  play([serveReady(0), toss(0), hit(0), hit(1), hit(0), point(1), serveReady(0), toss(0), point(1)]);
  expect(presenter.tally.hits).toBe(4);
  expect(presenter.tally.rallies.rallyProps()).toEqual({
    points: 2,
    rallyAvg: 1.5,
    rallyMax: 3,
    shortPts: 1,
    whiffs: 2,
  });
  expect(presenter.tally.rallies.lagProps()).toEqual({});
});

it('counts a serve that dies where it lands, and no other ball that does', () => {
  const { presenter, play } = present();
  const dead = { vIn: vec(0, -2, 1), vOut: vec(0, 2, 0.1) };
  play([toss(0), hit(0), bounce(0), bounce(1, dead), hit(1), hit(0), bounce(1, dead)]);
  play([toss(1), hit(1), bounce(1), bounce(0, dead)]);
  expect(presenter.tally.ghostServes).toBe(1);
});

it('ends the match once, after a moment, with the player’s points first', () => {
  const { presenter, play } = present({ localSide: 1 });
  const onMatchEnd = vi.fn();
  presenter.onMatchEnd = onMatchEnd;
  play([{ type: 'match', winner: 1 }]);
  play([{ type: 'match', winner: 1 }]);
  vi.advanceTimersByTime(1399);
  expect(onMatchEnd).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5000);
  expect(onMatchEnd.mock.calls).toEqual([[1, [11, 3]]]);
  expect(place.asked('matchEnd')).toEqual([[true]]);
});

it('tells the end of a match at once, and only once, when the player turns away', () => {
  const { presenter, play } = present();
  const onMatchEnd = vi.fn();
  presenter.onMatchEnd = onMatchEnd;
  expect(presenter.tellEnd()).toBe(false);
  play([{ type: 'match', winner: 1 }]);
  expect(presenter.tellEnd()).toBe(true);
  vi.advanceTimersByTime(5000);
  expect(presenter.tellEnd()).toBe(true);
  expect(onMatchEnd).toHaveBeenCalledOnce();
});

it('shows the meter only for tosses above the plain one', () => {
  const { presenter, play } = present();
  const { serve, gravity, table } = basePhysicsConfig;
  const hand = table.height + serve.holdHeight;
  const top = (speed: number) => hand + speed ** 2 / (2 * gravity);
  const levelAt = (y: number) => {
    play([], viewOf({ phase: 'toss', ball: { pos: vec(0, y, 1.5), vel: vec(), spin: vec() } }));
    presenter.frame(0.016, true);
    return place.asked('tossMeter').at(-1)?.[0];
  };
  play([toss(0)]);
  expect(levelAt(top(serve.tossSpeed))).toBeNull();
  expect(levelAt(top(serve.maxTossSpeed))).toBeCloseTo(1);
  expect(levelAt(hand)).toBeCloseTo(0); // stays on the way down
  play([toss(0)]);
  expect(levelAt(hand)).toBeNull();
});
