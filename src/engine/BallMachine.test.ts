/*
 * Tests the ball machine without a running match. `feedOnce` counts the ticks up by hand until the
 * machine feeds, then hands back the machine and the state for further checks. The other tests
 * call `drillShotToBall` directly and look at the launch that it returns.
 */
import { expect, it } from 'vitest';
import { MatchSim } from '#core/match/MatchSim';
import { length, vec } from '#core/maths/vec3';
import { matchPhysicsConfig } from '#core/physics/physicsConfig';
import { spinLabDrills } from '#core/practice/drills';
import type { Drill } from '#core/practice/drillTypes';
import { serveSpot } from '#core/strokes/toss';
import { BallMachine, drillShotToBall } from './BallMachine';

function feedOnce(drill: Drill, seed: number) {
  const { state, dt } = new MatchSim({ firstServer: 1 }, matchPhysicsConfig);
  const machine = new BallMachine(drill, seed);
  // The sim is never stepped, so the phase stays at the serve and only the counters move. The
  // limit of 200 ticks turns a machine that never feeds into an error.
  for (state.tick = 0; state.tick < 200; state.tick++) {
    state.phaseTick = state.tick;
    const { feed } = machine.update(state, dt);
    if (feed) return { machine, state, dt, feed };
  }
  throw new Error('no feed');
}

it('feeds 0.9 s after the ball is ready, punches forward and returns to its place', () => {
  const { machine, state, dt } = feedOnce(spinLabDrills[0], 4);
  // 0.9 s at 120 ticks a second.
  expect(state.tick).toBe(108);
  state.phase = 'rally';
  const home = serveSpot(1, matchPhysicsConfig).z;
  const depths: number[] = [];
  for (let i = 1; i <= 20; i++) {
    state.tick++;
    machine.update(state, dt);
    depths.push(machine.racket.pos.z);
  }
  // Ticks 1 to 9 after the feed go forward at 2.5 m/s, which makes 9 × 2.5 / 120 = 0.1875 m. On
  // tick 20 the punch is over and the depth is set to home itself, so the next check can be exact.
  expect(Math.max(...depths)).toBeGreaterThan(home + 0.15);
  expect(depths[19]).toBe(home);
});

it('feeds the same balls for the same seed', () => {
  expect(feedOnce(spinLabDrills[0], 4).feed).toEqual(feedOnce(spinLabDrills[0], 4).feed);
  expect(feedOnce(spinLabDrills[0], 4).feed).not.toEqual(feedOnce(spinLabDrills[0], 5).feed);
});

it('never aims beside the table', () => {
  const held = vec(0, 0.9, -1.6);
  const shot = { depth: 1, speed: 5, topspin: 0, sidespin: 0 };
  const wide = drillShotToBall({ ...shot, x: 3 }, held);
  // The widest aim allowed: half the table less the margin, 0.7625 - 0.08 = 0.6825 m. An x of 3 is
  // clamped to it.
  const line = drillShotToBall({ ...shot, x: 1.525 / 2 - 0.08 }, held);
  expect(wide).toEqual(line);
});

it.each(['topspin', 'sidespin', 'cork'])('gives a ball as much %s as its drill asks for', (kind) => {
  const shot = { x: 0.3, depth: 0.9, speed: 5, topspin: 0, sidespin: 0, [kind]: 200 };
  const { spin } = drillShotToBall(shot, vec(0, 0.9, -1.6));
  expect(length(spin)).toBeCloseTo(200 * matchPhysicsConfig.racket.swingScale, 9);
});
