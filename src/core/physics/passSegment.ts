/**
 * The ball's way through one pass of the contact timeline, and when it meets a plane on that way.
 *
 * The flight is worked out once, to the end of the tick. In between, the cubic curve that fits position and velocity
 * at both ends is read instead: it follows the flight closely and costs next to nothing.
 */
import type { Vec3 } from '#core/maths/vec3';
import type { TimelineLimits } from './measuredFlight';

export interface PassSegment {
  t0: number; // s into the tick
  t1: number;
  p0: Readonly<Vec3>; // position and velocity at t0
  v0: Readonly<Vec3>;
  p1: Readonly<Vec3>; // and at t1
  v1: Readonly<Vec3>;
}

/** One coordinate of the way, `share` along a segment that lasts `span`. */
function curveAt(share: number, span: number, p0: number, v0: number, p1: number, v1: number): number {
  const squared = share * share;
  const cubed = squared * share;
  return (
    (2 * cubed - 3 * squared + 1) * p0 +
    (cubed - 2 * squared + share) * span * v0 +
    (-2 * cubed + 3 * squared) * p1 +
    (cubed - squared) * span * v1
  );
}

function slopeAt(share: number, span: number, p0: number, v0: number, p1: number, v1: number): number {
  const squared = share * share;
  return (
    ((6 * squared - 6 * share) / span) * p0 +
    (3 * squared - 4 * share + 1) * v0 +
    ((-6 * squared + 6 * share) / span) * p1 +
    (3 * squared - 2 * share) * v1
  );
}

export function hermitePos({ t0, t1, p0, v0, p1, v1 }: PassSegment, t: number, out: Vec3): Vec3 {
  const span = t1 - t0;
  const share = span > 0 ? (t - t0) / span : 0;
  out.x = curveAt(share, span, p0.x, v0.x, p1.x, v1.x);
  out.y = curveAt(share, span, p0.y, v0.y, p1.y, v1.y);
  out.z = curveAt(share, span, p0.z, v0.z, p1.z, v1.z);
  return out;
}

export function hermiteVel({ t0, t1, p0, v0, p1, v1 }: PassSegment, t: number, out: Vec3): Vec3 {
  const span = t1 - t0;
  if (!(span > 0)) {
    out.x = v0.x;
    out.y = v0.y;
    out.z = v0.z;
    return out;
  }
  const share = (t - t0) / span;
  out.x = slopeAt(share, span, p0.x, v0.x, p1.x, v1.x);
  out.y = slopeAt(share, span, p0.y, v0.y, p1.y, v1.y);
  out.z = slopeAt(share, span, p0.z, v0.z, p1.z, v1.z);
  return out;
}

const never = Number.POSITIVE_INFINITY;

/**
 * When the ball comes down through a level plane: the last time above it. A ball that starts on the plane and falls
 * meets it at once, unless `skipStart` says that it has just bounced there.
 */
export function findSurfaceCrossing(
  { t0, t1, p0, v0, p1, v1 }: PassSegment,
  height: number,
  { paddleSamples, refineIters, separation }: TimelineLimits,
  skipStart: boolean,
): number {
  const start = p0.y - height;
  if (start < -separation) return never;
  if (start <= 0 && !skipStart && v0.y < 0) return t0;

  const span = t1 - t0;
  let isAbove = start > 0;
  let above = 0;
  for (let k = 1; k <= paddleSamples; k++) {
    const share = k / paddleSamples;
    if (curveAt(share, span, p0.y, v0.y, p1.y, v1.y) > height) {
      isAbove = true;
      above = share;
      continue;
    }
    if (!isAbove) continue;
    let below = share;
    for (let i = 0; i < refineIters; i++) {
      const middle = (above + below) / 2;
      if (curveAt(middle, span, p0.y, v0.y, p1.y, v1.y) > height) above = middle;
      else below = middle;
    }
    return slopeAt(above, span, p0.y, v0.y, p1.y, v1.y) < 0 ? t0 + span * above : never;
  }
  return never;
}

/** When the ball comes to the plane of the net: the first time at or past it. */
export function netPlaneCrossing(
  { t0, t1, p0, v0, p1, v1 }: PassSegment,
  { paddleSamples, refineIters }: TimelineLimits,
): number {
  const side = Math.sign(p0.z);
  if (side === 0) return never;
  const span = t1 - t0;
  let near = 0;
  for (let k = 1; k <= paddleSamples; k++) {
    const share = k / paddleSamples;
    if (curveAt(share, span, p0.z, v0.z, p1.z, v1.z) * side > 0) {
      near = share;
      continue;
    }
    let past = share;
    for (let i = 0; i < refineIters; i++) {
      const middle = (near + past) / 2;
      if (curveAt(middle, span, p0.z, v0.z, p1.z, v1.z) * side > 0) near = middle;
      else past = middle;
    }
    return t0 + span * past;
  }
  return never;
}
