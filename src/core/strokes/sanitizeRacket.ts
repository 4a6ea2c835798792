/**
 * The poses a match is given come from pointers and networks. Whatever they hold, the simulation gets a racket that
 * stands on its own side, at a speed an arm can reach, with a face.
 */
import { clamp, length3 } from '#core/maths/detMath';
import { setVec, type Vec3, vec } from '#core/maths/vec3';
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

/** `out` may be the given pose itself. */
export function sanitizeRacket(
  side: Side,
  { pos, vel, normal, curl: givenCurl }: RacketPose,
  config: PhysicsConfig,
  out: RacketPose = { pos: vec(), vel: vec(), normal: vec() },
): RacketPose {
  const { halfLength, halfWidth } = derivedConstants(config);
  const sign = sideSign(side);
  const maxX = halfWidth + besideTable;
  const depth = clamp(finiteOr(-sign * pos.z, halfLength), nearestToNet, halfLength + behindTable);
  setVec(
    out.pos,
    clamp(finiteOr(pos.x, 0), -maxX, maxX),
    clamp(finiteOr(pos.y, config.table.height + 0.2), lowest, highest),
    -sign * depth,
  );
  setVec(out.vel, finiteOr(vel.x, 0), finiteOr(vel.y, 0), finiteOr(vel.z, 0));
  limitSpeed(out.vel);
  setVec(out.normal, finiteOr(normal.x, 0), finiteOr(normal.y, 0), finiteOr(normal.z, sign));
  makeFace(out.normal, sign);
  const curl = clamp(finiteOr(givenCurl, 0), -maxCurl, maxCurl);
  if (curl !== 0) out.curl = curl;
  else if (out.curl !== undefined) delete out.curl;
  return out;
}

function limitSpeed(vel: Vec3): void {
  const speed = length3(vel.x, vel.y, vel.z);
  if (speed <= fastest) return;
  const share = fastest / speed;
  setVec(vel, vel.x * share, vel.y * share, vel.z * share);
}

/** Scales a normal to unit length; one without direction becomes a square face. */
function makeFace(normal: Vec3, sign: number): void {
  const size = length3(normal.x, normal.y, normal.z);
  if (size > 1e-12 && size < Infinity) {
    const unit = 1 / size;
    setVec(normal, normal.x * unit, normal.y * unit, normal.z * unit);
  } else {
    setVec(normal, 0, 0, sign);
  }
}

function finiteOr(value: number | undefined, fallback: number): number {
  return value !== undefined && Number.isFinite(value) ? value : fallback;
}
