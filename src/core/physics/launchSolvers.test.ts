/*
 * Solved launches are flown again by the prediction code, so a solver is judged by where its ball
 * goes and not by its own report. The landing and lob solvers take no profile, so the suite
 * switches the active one around each run, first to null and then to the online profile. The last
 * test, outside that switch, covers aims that no launch reaches.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { setActiveFlightProfile } from './activeProfile';
import { onlineProfile } from './artifact';
import { solveApexShot, solveLanding, solveReturn } from './launchSolvers';
import { matchPhysicsConfig as config, otherSide, type Side, sideSign } from './physicsConfig';
import { predictFlight, sampleTrajectory } from './prediction';

const none = { x: 0, y: 0, z: 0 };

describe.each([
  ['classic', null],
  ['measured', onlineProfile],
])('a launch in the %s engine', (_, profile) => {
  beforeAll(() => setActiveFlightProfile(profile));
  // The active profile is shared state that outlives this block; without the reset the later test
  // would run in the measured engine.
  afterAll(() => setActiveFlightProfile(null));

  it.each<[string, Side, number[], number[], number[], number]>([
    ['a flat return', 0, [0.3, 1, 1.6], [-0.4, 1], [0, 0, 0], 6],
    ['a topspin drive', 0, [-0.5, 0.9, 1.9], [0.5, 1.1], [-150, 0, 0], 7],
    ['a chop from afar', 1, [0.2, 0.8, -2.4], [0, 0.9], [-120, 0, 0], 5],
    ['a curve', 1, [0.6, 1, -1.5], [-0.2, 1], [60, 150, 0], 5.5],
    ['a short touch', 0, [0, 0.95, 0.8], [0.1, 0.5], [0, 0, 0], 2.6],
  ])(
    'carries %s over the net to its target',
    (_name, side, [x, y, z], [aimX, depth], [sx, sy, sz], speed) => {
      const from = { x, y, z };
      const spin = { x: sx, y: sy, z: sz };
      const target = { x: aimX, y: 0, z: depth * sideSign(side) };
      const launch = solveLanding(from, spin, target, speed, side, config);
      const flight = predictFlight({ pos: from, vel: launch.vel, spin }, config);
      expect(launch.ok).toBe(true);
      expect(flight.contact).toMatchObject({ type: 'table', side: otherSide(side) });
      // Only the sideways aim is checked, within 0.05 m, since the solver may settle for a deeper
      // landing when the wished depth fails.
      expect(flight.contact?.pos.x).toBeCloseTo(aimX, 1);
      // The solver's `ok` lets a missing net height through as Infinity; here a missing one fails.
      expect(flight.netCrossY).toBeGreaterThan(0.9325 + config.assist.netClearance);
    },
  );

  it('lifts a lob to its apex', () => {
    const from = { x: 0.3, y: 0.8, z: 2.4 };
    const spin = { x: -90, y: 0, z: 0 };
    // The ball starts at 0.8 m, so an apex 1.1 m above the 0.76 m table asks for a rise of 1.06 m.
    const lob = solveApexShot(from, spin, { x: -0.2, y: 0, z: -1.1 }, 1.1, 0, config);
    const path = sampleTrajectory({ pos: from, vel: lob.vel, spin }, config, 2.5, 1, profile);
    expect(lob.ok).toBe(true);
    expect(Math.max(...path.map((sample) => sample.pos.y))).toBeCloseTo(0.76 + 1.1, 1);
    expect(path.find((sample) => sample.bounces[1] > 0)?.pos.z).toBeCloseTo(-1.1, 1);
  });
});

it('has nothing for aims that no launch reaches', () => {
  const from = { x: 0, y: 1, z: -1 };
  // Aim and start share z = -1, so the reach is 0 and even a scan gives null before any throw.
  expect(solveReturn(from, none, { x: 0.5, y: 0, z: -1 }, 5, config, true)).toBeNull();
  expect(solveApexShot(from, none, { x: 0, y: 0, z: -1.2 }, 1, 1, config).found).toBe(false);
  // The fastest pace tried is 1.45 · 0.2 = 0.29 m/s, which covers about 0.7 m in the 2.5 s
  // horizon, short of the 2 m needed. The fallback velocity comes back instead.
  expect(solveLanding(from, none, { x: 0, y: 0, z: 1 }, 0.2, 1, config)).toMatchObject({
    found: false,
    vel: { x: 0, y: 2, z: 0.2 },
  });
});
