/**
 * Launch velocities that carry a ball from a contact to a target.
 *
 * There is no formula for a spinning ball in air, so a solver throws trial balls and looks where they come down. One
 * number is searched at a time: the climb (or the pace) until the ball reaches the target's depth, then the azimuth
 * until the curve of its path ends at the target. Azimuths are angles from the z axis toward +x.
 */
import { clamp, detAtan2, detCos, detSin, length2, powInt } from '#core/maths/detMath';
import { copy, type Vec3 } from '#core/maths/vec3';
import { copyBallInto, newBall } from './ballState';
import { type FlightModel, flightModel, flyFree } from './flightTrace';
import type { MeasuredProfile } from './measuredFlight';
import {
  basePhysicsConfig,
  derivedConstants,
  otherSide,
  type PhysicsConfig,
  type Side,
  sideSign,
} from './physicsConfig';
import { type ComesDown, leastThrow, reaches, searchAbove, type Throw, type Thrown } from './trialThrows';

/** A launch at a fixed horizontal speed. */
interface ReturnLaunch {
  vel: Vec3;
  landing: Vec3; // first contact
  netY: number | null; // height of the ball's centre over the net
  onTable: boolean; // the first contact is the table
}

interface LaunchSolution {
  vel: Vec3;
  landing: Vec3;
  ok: boolean; // within the solver's tolerances
  found: boolean; // usable
}

interface LandingSolution extends LaunchSolution {
  err: number; // m, horizontal, from the landing to the aim
}

const maxAzimuth = 1.2; // rad either way
const inLine = 1e-5; // m; what is still wrong with so straight a flight can't be turned away
const flatSlope = 1e-6; // a search stops where its measure hardly changes

interface Turned extends Thrown {
  azimuth: number;
}

/** Turns the launch by secants until its flight passes the aim. */
function turnToAim(
  first: Turned,
  limits: { nudge: number; maxTurn: number; tries: number },
  solve: (azimuth: number) => Turned | null,
  good: (launch: Turned) => boolean,
): Turned {
  let best = first;
  let previous = first;
  let azimuth = clamp(first.azimuth - Math.sign(first.ex) * limits.nudge, -maxAzimuth, maxAzimuth);
  for (let i = 0; i < limits.tries; i++) {
    const next = solve(azimuth);
    if (!next) break;
    if (good(next)) return next;
    if (Math.abs(next.ex) < Math.abs(best.ex)) best = next;
    if (Math.abs(next.ex) < inLine) break;
    const slope = (next.ex - previous.ex) / (next.azimuth - previous.azimuth);
    if (!Number.isFinite(slope) || Math.abs(slope) < flatSlope) break;
    const turn = clamp(-next.ex / slope, -limits.maxTurn, limits.maxTurn);
    azimuth = clamp(next.azimuth + turn, -maxAzimuth, maxAzimuth);
    previous = next;
  }
  return best;
}

const climbs = { lowest: -5, highest: 7, halvings: 14 }; // m/s
const returnTurn = { nudge: 0.08, maxTurn: 0.35, tries: 8 };
const returnHorizon = 2.5; // s
const acceptedMiss = 0.01; // m
const usableMiss = 0.03; // m
const scanStep = 0.15; // rad
const scanSteps = 16;
const scanHalvings = 12;

/**
 * The launch at this horizontal speed that comes down at the aim. The quick search follows the curve from the
 * straight line; `scan` goes on through all azimuths when that finds nothing.
 */
