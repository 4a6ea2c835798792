/*
 * Flies single balls through `measuredStep` and checks which contacts come out, what a record
 * holds and where the ball is left. Paddles and hooks stay out of it, so what is tested is the
 * table, net, posts and floor. The step moves the ball in place and refills the same buffer, so a
 * record has to be read before the next step.
 */
import { expect, it } from 'vitest';
import { Rng } from '#core/maths/Rng';
import { labProfile, onlineProfile } from './artifact';
import { measuredStep, newContactBuffer } from './contactTimeline';
import { measuredSetup } from './measuredFlight';
import { type BallState, matchPhysicsConfig } from './physicsConfig';

const tick = 1 / 120;
const lab = measuredSetup(matchPhysicsConfig, labProfile);
const online = measuredSetup(matchPhysicsConfig, onlineProfile);
/**
 * Height of the ball's centre, not its underside, when it lies on the table: the top plus one
 * radius.
 */
const onTable = 0.78;

function ballAt(pos: [number, number, number], vel: [number, number, number], spinX = 0): BallState {
  const [x, y, z] = pos;
  const [vx, vy, vz] = vel;
  return { pos: { x, y, z }, vel: { x: vx, y: vy, z: vz }, spin: { x: spinX, y: 0, z: 0 } };
}

/** Flies the ball and names what it touched. */
function touches(ball: BallState, seconds: number, setup = online): string[] {
  const buffer = newContactBuffer();
  const kinds: string[] = [];
  // A part of a tick counts as a whole one: 0.01 s is 1.2 ticks, so two are flown. The net cord
  // case needs the second, as 0.05 m at 6 m/s takes a full tick already.
  for (let n = 0; n < seconds / tick; n++) {
    measuredStep(ball, tick, setup, [], buffer, null);
    for (let i = 0; i < buffer.count; i++) kinds.push(buffer.items[i].kind);
  }
  return kinds;
}

it.each<[string, BallState, number, string[]]>([
  ['a drive lands on the far half', ballAt([0.1, 1.1, 1.3], [0, 1, -6], -100), 0.5, ['table']],
  ['a low ball is caught by the net', ballAt([0, 0.85, 0.2], [0, 0, -6]), 0.05, ['netMesh']],
  ['a ball at the top of the net touches the cord', ballAt([0, 0.907, 0.05], [0, 0, -6]), 0.01, ['netCord']],
  ['a ball above the net passes', ballAt([0, 0.94, 0.05], [0, 0, -6]), 0.02, []],
  ['a ball outside the posts passes', ballAt([0.96, 0.85, 0.05], [0, 0, -6]), 0.02, []],
  ['a post is hit', ballAt([0.92, 0.85, 0.05], [0, 0, -6]), 0.02, ['post']],
  ['a ball on the end line clips the edge', ballAt([0, 0.8, -1.375], [0, -4, 0]), 0.01, ['tableEdge']],
  ['a ball below the top hits the side', ballAt([0, 0.745, 1.42], [0, 0, -5]), 0.01, ['tableSide']],
])('%s', (_, ball, seconds, expected) => {
  // The whole list is compared, so a second contact within the time fails the case too.
  expect(touches(ball, seconds)).toEqual(expected);
});

it('the mesh throws the ball back to its own side', () => {
  // The net plane is 0.01 / 6 = 1.7 ms away, just inside the quarter tick of 2.1 ms.
  const ball = ballAt([0, 0.85, 0.01], [0, 0, -6]);
  const buffer = newContactBuffer();
  const { contacts } = measuredStep(ball, tick / 4, lab, [], buffer, null);
  expect(contacts).toBe(1);
  const { velIn, velOut, pos } = buffer.items[0];
  expect(velOut.z).toBeCloseTo(-0.15 * velIn.z, 12);
  // The record keeps the centre from before the response, while the ball itself has been set back
  // from the net.
  expect(pos.z).toBeCloseTo(0, 6);
  expect(ball.pos.z).toBeGreaterThan(0.02);
});

it('a bounce is recorded with the ball as it came and as it went', () => {
  const ball = ballAt([0.2, 0.79, -0.5], [0, -3, -4]);
  const buffer = newContactBuffer();
  measuredStep(ball, tick, lab, [], buffer, null);
  expect(buffer.count).toBe(1);
  const bounce = buffer.items[0];
  expect(bounce).toMatchObject({ kind: 'table', side: 1, normal: { x: 0, y: 1, z: 0 }, edge: false });
  // From 0.79 down to 0.78 at 3 m/s; gravity shortens this by less than the tolerance.
  expect(bounce.time).toBeCloseTo(0.01 / 3, 4);
  expect(bounce.pos.y).toBeCloseTo(onTable, 5);
  expect(bounce.velOut.y).toBeCloseTo(-bounce.restitution * bounce.velIn.y, 9);
  expect(ball.pos.y).toBeGreaterThan(onTable);
});

it('a ball never sinks into the table, however it is dropped, and comes to rest on it', () => {
  const rng = new Rng(7);
  const buffer = newContactBuffer(4);
  for (let n = 0; n < 300; n++) {
    const ball = ballAt(
      [rng.range(-0.3, 0.3), rng.range(0.79, 1.3), rng.range(0.4, 0.9)],
      [0, rng.range(-6, 1), 0],
    );
    let lowest = ball.pos.y;
    for (let i = 0; i < 1200; i++) {
      measuredStep(ball, tick, lab, [], buffer, null);
      lowest = Math.min(lowest, ball.pos.y);
    }
    expect(lowest).toBeGreaterThan(onTable - 1e-6);
    expect(ball.pos.y).toBeCloseTo(onTable, 5);
    expect(ball.vel.y).toBe(0);
    // A resting ball is held at its height without a new contact in each tick.
    expect(buffer.count).toBe(0);
  }
});

it('a tick with too many contacts stops before the first it cannot resolve, and the next goes on', () => {
  const ball = ballAt([2, 0.03, 2], [0, -1, 0]);
  const buffer = newContactBuffer(2);
  const long = 0.5;
  const first = measuredStep(ball, long, lab, [], buffer, null);
  expect(first).toMatchObject({ contacts: 2, budgetExhausted: true });
  expect(first.droppedTime).toBeGreaterThan(0);
  expect(first.droppedTime).toBeLessThan(long);
  // The ball waits at the third touch, which the next step, with a fresh budget, resolves.
  expect(ball.pos.y).toBeCloseTo(0.02, 2);
  measuredStep(ball, tick, lab, [], buffer, null);
  expect(buffer.count).toBe(1);
});
