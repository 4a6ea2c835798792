/*
 * Checks how pointer places and strokes become paddle poses, on a made-up screen, clock and match
 * view, so that the expected metres and m/s can be worked out by hand. `stroke` feeds timed
 * pointer samples and `rest` runs animation frames; both push the shared clock on. Order matters:
 * a paddle gets its pointer place first, since frames reuse the last one, and it hears of the
 * serve and the ball through frames alone. The curl cases skip the paddle and ask the trace
 * itself.
 */
import { beforeEach, expect, it } from 'vitest';
import { measuredModel } from '#core/physics/artifact';
import { type BallState, matchPhysicsConfig, type Side } from '#core/physics/physicsConfig';
import { sampleFromStart, sampleTrajectory } from '#core/physics/prediction';
import { serveBox } from '#core/strokes/toss';
import type { FrameView } from '#wire/engineProtocol';
import type { AimView } from './PaddleAim';
import { PaddleController } from './PaddleController';
import { SwingTrace } from './SwingTrace';

/**
 * A screen as the player of a side sees it: `edgeX` metres to the right at its edge, 1.5 m deep in the middle, 2.5 m
 * at the lower edge, and sky in the uppermost part.
 */
const screen = (edgeX = 1, side: Side = 0): AimView => ({
  pointerToPlane(x, y, planeY, out) {
    // Side 1 looks from the other end, so its x and z are both mirrored.
    const half = side === 0 ? 1 : -1;
    return y > 0.9 ? null : Object.assign(out, { x: x * edgeX * half, y: planeY, z: (1.5 - y) * half });
  },
});

const still = { x: 0, y: 0, z: 0 };

/**
 * In a rally the last hitter is side 1, so a paddle of side 0 takes the ball as incoming; in the
 * serve phases side 0 is the server.
 */
function snapshot(phase: FrameView['phase'], ball: Partial<BallState> = {}): FrameView {
  const racket = { pos: still, vel: still, normal: still };
  return {
    tick: 0,
    time: 0,
    corrections: 0,
    phase,
    phaseTick: 0,
    ball: { pos: still, vel: still, spin: still, ...ball },
    rackets: [racket, racket],
    rally: { server: 0, lastHitter: phase === 'rally' ? 1 : null, bounces: [0, 0] },
    score: { points: [0, 0], games: [0, 0], firstServer: 0, winner: null },
  };
}

let now: number;
beforeEach(() => {
  now = 1000;
});

/** Frames with the pointer at rest. */
function rest(paddle: PaddleController, view: FrameView | null, seconds: number, arena = screen()): void {
  // Each frame asks again with the paddle's last pointer place, refits the stretch to `arena` and
  // moves height, reach and glide on by 10 ms.
  for (let t = 0; t < seconds; t += 0.01) {
    now += 10;
    paddle.frame(arena, view, now, 0.01);
  }
}

/** A stroke in a straight line; m/s to the right and toward the net. */
function stroke(paddle: PaddleController, right: number, forward: number, seconds = 0.05): void {
  // Read once, before the loop: `sample` overwrites the pointer, so offsets from a fresh reading
  // would pile up. One unit of the pointer is 1 m on this screen, hence m/s times seconds.
  const { x, y } = paddle.pointer;
  for (let t = 0; t <= seconds; t += 0.005) {
    now += 5;
    paddle.sample(screen(), x + right * t, y + forward * t, now);
  }
}

it.each([
  { edgeX: 0.8, reaches: 0.8 },
  { edgeX: 1.8, reaches: 2.2 },
  { edgeX: 2.6, reaches: 2.2 },
])('the edge of a screen that shows $edgeX m stands for $reaches m', ({ edgeX, reaches }) => {
  const paddle = new PaddleController(0);
  // A moved sample leaves the stretch as it was; the frames that follow fit it to this screen.
  paddle.sample(screen(edgeX), 1, 0, now);
  rest(paddle, null, 2, screen(edgeX));
  expect(paddle.current.pos.x).toBeCloseTo(reaches, 3);
});

it.each([0, 1] as const)(
  'in arcade play side %i roams beyond the screen, on the side of the cursor',
  (side) => {
    const paddle = new PaddleController(side);
    paddle.arcade = true;
    const standsAt = (x: number): number => {
      paddle.sample(screen(1, side), x, 0, now, false);
      rest(paddle, null, 2, screen(1, side));
      return paddle.current.pos.x * (side === 0 ? 1 : -1);
    };
    const edge = standsAt(1);
    expect(edge).toBeGreaterThan(1);
    // Halfway through the overshoot the paddle stands halfway between its place at the screen's
    // edge and the limit of 1.9 m.
    expect(standsAt(1.25)).toBeCloseTo((edge + 1.9) / 2, 3);
    expect(standsAt(1.5)).toBeCloseTo(1.9, 3);
    expect(standsAt(-1.5)).toBeCloseTo(-1.9, 3);
  },
);

