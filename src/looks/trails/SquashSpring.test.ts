/*
 * Swings the ball's squash by hand, frame by frame, and checks both ends of its course: the first
 * frame of a contact and the rest that follows.
 */
import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { SquashSpring } from './SquashSpring';

const ahead = new Vector3(0, 0, -1);

test('a full stroke halves the ball along its new way; it swings back and then only its speed stretches it', () => {
  const spring = new SquashSpring();
  spring.contact({ kind: 'hit', pos: ahead, vel: { x: 5, y: 0, z: 0 }, strength: 1 });
  // Strength 1 is cut to the cap of 1.2, and -0.42 * 1.2 = -0.504.
  expect(spring.squash(ahead, 10)).toMatchObject({ dir: { x: 1, z: 0 }, k: expect.closeTo(-0.504) });
  let longest = 0;
  for (let frame = 0; frame < 60; frame++) {
    spring.update(1 / 60);
    longest = Math.max(longest, spring.squash(ahead, 0)?.k ?? 0);
  }
  expect(longest).toBeGreaterThan(0.1);
  // The swing has died down, so speed alone counts: 0.015 * 10 = 0.15, just at the cap.
  expect(spring.squash(ahead, 10)).toMatchObject({ dir: { x: 0, z: -1 }, k: 0.15 });
  expect(spring.squash(ahead, 0.05)).toBeNull();
});

test('it comes to rest at ten frames a second too', () => {
  const spring = new SquashSpring();
  spring.contact({ kind: 'bounce', pos: ahead, vel: null, strength: 0.6 });
  // Each step of 0.1 s is cut to 0.05 s, so these twenty frames swing for one second.
  for (let frame = 0; frame < 20; frame++) spring.update(0.1);
  expect(spring.squash(ahead, 0)).toBeNull();
});
