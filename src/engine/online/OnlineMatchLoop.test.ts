import { expect, it } from 'vitest';
import type { MatchEvent, MatchScore } from '#core/match/matchState';
import { Rng } from '#core/maths/Rng';
import { vec } from '#core/maths/vec3';
import { setupMatchPhysics } from '#core/physics/physicsStamp';
import type { FrameView } from '#wire/engineProtocol';
import { decodePacket, encodePacket, type Packet } from './packets';
import { RollbackMatch } from './RollbackMatch';
import { type Device, type Line, physicsOf, TwoDevices } from './TwoDevices';

const usual: Line = { rttMs: 50, jitterMs: 20, loss: 0.05 };
const arcade = physicsOf('friend', { wind: true, bigBall: true, slowMo: true });

const verdicts = ({ events }: Device): MatchEvent[] =>
  events.filter(({ type }) => type === 'point' || type === 'let' || type === 'game' || type === 'match');
const points = (device: Device): number[] | undefined => device.view?.score.points;
const isOver = ({ events }: Device): boolean => events.some(({ type }) => type === 'match');

function connected(line = usual, seed = 1, physics = physicsOf('ranked')): TwoDevices {
  const two = new TwoDevices(line, seed, physics);
  two.connect();
  return two;
}

/** Plays so many points more, which both devices must see alike. */
function playPoints(two: TwoDevices, count: number): void {
  const wanted = two.devices.map((device) => verdicts(device).length + count);
  const isPlayed = (device: Device): boolean => verdicts(device).length >= wanted[device.side];
  expect(two.run(10_000 + count * 10_000, () => two.devices.every(isPlayed))).toBe(true);
  two.run(500); // the last one may be on its way to the guest
  const [host, guest] = two.devices;
  expect(verdicts(guest).slice(-count)).toEqual(verdicts(host).slice(-count));
  expect(points(guest)).toEqual(points(host));
}

/** The ball where it rolls, the score, and how long ago the point ended. */
function facts({ phase, phaseTick, ball, rally, score, arcade }: FrameView): unknown {
  return { phase, phaseTick, rally, score, arcade, ball: phase === 'pointOver' ? ball : null };
}

it.each([
  ['a good line', { rttMs: 50, jitterMs: 20, loss: 0.05 }, undefined],
  ['a slow line', { rttMs: 120, jitterMs: 30, loss: 0.05 }, undefined],
  ['a line around the world', { rttMs: 250, jitterMs: 50, loss: 0.05 }, undefined],
  ['a line that loses every third packet', { rttMs: 120, jitterMs: 60, loss: 0.3 }, undefined],
  ['arcade rules', { rttMs: 120, jitterMs: 30, loss: 0.05 }, arcade],
])('both devices play the same match over %s', (_, line, physics) => {
  const two = connected(line, 2, physics);
  expect(two.run(600_000, () => two.devices.every(isOver))).toBe(true);
  const [host, guest] = two.devices;
  expect(verdicts(guest)).toEqual(verdicts(host));
  expect(guest.stats?.net?.doubted).toBeLessThan(4); // or the server takes the host for a cheat

  const common = [...host.settled.keys()].filter((tick) => guest.settled.has(tick));
  expect(common.length).toBeGreaterThan(1000);
  const seenBy = ({ settled }: Device): unknown[] =>
    common.map((tick) => {
      const view = settled.get(tick);
      return view && facts(view);
    });
  expect(seenBy(guest)).toEqual(seenBy(host));
});

it('counts both players down to the same moment', () => {
  const two = connected({ rttMs: 120, jitterMs: 10, loss: 0.05 });
  two.run(3000);
  const ends = two.devices.map(({ status, now }) =>
    status?.s === 'countdown' ? status.at - now : Number.NaN,
  );
  expect(Math.abs(ends[0] - ends[1])).toBeLessThan(20);
});

const lost = (): void => undefined;
const reload =
  (...sides: (0 | 1)[]) =>
  ({ devices }: TwoDevices): void => {
    for (const side of sides) devices[side].reload();
  };

const isPlaying = ({ status }: Device): boolean => status?.s === 'playing';
const phaseOf = ({ view }: Device): string | undefined => view?.phase;

function fallAsleep({ devices }: TwoDevices, side: 0 | 1): void {
  devices[side].isAsleep = true;
}