export function solveReturn(
  from: Vec3,
  spin: Vec3,
  aim: Vec3,
  speed: number,
  config: PhysicsConfig,
  scan: boolean,
  profile?: MeasuredProfile | null,
  comesDown: ComesDown = 'at its first contact',
): ReturnLaunch | null {
  const forward = aim.z < from.z ? -1 : 1;
  const reach = Math.abs(aim.z - from.z);
  if (reach === 0) return null;
  const model = flightModel(config, profile);

  /** Finds the least climb at which the ball reaches the aim's depth. */
  const solve = (azimuth: number): Turned | null => {
    const search: Throw = {
      model,
      from,
      spin,
      aim,
      forward,
      reach,
      horizon: returnHorizon,
      comesDown,
      base: { x: detSin(azimuth) * speed, y: 0, z: forward * detCos(azimuth) * speed },
      perUnit: { x: 0, y: 1, z: 0 },
    };
    searchAbove(climbs.lowest - 1);
    for (let climb = climbs.lowest; !reaches(search, climb); climb++) {
      if (climb === climbs.highest) return null;
    }
    return { ...leastThrow(search, climbs.halvings), azimuth };
  };
  const accepted = ({ landsOn, landing, ex }: Turned) =>
    landsOn !== null && length2(ex, landing.z - aim.z) < acceptedMiss;

  let best = solve(detAtan2(aim.x - from.x, reach));
  if (best && !accepted(best)) {
    best = turnToAim(best, returnTurn, solve, accepted);
    const usable = best.landsOn !== null && Math.abs(best.ex) < usableMiss;
    if (scan && !usable) best = scanAzimuths(solve) ?? best;
  } else if (scan && !best) {
    best = scanAzimuths(solve);
  }
  return best && { vel: best.vel, landing: best.landing, netY: best.netY, onTable: best.landsOn !== null };
}

/** Looks through all azimuths for one at which the path changes from one side of the aim to the other. */
function scanAzimuths(solve: (azimuth: number) => Turned | null): Turned | null {
  let previous: Turned | null = null;
  for (let i = 0; i <= scanSteps; i++) {
    const next = solve(-maxAzimuth + i * scanStep);
    if (previous && next && Math.sign(previous.ex) !== Math.sign(next.ex)) {
      const nearest = halveAzimuths(previous, next, solve);
      if (nearest.landsOn !== null) return nearest;
    }
    previous = next;
  }
  return null;
}

function halveAzimuths(start: Turned, end: Turned, solve: (azimuth: number) => Turned | null): Turned {
  let low = start;
  let high = end;
  for (let i = 0; i < scanHalvings; i++) {
    const middle = solve((low.azimuth + high.azimuth) / 2);
    if (!middle) break;
    if (Math.sign(middle.ex) === Math.sign(low.ex)) low = middle;
    else high = middle;
  }
  return Math.abs(low.ex) <= Math.abs(high.ex) ? low : high;
}

const slowerBy = 0.87;
const slowerSteps = 6;
const fasterBy = [1.2, 1.45] as const;
const deeperBy = [0.3, 0.6] as const; // m
const scannedSpeeds = [1, 1.25] as const;
const landingTolerance = 0.12; // m

/**
 * The launch of computer shots, assisted returns and the power shot: near the wished speed, over the net with room to
 * spare, down at the target or a little deeper.
 */
export function solveLanding(
  from: Vec3,
  spin: Vec3,
  target: Vec3,
  speed: number,
  side: Side,
  config: PhysicsConfig,
  clearance = config.assist.netClearance,
): LandingSolution {
  const sign = sideSign(side);
  const { halfLength, netTop } = derivedConstants(config);
  const wished = target.z * sign;
  const clearHeight = netTop + config.ball.radius + clearance;
  const land = (depth: number, pace: number, scan: boolean): LandingSolution | null => {
    const aim = { x: target.x, y: target.y, z: sign * depth };
    const launch = solveReturn(from, spin, aim, pace, config, scan);
    if (!launch?.onTable) return null;
    const { vel, landing, netY } = launch;
    const err = horizontalDistance(landing, aim);
    return {
      vel,
      landing,
      ok: err < landingTolerance && (netY ?? Infinity) >= clearHeight,
      found: true,
      err,
    };
  };

  let best: LandingSolution | null = null;
  const depths = landingDepths(wished, halfLength - config.assist.edgeMargin);
  for (const pace of landingSpeeds(speed)) {
    for (const depth of depths) {
      const solution = land(depth, pace, false);
      if (solution?.ok) return solution;
      best = nearer(best, solution);
    }
  }
  if (best) return best;

  for (const factor of scannedSpeeds) {
    const solution = land(wished, speed * factor, true);
    if (solution?.ok) return solution;
    best = nearer(best, solution);
  }
  return (
    best ?? {
      vel: { x: 0, y: 2, z: sign * speed },
      landing: copy(target),
      ok: false,
      found: false,
      err: Infinity,
    }
  );
}

function landingSpeeds(speed: number): number[] {
  const speeds: number[] = [];
  for (let k = 0; k <= slowerSteps; k++) speeds.push(speed * powInt(slowerBy, k));
  for (const factor of fasterBy) speeds.push(speed * factor);
  return speeds;
}

