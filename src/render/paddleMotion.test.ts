/*
 * Runs PaddleMotion at a constant velocity for a number of frames and checks the sway it writes.
 * The helper starts a fresh motion each time and returns it with the last sway and the roll of
 * every frame, so a test can look at the path or carry on from the end.
 */
import { expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import { PaddleMotion, type PaddleStep } from './paddleMotion';

const opponent: PaddleStep = { toOpponent: 1, viewSign: 1, gain: 1, kick: 0, tilts: true };
const still = { roll: 0, dy: 0, dz: 0, sx: 1, sy: 1 };

function swing(velocity: ReturnType<typeof vec>, step: PaddleStep, frames: number, dtS: number) {
  const motion = new PaddleMotion();
  const out = { ...still };
  const rolls: number[] = [];
  for (let i = 0; i < frames; i++) {
    motion.step(velocity, step, dtS, out);
    rolls.push(out.roll);
  }
  return { motion, out, rolls };
}

it('rolls into a sideways dash, swings past its target and never past its limit', () => {
  const { out, rolls } = swing(vec(5, 0, 0), opponent, 300, 1 / 60);
  expect(out.roll).toBeCloseTo(0.3, 2);
  expect(Math.max(...rolls)).toBeGreaterThan(0.32);
  // A twentieth of a second is also the longest step the springs take, so this is their roughest
  // ride.
  expect(Math.max(...swing(vec(500, 0, 0), opponent, 300, 1 / 20).rolls)).toBeLessThanOrEqual(0.45);
});

it('tilts as it drives forward, unless the player tilts it', () => {
  const driven = swing(vec(0, 0, 3), opponent, 120, 1 / 60).out;
  expect(driven.sy).toBeLessThan(0.95);
  expect(driven.dz).toBeGreaterThan(0.02);
  // With tilts off the spring's target stays 0, so the cosine is exactly 1 and the sine 0.
  const held = swing(vec(0, 0, 3), { ...opponent, tilts: false }, 120, 1 / 60).out;
  expect(held).toMatchObject({ sy: 1, dz: 0 });
});

it('keeps its lean in a frozen frame and gives way on contact', () => {
  const { motion, out } = swing(vec(2, 0, 0), opponent, 60, 1 / 60);
  const { roll } = out;
  // A step of 0 s skips the springs, so the new velocity changes nothing, but the squash is still
  // worked out from the kick.
  motion.step(vec(-9, 0, 0), { ...opponent, kick: 1 }, 0, out);
  expect(out).toMatchObject({ roll, sx: 1.12, sy: 0.88 });
});

it('survives a velocity that is no number', () => {
  expect(swing(vec(Number.NaN, 0, 0), opponent, 10, 1 / 60).out.roll).toBe(0);
});
