/**
 * Where a ball in free flight goes: its first contact, its landing, its path, and where a player can meet it.
 *
 * A profile selects the measured flight, null the classic one. Left out, it means the model of the match that is
 * being stepped, and the classic one outside a step; the functions that sample a path take it to mean classic.
 */
import { clamp, length2 } from '#core/maths/detMath';
import { copy, lerp, type Vec3 } from '#core/maths/vec3';
import { copyBallInto, newBall } from './ballState';
import { type FlightContact, stepBallWithContacts } from './classicBall';
import { measuredStep, newContactBuffer } from './contactTimeline';
import {
  bounceTraced,
  type FlightModel,
  type FlightTrace,
  flightModel,
  flyFree,
  newFlightTrace,
  traceFlight,
} from './flightTrace';
import type { MeasuredProfile } from './measuredFlight';
import type { PaddleSweep } from './paddleSweep';
import {
  type BallState,
  basePhysicsConfig,
  derivedConstants,
  type PhysicsConfig,
  type Side,
  sideSign,
} from './physicsConfig';

interface FlightPrediction {
  contact: FlightContact | null; // the first
  time: number; // s to the contact, or the horizon
  netCrossY: number | null; // height of the ball's centre when it first crossed the net plane
  ball: BallState; // after a bounce; right at a measured touch of net or floor
}

export interface TrajectorySample {
  t: number; // s
  pos: Vec3;
  vel: Vec3;
  bounces: [number, number]; // on each half since the start
}

export interface Intercept {
  t: number; // s
  pos: Vec3;
  vel: Vec3;
}

interface Approach {
  t: number; // s
  pos: Vec3;
  dist: number; // m, horizontal
}

const crossingHorizon = 2.5; // s, within which a ball has to reach a plane
const behindEndLine = 0.15; // m, where an intercept is expected by default
const lastReach = 0.22; // m above the table; a falling ball is met here at the latest

const trace = newFlightTrace();

export function predictFlight(
  ball: BallState,
  config: PhysicsConfig = basePhysicsConfig,
  horizon = 3,
  profile?: MeasuredProfile | null,
): FlightPrediction {
  const model = flightModel(config, profile);
  traceFlight(model, ball, horizon, trace);
  bounceTraced(model, trace);
  return {
    contact: flightContact(trace),
    time: trace.time,
    netCrossY: trace.crossed ? trace.netCrossY : null,
    ball: { pos: copy(trace.ball.pos), vel: copy(trace.ball.vel), spin: copy(trace.ball.spin) },
  };
}

function flightContact({ contact, side, edge, cord, post, pos }: FlightTrace): FlightContact | null {
  switch (contact) {
    case 'none':
      return null;
    case 'table':
      return { type: 'table', side, pos: copy(pos), ...(edge && { edge }) };
    case 'net':
      return { type: 'net', pos: copy(pos), cord, ...(post && { post }) };
    default:
      return { type: contact, pos: copy(pos) };
  }
}

const freeFlight = [newBall(), newBall()] as const;

/** Where the ball comes down to the height of the table top, whatever is there. */
export function landingPoint(ball: BallState, config: PhysicsConfig, horizon = 3): Vec3 | null {
  const model = flightModel(config);
  const height = model.contactHeight;
  let [from, to] = freeFlight;
  copyBallInto(from, ball);
  for (let n = 0; n * model.tick < horizon; n++) {
    flyFree(model, from, to);
    const y0 = from.pos.y;
    const y1 = to.pos.y;
    if (to.vel.y < 0 && y1 < height && y0 >= height) {
      const share = (y0 - height) / (y0 - y1);
      return {
        x: from.pos.x + (to.pos.x - from.pos.x) * share,
        y: height,
        z: from.pos.z + (to.pos.z - from.pos.z) * share,
      };
    }
    [from, to] = [to, from];
  }
  return null;
}

/** Where across the table the ball passes the plane at this z. */
export function xAtDepth(
  ball: BallState,
  z: number,
  config: PhysicsConfig,
  profile?: MeasuredProfile | null,
): number | null {
  return xOnPlane(flightModel(config, profile), ball, z);
}

export function xOnPlane(model: FlightModel, ball: BallState, z: number): number | null {
  let [from, to] = freeFlight;
  copyBallInto(from, ball);
  for (let n = 0; n * model.tick < crossingHorizon; n++) {
    flyFree(model, from, to);
    const before = from.pos.z - z;
    const after = to.pos.z - z;
    if (before * after <= 0) {
      const share = before === after ? 0 : before / (before - after);
      return from.pos.x + (to.pos.x - from.pos.x) * share;
    }
    [from, to] = [to, from];
  }
  return null;
}

const pathContacts = newContactBuffer();
const noPaddles: readonly PaddleSweep[] = [];

/** A ball on its way through bounces and net touches, tick by tick, until it meets the floor. */
interface Path {
  readonly model: FlightModel;
  readonly lastTick: number;
  readonly ball: BallState;
  readonly bounces: [number, number];
  n: number; // ticks flown
  touched: boolean; // something, in the last tick
  grounded: boolean;
}

function startPath(
  ball: BallState,
  config: PhysicsConfig,
  horizon: number,
  profile: MeasuredProfile | null,
): Path {
  const model = flightModel(config, profile);
  const start = newBall();
  copyBallInto(start, ball);
  return {
    model,
    lastTick: Math.floor(horizon / model.tick + 1e-9),
    ball: start,
    bounces: [0, 0],
    n: 0,
    touched: false,
    grounded: false,
  };
}

