/*
 * Runs one tick of the measured engine with a single paddle and a ball, and checks when and where
 * they touch. Most cases go through `swing`, which builds the sweep, steps the ball in place and
 * hands back the contacts; the last one reads the sweep directly. The face looks toward negative
 * z, while the ball flies toward positive z.
 */
import { expect, it } from 'vitest';
import { labProfile } from './artifact';
import { measuredStep, newContactBuffer } from './contactTimeline';
import { measuredSetup } from './measuredFlight';
import { newPaddleSweep, sweepPaddle } from './paddleSweep';
import { type BallState, matchPhysicsConfig, type RacketPose } from './physicsConfig';

const tick = 1 / 120;
const setup = measuredSetup(matchPhysicsConfig, labProfile);
const rubber = labProfile.rubbers.inverted;

function poseAt(z: number, speed: number): RacketPose {
  return { pos: { x: 0, y: 1, z }, vel: { x: 0, y: 0, z: speed }, normal: { x: 0, y: 0, z: -1 } };
}

/** Side 0 swings toward the net, from z0 to z1 in one tick, at a ball that comes at 5 m/s. */
function swing(z0: number, z1: number, ballX: number, ballZ: number, reach = 0.08) {
  // Derived from the two positions, because the sweep takes path and speed separately: 1.5 to 1.48
  // gives -2.4 m/s.
  const speed = (z1 - z0) / tick;
  const sweep = newPaddleSweep(0, rubber);
  sweepPaddle(sweep, poseAt(z0, speed), poseAt(z1, speed), tick, rubber, true, reach);
  const ball: BallState = {
    pos: { x: ballX, y: 1, z: ballZ },
    vel: { x: 0, y: 0, z: 5 },
    spin: { x: 0, y: 0, z: 0 },
  };
  const buffer = newContactBuffer();
  measuredStep(ball, tick, setup, [sweep], buffer, null);
  return { ball, hits: buffer.count, hit: buffer.items[0] };
}

it('a ball that flies into the blade is returned, once', () => {
  const { ball, hits, hit } = swing(1.5, 1.48, 0, 1.45);
  expect(hits).toBe(1);
  expect(hit).toMatchObject({ kind: 'paddle', collider: 0, side: 0, lateBy: 0, assist: 0 });
  expect(hit.normal.z).toBeCloseTo(-1, 12);
  expect(ball.vel.z).toBeLessThan(-4);
});

it('a near miss is pulled onto the blade, and only a near one', () => {
  const near = swing(1.5, 1.48, 0.13, 1.45);
  expect(near.hits).toBe(1);
  // The ball is 0.05 beyond the 0.08 rim, within reach. The pull would be 0.09 but stops at the
  // reach, 0.08.
  expect(near.hit.assist).toBeCloseTo(0.08, 3);
  expect(near.hit.bladeRadius).toBeLessThan(1);
  expect(swing(1.5, 1.48, 0.18, 1.45).hits).toBe(0);
  expect(swing(1.5, 1.48, 0.13, 1.45, 0).hits).toBe(0);
});

it('a ball that the paddle has overtaken is hit where they met', () => {
  // The ball starts 0.05 behind the face, within `lateCatchDepth`, so no plane crossing is found
  // and the late catch takes it.
  const { hits, hit, ball } = swing(1.5, 1.4, 0, 1.55);
  expect(hits).toBe(1);
  expect(hit.lateBy).toBeGreaterThan(0);
  expect(hit.pos.z).toBeLessThan(1.55);
  expect(ball.vel.z).toBeLessThan(-8);
});

it('a paddle that flees faster than the ball is not hit', () => {
  expect(swing(1.5, 1.6, 0, 1.45).hits).toBe(0);
});

it('a face that turns over in one tick turns no faster than a wrist', () => {
  const sweep = newPaddleSweep(0, rubber);
  const turned = { ...poseAt(1.5, 0), normal: { x: 1, y: 0, z: 0.01 } };
  sweepPaddle(sweep, poseAt(1.5, 0), turned, tick, rubber, true, 0);
  // A quarter turn in one tick gives about 120 rad/s, cut to `maxOmega`.
  expect(Math.abs(sweep.omega.y)).toBeCloseTo(40, 9);
});