it.each([
  ['the host hangs', (two: TwoDevices) => fallAsleep(two, 0)],
  ['the guest hangs', (two: TwoDevices) => fallAsleep(two, 1)],
  [
    'the line is cut',
    (two: TwoDevices) => {
      two.isCut = true;
    },
  ],
])('calls no point while %s, and goes on after a countdown', (_, happen) => {
  const two = connected();
  playPoints(two, 2);
  expect(two.run(20_000, () => phaseOf(two.devices[0]) === 'rally')).toBe(true);
  const score = points(two.devices[0]);
  const { tick = 0 } = two.devices[0].view ?? {};
  happen(two);
  two.run(6000);
  two.isCut = false;
  for (const device of two.devices) device.isAsleep = false;
  two.run(200);
  for (const { status, view } of two.devices) {
    expect(status).toMatchObject({ s: 'resuming', points: score });
    expect(Math.abs((view?.tick ?? 0) - tick)).toBeLessThan(20);
  }
  playPoints(two, 2);
  expect(two.devices[1].stats?.net?.doubted).toBe(0); // or four of these make an honest host a cheat
});

it.each([900, 2000])(
  'takes no point from a guest who strikes while the line stands still for %i ms',
  (ms) => {
    const two = connected();
    const [host, guest] = two.devices;
    const isUpToGuest = (): boolean =>
      phaseOf(host) === 'rally' && host.view?.rally.lastHitter === 0 && host.view.rally.bounces[1] === 1;
    for (let stall = 0; stall < 5; stall++) {
      expect(two.run(60_000, isUpToGuest)).toBe(true);
      two.isCut = true;
      two.run(ms);
      two.isCut = false;
      two.run(5000);
    }
    expect(guest.stats?.net?.doubted).toBe(0); // points of the host that the guest had seen otherwise
  },
);

it.each([
  ['was lost once and is sent again', false, 60],
  ['is held up by a line that stands still', true, 700],
])('waits with a point for word of a stroke at the last moment that %s', (_, isCut, lateMs) => {
  const two = connected({ rttMs: 250, jitterMs: 0, loss: 0 });
  const [host] = two.devices;
  let { view } = host;
  const isLost = (): boolean => {
    if (phaseOf(host) === 'rally') view = host.view;
    return phaseOf(host) === 'pointOver' && view?.rally.lastHitter === 0;
  };
  expect(two.run(60_000, isLost)).toBe(true);
  const { tick = 0, ball } = view ?? {};
  two.isCut = isCut;
  two.run(125 + lateMs);
  const struck = { pos: ball?.pos ?? vec(), vel: vec(0, 5, 5), spin: vec() };
  const hit = { type: 'hit', tick: tick + 1, side: 1, overTable: false, ball: struck } as const;
  host.loop.control({ k: 'net', buf: encodePacket(hit) }, host.now);
  two.run(50);
  expect(phaseOf(host)).toBe('rally');
});

it('strikes nothing in ticks that are long past for the opponent', () => {
  const two = connected({ rttMs: 50, jitterMs: 0, loss: 0 });
  const [host, guest] = two.devices;
  const lateness: number[] = [];
  two.spoil = (buf) => {
    const packet = decodePacket(buf);
    if (packet?.type === 'hit' && packet.side === 1) lateness.push((host.view?.tick ?? 0) - packet.tick);
    return buf;
  };
  for (let nap = 0; nap < 20; nap++) {
    two.run(3000 + 100 * nap);
    guest.isAsleep = true;
    two.run(800);
    guest.isAsleep = false;
  }
  expect(lateness.length).toBeGreaterThan(10);
  expect(Math.max(...lateness)).toBeLessThan(35);
});

it.each([
  ['the host slept', 0, lost],
  ['the guest slept', 1, lost],
  ['the host slept and reloads', 0, reload(0)],
] as const)('goes on together when a clock stood still: %s', (_, side, happen) => {
  const two = connected();
  playPoints(two, 1);
  two.disconnect();
  two.devices[side].isAsleep = true;
  two.run(13_000);
  two.devices[side].stopClock(13_000);
  two.devices[side].isAsleep = false;
  happen(two);
  two.connect();
  two.run(2500);
  expect(two.devices.map(({ status }) => status?.s)).toEqual(['resuming', 'resuming']);
  expect(two.run(1500, () => two.devices.every(isPlaying))).toBe(true);
  two.run(500);
  const [host, guest] = two.devices;
  expect(Math.abs((host.view?.tick ?? 0) - (guest.view?.tick ?? 0))).toBeLessThan(4);
  playPoints(two, 1);
});

