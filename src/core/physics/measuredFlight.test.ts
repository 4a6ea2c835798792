/*
 * Flights are integrated from a given ball and compared with each other or with limits in g. One
 * helper flies whole paths tick by tick; another takes a single tiny step and reads the
 * acceleration from the change in velocity, and the lift helper subtracts a spinless ball from
 * that. The last test covers how a configuration and a profile are joined into one cached setup.
 */
import { expect, it } from 'vitest';
import { labProfile, measuredModel, onlineProfile, withTimeScale } from './artifact';
import { integrateMeasured, type MeasuredProfile, measuredSetup } from './measuredFlight';
import { type BallState, matchPhysicsConfig, scaleConfigTime } from './physicsConfig';

const tick = 1 / 120;
const g = 9.81;

function ballWith(vel: [number, number, number], spin: [number, number, number] = [0, 0, 0]): BallState {
  const [vx, vy, vz] = vel;
  const [wx, wy, wz] = spin;
  return { pos: { x: 0, y: 1, z: 0 }, vel: { x: vx, y: vy, z: vz }, spin: { x: wx, y: wy, z: wz } };
}

function fly(ball: BallState, profile: MeasuredProfile, seconds: number, step = tick): BallState {
  const out = structuredClone(ball);
  // The ball is integrated in place, and the time is rounded to whole steps.
  for (let n = 0; n < Math.round(seconds / step); n++) integrateMeasured(out, step, null, profile, out);
  return out;
}

/** Acceleration in g at the start of a flight in real time. */
function pull(profile: MeasuredProfile, ball: BallState, wind: BallState['vel'] | null = null) {
  const step = 1e-6;
  // A time scale of 1 makes game units real ones, so dividing by g is valid. The result goes into
  // a clone because `ball.vel` is still needed as the start.
  const { vel } = integrateMeasured(ball, step, wind, withTimeScale(profile, 1), structuredClone(ball));
  return {
    x: (vel.x - ball.vel.x) / step / g,
    y: (vel.y - ball.vel.y) / step / g,
    z: (vel.z - ball.vel.z) / step / g,
  };
}

/** The lift alone: the pull less that of the same ball without spin. */
function lift(profile: MeasuredProfile, vel: [number, number, number], spin: [number, number, number]) {
  const all = pull(profile, ballWith(vel, spin));
  // Gravity cancels in the difference, but drag may depend on spin, so only the components across
  // the flight are purely lift.
  const spinless = pull(profile, ballWith(vel));
  return { x: all.x - spinless.x, y: all.y - spinless.y, z: all.z - spinless.z };
}

it('a slowed game draws the same path as life', () => {
  for (const profile of [measuredModel, onlineProfile]) {
    const s = 0.879;
    const real = fly(ballWith([0.5, 2, -8], [-200, 60, 30]), withTimeScale(profile, 1), 0.5);
    const slowed = ballWith([0.5 * s, 2 * s, -8 * s], [-200 * s, 60 * s, 30 * s]);
    // Speeds shrink by s while the time and the tick grow by 1/s. Both flights therefore take 60
    // steps and make the same integration error, which is why nine digits can agree.
    const game = fly(slowed, withTimeScale(profile, s), 0.5 / s, tick / s);
    expect(game.pos.x).toBeCloseTo(real.pos.x, 9);
    expect(game.pos.y).toBeCloseTo(real.pos.y, 9);
    expect(game.pos.z).toBeCloseTo(real.pos.z, 9);
    expect(game.spin.x / s).toBeCloseTo(real.spin.x, 9);
  }
});