/** The wished depth whatever it is, then deeper ones as far as the table allows. */
function landingDepths(wished: number, deepest: number): number[] {
  const depths = [wished];
  for (const depth of [...deeperBy.map((more) => wished + more), deepest]) {
    if (depth <= deepest + 1e-6 && !depths.includes(depth)) depths.push(depth);
  }
  return depths;
}

function nearer(best: LandingSolution | null, next: LandingSolution | null): LandingSolution | null {
  return !best || (next && next.err < best.err) ? next : best;
}

function horizontalDistance(a: Vec3, b: Vec3): number {
  return length2(a.x - b.x, a.z - b.z);
}

const slowestLob = 0.2; // m/s, horizontal
const lobHalvings = 16;
const lobHorizon = 4; // s
const riseHorizon = 3; // s
const lobTurn = { nudge: 0.05, maxTurn: 0.3, tries: 4 };
const lobMiss = 0.01; // m
const apexTolerance = 0.02; // m
const apexTries = 5;

/** The launch that rises to `apex` above the table and comes down at the target. */
export function solveApexShot(
  from: Vec3,
  spin: Vec3,
  target: Vec3,
  apex: number,
  side: Side,
  config: PhysicsConfig,
): LaunchSolution {
  const forward = sideSign(side);
  const reach = (target.z - from.z) * forward;
  const nothing = { vel: { x: 0, y: 2, z: forward }, landing: copy(target), ok: false, found: false };
  if (reach <= 0) return nothing;

  const model = flightModel(config);
  const fastest = 1.5 * config.assist.maxShotSpeed;
  const rise = config.table.height + apex - from.y;

  /** Finds the least pace at which a ball with this climb reaches the aim's depth. */
  const solve = (azimuth: number, climb: number): Turned | null => {
    const search: Throw = {
      model,
      from,
      spin,
      aim: target,
      forward,
      reach,
      horizon: lobHorizon,
      comesDown: 'at its first contact',
      base: { x: 0, y: climb, z: 0 },
      perUnit: { x: detSin(azimuth), y: 0, z: forward * detCos(azimuth) },
    };
    searchAbove(slowestLob);
    return reaches(search, fastest) ? { ...leastThrow(search, lobHalvings), azimuth } : null;
  };

  let climb = Math.sqrt(2 * config.gravity * Math.max(0.15, rise));
  const azimuth = detAtan2(target.x - from.x, reach);
  let lob = solve(azimuth, climb);
  if (!lob) return nothing;

  let error = riseOf(model, from, lob.vel, spin) - rise;
  let nextClimb = climb * Math.sqrt(Math.max(0.05, rise) / Math.max(0.05, rise + error));
  for (let i = 0; i < apexTries && Math.abs(error) > apexTolerance; i++) {
    const next = solve(azimuth, nextClimb);
    if (!next) break;
    const nextError = riseOf(model, from, next.vel, spin) - rise;
    const slope = (nextError - error) / (nextClimb - climb);
    lob = next;
    climb = nextClimb;
    error = nextError;
    if (!Number.isFinite(slope) || Math.abs(slope) < flatSlope) break;
    nextClimb = clamp(climb - error / slope, 0.5, 15 * Math.sqrt(config.gravity / basePhysicsConfig.gravity));
  }

  const onAim = (launch: Turned) => Math.abs(launch.ex) <= lobMiss;
  if (!onAim(lob)) lob = turnToAim(lob, lobTurn, (turned) => solve(turned, climb), onAim);

  const found = lob.landsOn === otherSide(side);
  const clearHeight = model.netTop + model.radius + config.assist.netClearance;
  const ok =
    found &&
    (lob.netY ?? Infinity) >= clearHeight &&
    horizontalDistance(lob.landing, target) < landingTolerance;
  return { vel: lob.vel, landing: lob.landing, ok, found };
}

const rising = newBall();

/** How far above its start a launch carries the ball. */
function riseOf(model: FlightModel, from: Vec3, vel: Vec3, spin: Vec3): number {
  copyBallInto(rising, { pos: from, vel, spin });
  for (let n = 0; n * model.tick < riseHorizon && rising.vel.y > 0; n++) flyFree(model, rising, rising);
  return rising.pos.y - from.y;
}