it('lets a guest serve again who served before the ball was in its hand here', () => {
  const two = connected();
  const [host] = two.devices;
  const isGuestNext = ({ view }: Device): boolean =>
    view?.phase === 'serveReady' && view.phaseTick > 5 && view.rally.server === 1;
  expect(two.run(60_000, () => isGuestNext(host))).toBe(true);
  const { tick = 0 } = host.view ?? {};
  const toss = encodePacket({ type: 'toss', tick: tick - 10, side: 1 });
  host.loop.control({ k: 'net', buf: toss }, host.now);
  two.run(500);
  expect(two.devices.map(({ status }) => status?.s)).toEqual(['resuming', 'resuming']);
  playPoints(two, 2);
});

it.each([
  ['who does not serve, with the ball in the hand', 'serveReady', { x: 0, y: 0, z: 0 }],
  ['far from the ball', 'rally', { x: 0.6, y: 0, z: 0 }],
] as const)('takes no hit of one %s', (_, phase, { x, y, z }) => {
  const two = connected();
  const [host] = two.devices;
  expect(two.run(60_000, () => phaseOf(host) === phase && host.view?.rally.server === 0)).toBe(true);
  const { tick = 0, ball } = host.view ?? {};
  const pos = vec((ball?.pos.x ?? 0) + x, (ball?.pos.y ?? 0) + y, (ball?.pos.z ?? 0) + z);
  const struck = { pos, vel: vec(0, 40, 0), spin: vec() };
  const hit = { type: 'hit', tick: tick + 1, side: 1, overTable: false, ball: struck } as const;
  host.loop.control({ k: 'net', buf: encodePacket(hit) }, host.now);
  two.run(50);
  expect(host.view?.tick).toBeGreaterThan(tick + 3);
  expect(host.view?.ball.vel.y).toBeLessThan(20);
});

it.each([
  ['far ahead', 1e9, 30],
  ['long past', -170, -72], // half a second and a round trip
])('holds soon when a pause is asked for at a tick %s', (_, asked, held) => {
  const two = connected({ rttMs: 50, jitterMs: 0, loss: 0 });
  playPoints(two, 1);
  const [host] = two.devices;
  expect(two.run(20_000, () => phaseOf(host) === 'rally')).toBe(true);
  const { tick = 0 } = host.view ?? {};
  host.loop.control({ k: 'freeze', tick: tick + asked, side: 1, until: 0 }, host.now);
  two.run(2000);
  expect(host.view?.tick).toBeGreaterThanOrEqual(tick + held);
  expect(host.view?.tick).toBeLessThanOrEqual(tick + 30);
});

it('takes back no lost rally for a pause', () => {
  const two = connected();
  const [host] = two.devices;
  expect(two.run(60_000, () => phaseOf(host) === 'pointOver')).toBe(true);
  const { tick = 0 } = host.view ?? {};
  host.loop.control({ k: 'freeze', tick: tick - 40, side: 1, until: 0 }, host.now);
  expect(phaseOf(host)).toBe('pointOver');
});

it('goes on where it was after a pause', () => {
  const two = connected();
  playPoints(two, 3);
  two.run(1500);
  const [host, guest] = two.devices;
  const score = points(host);
  const pause = { k: 'freeze', tick: (host.view?.tick ?? 0) - 12, side: 1, until: 0 } as const;
  host.loop.control(pause, host.now);
  two.run(60);
  guest.loop.control(pause, guest.now);
  two.run(10_000);
  for (const { status, view } of two.devices) {
    expect(status?.s).toBe('paused');
    expect(view).toMatchObject({ tick: pause.tick, score: { points: score } });
  }

  for (const { loop, now } of two.devices) loop.control({ k: 'thaw' }, now);
  two.run(2900);
  expect(two.devices.map(({ status }) => status?.s)).toEqual(['resuming', 'resuming']);
  expect(host.view?.tick).toBe(pause.tick);
  playPoints(two, 2);
});

