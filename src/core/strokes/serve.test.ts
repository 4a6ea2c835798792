/*
 * Tests serving, from the power of the toss to the second bounce, and the tidying of racket poses.
 * Serves are judged by flying them: two predictions in a row give the bounce on the server's half
 * and the one beyond the net. Side 0 stands at positive z and plays toward negative z, side 1 the
 * other way round.
 */
import { describe, expect, it } from 'vitest';
import type { Vec3 } from '#core/maths/vec3';
import { onlineProfile } from '#core/physics/artifact';
import {
  type BallState,
  matchPhysicsConfig as config,
  otherSide,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { predictFlight } from '#core/physics/prediction';
import { sanitizeRacket } from './sanitizeRacket';
import { serveFromToss } from './serveFromToss';
import { isGhostServe, solveServe } from './serveSolver';
import { highTossConfig, quantizeTossPower, tossPowerOf, tossSpeed, tossStrike } from './toss';

const still = { x: 0, y: 0, z: 0 };

/**
 * The second flight starts from the ball that the first one ended with, which makes the pair two
 * successive bounces. A null profile stands for the classic engine.
 */
const bounces = (ball: BallState, profile: typeof onlineProfile | null) => {
  const first = predictFlight(ball, config, 3, profile);
  return [first, predictFlight(first.ball, config, 3, profile)] as const;
};

describe.each([
  ['classic', null],
  ['measured', onlineProfile],
])('a serve in the %s engine', (_, profile) => {
  it.each<[string, Side, Vec3, Vec3, Vec3]>([
    ['plain', 0, { x: 0.2, y: 0.95, z: 1.55 }, still, { x: -0.3, y: 0, z: -1.1 }],
    ['with topspin', 1, { x: -0.3, y: 0.9, z: -1.5 }, { x: 60, y: 0, z: 0 }, { x: 0.3, y: 0, z: 0.9 }],
    ['with sidespin', 0, { x: 0.4, y: 0.9, z: 1.6 }, { x: 60, y: 150, z: 0 }, { x: 0.2, y: 0, z: -0.9 }],
    ['from behind the box', 1, { x: 0, y: 0.9, z: -2.3 }, { x: -80, y: 0, z: 0 }, { x: 0, y: 0, z: 1 }],
  ])('%s bounces on both halves, near its aim', (_name, side, from, spin, target) => {
    const ball = solveServe(from, spin, target, side, config, profile);
    const [own, other] = bounces(ball, profile);
    expect(own.contact).toMatchObject({ type: 'table', side });
    expect(other.contact).toMatchObject({ type: 'table', side: otherSide(side) });
    // Without a contact the 9 fails the check: for the plain serve the distance would be 9.3, far
    // above 0.3.
    expect(Math.abs((other.contact?.pos.x ?? 9) - target.x)).toBeLessThan(0.3);
    expect(Math.abs((other.contact?.pos.z ?? 9) - target.z)).toBeLessThan(0.5);
    expect(ball.spin).toEqual(spin);
  });
});

it('a ghost serve all but stops after its second bounce', () => {
  const from = { x: 0, y: 0.9, z: 1.5 };
  const target = { x: 0, y: 0, z: -0.45 };
  // For side 0 a positive spin.x is backspin. The spinless serve to the same target shows that the
  // spin, not the short aim, takes the pace away.
  const paceLeft = (backspin: number) => {
    const ball = solveServe(from, { x: backspin, y: 0, z: 0 }, target, 0, config, null);
    return Math.abs(bounces(ball, null)[1].ball.vel.z);
  };
  expect(isGhostServe({ x: 260, y: 0, z: 0 }, target, 0, config)).toBe(true);
  expect(paceLeft(260)).toBeLessThan(0.1);
  expect(paceLeft(0)).toBeGreaterThan(1);
});

it.each<Side>([0, 1])('the swing of side %i decides length and spin of its serve', (side) => {
  const sign = sideSign(side);
  const ball = { pos: { x: 0, y: 0.95, z: -sign * 1.52 }, vel: { x: 0, y: -2, z: 0 }, spin: still };
  const serve = (swing: number, up: number): BallState => {
    const racket = { pos: ball.pos, vel: { x: 0, y: up, z: sign * swing }, normal: { x: 0, y: 0, z: sign } };
    return serveFromToss(side, ball, racket, config, 1, onlineProfile);
  };
  // Multiplying by sign makes depth grow away from the net for either server: z -1 from side 0 and
  // z 1 from side 1 both give 1.
  const depth = (served: BallState) => (bounces(served, onlineProfile)[1].contact?.pos.z ?? 0) * sign;
  expect(depth(serve(5, 0))).toBeGreaterThan(depth(serve(0.5, 0)) + 0.3);
  expect(serve(3, 4).spin.x * sign).toBeGreaterThan(20);
  expect(serve(3, -4).spin.x * sign).toBeLessThan(-100);
});

it('a hard chop puts the same backspin on the serve, wherever it is struck', () => {
  const backspins = new Set<number>();
  for (let z = 1.4; z < 2; z += 0.02) {
    const ball = { pos: { x: 0.3, y: 0.98, z }, vel: { x: 0, y: -1.5, z: 0 }, spin: still };
    const racket = { pos: ball.pos, vel: { x: 0, y: -6, z: -2 }, normal: { x: 0, y: 0.3, z: -0.954 } };
    // The rounded spins from about thirty contact points must collapse into a single entry of the
    // set.
    backspins.add(Math.round(serveFromToss(0, ball, racket, config, 1, onlineProfile).spin.x));
  }
  expect(backspins.size).toBe(1);
});

it('a toss keeps its power on the way', () => {
  // Power is kept in steps of 1/255: 0.5 * 255 is 127.5, which goes up to 128.
  expect(quantizeTossPower(0.5)).toBe(128 / 255);
  expect(quantizeTossPower(Number.NaN)).toBe(0);
  expect(tossSpeed(0, config)).toBe(config.serve.tossSpeed);
  const falling = { pos: still, vel: { x: 0, y: -tossSpeed(0.6, config), z: 0 }, spin: still };
  expect(tossPowerOf(falling, config)).toBeCloseTo(0.6, 2);
  expect(highTossConfig(config, 1).serve.maxSidespin).toBeCloseTo(config.serve.maxSidespin * 1.5);
});

it.each<[string, number, number, boolean]>([
  ['a full swing', 4, 0.95, true],
  ['too gentle a swing', 1.4, 0.95, false],
  ['a ball below the table', 4, 0.6, false],
  ['a ball out of reach above', 4, 1.5, false],
])('%s strikes the toss: speed %f, ball at %f m: %s', (_name, speed, height, strikes) => {
  const at = (z: number): RacketPose => ({
    pos: { x: 0, y: 0.9, z },
    vel: { x: 0, y: 0, z: -speed },
    normal: { x: 0, y: 0, z: -1 },
  });
  const ball = (y: number) => ({ pos: { x: 0, y, z: 1.5 }, vel: still, spin: still });
  // The ball drops 1 cm and the racket advances 3 cm in each case, so only the racket's stated
  // velocity and the ball's height can change the answer.
  expect(tossStrike(ball(height), ball(height - 0.01), at(1.55), at(1.52), 0, config)).toBe(strikes);
});

it('a racket of any numbers becomes one that an arm could hold', () => {
  const wild = {
    pos: { x: Number.NaN, y: 9, z: -4 },
    vel: { x: 30, y: 0, z: Number.POSITIVE_INFINITY },
    normal: still,
    curl: 99,
  };
  // For side 0, z -4 lies beyond the net and is pulled back to 0.05. The infinite vel.z becomes 0
  // before the speed limit applies, which then cuts 30 to 25. A normal of length 0 turns into a
  // square face.
  expect(sanitizeRacket(0, wild, config)).toEqual({
    pos: { x: 0, y: 2.2, z: 0.05 },
    vel: { x: 25, y: 0, z: 0 },
    normal: { x: 0, y: 0, z: -1 },
    curl: 30,
  });
  const fair = { pos: { x: 0.2, y: 1, z: -1.5 }, vel: still, normal: { x: 0, y: 0, z: 1 } };
  const used = sanitizeRacket(1, wild, config);
  // The reused pose still carries a curl of 30. toStrictEqual tells a missing key from an
  // undefined one, so a curl of 0 has to delete it.
  expect(sanitizeRacket(1, { ...fair, curl: 0 }, config, used)).toStrictEqual(fair);
});
