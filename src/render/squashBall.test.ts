import { Object3D, Vector3 } from 'three';
import { expect, it } from 'vitest';
import { squashBall } from './squashBall';

it('stretches the ball along the room, whatever way it has turned, and keeps a big ball big', () => {
  const ball = new Object3D();
  ball.position.set(1, 2, 3);
  ball.scale.setScalar(1.1);
  ball.rotation.set(0.7, -1.2, 2);
  squashBall(ball, { dir: { x: 0, y: 0, z: -1 }, k: 0.2 }, 1.5);
  ball.updateMatrixWorld();
  const reach = (axis: Vector3) => {
    const inside = axis.clone().applyQuaternion(ball.quaternion.clone().invert()); // the ball's own point that faces it
    return ball.localToWorld(inside).sub(ball.position);
  };
  const along = reach(new Vector3(0, 0, 1));
  expect(along.z).toBeCloseTo(1.1 * 1.5 * 1.2);
  expect(along.x).toBeCloseTo(0);
  expect(reach(new Vector3(1, 0, 0)).x).toBeCloseTo(1.1 * 1.5 * 0.9);
});
