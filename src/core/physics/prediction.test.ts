/*
 * Checks flight forecasts against paths sampled tick by tick and against contacts and distances
 * that can be worked out beforehand. Side 0 is the half at positive z, so a ball with negative z
 * velocity flies toward side 1. The active flight profile is shared state that outlives a test.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { setActiveFlightProfile } from './activeProfile';
import { onlineProfile } from './artifact';
import { type BallState, matchPhysicsConfig as config } from './physicsConfig';
import { closestApproach, interceptPoint, landingPoint, predictFlight, sampleTrajectory } from './prediction';

const ball = (pos: number[], vel: number[], spin = [0, 0, 0]): BallState => ({
  pos: { x: pos[0], y: pos[1], z: pos[2] },
  vel: { x: vel[0], y: vel[1], z: vel[2] },
  spin: { x: spin[0], y: spin[1], z: spin[2] },
});

// A profile left active would switch later calls that omit one to the measured flight.
afterEach(() => setActiveFlightProfile(null));

describe.each([
  ['classic', null],
  ['measured', onlineProfile],
])('the %s flight', (_, profile) => {
  it.each([
    ['a return', ball([0.1, 1, 1.5], [0, 2, -4.5]), { type: 'table', side: 1 }],
    ['a drop on the own half', ball([0, 1, 0.5], [0, 0, -1]), { type: 'table', side: 0 }],
    ['a ball into the mesh', ball([0, 0.85, 0.5], [0, 0, -5]), { type: 'net', cord: false }],
    ['a ball on the tape', ball([0, 0.915, 0.1], [0, 0, -6]), { type: 'net', cord: true }],
    ['a ball beside the table', ball([1.5, 1, 1.5], [0, 0, -4]), { type: 'floor' }],
  ])('sees where %s ends', (_name, start, contact) => {
    expect(predictFlight(start, config, 3, profile).contact).toMatchObject(contact);
  });

  it('meets the table where the match will', () => {
    const start = ball([0.2, 1.05, 1.6], [-0.3, 1.8, -5], [-120, 60, 0]);
    const predicted = predictFlight(start, config, 3, profile);
    const path = sampleTrajectory(start, config, 3, 1, profile);
    // Samples are taken at the end of a tick, so this one can lag the exact contact; one digit in
    // toBeCloseTo allows 0.05.
    const bounce = path.find((sample) => sample.bounces[1] === 1);
    expect(predicted.time).toBeCloseTo(bounce?.t ?? 0, 1);
    expect(predicted.contact?.pos.z).toBeCloseTo(bounce?.pos.z ?? 0, 1);
    expect(predicted.ball.vel.y).toBeGreaterThan(0);
    expect(predicted.netCrossY).toBeGreaterThan(0.95);
  });
});

it('follows the match that is being stepped unless a profile is given', () => {
  const start = ball([0, 1, 1.5], [0, 2, -4.5], [-250, 0, 0]);
  const classic = predictFlight(start, config);
  setActiveFlightProfile(onlineProfile);
  expect(predictFlight(start, config)).toEqual(predictFlight(start, config, 3, onlineProfile));
  // An explicit null overrides the active profile, unlike an omitted one.
  expect(predictFlight(start, config, 3, null)).toEqual(classic);
  expect(landingPoint(start, config)?.z).toBeCloseTo(predictFlight(start, config).contact?.pos.z ?? 0, 1);
});

it('expects to meet a ball behind the end line, or where a short one drops after its bounce', () => {
  const incoming = ball([0.2, 1, -1.4], [0, 1.5, 5]);
  const meeting = interceptPoint(incoming, 0, config);
  expect(meeting?.pos.z).toBeCloseTo(1.52, 1);
  // The ball never bounces on side 1, so the search runs out.
  expect(interceptPoint(incoming, 1, config)).toBeNull();
  const short = ball([0, 1.2, -0.3], [0, 0.5, 1.5]);
  // It falls to 0.22 above the table before reaching the default depth.
  expect(interceptPoint(short, 0, config)?.pos.y).toBeLessThan(0.98);
});

it('finds where a ball passes nearest, its start included once it has bounced', () => {
  const passing = ball([0, 0.9, 1], [1, 1.5, 3]);
  // The ball moves away from this point, so the start stays nearest: z 1 against 0.5.
  expect(closestApproach(passing, 0, 0.5, 0, config, true)).toMatchObject({ t: 0, dist: 0.5 });
  // On a straight line at (1, 3) m/s the ball passes 1/√10 ≈ 0.32 m away after about 0.2 s.
  const nearest = closestApproach(passing, 0.5, 1.5, 0, config, true);
  expect(nearest?.dist).toBeLessThan(0.35);
  expect(nearest?.t).toBeGreaterThan(0.1);
});
