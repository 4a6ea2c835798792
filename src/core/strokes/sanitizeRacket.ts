/**
 * The poses a match is given come from pointers and networks. Whatever they hold, the simulation gets a racket that
 * stands on its own side, at a speed an arm can reach, with a face.
 */
import { clamp } from '#core/maths/detMath';
import { clampLength, length, normalize, type Vec3 } from '#core/maths/vec3';
import {
  derivedConstants,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';

const nearestToNet = 0.05; // m
const behindTable = 2.5; // m
const besideTable = 1.5; // m
const lowest = 0.12; // m
const highest = 2.2; // m
const fastest = 25; // m/s
const maxCurl = 30;

export function sanitizeRacket(side: Side, racket: RacketPose, config: PhysicsConfig): RacketPose {
  const { halfLength, halfWidth } = derivedConstants(config);
  const sign = sideSign(side);
  const { pos, vel } = racket;
  const maxX = halfWidth + besideTable;
  const depth = clamp(finiteOr(-sign * pos.z, halfLength), nearestToNet, halfLength + behindTable);
  const pose: RacketPose = {
    pos: {
      x: clamp(finiteOr(pos.x, 0), -maxX, maxX),
      y: clamp(finiteOr(pos.y, config.table.height + 0.2), lowest, highest),
      z: -sign * depth,
    },
    vel: clampLength({ x: finiteOr(vel.x, 0), y: finiteOr(vel.y, 0), z: finiteOr(vel.z, 0) }, fastest),
    normal: faceNormal(racket.normal, sign),
  };
  const curl = clamp(finiteOr(racket.curl, 0), -maxCurl, maxCurl);
  if (curl !== 0) pose.curl = curl;
  return pose;
}

function faceNormal(given: Vec3, sign: number): Vec3 {
  const normal = normalize({ x: finiteOr(given.x, 0), y: finiteOr(given.y, 0), z: finiteOr(given.z, sign) });
  return length(normal) < 0.5 ? { x: 0, y: 0, z: sign } : normal;
}

function finiteOr(value: number | undefined, fallback: number): number {
  return value !== undefined && Number.isFinite(value) ? value : fallback;
}
