/*
 * Drives strokes from racket contact to landing: a ball and a racket pose become an outgoing ball,
 * and predictFlight then tells where it comes down. The player hits from positive z as side 0, so
 * a good return flies toward negative z and lands on side 1. The measured config is paired with a
 * flight profile, which is shared state and must be active before the hit and the prediction. The
 * sign of spin depends on travel: positive x is topspin on an incoming ball and backspin on a
 * returned one.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { normalize } from '#core/maths/vec3';
import { setActiveFlightProfile } from '#core/physics/activeProfile';
import { onlineProfile } from '#core/physics/artifact';
import {
  type BallState,
  matchPhysicsConfig as classic,
  configForKind,
  hybridRacketConfig,
  type RacketPose,
  rubberTable,
} from '#core/physics/physicsConfig';
import { predictFlight } from '#core/physics/prediction';
import { racketImpulse } from '#core/physics/racketContact';
import { intentToBall } from './computerStroke';
import { humanHitClassic } from './humanStroke';
import { tornadoShot } from './powerShot';
import { applyRubberToIntent, rimEffect, type ShotIntent, shotShape } from './shotShapes';

const still = { x: 0, y: 0, z: 0 };
const ranked = configForKind('ranked');
const measured = hybridRacketConfig(ranked);

/**
 * Height runs from the table top at 0.76 m to the ball's centre, and z from the net: ballAt(0.2,
 * 1.5) sits at y 0.96. The default ball approaches the player at 4 m/s without spin.
 */
const ballAt = (height: number, z: number, vel = [0, -0.3, 4], spin = [0, 0, 0]): BallState => ({
  pos: { x: 0, y: 0.76 + height, z },
  vel: { x: vel[0], y: vel[1], z: vel[2] },
  spin: { x: spin[0], y: spin[1], z: spin[2] },
});

/**
 * The racket shares the ball's position, so the hit has no offset from the sweet spot, and its
 * face looks straight at the net.
 */
const racketAt = (ball: BallState, vel: number[]): RacketPose => ({
  pos: ball.pos,
  vel: { x: vel[0], y: vel[1], z: vel[2] },
  normal: { x: 0, y: 0, z: -1 },
});

// The active profile outlives a test; left set, it would leak into later tests that rely on none.
afterEach(() => setActiveFlightProfile(null));

// Several rows sit just past a shape's limit: a lob swung forward at 2.5 m/s loses its name at
// 2.6, a flick 0.2 m high at 0.3, a push 1 m from the net at 1.2.
it.each([
  ['smash', 0.43, 1.5, [0, 0, -4.5]],
  ['lob', 0.2, 2.2, [0, 0.5, -2.5]],
  [null, 0.2, 2.2, [0, 0.5, -2.6]],
  [null, 0.2, 2.2, [0, -0.5, -2.5]],
  ['flick', 0.2, 1, [0, 0, -3.5]],
  [null, 0.3, 1, [0, 0, -3.5]],
  ['drop', 0.2, 1, [0, 0, -1]],
  ['push', 0.2, 1, [0, -1, -0.2]],
  [null, 0.2, 1.2, [0, -1, -0.2]],
])('%s: a ball %f m high, %f m from the net, met at %j', (shape, height, z, vel) => {
  const ball = ballAt(height, z);
  expect(shotShape(ball, racketAt(ball, vel), 0, classic)).toBe(shape);
});

describe.each([
  ['classic', ranked, null],
  ['measured', measured, onlineProfile],
])('a player in the %s engine', (_, config, profile) => {
  it.each([
    ['a drive', ballAt(0.25, 1.6), [0, 1, -4]],
    ['a topspin loop', ballAt(0.2, 1.8, [0, -0.5, 4], [60, 0, 0]), [0, 3, -3.5]],
    ['a block against topspin', ballAt(0.25, 1.5, [0.2, 0.5, 5], [60, 0, 0]), [0, 0, -0.5]],
    ['a smash', ballAt(0.6, 1.4, [0, -0.2, 3]), [0, -1, -6]],
    ['a flick', ballAt(0.15, 0.9, [0, -0.2, 1.5]), [0, 0.5, -4]],
    ['a drop', ballAt(0.15, 0.9, [0, -0.2, 1.5]), [0, 0, -1]],
    ['a lob', ballAt(0.05, 2.4, [0, -1.5, 4]), [0, 1.5, -2]],
  ])('returns %s onto the table', (_name, ball, swing) => {
    setActiveFlightProfile(profile);
    const hit = humanHitClassic(ball, racketAt(ball, swing), 0, config, 1, still);
    expect(predictFlight(hit.ball, config).contact).toMatchObject({ type: 'table', side: 1 });
  });
});

// Both hits share position and swing and differ only in incoming spin, so the lower exit speed and
// the 'net' verdict can come from nothing else.
it('unanswered backspin drops a return, and the miss is blamed on it', () => {
  const ball = ballAt(0.2, 1.6, [0, -0.2, 4], [-380, 0, 0]);
  const hit = humanHitClassic(ball, racketAt(ball, [0, 0, -2.5]), 0, ranked);
  const plain = humanHitClassic({ ...ball, spin: still }, racketAt(ball, [0, 0, -2.5]), 0, ranked);
  expect(hit.ball.vel.y).toBeLessThan(plain.ball.vel.y);
  expect(hit.spinPush).toBe('net');
  expect(plain.spinPush).toBeNull();
});

