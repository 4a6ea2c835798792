/**
 * Finds the launch of a serve: down on the server's half, over the net, and down again near a wanted point.
 *
 * The search goes through launch speeds and places for the first bounce. Where the ball curves, the first bounce is
 * moved aside until the second one is in line. A ghost serve is a short one with so much backspin that the ball comes
 * back toward the net after its second bounce.
 */
import { clamp, length2 } from '#core/maths/detMath';
import { copy, distance, scale, type Vec3 } from '#core/maths/vec3';
import {
  bounceTraced,
  type FlightModel,
  flightModel,
  newFlightTrace,
  traceFlight,
} from '#core/physics/flightTrace';
import { solveReturn } from '#core/physics/launchSolvers';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import {
  type BallState,
  basePhysicsConfig,
  derivedConstants,
  type PhysicsConfig,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { xOnPlane } from '#core/physics/prediction';
import type { ComesDown } from '#core/physics/trialThrows';

const ghostPaces = [1, 1.04, 1.08, 1.13, 1.2, 1.3, 1.45] as const; // times the least serve speed
const paceSteps = 7; // from the least serve speed to the greatest
const firstBounce = { near: 0.15, range: 1.1, steps: 6 }; // m along the line from the strike
const netMargin = 0.15; // m from the net to the first bounce
const corrections = 3;
const leastClearance = 0.01; // m
const freeClearance = 0.04; // m; more of it counts against the serve
const inLine = 0.05; // m
const lineMargin = 0.05; // m from the side line to the first bounce
const ghostRadius = 0.3; // m around the aim
const ghostLeastDepth = 0.22; // m
const sidespinOffsets = [0, 0.4, 0.8] as const; // m against the curve
const horizon = 2; // s

const toOwnHalf = newFlightTrace();
const toReceiver = newFlightTrace();

export function isGhostServe(spin: Vec3, target: Vec3, side: Side, config: PhysicsConfig): boolean {
  const sign = sideSign(side);
  return -spin.x * sign >= config.serve.ghostSpin && target.z * sign <= config.serve.ghostDepth;
}

/** The served ball. Where this spin can't be served, it carries less of it. */
export function solveServe(
  from: Vec3,
  spin: Vec3,
  target: Vec3,
  side: Side,
  config: PhysicsConfig = basePhysicsConfig,
  profile?: MeasuredProfile | null,
): BallState {
  const sign = sideSign(side);
  const { halfLength, halfWidth } = derivedConstants(config);
  const curve = Math.sign(spin.y * sign);
  const maxX = halfWidth - config.assist.edgeMargin;
  const ghost = isGhostServe(spin, target, side, config);
  const wished = target.z * sign;
  const safe = Math.max(wished, halfLength * 0.5);
  const at = (x: number, depth: number): Vec3 => ({ x, y: target.y, z: depth * sign });
  const serve = (vel: Vec3, served: Vec3): BallState => ({ pos: copy(from), vel, spin: copy(served) });

  const aims = [
    at(target.x, wished),
    at(target.x, safe),
    at(target.x * 0.5, safe),
    at(0, safe),
    at(0, Math.max(wished, halfLength * 0.75)),
  ];
  // Before spin is given up, a second search finds the steep serves that the first one takes for long ones.
  for (const comesDown of ['at its first contact', 'at the level of the table'] as const) {
    for (const [i, aim] of aims.entries()) {
      if (i > 0 && distance(aim, aims[i - 1]) === 0) continue;
      for (const offset of sidespinOffsets) {
        const x = offset === 0 ? aim.x : clamp(aim.x - curve * offset, -maxX, maxX);
        if (offset !== 0 && (curve === 0 || x === aim.x)) continue;
        const vel = searchServe(from, spin, { ...aim, x }, side, config, ghost, profile, comesDown);
        if (vel) return serve(vel, spin);
      }
    }
  }
  for (const share of [0.5, 0]) {
    const less = scale(spin, share);
    const vel = searchServe(from, less, at(0, safe), side, config, false, profile);
    if (vel) return serve(vel, less);
  }
  return serve({ x: 0, y: -1, z: sign * config.serve.minSpeed }, spin);
}

interface ServeSearch {
  readonly from: Vec3;
  readonly spin: Vec3;
  readonly aim: Vec3;
  readonly side: Side;
  readonly config: PhysicsConfig;
  readonly ghost: boolean;
  readonly model: FlightModel;
  readonly profile: MeasuredProfile | null | undefined;
  readonly comesDown: ComesDown;
  best: Vec3 | null; // launch velocity
  bestScore: number; // lower is better
}

/** The launch that serves this spin nearest to the aim, or null. */
function searchServe(
  from: Vec3,
  spin: Vec3,
  aim: Vec3,
  side: Side,
  config: PhysicsConfig,
  ghost = false,
  profile?: MeasuredProfile | null,
  comesDown: ComesDown = 'at its first contact',
): Vec3 | null {
  const sign = sideSign(side);
  const dx = aim.x - from.x;
  const dz = aim.z - from.z;
  const line = length2(dx, dz);
  const behindBox = -from.z * sign - (derivedConstants(config).halfLength + config.serve.behindEndLine);
  const leadIn = behindBox > 0 ? (behindBox * line) / Math.abs(dz) : 0;
  const model = flightModel(config, profile);
  const search: ServeSearch = {
    from,
    spin,
    aim,
    side,
    config,
    ghost,
    model,
    profile,
    comesDown,
    best: null,
    bestScore: Infinity,
  };

  for (const pace of servePaces(config, ghost)) {
    for (let j = 0; j <= firstBounce.steps; j++) {
      const along = leadIn + firstBounce.near + (firstBounce.range * j) / firstBounce.steps;
      const share = along / line;
      const bounce = { x: from.x + dx * share, y: 0, z: from.z + dz * share };
      if (bounce.z * sign <= -netMargin) serveOver(search, bounce, pace, share);
    }
  }
  return search.best;
}

/** Serves over a first bounce, which is moved aside until the second one is in line. */
function serveOver(search: ServeSearch, bounce: Vec3, pace: number, share: number): void {
  const { from, spin, aim, side, config, model, profile, comesDown } = search;
  const maxX = derivedConstants(config).halfWidth - lineMargin;
  for (let left = corrections; left > 0; left--) {
    const launch = solveReturn(from, spin, bounce, pace, config, false, profile, comesDown);
    if (!launch?.onTable) return;
    traceFlight(model, { pos: from, vel: launch.vel, spin }, horizon, toOwnHalf);
    if (toOwnHalf.contact !== 'table' || toOwnHalf.side !== side || toOwnHalf.edge) return;
    bounceTraced(model, toOwnHalf);
    traceFlight(model, toOwnHalf.ball, horizon, toReceiver);
    if (isLegal(search)) {
      const score = scoreServe(search);
      if (score < search.bestScore) {
        search.best = launch.vel;
        search.bestScore = score;
      }
      if (Math.abs(toReceiver.pos.x - aim.x) < inLine) return;
    }

    const x = left > 1 ? xOnPlane(model, toOwnHalf.ball, aim.z) : null;
    if (x === null) return;
    bounce.x = clamp(bounce.x + (aim.x - x) * share, -maxX, maxX);
  }
}

/** How far the ball's underside clears the net. */
function clearanceOf({ model }: ServeSearch): number {
  return (toReceiver.crossed ? toReceiver.netCrossY : 0) - model.netTop - model.radius;
}

function isLegal(search: ServeSearch): boolean {
  const { contact, side, edge } = toReceiver;
  return contact === 'table' && side !== search.side && !edge && clearanceOf(search) >= leastClearance;
}

/** The miss and the needless height; a ghost serve that works beats every other, the one that comes back most first. */
function scoreServe(search: ServeSearch): number {
  const { aim, side, ghost, model } = search;
  const sign = sideSign(side);
  const { x, z } = toReceiver.pos;
  const miss = length2(x - aim.x, z - aim.z);
  if (ghost && miss <= ghostRadius && z * sign >= ghostLeastDepth) {
    bounceTraced(model, toReceiver);
    return -10 + toReceiver.ball.vel.z * sign;
  }
  return miss + 2 * Math.max(0, clearanceOf(search) - freeClearance);
}

function servePaces({ serve }: PhysicsConfig, ghost: boolean): number[] {
  const { minSpeed, maxSpeed } = serve;
  if (ghost) return ghostPaces.map((factor) => minSpeed * factor);
  return Array.from({ length: paceSteps + 1 }, (_, k) => minSpeed + ((maxSpeed - minSpeed) * k) / paceSteps);
}
