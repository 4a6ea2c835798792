/*
 * Checks computer strokes by the plan they return: which goal was played, how the flight ends and
 * where the ball lands. The drive, the deliberate misses and the noisy stroke share one incoming
 * ball, met by side 0 at positive z.
 */
import { expect, it } from 'vitest';
import { type Vec3, vec } from '#core/maths/vec3';
import { labProfile } from '#core/physics/artifact';
import { measuredSetup } from '#core/physics/measuredFlight';
import { type BallState, matchPhysicsConfig } from '#core/physics/physicsConfig';
import { solveIntentStroke } from './racketAction';
import type { ShotIntent } from './shotShapes';

const setup = measuredSetup(matchPhysicsConfig, labProfile);
const rubber = labProfile.rubbers.inverted;

function ball(pos: Vec3, vel: Vec3, spin = vec()): BallState {
  return { pos, vel, spin };
}

/**
 * A ball flying toward negative z has topspin when spin.x is negative, one flying toward positive
 * z when it is positive.
 */
const drive: ShotIntent = { target: vec(0.3, 0, -0.9), speed: 6, spin: vec(-100, 0, 0) };
const incoming = ball(vec(0.2, 1, 1.5), vec(0.3, 0.5, 4), vec(60, 0, 0));

it('a wished shot lands near its target, from either side', () => {
  const near = solveIntentStroke(incoming, drive, 0, rubber, setup);
  expect(near).toMatchObject({ status: 'good', target: 'wish' });
  expect(Math.abs(near.landing.x - 0.3)).toBeLessThan(0.15);
  expect(Math.abs(near.landing.z + 0.9)).toBeLessThan(0.25);
  expect(near.ball.spin.x).toBeLessThan(-30); // topspin

  // The same meeting turned half round the vertical axis: x and z change sign everywhere, so the
  // landing must follow.
  const mirrored = ball(vec(-0.2, 1, -1.5), vec(-0.3, 0.5, -4), vec(-60, 0, 0));
  const wish = { ...drive, target: vec(-0.3, 0, 0.9), spin: vec(100, 0, 0) };
  const far = solveIntentStroke(mirrored, wish, 1, rubber, setup);
  expect(far.landing.x).toBeCloseTo(-near.landing.x, 9);
  expect(far.landing.z).toBeCloseTo(-near.landing.z, 9);
});

it('a serve bounces on both halves', () => {
  const tossed = ball(vec(0, 0.95, 1.5), vec(0, -1.5, 0));
  const serve: ShotIntent = { target: vec(0.2, 0, -0.8), speed: 0, spin: vec(-20, 0, 0) };
  expect(solveIntentStroke(tossed, serve, 0, rubber, setup, true).status).toBe('good');
});

it.each(['net', 'long', 'wide'] as const)('a stroke that is to miss %s misses', (miss) => {
  // With a miss set, the first plan is returned and no safer goal is tried. 'long' moves the aim
  // 0.3 m deeper, here from z -1.25 to -1.55.
  const plan = solveIntentStroke(incoming, { ...drive, target: vec(0.3, 0, -1.25), miss }, 0, rubber, setup);
  expect(plan.status).toBe(miss === 'net' ? 'net' : 'out');
});

it('a ball that nobody can return is at least played toward the middle', () => {
  const lost = ball(vec(0.2, 0.4, 4.5), vec(0, 0.5, 4));
  // All three goals fail here; the last plan is returned all the same, marked as not feasible.
  const plan = solveIntentStroke(lost, drive, 0, rubber, setup);
  expect(plan).toMatchObject({ target: 'safe', feasible: false });
  expect(plan.ball.vel.z).toBeLessThan(0);
});

it('a misread ball is played as it is', () => {
  // With no noise in vel and spin both searches see the same ball, so the plans differ only by the
  // 0.3 added to the face afterwards.
  const noise = { vel: vec(), spin: vec(), lateral: 0.3, lift: 0, push: 0, brush: 0, sweep: 0 };
  const clean = solveIntentStroke(incoming, drive, 0, rubber, setup);
  const spoilt = solveIntentStroke(incoming, { ...drive, noise }, 0, rubber, setup);
  expect(spoilt.action.lateral).toBeCloseTo(clean.action.lateral + 0.3, 12);
  expect(spoilt.ball.vel.x).toBeGreaterThan(clean.ball.vel.x + 0.5);
});
