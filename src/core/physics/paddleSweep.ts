/**
 * A paddle's motion through one tick, and when the ball meets its blade.
 *
 * The blade is an ellipse in the plane of the face. A ball that passes close by is pulled onto it. One that the
 * paddle has overtaken between two ticks, or is about to meet just off the blade, is caught late or early.
 *
 * Poses report real speeds; times s, the time scale, they become the ball's game speeds.
 */
import { clamp } from '#core/maths/detMath';
import { copyInto, dot, length, lerpInto, setVec, type Vec3, vec } from '#core/maths/vec3';
import type { ElasticResponse } from './measuredContacts';
import type { TimelineLimits } from './measuredFlight';
import { bladeHalfSize, paddleContactTuning as tuning } from './measuredTuning';
import { hermitePos, hermiteVel, type PassSegment } from './passSegment';
import type { RacketPose, Side } from './physicsConfig';

export interface PaddleSweep {
  readonly side: Side;
  enabled: boolean; // may it touch the ball in this tick?
  readonly pos0: Vec3; // blade centre at the start of the tick
  readonly pos1: Vec3; // and at its end
  readonly vel0: Vec3;
  readonly vel1: Vec3;
  readonly normal0: Vec3;
  readonly normal1: Vec3;
  readonly omega: Vec3; // turn of the face, rad/s
  curlBrush: number; // brushing speed from the wrist, m/s
  response: ElasticResponse;
  reach: number; // m beyond the blade from which a ball is pulled in
}

interface PaddleHit {
  time: number; // s into the tick
  readonly pos: Vec3; // centre of the ball
  readonly normal: Vec3; // from the blade to the ball
  readonly offset: Vec3; // on the blade, from its centre
  bladeRadius: number; // of that point; 1 is the rim
  assist: number; // m by which the touch was pulled in
  readonly surfaceVel: Vec3; // game m/s
  lateBy: number; // s since blade and ball met; 0 for a touch on time
}

export function newPaddleHit(): PaddleHit {
  return {
    time: 0,
    pos: vec(),
    normal: vec(),
    offset: vec(),
    bladeRadius: 0,
    assist: 0,
    surfaceVel: vec(),
    lateBy: 0,
  };
}

export function newPaddleSweep(side: Side, response: ElasticResponse): PaddleSweep {
  const facing = side === 0 ? -1 : 1;
  return {
    side,
    enabled: false,
    pos0: vec(),
    pos1: vec(),
    vel0: vec(),
    vel1: vec(),
    normal0: vec(0, 0, facing),
    normal1: vec(0, 0, facing),
    omega: vec(),
    curlBrush: 0,
    response,
    reach: 0,
  };
}

/** Scales a vector to unit length; false, and no change, for one without direction. */
function makeUnit(v: Vec3, shortest: number): boolean {
  const size = length(v);
  if (!(size > shortest)) return false;
  setVec(v, v.x / size, v.y / size, v.z / size);
  return true;
}

function crossInto(out: Vec3, a: Vec3, b: Vec3): void {
  setVec(out, a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x);
}

/** Fills a sweep with the way from one pose to the next. */
export function sweepPaddle(
  sweep: PaddleSweep,
  previous: RacketPose,
  current: RacketPose,
  dt: number,
  response: ElasticResponse,
  enabled: boolean,
  reach: number,
): PaddleSweep {
  copyInto(sweep.pos0, previous.pos);
  copyInto(sweep.vel0, previous.vel);
  copyInto(sweep.pos1, current.pos);
  copyInto(sweep.vel1, current.vel);

  const { normal0, normal1, omega } = sweep;
  copyInto(scratch, current.normal);
  if (makeUnit(scratch, 1e-9)) copyInto(normal1, scratch);
  copyInto(normal0, previous.normal);
  if (!makeUnit(normal0, 1e-9)) copyInto(normal0, normal1);

  setVec(omega, 0, 0, 0);
  if (dt > 0) {
    crossInto(omega, normal0, normal1);
    setVec(omega, omega.x / dt, omega.y / dt, omega.z / dt);
    const turn = length(omega);
    if (turn > tuning.maxOmega) {
      const share = tuning.maxOmega / turn;
      setVec(omega, omega.x * share, omega.y * share, omega.z * share);
    }
  }
  sweep.curlBrush = clamp((current.curl ?? 0) * tuning.curlBrush, -tuning.maxCurlBrush, tuning.maxCurlBrush);
  sweep.response = response;
  sweep.enabled = enabled;
  sweep.reach = Math.max(reach, 0);
  return sweep;
}

