import { vec } from '#core/maths/vec3';
import {
  basePhysicsConfig,
  derivedConstants,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';

/** A racket that waits behind its end line, its face toward the other side. */
export function restPose(side: Side, config: PhysicsConfig = basePhysicsConfig): RacketPose {
  const sign = sideSign(side);
  const { halfLength } = derivedConstants(config);
  return {
    pos: vec(0, config.table.height + 0.2, -sign * (halfLength + 0.3)),
    vel: vec(),
    normal: vec(0, 0, sign),
  };
}