it('without assist the ball flies as the racket sends it', () => {
  const config = { ...classic, assist: { ...classic.assist, strength: 0 } };
  const ball = ballAt(0.25, 1.6);
  const racket = racketAt(ball, [1, 1, -4]);
  const raw = racketImpulse(ball, racket, config);
  expect(humanHitClassic(ball, racket, 0, config)).toEqual({
    ball: raw,
    spinPush: null,
    shape: null,
    rim: 0,
  });
});

// The racket moves straight down with no forward speed. The ranked hit comes first because it must
// run before the profile is activated.
it('a soft chop is helped over the net in the measured engine only', () => {
  const ball = ballAt(0.2, 1.5, [0, -0.5, 0.1]);
  const racket = racketAt(ball, [0, -3, 0]);
  const left = humanHitClassic(ball, racket, 0, ranked).ball;
  expect(left).toEqual(racketImpulse(ball, racket, ranked));
  setActiveFlightProfile(onlineProfile);
  const helped = humanHitClassic(ball, racket, 0, measured).ball;
  expect(predictFlight(helped, measured).contact).toMatchObject({ type: 'table', side: 1 });
  expect(helped.spin.x).toBeGreaterThanOrEqual(measured.shapes.pushSpin);
});

it('a swing far too hard is not helped in the measured engine', () => {
  setActiveFlightProfile(onlineProfile);
  const ball = ballAt(0.25, 1.6);
  const racket = racketAt(ball, [0, 0, -12.5]);
  expect(humanHitClassic(ball, racket, 0, measured).ball).toEqual(racketImpulse(ball, racket, measured));
});

it.each([2, 3, 4, 5, 6, 7])('a ball taken on the rise lands at a swing of %i m/s', (swing) => {
  setActiveFlightProfile(onlineProfile);
  const ball = ballAt(0.2, 1.2, [0, 1.7, 2]);
  // The upward tilt shrinks from 0.24 at 2 m/s to 0.09 at 7 m/s, before scaling to unit length.
  const normal = normalize({ x: 0, y: 0.3 - 0.03 * swing, z: -1 }); // a fast swing closes the face
  const racket = { ...racketAt(ball, [0, 0.5 * swing, -swing]), normal };
  const hit = humanHitClassic(ball, racket, 0, measured, 1, still);
  expect(predictFlight(hit.ball, measured).contact).toMatchObject({ type: 'table', side: 1 });
});

it('only a hit off the sweet spot costs pace and spin', () => {
  expect(rimEffect({ x: 0.08, y: 0, z: 0 }, classic)).toEqual({
    rim: 0,
    pace: 1,
    spinKeep: 1,
    up: 0,
    across: 0,
  });
  expect(rimEffect({ x: 0.2, y: 0, z: 0 }, classic)).toMatchObject({
    rim: 1,
    pace: 0.7,
    spinKeep: 0.5,
    across: 0.07,
  });
});

describe('a wished stroke', () => {
  const intent: ShotIntent = { target: { x: 0, y: 0, z: -1 }, speed: 6, spin: { x: -80, y: 0, z: 0 } };
  const from = { x: 0.2, y: 1, z: 1.6 };

  it.each<[ShotIntent['miss'], boolean, boolean]>([
    [undefined, true, true],
    ['long', true, false],
    ['wide', true, false],
    ['net', false, false],
  ])('with miss %s crosses the net: %s, lands: %s', (miss, crosses, lands) => {
    const ball = intentToBall(from, { ...intent, miss }, 0, classic);
    const { contact, netCrossY } = predictFlight(ball, classic);
    // A null netCrossY means the net was not cleared, which tells a netted ball from one that
    // crosses but misses the table.
    expect(netCrossY !== null).toBe(crosses);
    expect(contact?.type === 'table' && contact.side === 1).toBe(lands);
    // From x 0.2 toward a target at x 0 the ball would drift to negative x, so over 1 m/s the
    // other way shows a deliberate miss.
    if (miss === 'wide') expect(ball.vel.x).toBeGreaterThan(1);
  });

  it('takes over incoming spin from a passive rubber', () => {
    const incoming = { x: -100, y: 0, z: 0 };
    expect(applyRubberToIntent(intent, incoming, 'inverted', classic)).toBe(intent);
    const { spinMade, spinRetain, pace } = rubberTable.longPips;
    const played = applyRubberToIntent(intent, incoming, 'longPips', classic);
    // Incoming backspin of -100 keeps its sign; as the ball now flies the other way, it adds to
    // the topspin of -80.
    expect(played.spin.x).toBeCloseTo(-80 * spinMade - 100 * spinRetain);
    expect(played.speed).toBeCloseTo(6 * pace);
  });
});

it.each([
  [0.3, 0, 1],
  [0, -1, -1],
  [0.01, 1, 1],
])('a tornado aimed at %f with the racket moving at %f curves toward %f', (aimX, racketVx, curve) => {
  setActiveFlightProfile(onlineProfile);
  const ball = tornadoShot({ x: 0, y: 1, z: 1.6 }, aimX, racketVx, 0, measured);
  // This product is the sideways part of spin crossed with velocity, so its sign is the side the
  // ball bends to. With vel.z negative, a curve of 1 needs negative spin about y.
  expect(Math.sign(ball.spin.y * ball.vel.z)).toBe(curve);
  expect(predictFlight(ball, measured).contact).toMatchObject({ type: 'table', side: 1 });
});