const scratch = vec();
const arm = vec();

// The paddle at the moment looked at, and its blade's axes.
const centre = vec();
const face = vec();
const paddleVel = vec();
const across = vec();
const upward = vec();
// The ball there.
const ball = vec();
const ballVel = vec();

/** The paddle at a share of the tick. */
export function paddleAt(sweep: PaddleSweep, share: number, pos: Vec3, normal: Vec3, vel: Vec3): void {
  lerpInto(pos, sweep.pos0, sweep.pos1, share);
  lerpInto(vel, sweep.vel0, sweep.vel1, share);
  lerpInto(normal, sweep.normal0, sweep.normal1, share);
  if (!makeUnit(normal, 1e-9)) copyInto(normal, sweep.normal1);
}

function placePaddle(sweep: PaddleSweep, share: number): void {
  paddleAt(sweep, share, centre, face, paddleVel);
}

function shareOfTick(t: number, dt: number): number {
  return dt > 0 ? t / dt : 0;
}

/** The blade's axes for a unit normal: `across` is level. */
function bladeAxes(normal: Vec3, acrossOut: Vec3, upOut: Vec3): void {
  setVec(acrossOut, -normal.z, 0, normal.x);
  if (!makeUnit(acrossOut, 1e-6)) setVec(acrossOut, 1, 0, 0);
  crossInto(upOut, acrossOut, normal);
  makeUnit(upOut, 1e-9);
}

/** The speed of the blade's surface at `offset`, in game units, for the paddle placed last. */
function paddleSurfaceVel(sweep: PaddleSweep, offset: Vec3, s: number, out: Vec3): void {
  crossInto(arm, sweep.omega, offset);
  setVec(
    out,
    (paddleVel.x + sweep.curlBrush * across.x + arm.x) * s,
    (paddleVel.y + sweep.curlBrush * across.y + arm.y) * s,
    (paddleVel.z + sweep.curlBrush * across.z + arm.z) * s,
  );
}

/** How far the ball's centre is in front of the face's plane. */
function paddlePlaneGap(sweep: PaddleSweep, segment: PassSegment, t: number, dt: number): number {
  placePaddle(sweep, shareOfTick(t, dt));
  hermitePos(segment, t, ball);
  return (ball.x - centre.x) * face.x + (ball.y - centre.y) * face.y + (ball.z - centre.z) * face.z;
}

/** 1 on the blade's rim, less on the blade. */
function bladeRadiusAt(a: number, b: number): number {
  const x = a / bladeHalfSize.halfWidth;
  const y = b / bladeHalfSize.halfHeight;
  return Math.sqrt(x * x + y * y);
}

/** The share by which a touch outside the blade moves toward its centre; -1 when it is out of reach. */
function reachPull(a: number, b: number, bladeRadius: number, reach: number): number {
  const distance = Math.sqrt(a * a + b * b);
  if (!(distance > 0)) return 0;
  if (distance * (1 - 1 / bladeRadius) > reach) return -1;
  return Math.min(distance * (1 - tuning.reachTarget / bladeRadius), reach) / distance;
}

/** Puts a touch at blade coordinates (a, b) into `hit`, pulled onto the blade; false when it is out of reach. */
function touchBlade(sweep: PaddleSweep, a: number, b: number, s: number, hit: PaddleHit): boolean {
  const radius = bladeRadiusAt(a, b);
  const pull = radius > 1 ? reachPull(a, b, radius, sweep.reach) : 0;
  if (pull < 0) return false;
  const left = 1 - pull;
  hit.assist = Math.sqrt(a * a + b * b) * pull;
  hit.bladeRadius = Math.min(radius * left, 1);
  setVec(
    hit.offset,
    (a * across.x + b * upward.x) * left,
    (a * across.y + b * upward.y) * left,
    (a * across.z + b * upward.z) * left,
  );
  paddleSurfaceVel(sweep, hit.offset, s, hit.surfaceVel);
  return true;
}

/** When the ball comes within one radius of the face's plane; -1 for never. */
function planeTouchTime(
  sweep: PaddleSweep,
  segment: PassSegment,
  dt: number,
  radius: number,
  front: 1 | -1,
  { paddleSamples, refineIters }: TimelineLimits,
): number {
  const { t0, t1 } = segment;
  const samples = Math.max(paddleSamples, 1);
  let apart = t0;
  for (let k = 1; k <= samples; k++) {
    const t = k === samples ? t1 : t0 + ((t1 - t0) * k) / samples;
    if (front * paddlePlaneGap(sweep, segment, t, dt) - radius > 0) {
      apart = t;
      continue;
    }
    let touching = t;
    for (let i = 0; i < refineIters; i++) {
      const middle = (apart + touching) / 2;
      if (front * paddlePlaneGap(sweep, segment, middle, dt) - radius > 0) apart = middle;
      else touching = middle;
    }
    return apart;
  }
  return -1;
}