/** Both pages hear the server's word that a pause is on, be it the first time or after a reload. */
function pauseAt({ devices }: TwoDevices, tick: number): void {
  for (const { loop, now } of devices) loop.control({ k: 'freeze', tick, side: 1, until: 0 }, now);
}

it.each([2, 3])('shows stroke %i again that a pause took back, on both devices', (count) => {
  const two = connected();
  const [host] = two.devices;
  const strokes = (): number[] =>
    two.devices.map(({ events }) => events.filter(({ type }) => type === 'hit').length);
  expect(two.run(20_000, () => strokes().every((seen) => seen === count))).toBe(true);
  const striker = host.view?.rally.lastHitter;
  pauseAt(two, (host.view?.tick ?? 0) - 12);
  expect(host.view?.rally.lastHitter).not.toBe(striker);
  for (const { loop, now } of two.devices) loop.control({ k: 'thaw' }, now);
  expect(two.run(5000, () => host.view?.rally.lastHitter === striker)).toBe(true);
  two.run(100);
  expect(strokes()).toEqual([count + 1, count + 1]);
});

it.each([
  ['the host reloads', reload(0)],
  ['the guest reloads', reload(1)],
  ['only the line to the server was lost', lost],
])('waits for the end of a pause in which %s', (_, happen) => {
  const two = connected();
  playPoints(two, 3);
  expect(two.run(20_000, () => phaseOf(two.devices[0]) === 'rally')).toBe(true);
  const score = points(two.devices[0]);
  const { tick = 0 } = two.devices[0].view ?? {};
  const asked = tick - 100; // late, so that it isn't granted to the tick
  pauseAt(two, asked);
  const held = two.devices[0].view?.tick ?? 0;
  two.run(1000);
  two.disconnect();
  happen(two);
  pauseAt(two, asked);
  two.connect();
  two.run(10_000);
  expect(two.devices.map(({ status }) => status?.s)).toEqual(['paused', 'paused']);

  for (const { loop, now } of two.devices) loop.control({ k: 'thaw' }, now);
  two.run(1000);
  for (const { status, view } of two.devices) {
    expect(status).toMatchObject({ s: 'resuming', points: score });
    expect(Math.abs((view?.tick ?? 0) - held)).toBeLessThan(20);
  }
  playPoints(two, 2);
});

it('gives a host that reloads its match, also when the guest never heard that a pause was over', () => {
  const two = connected();
  const [host] = two.devices;
  playPoints(two, 1);
  pauseAt(two, host.view?.tick ?? 0);
  two.run(1000);
  host.loop.control({ k: 'thaw' }, host.now);
  playPoints(two, 1);
  expect(two.run(20_000, () => phaseOf(host) === 'rally')).toBe(true);
  const { tick = 0 } = host.view ?? {};
  two.disconnect();
  host.reload();
  two.connect();
  expect(two.run(8000, () => two.devices.every(isPlaying))).toBe(true);
  expect(Math.abs((host.view?.tick ?? 0) - tick)).toBeLessThan(20);
});

it.each([
  ['the link is lost for ten seconds', lost, 0],
  ['the host reloads', reload(0), 1],
  ['the host reloads and connects before the guest does', reload(0), 0],
  ['the guest reloads', reload(1), 1],
] as const)('keeps the score when %s in a rally', (_, happen, first) => {
  const two = connected();
  playPoints(two, 4);
  expect(two.run(20_000, () => two.devices[0].view?.phase === 'rally')).toBe(true);
  const score = points(two.devices[0]);
  const { tick = 0 } = two.devices[0].view ?? {};
  two.disconnect();
  happen(two);
  two.run(10_000);
  two.connect(first);
  expect(two.run(5000, () => two.devices.every(({ status }) => status?.s === 'playing'))).toBe(true);
  for (const { view } of two.devices) {
    expect(view?.score.points).toEqual(score);
    expect(Math.abs((view?.tick ?? 0) - tick)).toBeLessThan(20);
  }
  playPoints(two, 2);
});

it.each([
  ['the host reloads before the first serve', 0, reload(0)],
  ['the guest reloads before the first serve', 0, reload(1)],
  ['both reload in the countdown', 3000, reload(0, 1)],
])('begins at nil to nil when %s', (_, after, happen) => {
  const two = connected();
  two.run(after);
  two.disconnect();
  happen(two);
  two.run(1000);
  two.connect();
  expect(two.run(8000, () => two.devices.every(({ status }) => status?.s === 'playing'))).toBe(true);
  expect(two.devices.map(points)).toEqual([
    [0, 0],
    [0, 0],
  ]);
  playPoints(two, 2);
});