it('a ball at rest in the air only falls, and wind carries it along', () => {
  // Spin without speed through the air gives no lift, so even 300 rad/s leaves plain gravity, -1
  // g.
  const falling = pull(onlineProfile, ballWith([0, 0, 0], [300, 0, 0]));
  expect(falling.y).toBeCloseTo(-1, 9);
  expect(falling.z).toBeCloseTo(0, 9);
  expect(pull(onlineProfile, ballWith([0, 0, 0]), { x: 3, y: 0, z: 0 }).x).toBeGreaterThan(0.05);
  const asFast = { x: 0, y: 0, z: -5 };
  // Drag follows the speed against the air, which is zero when the wind keeps up with the ball.
  expect(pull(onlineProfile, ballWith([0, 0, -5]), asFast).z).toBeCloseTo(0);
});

it('lift points along spin × velocity, and a gyro spin makes none', () => {
  // For example, (-150, 0, 0) × (0, 0, -8) has a y of -1200, so the lift points down.
  expect(lift(labProfile, [0, 0, -8], [-150, 0, 0]).y).toBeLessThan(-0.1); // topspin dives
  expect(lift(labProfile, [0, 0, -8], [150, 0, 0]).y).toBeGreaterThan(0.1);
  expect(lift(labProfile, [0, 0, -8], [0, 150, 0]).x).toBeLessThan(-0.1);
  expect(lift(labProfile, [0, 0, -8], [0, 0, 150]).x).toBeCloseTo(0, 5);
});

it('heavy spin lifts no more in life, but harder in the arcade layer, up to its caps', () => {
  const topspin = (spin: number): [number, number, number] => [-spin, 0, 0];
  const fast: [number, number, number] = [0, 0, -8];
  expect(lift(labProfile, fast, topspin(300)).y).toBeCloseTo(lift(labProfile, fast, topspin(150)).y, 6);
  // Both lifts are negative, so "less than" means that doubling the spin pulls down more than
  // twice as hard.
  expect(lift(onlineProfile, fast, topspin(300)).y).toBeLessThan(
    2 * lift(onlineProfile, fast, topspin(150)).y,
  );
  // At 900 rad/s the limits decide: 2.5 g downward, but only 0.7 g upward or sideways.
  expect(lift(onlineProfile, fast, topspin(900)).y).toBeCloseTo(-2.5, 4);
  expect(lift(onlineProfile, fast, [900, 0, 0]).y).toBeCloseTo(0.7, 4);
  expect(Math.abs(lift(onlineProfile, fast, [0, 900, 0]).x)).toBeCloseTo(0.7, 4);
});

it('four stages and the midpoint agree on a flight', () => {
  const ball = ballWith([0.5, 2, -8], [-200, 60, 30]);
  // The spread makes a copy, so the profile shared with the other tests keeps its own integrator.
  const rk4 = { ...onlineProfile, integrator: { kind: 'rk4', substeps: 1 } } as const;
  const fine = fly(ball, rk4, 0.5);
  const usual = fly(ball, onlineProfile, 0.5);
  expect(usual.pos.y).toBeCloseTo(fine.pos.y, 4);
  expect(usual.pos.z).toBeCloseTo(fine.pos.z, 4);
  expect(usual.spin.x).toBeCloseTo(fine.spin.x, 4);
});

it('a setup flies at the speed and with the ball of its configuration', () => {
  const slow = scaleConfigTime(matchPhysicsConfig, 0.72);
  const big = { ...slow, ball: { ...slow.ball, radius: 0.022, mass: 0.0025 } };
  const { profile } = measuredSetup(big, onlineProfile);
  // The time scale comes from the configuration's swing scale, which slowing by 0.72 has already
  // reduced from 0.879. It replaces the profile's own scale and isn't multiplied by it.
  expect(profile).toMatchObject({ timeScale: 0.879 * 0.72, ball: { radius: 0.022, mass: 0.0025 } });
  // Setups are cached by object identity, so the same pair must give the very same profile.
  expect(measuredSetup(big, onlineProfile).profile).toBe(profile);
  // When speed and ball already match, no copy is made and the profile itself comes back.
  expect(measuredSetup(matchPhysicsConfig, onlineProfile).profile).toBe(onlineProfile);
});