/** The ball's first touch on a moving blade. `sameAsLast`: the previous pass ended in a contact with it. */
export function sweptPaddleContact(
  sweep: PaddleSweep,
  segment: PassSegment,
  dt: number,
  radius: number,
  s: number,
  limits: TimelineLimits,
  hit: PaddleHit,
  sameAsLast: boolean,
): boolean {
  const { t0 } = segment;
  const startGap = paddlePlaneGap(sweep, segment, t0, dt);
  const front = startGap >= 0 ? 1 : -1;
  const touchesAtStart = front * startGap - radius <= 0;
  if (touchesAtStart && sameAsLast) return false;
  const time = touchesAtStart ? t0 : planeTouchTime(sweep, segment, dt, radius, front, limits);
  if (time < 0) return false;

  placePaddle(sweep, shareOfTick(time, dt));
  bladeAxes(face, across, upward);
  hermitePos(segment, time, ball);
  hermiteVel(segment, time, ballVel);
  setVec(scratch, ball.x - centre.x, ball.y - centre.y, ball.z - centre.z);
  if (!touchBlade(sweep, dot(scratch, across), dot(scratch, upward), s, hit)) return false;

  const { surfaceVel } = hit;
  setVec(scratch, ballVel.x - surfaceVel.x, ballVel.y - surfaceVel.y, ballVel.z - surfaceVel.z);
  if (!(dot(scratch, face) * front < 0)) return false;
  hit.time = time;
  hit.lateBy = 0;
  copyInto(hit.pos, ball);
  setVec(hit.normal, face.x * front, face.y * front, face.z * front);
  return true;
}

/** Looks for a late or early catch at one moment of the tick. */
function lateCatchAt(
  sweep: PaddleSweep,
  segment: PassSegment,
  t: number,
  dt: number,
  radius: number,
  s: number,
  hit: PaddleHit,
): boolean {
  const gap = paddlePlaneGap(sweep, segment, t, dt);
  const isLate = gap < 0 && -gap <= tuning.lateCatchDepth;
  const isEarly = gap > radius && gap - radius <= tuning.lateCatchDepth;
  if (!isLate && !isEarly) return false;

  hermiteVel(segment, t, ballVel);
  setVec(arm, ballVel.x - paddleVel.x * s, ballVel.y - paddleVel.y * s, ballVel.z - paddleVel.z * s);
  const closing = -dot(arm, face);
  if (!(closing > 0)) return false;
  const apart = isLate ? (radius - gap) / closing : (gap - radius) / closing; // s since or until they meet
  if (apart > tuning.lateCatch) return false;

  bladeAxes(face, across, upward);
  setVec(scratch, ball.x - centre.x, ball.y - centre.y, ball.z - centre.z);
  const a = dot(scratch, across);
  const b = dot(scratch, upward);
  if (isEarly) {
    // A ball that will meet the blade by itself is left to do so.
    const laterA = a + dot(arm, across) * apart;
    const laterB = b + dot(arm, upward) * apart;
    const later = bladeRadiusAt(laterA, laterB);
    if (later <= 1 || reachPull(laterA, laterB, later, sweep.reach) >= 0) return false;
  }
  if (!touchBlade(sweep, a, b, s, hit)) return false;

  hit.time = t;
  copyInto(hit.normal, face);
  copyInto(hit.pos, ball);
  hit.lateBy = 0;
  if (isLate) {
    hit.lateBy = apart;
    setVec(hit.pos, ball.x - ballVel.x * apart, ball.y - ballVel.y * apart, ball.z - ballVel.z * apart);
  } else {
    hit.assist += gap - radius;
  }
  return true;
}

export function lateCatchSearch(
  sweep: PaddleSweep,
  segment: PassSegment,
  dt: number,
  radius: number,
  s: number,
  hit: PaddleHit,
  samples: number,
): boolean {
  const { t0, t1 } = segment;
  for (let k = 0; k <= samples; k++) {
    const t = k === samples ? t1 : t0 + ((t1 - t0) * k) / samples;
    if (lateCatchAt(sweep, segment, t, dt, radius, s, hit)) return true;
  }
  return false;
}