it('tells both of a lost line while a match that they begin anew is counted down', () => {
  const two = connected();
  two.disconnect();
  reload(0, 1)(two);
  two.connect();
  const isCounting = ({ status }: Device): boolean => status?.s === 'countdown';
  expect(two.run(8000, () => two.devices.every(isCounting))).toBe(true);
  two.disconnect();
  expect(two.devices.map(({ status }) => status?.s)).toEqual(['paused-link', 'paused-link']);
});

it('keeps the score when both reload, and the turns to serve', () => {
  const two = connected();
  playPoints(two, 5);
  const score = points(two.devices[0]);
  two.disconnect();
  reload(0, 1)(two);
  two.run(1000);
  two.connect();
  expect(two.run(8000, () => two.devices.every(isPlaying))).toBe(true);
  expect(two.devices.map(points)).toEqual([score, score]);
  const servers: unknown[] = [];
  for (let point = 0; point < 3; point++) {
    servers.push(two.devices[1].view?.rally.server);
    playPoints(two, 1);
    two.run(3000, () => two.devices.every(({ view }) => view?.phase === 'serveReady'));
  }
  expect(servers[0]).not.toBe(servers[1]); // the fifth point was the first of its server's two
  expect(servers[1]).toBe(servers[2]);
});

it('tells a player who was away that the match has ended', () => {
  const two = connected();
  const [host, guest] = two.devices;
  two.run(600_000, () => isOver(host));
  two.disconnect(); // before the guest heard of the last point
  guest.reload();
  guest.events.length = 0;
  two.connect();
  expect(two.run(5000, () => isOver(guest))).toBe(true);
  expect(guest.view?.score).toEqual(host.view?.score);
});

/** A match at this score, as a hand-made client would share it. */
function madeUp(score: [number, number], committed = 0): ArrayBuffer {
  const physics = setupMatchPhysics(physicsOf('ranked'));
  const { sim } = new RollbackMatch({ localSide: 1, firstServer: 0, seed: 0, physics, send: lost }).share();
  sim.tick = 5;
  sim.score.points = score;
  return sync(JSON.stringify({ sim, points: committed }));
}

const sync = (state: string): ArrayBuffer => encodePacket({ type: 'sync', tick: 5, resumeAt: 0, state });

it('takes no score from the guest, and no match that is none', () => {
  const two = connected();
  playPoints(two, 2);
  const [host, guest] = two.devices;
  const score = points(host);
  host.loop.control({ k: 'net', buf: madeUp([0, 0]) }, host.now);
  const none = ['', 'null', '{}', '{"sim":{},"points":1}'].map(sync);
  for (const buf of [...none, madeUp([0, 0], -1)]) guest.loop.control({ k: 'net', buf }, guest.now);
  two.run(100);
  expect(two.devices.map(({ status }) => status?.s)).toEqual(['playing', 'playing']);
  expect(two.devices.map(points)).toEqual([score, score]);
});

it('lets nobody serve in the name of the other', () => {
  const two = new TwoDevices(usual, 1, physicsOf('ranked'), () => ({ act() {} }));
  two.connect();
  const isPlayed = ({ view }: Device): boolean => view !== null && view.tick > 120;
  expect(two.run(10_000, () => two.devices.every(isPlayed))).toBe(true);
  for (const { loop, now, side, view } of two.devices) {
    const toss = encodePacket({ type: 'toss', side, tick: view?.tick ?? 0 });
    loop.control({ k: 'net', buf: toss }, now);
  }
  two.run(100);
  expect(two.devices.map(({ view }) => view?.phase)).toEqual(['serveReady', 'serveReady']);
});

