import { Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import type { Vec3 } from '#core/maths/vec3';

const up = new Vector3(0, 1, 0);
const along = new Vector3();
const stretch = new Vector3();
const toAxis = new Quaternion();
const turn = new Matrix4();
const squeeze = new Matrix4();

/**
 * Stretches the ball along a direction of the room, whatever way its spin has turned it, and lets it pulse.
 * Holds for one frame: whoever draws the next one hands the matrix back to the ball.
 */
export function squashBall(
  ball: Object3D,
  squash: { dir: Readonly<Vec3>; k: number } | null,
  pulse: number,
): void {
  if (!squash && pulse === 1) return;
  const { matrix, position, quaternion, scale } = ball;
  ball.matrixAutoUpdate = false;
  matrix.makeRotationFromQuaternion(quaternion).scale(scale);
  if (squash) {
    const { dir, k } = squash;
    toAxis.setFromUnitVectors(up, along.set(dir.x, dir.y, dir.z));
    squeeze.makeRotationFromQuaternion(toAxis).scale(stretch.set(1 - k / 2, 1 + k, 1 - k / 2));
    squeeze.multiply(turn.makeRotationFromQuaternion(toAxis.invert()));
    matrix.premultiply(squeeze);
  }
  matrix.premultiply(turn.makeScale(pulse, pulse, pulse)).setPosition(position);
  ball.matrixWorldNeedsUpdate = true;
}
