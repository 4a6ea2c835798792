/*
 * Bounces are checked by running the contact and then the arcade kick, mostly through ratios,
 * signs and bounds rather than exact velocities. The helper works on a copy because the kick reads
 * the incoming ball while it changes the outgoing one. The arcade tests send the same ball through
 * both profiles and take the lab bounce as the baseline.
 */
import { expect, it } from 'vitest';
import { labProfile, onlineProfile } from './artifact';
import { arcadeBounceKick, contactImpulse } from './measuredContacts';
import type { MeasuredProfile } from './measuredFlight';
import type { BallState } from './physicsConfig';

const up = { x: 0, y: 1, z: 0 };
const still = { x: 0, y: 0, z: 0 };

function ballWith(vel: [number, number, number], spin: [number, number, number] = [0, 0, 0]): BallState {
  const [vx, vy, vz] = vel;
  const [wx, wy, wz] = spin;
  return { pos: { x: 0, y: 0.78, z: 0 }, vel: { x: vx, y: vy, z: vz }, spin: { x: wx, y: wy, z: wz } };
}

function bounce(before: BallState, profile: MeasuredProfile): BallState {
  const after = structuredClone(before);
  contactImpulse(before, up, still, profile.table, profile, after);
  arcadeBounceKick(before, after, profile);
  return after;
}

it('a ball dropped without spin comes straight up again, never with more than the capped share', () => {
  for (const fall of [0.1, 1, 3, 20]) {
    const { vel, spin } = bounce(ballWith([0, -fall, 0]), onlineProfile);
    // With no spin or sideways speed the kick returns early, so this ratio is the restitution
    // itself.
    expect(vel.y / fall).toBeGreaterThan(0.5);
    expect(vel.y / fall).toBeLessThanOrEqual(0.88 + 1e-12);
    // `toEqual` tells -0 from 0, and the products in the impulse can give either, hence the
    // absolute values.
    expect([vel.x, vel.z, spin.x, spin.z].map(Math.abs)).toEqual([0, 0, 0, 0]);
  }
});

it('friction turns slip into spin until the ball rolls, and never past it', () => {
  const slow = bounce(ballWith([0, -3, -0.3]), labProfile);
  // Rolling takes 0.4 of the slip: 0.3 m/s loses 0.12, which leaves vel.z at -0.18, and the same
  // impulse gives a spin.x · radius of -0.18.
  expect(slow.spin.x * labProfile.ball.radius).toBeCloseTo(slow.vel.z, 12); // rolls
  const fast = bounce(ballWith([0, -3, -9]), labProfile);
  // Rolling would take 0.4 · 9 = 3.6 m/s here, more than friction can supply from a 3 m/s fall.
  expect(Math.abs(fast.spin.x) * labProfile.ball.radius).toBeLessThan(Math.abs(fast.vel.z)); // still slides
});

it('a ball that leaves the surface is not touched', () => {
  const leaving = ballWith([1, 0.1, -2], [50, 0, 0]);
  const out = ballWith([9, 9, 9]);
  expect(contactImpulse(leaving, up, still, labProfile.table, labProfile, out)).toBe(false);
  // A refused contact still copies the ball into a separate `out`, so the nines are gone.
  expect(out).toEqual(leaving);
});

it('a rubber that brushes the ball makes spin', () => {
  const out = ballWith([0, 0, 0]);
  const brush = { x: 0, y: 4, z: -3 };
  const toBall = { x: 0, y: 0, z: -1 };
  contactImpulse(ballWith([0, 0, 5]), toBall, brush, onlineProfile.rubbers.inverted, onlineProfile, out);
  // The ball closes on the rubber at 5 + 3 = 8 m/s and leaves at -3 - 8 · restitution, so any
  // bounce at all passes -3.
  expect(out.vel.z).toBeLessThan(-3);
  expect(out.spin.x).toBeLessThan(-50); // topspin for a ball that flies toward -z
});

it('arcade spin shows at the bounce', () => {
  const paceAndRise = (spin: number) => {
    const before = ballWith([0, -2, -5], [spin, 0, 0]);
    const plain = bounce(before, labProfile).vel;
    const arcade = bounce(before, onlineProfile).vel;
    return [arcade.z / plain.z, arcade.y / plain.y];
  };
  const [topPace, topRise] = paceAndRise(-200);
  expect(topPace).toBeGreaterThan(1.1);
  expect(topRise).toBeLessThan(0.95);
  const [backPace, backRise] = paceAndRise(200);
  expect(backPace).toBeLessThan(0.9);
  expect(backRise).toBeGreaterThan(1.05);
});

it('a corkscrew turns the path, by 0.4 radians at most', () => {
  const turnOf = (spin: number) => {
    const before = ballWith([0, -2, -5], [0, 0, spin]);
    const plain = bounce(before, labProfile).vel;
    const turned = bounce(before, onlineProfile).vel;
    // Corkscrew spin already pushes the ball sideways through plain friction, so that angle is
    // subtracted to leave the arcade turn alone.
    return Math.atan2(turned.x, -turned.z) - Math.atan2(plain.x, -plain.z);
  };
  expect(turnOf(-100)).toBeCloseTo(-turnOf(100), 12);
  expect(Math.abs(turnOf(100))).toBeGreaterThan(0.1);
  expect(Math.abs(turnOf(2000))).toBeCloseTo(0.4, 9);
});