it('takes a serve from wherever the server went with the ball while the line stood still', () => {
  const two = new TwoDevices(usual, 1, physicsOf('ranked'), () => ({ act() {} }));
  two.connect();
  const [host, guest] = two.devices;
  expect(two.run(10_000, () => (host.view?.tick ?? 0) > 120 && isPlaying(guest))).toBe(true);
  const { tick = 0, rally, ball } = host.view ?? {};
  const side = rally?.server ?? 0;
  const { loop, now } = side === 0 ? guest : host;
  const struck = {
    pos: { ...(ball?.pos ?? vec()), x: 0.8 },
    vel: vec(0, 0, side === 0 ? -5 : 5),
    spin: vec(),
  };
  const serve = [
    { type: 'toss', side, tick: tick + 1 },
    { type: 'hit', side, tick: tick + 20, overTable: false, ball: struck },
  ] as const;
  for (const packet of serve) loop.control({ k: 'net', buf: encodePacket(packet) }, now);
  two.run(300);
  expect(phaseOf(side === 0 ? guest : host)).toBe('rally');
});

it('takes no score from the guest after a reload either', () => {
  const two = connected();
  playPoints(two, 2);
  const [host] = two.devices;
  const score = points(host);
  two.disconnect();
  host.reload();
  two.spoil = (buf) => (decodePacket(buf)?.type === 'sync' ? madeUp([0, 10]) : buf);
  two.connect();
  two.run(2000);
  two.spoil = (buf) => buf;
  expect(two.run(10_000, () => isPlaying(host))).toBe(true);
  expect(points(host)).toEqual(score);
});

it.each([
  [
    'a point',
    () => {
      const score = { points: [9, 0], games: [0, 0], firstServer: 0, winner: null } satisfies MatchScore;
      const won = {
        kind: 'point',
        winner: 0,
        reason: 'not-returned',
        gameWon: null,
        matchWon: null,
      } as const;
      const claim = { type: 'point', index: 3, point: { ...won, score, shown: [1, 2] } } satisfies Packet;
      return encodePacket(claim);
    },
  ],
  ['the whole match', () => madeUp([9, 0])],
])('counts at the guest the points that a host only claims, by %s', (_, claim) => {
  const two = connected();
  playPoints(two, 2);
  const [host, guest] = two.devices;
  const doubted = (): number => guest.stats?.net?.doubted ?? 0;
  expect(two.run(20_000, () => phaseOf(guest) === 'rally')).toBe(true);
  expect(doubted()).toBe(0);
  guest.loop.control({ k: 'net', buf: claim() }, guest.now);
  two.run(50);
  expect(points(host)).not.toEqual([9, 0]);
  expect(points(guest)).toEqual([9, 0]);
  expect(doubted()).toBeGreaterThan(6);
});

it('counts them as well when the host calls a rally a let that it has lost', () => {
  const two = connected();
  two.spoil = (buf) => {
    const packet = decodePacket(buf);
    if (packet?.type !== 'point' || packet.point.winner === 0) return buf;
    const { score } = packet.point;
    const kept = { ...score, points: [score.points[0], score.points[1] - 1] } satisfies MatchScore;
    return encodePacket({ ...packet, point: { ...packet.point, kind: 'let', score: kept } });
  };
  const [, guest] = two.devices;
  expect(two.run(60_000, () => guest.events.some(({ type }) => type === 'let'))).toBe(true);
  expect(guest.stats?.net?.doubted).toBe(1);
});

it('never plays with a peer that runs other physics', () => {
  const two = connected();
  const [host] = two.devices;
  host.loop.control({ k: 'net', buf: encodePacket({ type: 'ident', hash: '0'.repeat(64) }) }, host.now);
  two.run(10_000);
  expect(host.status?.s).toBe('physics-mismatch');
  expect(two.devices.map(({ view }) => view)).toEqual([null, null]);
});

it('bears whatever a peer sends', () => {
  const rng = new Rng(7);
  const below = (count: number): number => Math.floor(rng.next() * count);
  const two = connected();
  playPoints(two, 1);
  two.spoil = (buf) => {
    const bytes = new Uint8Array(buf);
    if (rng.next() < 0.3) bytes[below(bytes.length)] = below(256);
    return rng.next() < 0.02 ? buf.slice(below(bytes.length)) : buf;
  };
  two.run(20_000);
  for (const { view } of two.devices) {
    expect(view?.tick).toBeGreaterThan(0);
    const { pos, vel, spin } = view?.ball ?? { pos: {}, vel: {}, spin: {} };
    expect([pos, vel, spin].flatMap((vector) => Object.values(vector)).every(Number.isFinite)).toBe(true);
  }
});
