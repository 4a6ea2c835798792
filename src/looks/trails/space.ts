/** Where the table is, and which way things point in the room and on the screen. */
import { type PerspectiveCamera, Quaternion, Vector3 } from 'three';
import type { Vec3 } from '#core/maths/vec3';
import { basePhysicsConfig } from '#core/physics/physicsConfig';

export const tableTop = basePhysicsConfig.table.height;
export const up: Readonly<Vector3> = new Vector3(0, 1, 0);
export const forward: Readonly<Vector3> = new Vector3(0, 0, 1);

/** Level, and across a direction. */
export function levelAcross(direction: Readonly<Vector3>, out: Vector3): Vector3 {
  out.crossVectors(direction, up);
  return out.lengthSq() < 1e-10 ? out.set(1, 0, 0) : out.normalize();
}

/** A direction without its climb. */
export function levelled(direction: Readonly<Vector3>, out: Vector3): Vector3 {
  out.set(direction.x, 0, direction.z);
  return out.lengthSq() < 1e-10 ? out.set(0, 0, -1) : out.normalize();
}

const toView = new Quaternion();
const seen = new Vector3();
const place = new Vector3();

/** How a direction at that place leans in the picture: 0 to the right, radians against the clock. */
export function screenAngle(
  direction: Readonly<Vector3>,
  at: Readonly<Vec3>,
  camera: PerspectiveCamera,
): number {
  toView.copy(camera.quaternion).invert();
  seen.copy(direction).applyQuaternion(toView);
  place.copy(at).sub(camera.position).applyQuaternion(toView);
  const x = place.x * seen.z - seen.x * place.z;
  const y = place.y * seen.z - seen.y * place.z;
  return Math.abs(x) + Math.abs(y) < 1e-6 ? 0 : Math.atan2(y, x);
}
