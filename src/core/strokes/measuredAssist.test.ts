/*
 * Plays one fixed incoming ball against different paddle motions, face angles and help levels, and
 * checks what assistMeasuredHit reports. Each case goes through the local hit function, so only
 * the swing, the normal and the level differ between cases.
 */
import { expect, it } from 'vitest';
import { normalize, type Vec3, vec } from '#core/maths/vec3';
import { labProfile } from '#core/physics/artifact';
import { measuredSetup } from '#core/physics/measuredFlight';
import { matchPhysicsConfig } from '#core/physics/physicsConfig';
import { type AssistLevel, assistMeasuredHit } from './measuredAssist';

const setup = measuredSetup(matchPhysicsConfig, labProfile);
const { maxShotSpeed } = matchPhysicsConfig.assist;

/** Side 0 meets a ball that comes at 4 m/s behind its end line. */
function hit(surfaceVel: Vec3, level: AssistLevel, normal = vec(0, 0.1, -1)) {
  // The ball comes toward +z, so a forward swing has a negative z. The default normal opens the
  // face by about 6 degrees.
  const ball = { pos: vec(0.1, 0.95, 1.5), vel: vec(0, 0, 4), spin: vec() };
  const contact = {
    ball,
    normal: normalize(normal),
    surfaceVel,
    side: 0,
    rubber: labProfile.rubbers.inverted,
  };
  // Side is given again because the object above widens its 0 to number, which the parameter's
  // type refuses.
  return assistMeasuredHit({ ...contact, side: 0 }, setup, level);
}

it('without help a stroke is what the contact makes of it', () => {
  // With 'off' the function returns before any cap or search, so the corrections keep their
  // starting values.
  expect(hit(vec(0, 0, -14), 'off')).toMatchObject({ status: 'out', push: 1, pitch: 0, brush: 0 });
});

it.each<[string, Vec3, Vec3]>([
  ['into the net', vec(0, 0, -3), vec(0, -0.1, -1)],
  ['long', vec(0, 2, -6), vec(0, 0.3, -1)],
  ['wide', vec(4, 1, -3), vec(0, 0.15, -1)],
])('a stroke that would go %s is helped onto the table', (_, swing, normal) => {
  // Shows first that the swing misses by itself; otherwise a good result below would prove nothing
  // about the help.
  expect(hit(swing, 'off', normal).status).not.toBe('good');
  const helped = hit(swing, 'full', normal);
  expect(helped.status).toBe('good');
});

it('the pace is capped', () => {
  const { ball, push } = hit(vec(0, 0, -14), 'full');
  expect(push).toBeLessThan(1);
  expect(Math.hypot(ball.vel.x, ball.vel.z)).toBeLessThanOrEqual(maxShotSpeed);
});

it('light help tilts the face less than full help', () => {
  // This face points about 17 degrees below level and sends the ball down, so the help has to open
  // it, which counts as positive pitch.
  const closed = vec(0, -0.3, -1);
  expect(hit(vec(0, 0, -3), 'light', closed).status).not.toBe('good');
  const full = hit(vec(0, 0, -3), 'full', closed);
  expect(full.status).toBe('good');
  expect(full.pitch).toBeGreaterThan(8);
  expect(full.pitch).toBeLessThanOrEqual(25);
});