/** Flies one more tick; false when the path is over. */
function advance(path: Path): boolean {
  if (path.grounded || path.n >= path.lastTick) return false;
  const { model, bounces } = path;
  path.n++;
  path.touched = false;

  if (model.measured) {
    const { contacts } = measuredStep(
      path.ball,
      model.tick,
      model.measured.setup,
      noPaddles,
      pathContacts,
      null,
    );
    for (let i = 0; i < contacts; i++) {
      const { kind, side } = pathContacts.items[i];
      path.touched = true;
      if (kind === 'table' || kind === 'tableEdge') bounces[side]++;
      if (kind === 'floor') path.grounded = true;
    }
    return true;
  }

  const { contact } = stepBallWithContacts(path.ball, model.tick, model.config, path.ball);
  if (contact) {
    path.touched = true;
    if (contact.type === 'table') bounces[contact.side]++;
    if (contact.type === 'floor') path.grounded = true;
  }
  return true;
}

/** The ball's path, one sample every `every` ticks and one at each contact. */
export function sampleTrajectory(
  ball: BallState,
  config: PhysicsConfig,
  horizon = 2.5,
  every = 1,
  profile: MeasuredProfile | null = null,
): TrajectorySample[] {
  const samples: TrajectorySample[] = [];
  const path = startPath(ball, config, horizon, profile);
  while (advance(path)) {
    if (path.n % every !== 0 && !path.touched) continue;
    samples.push({
      t: path.n * path.model.tick,
      pos: copy(path.ball.pos),
      vel: copy(path.ball.vel),
      bounces: [path.bounces[0], path.bounces[1]],
    });
  }
  return samples;
}

/** As `sampleTrajectory` for every tick, with the ball as it is now in front. */
export function sampleFromStart(
  ball: BallState,
  config: PhysicsConfig,
  horizon: number,
  profile: MeasuredProfile | null,
): TrajectorySample[] {
  const start: TrajectorySample = { t: 0, pos: copy(ball.pos), vel: copy(ball.vel), bounces: [0, 0] };
  return [start, ...sampleTrajectory(ball, config, horizon, 1, profile)];
}

/** Where a side can expect to meet the ball: after its bounce there, at this depth or where it drops too low. */
export function interceptPoint(
  ball: BallState,
  side: Side,
  config: PhysicsConfig,
  depth = derivedConstants(config).halfLength + behindEndLine,
  bounced = false,
  profile: MeasuredProfile | null = null,
): Intercept | null {
  const sign = sideSign(side);
  const lowest = config.table.height + lastReach;
  const path = startPath(ball, config, crossingHorizon, profile);
  while (advance(path)) {
    const bounces = path.bounces[side] + (bounced ? 1 : 0);
    if (bounces < 1) continue;
    if (bounces >= 2) return null;
    const { pos, vel } = path.ball;
    if (-pos.z * sign >= depth || (vel.y < 0 && pos.y <= lowest)) {
      return { t: path.n * path.model.tick, pos: copy(pos), vel: copy(vel) };
    }
  }
  return null;
}

/** The stretch of a path between the first and the second bounce on a side. `bounced`: the first one lies before it. */
export function betweenBounces(
  path: readonly TrajectorySample[],
  side: Side,
  bounced: boolean,
): { from: number; to: number } {
  const placeOf = (count: number): number => {
    const place = path.findIndex(({ bounces }) => bounces[side] >= count);
    return place < 0 ? path.length : place;
  };
  return bounced ? { from: 0, to: placeOf(1) } : { from: placeOf(1), to: placeOf(2) };
}

/** Where a stretch of a path passes nearest to a point, seen from above. */
export function nearestPass(
  path: readonly TrajectorySample[],
  from: number,
  to: number,
  x: number,
  z: number,
): Approach | null {
  let dist = Number.POSITIVE_INFINITY;
  let place = -1; // the end of the nearest piece of the path
  let along = 0; // share of that piece
  for (let i = from; i < to; i++) {
    const start = path[Math.max(from, i - 1)].pos;
    const end = path[i].pos;
    const dx = end.x - start.x;
    const dz = end.z - start.z;
    const moved = dx * dx + dz * dz;
    const share = moved < 1e-12 ? 1 : clamp(((x - start.x) * dx + (z - start.z) * dz) / moved, 0, 1);
    const away = length2(start.x + dx * share - x, start.z + dz * share - z);
    if (away >= dist) continue;
    dist = away;
    place = i;
    along = share;
  }
  if (place < 0) return null;
  const start = path[Math.max(from, place - 1)];
  const end = path[place];
  return { t: start.t + (end.t - start.t) * along, pos: lerp(start.pos, end.pos, along), dist };
}

/** Where the ball passes nearest to a point, seen from above, between its first and second bounce on a side. */
export function closestApproach(
  ball: BallState,
  x: number,
  z: number,
  side: Side,
  config: PhysicsConfig,
  bounced = false,
  horizon = 1.5,
  profile: MeasuredProfile | null = null,
): Approach | null {
  const path = sampleFromStart(ball, config, horizon, profile);
  const { from, to } = betweenBounces(path, side, bounced);
  return nearestPass(path, from, to, x, z);
}