it('a pointer above the horizon leaves the paddle where it is', () => {
  const paddle = new PaddleController(0);
  stroke(paddle, 5, 0, 0.1);
  const { x, z } = paddle.current.pos;
  // The stroke ended at x = 0.5. Were these places in the sky taken, the paddle would go to 0.9,
  // far outside the tolerance below.
  for (let i = 0; i < 200; i++) {
    now += 4;
    paddle.sample(screen(), 0.9, 0.95, now);
  }
  rest(paddle, null, 1);
  expect(Math.abs(paddle.current.pos.x - x)).toBeLessThan(0.1); // it only straightens up
  expect(Math.abs(paddle.current.pos.z - z)).toBeLessThan(0.1);
});

it('a swing forward brushes up, a pull back chops, and a diagonal one counts in full', () => {
  const velocity = (right: number, forward: number) => {
    const paddle = new PaddleController(0);
    paddle.sample(screen(), 0, 0, now);
    stroke(paddle, right, forward);
    return paddle.current.vel;
  };
  const forward = velocity(0, 1.2);
  expect(forward.z).toBeCloseTo(-1.2, 6);
  expect(forward.y).toBeCloseTo(0.8 * 1.2, 6);
  const back = velocity(0, -1.2);
  // A pull back gives the paddle no speed away from the net, only the downward chop: -1.1 * 1.2 =
  // -1.32 m/s.
  expect(back.z).toBeCloseTo(0, 6);
  expect(back.y).toBeCloseTo(-1.1 * 1.2, 6);
  // At 45 degrees the whole speed of 1.41 m/s drives the brush, giving 1.13; the forward part
  // alone would give 0.8.
  expect(velocity(1, 1).y).toBeCloseTo(0.8 * Math.SQRT2, 6);
});

it('a jump of the aim is no swing', () => {
  const paddle = new PaddleController(0);
  stroke(paddle, 0, 0);
  // From (0, -0.6) this is 1.1 m forward in 5 ms. Passing false clears the trace, so the next
  // sample finds nothing to measure that distance from.
  paddle.sample(screen(), 0.5, 0.5, now + 5, false);
  paddle.sample(screen(), 0.5, 0.5, now + 10);
  expect(Math.hypot(paddle.current.vel.x, paddle.current.vel.z)).toBe(0);
});

it('a screen that turns takes the paddle along without a swing', () => {
  const turned: AimView = {
    pointerToPlane: (x, y, ...rest) => screen(2).pointerToPlane(x, y * 0.7, ...rest),
  };
  const paddle = new PaddleController(0);
  paddle.sample(screen(), 1, -1, now);
  rest(paddle, null, 0.1);
  // The pointer is unmoved, yet its place goes from x = 1 and 2.5 m deep to x = 2 and 2.2 m deep.
  paddle.sample(turned, 1, -1, now, false);
  rest(paddle, null, 0.01, turned);
  expect(Math.hypot(paddle.current.vel.x, paddle.current.vel.z)).toBeCloseTo(0, 6);
});

/** A swipe at 3 m/s in two straight halves, the second turned to the right; a point each 4 ms. */
function bentSwipe(degrees: number, points = 25): number {
  const trace = new SwingTrace();
  const turn = (degrees * Math.PI) / 180;
  for (let i = 0; i < points; i++) {
    // 12 mm each 4 ms is 3 m/s; the path bends at the thirteenth point.
    const straight = Math.min(i, 12) * 0.012;
    const bent = Math.max(0, i - 12) * 0.012;
    trace.add(4 * i, bent * Math.sin(turn), straight + bent * Math.cos(turn));
  }
  return trace.curl();
}

it.each([
  { name: 'a bend to the right', degrees: 30, curl: 3 * (Math.PI / 3 - 0.6) },
  { name: 'a bend to the left', degrees: -30, curl: -3 * (Math.PI / 3 - 0.6) },
  { name: 'a straight swipe', degrees: 0, curl: 0 },
  { name: 'a path of under 40 ms', degrees: 30, points: 10, curl: 0 },
])('$name curls the ball by $curl', ({ degrees, points, curl }) => {
  expect(bentSwipe(degrees, points)).toBeCloseTo(curl, 6);
});

