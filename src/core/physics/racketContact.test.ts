/*
 * Checks the racket's effect on the ball and the tests for whether the two met within a tick. The
 * shared setup has the ball flying toward +z at a blade whose normal points back along -z, so a z
 * component is motion through the face and x and y are brushing. The sweep cases build both ends
 * of a tick from a gap and two speeds, then run the plain sweep and, for near misses, the
 * forgiving catch.
 */
import { expect, it } from 'vitest';
import { length, vec } from '#core/maths/vec3';
import { measuredTuning } from './measuredTuning';
import {
  type BallState,
  basePhysicsConfig,
  hybridRacketConfig,
  matchPhysicsConfig,
  type RacketPose,
} from './physicsConfig';
import { corkscrewComponent, racketImpulse, rimFactor, scaleTangential } from './racketContact';
import { racketSweep, sweptCatch } from './racketSweep';

const toward: BallState = { pos: vec(0, 1, 1.4), vel: vec(0, 0, 5), spin: vec() };

function racket(vel = vec(), more: Partial<RacketPose> = {}): RacketPose {
  return { pos: vec(0, 1, 1.5), vel, normal: vec(0, 0, -1), ...more };
}

it('a still racket sends a plain ball straight back', () => {
  const { vel, spin } = racketImpulse(toward, racket(), basePhysicsConfig);
  // The push is 5 * (1 + restitution) against the incoming 5, which leaves -5 * restitution.
  expect(vel.z).toBeCloseTo(-5 * 0.82);
  expect(length(spin)).toBe(0);
});

it('brushing up makes topspin, and slow brushing none', () => {
  const spinOf = (upward: number) =>
    racketImpulse(toward, racket(vec(0, upward, 0)), basePhysicsConfig).spin.x;
  // This speed is still inside the brush deadzone, which is subtracted before spin is made.
  expect(spinOf(1.2)).toBeCloseTo(0);
  expect(spinOf(2.2)).toBeCloseTo(-80); // flying toward -z, topspin turns about -x
});

it('either face hits the same', () => {
  const brushed = racket(vec(1, 3, -2));
  // The impulse negates a normal that points along the incoming ball, so both poses end up with
  // the same one.
  const flipped = { ...brushed, normal: vec(0, 0, 1) };
  const forehand = racketImpulse(toward, brushed, basePhysicsConfig);
  const backhand = racketImpulse(toward, flipped, basePhysicsConfig);
  for (const part of ['vel', 'spin'] as const) {
    for (const axis of ['x', 'y', 'z'] as const) {
      expect(backhand[part][axis]).toBeCloseTo(forehand[part][axis], 9);
    }
  }
});

it('the wrist gives no more corkscrew than the limit', () => {
  // The curl is large enough to hit the clamp, which applies before the limit on total spin.
  const { vel, spin } = racketImpulse(toward, racket(vec(), { curl: 10 }), matchPhysicsConfig);
  expect(corkscrewComponent(spin, vel)).toBeCloseTo(matchPhysicsConfig.racket.maxCorkscrew);
});

it('a hit is clean near the centre and spoiled at the rim', () => {
  const factors = [0.05, 0.125, 0.2].map((offset) => rimFactor(vec(offset), basePhysicsConfig));
  expect(factors[0]).toBe(0);
  // Halfway between sweet spot and reach the smooth step gives 0.5² * (3 - 2 * 0.5) = 0.5.
  expect(factors[1]).toBeCloseTo(0.5);
  expect(factors[2]).toBe(1);
});

const tick = 1 / 120;

/** A tick in which ball and racket start `gap` apart along z. */
function meet(gap: number, ballSpeed: number, racketSpeed: number, beside = 0) {
  const vel = vec(0, 0, racketSpeed);
  // Each ball gets its own position, so a test may shift it without changing the shared one.
  return [
    { ...toward, pos: vec(beside, 1, 1.5 - gap) },
    { ...toward, pos: vec(beside, 1, 1.5 - gap + ballSpeed * tick) },
    racket(vel),
    racket(vel, { pos: vec(0, 1, 1.5 + racketSpeed * tick) }),
  ] as const;
}

it.each([
  ['a fast swing that passes the ball within the tick', meet(0.1, 10, -20), true],
  ['a ball that already touches the face', meet(0.015, 5, 0), true],
  ['a ball that comes short of the racket', meet(0.3, 5, 0), false],
  ['a ball that flies past the blade', meet(0.05, 10, 0, 0.2), false],
  ['a ball that leaves a slower racket', meet(0.05, -6, -2), false],
])('%s: hit %s', (_, [ball0, ball1, pose0, pose1], hits) => {
  const hit = racketSweep(ball0, ball1, pose0, pose1, basePhysicsConfig);
  expect(hit !== null).toBe(hits);
  if (hit) expect(Math.abs(hit.ballPos.z - hit.racket.pos.z)).toBeLessThanOrEqual(0.0200001);
});

it.each([
  ['a fast swing under the ball', -5, 0.16, true],
  ['a swing too far under it', -5, 0.2, false],
  ['a slow swing', -2.9, 0.16, false],
  ['a swing backward', 5, 0.16, false],
])('%s is forgiven: %s', (_, speed, above, caught) => {
  // Side 0 swings forward toward -z, so -5 is a fast forward swing. The two ways overlap in z,
  // which leaves only the squashed height to decide.
  const [ball0, ball1, pose0, pose1] = meet(0.02, 5, speed);
  ball0.pos.y += above;
  ball1.pos.y += above;
  const config = hybridRacketConfig(matchPhysicsConfig);
  // The plain sweep has to miss, or the case would not show what the catch adds.
  expect(racketSweep(ball0, ball1, pose0, pose1, config)).toBeNull();
  const hit = sweptCatch(ball0, ball1, pose0, pose1, 0, measuredTuning.swept, config);
  expect(hit !== null).toBe(caught);
});

it('reshapes only the brush of a swing, along and across apart', () => {
  const pose = racket(vec(2, 3, -4));
  expect(scaleTangential(pose, 1)).toBe(pose);
  expect(scaleTangential(pose, 0.5).vel).toEqual(vec(1, 1.5, -4));
  // Of the velocity within the face, x is sideways (2 * 2) and y is along (3 * 0.5); z goes
  // through the face and stays.
  expect(scaleTangential(pose, 0.5, 2).vel).toEqual(vec(4, 1.5, -4));
});
