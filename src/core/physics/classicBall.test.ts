/*
 * Flies the classic ball tick by tick and checks what it meets, where it ends up and what spin
 * does to it. The first cases place a ball just short of one surface and take a single tick; the
 * later ones run many ticks and look at the whole flight. Heights are those of the ball's centre,
 * so a ball resting on the table is at 0.78.
 */
import { expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import { bounceOffNetCord, bounceOffTable, stepBallWithContacts } from './classicBall';
import { type BallState, basePhysicsConfig, derivedConstants, matchPhysicsConfig } from './physicsConfig';

const { dt, netTop, halfWidth, halfLength } = derivedConstants();

function ball(pos: [number, number, number], vel: [number, number, number], spin = vec()): BallState {
  return { pos: vec(...pos), vel: vec(...vel), spin };
}

// Each start lies within one tick of its surface. The second row begins 0.0000005 below contact
// height, inside the 0.000001 that the table test forgives. The edge row lies outside the flat
// top, which ends one edge radius before halfWidth, so the rounded edge answers instead.
it.each([
  ['the table top', ball([0, 0.79, 1], [0, -3, 0]), { type: 'table', side: 0 }],
  ['the top after a rounding error', ball([0, 0.7799995, -1], [0, -3, 0]), { type: 'table', side: 1 }],
  ['the edge', ball([halfWidth, 0.79, 1], [0, -3, 0]), { type: 'table', side: 0, edge: true }],
  ['the side of the table', ball([halfWidth + 0.03, 0.745, 1], [-3, 0, 0]), { type: 'tableSide' }],
  ['the tape', ball([0, netTop - 0.01, 0.02], [0, 0, -5]), { type: 'net', cord: true }],
  ['the mesh', ball([0, netTop - 0.03, 0.02], [0, 0, -5]), { type: 'net', cord: false }],
  ['a post', ball([0.915, 0.85, 0.05], [0, 0, -5]), { type: 'net', cord: false, post: true }],
  ['the floor', ball([2, 0.03, 0], [0, -3, 0]), { type: 'floor' }],
  ['nothing over the net', ball([0, netTop + 0.05, 0.02], [0, 0, -5]), null],
  ['nothing beside the table', ball([halfWidth + 0.05, 0.79, 1], [0, -3, 0]), null],
  ['the floor under a table it left', ball([0, 0.025, 1], [0, -3, 0]), { type: 'floor' }],
])('a ball meets %s', (_, start, expected) => {
  // A step without an `out` must leave its input alone, so a copy is kept to compare with.
  const before = structuredClone(start);
  const { contact } = stepBallWithContacts(start, dt);
  if (expected) expect(contact).toMatchObject(expected);
  else expect(contact).toBeNull();
  expect(start).toEqual(before);
});

it('a ball in the mesh drops back on its own side', () => {
  const { ball: after } = stepBallWithContacts(ball([0, 0.85, 0.02], [0, 0, -5]), dt);
  // The mesh puts the ball one radius plus a millimetre from the net plane, 0.02 + 0.001, on the
  // side it came from. No time is flown after a net contact, so the position is exact.
  expect(after.pos.z).toBeCloseTo(0.021, 9);
  expect(after.vel.z).toBeGreaterThan(0.7);
});

it('a ball that clips the tape rolls over when it is high enough or climbs with topspin', () => {
  // The ball flies towards -z, and `radii` is its height above the net top in ball radii. A
  // negative vel.z afterwards means that it went over, a positive one that it fell back.
  const clip = (radii: number, spinX = 0) =>
    bounceOffNetCord(
      vec(0, netTop + radii * 0.02, 0),
      vec(0, 0, -4),
      vec(spinX),
      -1,
      basePhysicsConfig,
      netTop,
    );
  expect(clip(0.6).vel.z).toBeLessThan(0);
  expect(clip(0.1).vel.z).toBeGreaterThan(0);
  // The same low hit as before. Spin is multiplied by the direction, so -200 about x counts as
  // topspin for a ball going to -z and lifts the balance above zero.
  expect(clip(0.1, -200).vel.z).toBeLessThan(0);
});

// The in-place ball is both input and output, so the step has to save the start before it writes.
// This ball starts 0.02 above contact height and falls, so a bounce comes early in the run.
it('a ball may be stepped in place', () => {
  const fresh = ball([0.1, 0.8, 1], [0.5, -2, -4], vec(-300, 100, 20));
  const inPlace = structuredClone(fresh);
  for (let n = 0, next = fresh; n < 100; n++) {
    next = stepBallWithContacts(next, dt, matchPhysicsConfig).ball;
    stepBallWithContacts(inPlace, dt, matchPhysicsConfig, inPlace);
    expect(inPlace).toEqual(next);
  }
});

it('topspin shortens a flight and kicks forward off the table, backspin carries and brakes', () => {
  // Gives the place of the first table contact and the share of forward speed kept through that
  // tick. The ball flies towards -z, so a larger z means a shorter flight.
  const landing = (spinX: number) => {
    let state = ball([0, 1, 1.3], [0, 2.2, -5], vec(spinX));
    for (let n = 0; n < 200; n++) {
      const step = stepBallWithContacts(state, dt);
      if (step.contact?.type === 'table') {
        return { z: step.contact.pos.z, speedKept: step.ball.vel.z / state.vel.z };
      }
      state = step.ball;
    }
    // A ball that misses the table must fail loudly, not hand an undefined landing to the
    // comparisons.
    throw new Error('still in the air');
  };
  expect(landing(-250).z).toBeGreaterThan(landing(0).z + 0.2);
  expect(landing(0).z).toBeGreaterThan(landing(250).z + 0.1);
  expect(landing(-250).speedKept).toBeGreaterThan(landing(250).speedKept + 0.1);
});

it('a dropped ball bounces as high as the laws ask, and never sinks into the table', () => {
  // Dropped from 0.305 above its resting height. Leaving drag aside, a rise of 0.22 to 0.26 means
  // that the bounce keeps about 0.85 to 0.92 of the vertical speed.
  let state = ball([0, 0.78 + 0.305, 1], [0, 0, 0]);
  let highest = 0;
  let lowest = 1;
  let bounces = 0;
  for (let n = 0; n < 120 * 60; n++) {
    const step = stepBallWithContacts(state, dt);
    if (step.contact) bounces++;
    state = step.ball;
    // Counts the rise between the first and second bounce; later ones are lower and the drop
    // itself would spoil the maximum.
    if (bounces === 1) highest = Math.max(highest, state.pos.y - 0.78);
    lowest = Math.min(lowest, state.pos.y);
  }
  expect(highest).toBeGreaterThan(0.22);
  expect(highest).toBeLessThan(0.26);
  expect(lowest).toBeGreaterThan(0.7799);
});

it('a rising ball does not bounce', () => {
  const rising = ball([0, 0.78, 1], [0, 1, 0]);
  // The very same object comes back, so a caller can tell that nothing happened.
  expect(bounceOffTable(rising)).toBe(rising);
});

it('no ball that falls anywhere near the table ever gets stuck in it', () => {
  for (let n = 0; n < 2000; n++) {
    // A lattice over the lines, the ends and the net.
    const x = ((n * 0.618034) % 1) * 2 - 1;
    // The fractions of fixed multiples spread the drops evenly and are the same on every run, so a
    // failure can be repeated. The range goes 0.1 past both ends of the table.
    const z = (((n * 0.754878) % 1) * 2 - 1) * (halfLength + 0.1);
    let state = ball([x, 0.95, z], [x * 2, -4, -z * 3], vec(100, 200, -50));
    for (let tick = 0; tick < 120; tick++) state = stepBallWithContacts(state, dt).ball;
    // Inside means a centre between 0.715 and 0.775, over the table's area. A ball resting on top,
    // at 0.78, isn't counted.
    const inside =
      Math.abs(state.pos.x) < halfWidth &&
      Math.abs(state.pos.z) < halfLength &&
      Math.abs(state.pos.y - 0.745) < 0.03;
    expect(inside, `dropped at ${x}, ${z}`).toBe(false);
  }
});