it('holds the ball inside the serve box, then glides back to the aim', () => {
  const paddle = new PaddleController(0);
  const { maxX, near } = serveBox(matchPhysicsConfig);
  // This asks for x = 2.1 at a depth of 0.7 m, outside the box both sideways and toward the net.
  paddle.sample(screen(3), 0.7, 0.8, now);
  rest(paddle, snapshot('serveReady'), 2, screen(3));
  expect(paddle.current.pos.x).toBeCloseTo(maxX, 3);
  expect(paddle.current.pos.z).toBeCloseTo(near, 3);

  // Leaving the box, the paddle keeps its place as an offset that decays, so one frame on it has
  // hardly moved.
  rest(paddle, snapshot('toss'), 0.01, screen(3));
  expect(paddle.current.pos.x).toBeLessThan(maxX + 0.2);
  rest(paddle, snapshot('toss'), 1, screen(3));
  expect(paddle.current.pos.x).toBeGreaterThan(2);
});

it('a finger that flicks through the toss strikes where the ball is, for a moment', () => {
  const toss = snapshot('toss', { pos: { x: 0.3, y: 1.2, z: 1.6 } });
  const paddle = new PaddleController(0);
  paddle.keepSwipes = true;
  paddle.sample(screen(), -0.4, -0.6, now);
  rest(paddle, toss, 0.5);
  expect(paddle.keeping).toBe(false);

  stroke(paddle, 0, 4);
  const speed = paddle.current.vel.z;
  expect(speed).toBeLessThan(-2.2);
  // The pointer rests, so a live swing would fade; the same speed shows that the kept one is
  // played.
  rest(paddle, toss, 0.2);
  expect(paddle.current).toMatchObject({ pos: { x: 0.3, z: 1.6 }, vel: { z: speed } });
  rest(paddle, toss, 1);
  expect(paddle.keeping).toBe(false);
  expect(paddle.current.pos.x).toBeCloseTo(-0.4, 2);
});

it.each([
  { name: 'a flat ball', up: 0.2, fast: 4.5, measured: null },
  { name: 'a high ball', up: 1.4, fast: 3.8, measured: null },
  { name: 'a high ball of the measured model', up: 1.4, fast: 3.8, measured: measuredModel },
])('waits in the way of $name', ({ up, fast, measured }) => {
  const paddle = new PaddleController(0);
  paddle.measured = measured;
  paddle.sample(screen(), 0, -0.1, now);
  const ball = { pos: { x: 0, y: 1.1, z: -1 }, vel: { x: 0, y: up, z: fast }, spin: still };
  rest(paddle, snapshot('rally', ball), 1.5);

  const { y, z } = paddle.current.pos;
  // Foretells the flight apart from the paddle and takes the first sample after the bounce that
  // gets to the paddle's depth.
  const path = sampleTrajectory(ball, matchPhysicsConfig, 1.5, 1, measured);
  const passing = path.find(({ pos, bounces }) => bounces[0] === 1 && pos.z >= z - 0.02);
  const lowest = 0.76 + 0.08; // a ball that drops below is met further in front
  expect(y).toBeCloseTo(Math.max(lowest, passing?.pos.y ?? 0), 1);
});

it('expects a ball where it was first foretold, until it is struck anew', () => {
  const struck = { pos: { x: 0, y: 1.1, z: -1 }, vel: { x: 0, y: 0.8, z: 4.2 }, spin: still };
  const meeting = (paddle: PaddleController, ball: Partial<BallState>, tick: number): number | null => {
    // With `dt` 0 neither height nor reach moves on, so the meeting height hangs on the forecast
    // alone.
    paddle.frame(screen(), { ...snapshot('rally', ball), tick }, now + tick * 8, 0);
    return paddle.meetY;
  };
  const paddle = new PaddleController(0);
  const first = meeting(paddle, struck, 0);
  // The first sample is the struck ball itself, already seen at tick 0; the rest belong to ticks
  // 1, 2 and so on.
  const [, ...flight] = sampleFromStart(struck, matchPhysicsConfig, 0.3, null);
  flight.forEach(({ pos, vel }, i) => {
    // Exact equality is meant: the forecast is kept only while place and speed match it to the
    // last bit.
    expect(meeting(paddle, { pos, vel }, i + 1)).toBe(first);
  });

  const lob = { ...struck, vel: { x: 0, y: 3, z: 2.6 } };
  const anew = meeting(paddle, lob, flight.length + 1);
  expect(anew).not.toBe(first);
  // A fresh paddle at tick 0 must agree, as ticks count from the start of each forecast.
  expect(anew).toBe(meeting(new PaddleController(0), lob, 0));
});
