import { expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import { matchPhysicsConfig } from '#core/physics/physicsConfig';
import { RemoteRacket } from './RemoteRacket';

it('goes on the way that it came, but serves with the whole speed of its swing', () => {
  const racket = new RemoteRacket(1, matchPhysicsConfig);
  const vel = vec(0, 2.4, 4.8); // brushes the ball upward
  for (let tick = 100; tick <= 108; tick++) {
    racket.add(tick, { pos: vec(0, 1, -1.6 + (tick - 100) * 0.02), vel, normal: vec(0, 0, 1) });
  }
  const predicted = racket.predictedAt(118, 5);
  expect(predicted.vel).toEqual(vel);
  expect(predicted.pos.y).toBeCloseTo(1);
  expect(predicted.pos.z).toBeCloseTo(-1.44 + 5 * 0.02);
  const serving = racket.servingAt(118, 5);
  expect(serving.pos.y).toBeCloseTo(1.1);
  expect(serving.pos.z).toBeCloseTo(-1.44 + 5 * 0.04);
});
