/**
 * Turns what the racket sends into a return that the player meant.
 *
 * It reads where the raw ball would come down, pulls that point toward the table by as much as is forgiven, lets a
 * named shape set its own depth, pace and spin, and solves the launch to the point. What isn't forgiven stays a miss:
 * the launch is bent back toward where the raw ball was going.
 *
 * Depths are measured from the net into the opponent's half.
 */
import { clamp, length2 } from '#core/maths/detMath';
import { copy, length, scale, type Vec3 } from '#core/maths/vec3';
import { solveApexShot, solveLanding } from '#core/physics/launchSolvers';
import {
  type BallState,
  derivedConstants,
  type PhysicsConfig,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { landingPoint, xAtDepth } from '#core/physics/prediction';
import { bendToMiss, type HonestMiss } from './honestMiss';
import { liftAndTurn, type RimEffect, type ShotShape } from './shotShapes';
import type { SpinResponse } from './spinResponse';

/** What the assist knows of a player's stroke. */
export interface Stroke {
  shape: ShotShape | null;
  touch: number; // m/s; how a drop or a push was played
  effect: RimEffect;
  swing: number; // m/s, forward
  chop: number; // m/s, downward
  steeredX: number | null; // m/s; null: the player doesn't steer
  help: number; // 0 to 1, earned by a clean and timely hit
  easyRead: (() => BallState) | null; // the raw ball against an easier one
}

interface AssistedHit {
  ball: BallState;
  untouched: BallState | null; // before the push of the incoming spin; null: no assist
  shape: ShotShape | null;
}

/** One stroke on its way through the assist. */
interface Hit {
  raw: BallState;
  read: BallState; // the ball the player could expect, without sidespin
  landing: Vec3 | null; // where it would come down
  side: Side;
  sign: -1 | 1;
  config: PhysicsConfig;
  stroke: Stroke;
  response: SpinResponse | null;
  weak: boolean; // a chop with hardly any forward speed
  forgiven: Forgiveness;
  // The target box on the opponent's half.
  maxX: number;
  near: number; // depth
  far: number; // depth
}

/** How much of a miss is forgiven. Beyond the bands only the share `strength` is. */
interface Forgiveness {
  strength: number;
  short: number; // m
  long: number; // m
  wide: number; // m
}

/** The shot as planned so far. */
interface Plan {
  shape: ShotShape | null;
  depth: number;
  x: number;
  speed: number; // m/s, horizontal
  spin: Vec3;
}

const nearest = 0.25; // m beyond the net
const meanPace = 0.8; // share of its launch speed that a ball keeps on average
const sidespinAside = 0.6; // m

export function assistClassicHit(
  raw: BallState,
  side: Side,
  config: PhysicsConfig,
  response: SpinResponse | null,
  stroke: Stroke,
): AssistedHit {
  const { assist } = config;
  const sign = sideSign(side);
  const unassisted: AssistedHit = { ball: raw, untouched: null, shape: null };
  if (assist.strength <= 0) return unassisted;
  const weak = raw.vel.z * sign < assist.minForwardSpeed;
  if (weak && (assist.chop === undefined || stroke.chop < assist.chop)) return unassisted;

  const { halfWidth, halfLength } = derivedConstants(config);
  const read = withoutSidespin(response?.read ?? raw);
  const hit: Hit = {
    raw,
    read,
    landing: landingPoint(read, config),
    side,
    sign,
    config,
    stroke,
    response,
    weak,
    forgiven: {
      strength: assist.strength * stroke.help,
      short: assist.forgiveShort * stroke.help,
      long: assist.forgiveLong * stroke.help,
      wide: assist.forgiveWide * stroke.help,
    },
    maxX: halfWidth - assist.edgeMargin,
    near: nearest,
    far: halfLength - assist.edgeMargin,
  };
  if (isWild(hit)) return unassisted;

  const plan = planShot(hit);
  const { speed } = plan;
  applyShape(hit, plan);
  if (stroke.effect.rim > 0) {
    plan.speed *= stroke.effect.pace;
    plan.spin = scale(plan.spin, stroke.effect.spinKeep);
  }
  const miss = assist.honest ? takeHonestMiss(hit, plan) : { depth: null, aside: 0 };
  if (stroke.steeredX !== null && miss.aside === 0) steer(hit, plan, stroke.steeredX);
  const launch = solveLaunch(hit, plan);
  if (!launch) return unassisted;

  let vel = bend(launch, stroke.effect.up, stroke.effect.across);
  if (miss.depth !== null || miss.aside !== 0) {
    vel = bendToMiss({ pos: raw.pos, vel, spin: plan.spin }, raw.vel, miss, sign, config);
  }
  const untouched = { pos: copy(raw.pos), vel, spin: plan.spin };
  const push = plan.shape ? speed / length2(vel.x, vel.z) : 1;
  const pushed = bend(vel, (response?.up ?? 0) * push, (response?.across ?? 0) * push);
  return { ball: { ...untouched, vel: pushed }, untouched, shape: plan.shape };
}

function bend(vel: Vec3, up: number, across: number): Vec3 {
  return up === 0 && across === 0 ? vel : liftAndTurn(vel, up, across);
}

function withoutSidespin(ball: BallState): BallState {
  return { ...ball, spin: { x: ball.spin.x, y: 0, z: ball.spin.z } };
}

/** Where the read ball leaves the table's length, and how wide that may be for a contact so far out. */
function laneOf({ read, sign, config }: Hit, landing: Vec3, share: number): { x: number; edge: number } {
  const { halfWidth, halfLength } = derivedConstants(config);
  const from = read.pos;
  const start = from.z * sign;
  const depth = landing.z * sign;
  const x =
    depth > halfLength ? from.x + ((landing.x - from.x) * (halfLength - start)) / (depth - start) : landing.x;
  const out = Math.abs(from.x);
  const edge =
    x * from.x > 0 ? Math.max(halfWidth, out, halfWidth + share * Math.min(halfWidth, out)) : halfWidth;
  return { x, edge };
}

/** A swing too hard or too wide to be helped. */
function isWild(hit: Hit): boolean {
  const { wild } = hit.config.assist;
  const { swing, shape } = hit.stroke;
  if (!wild || swing <= 0) return false;
  if (swing > wild.swing && shape !== 'smash') return true;
  if (!hit.landing) return false;
  const lane = laneOf(hit, hit.landing, wild.lane);
  return Math.abs(lane.x) > lane.edge + wild.wide;
}

/** The shot as the raw ball asks for it, with what is forgiven taken out. */
function planShot(hit: Hit): Plan {
  const { raw, read, landing, stroke, response, forgiven, maxX } = hit;
  const { assist } = hit.config;
  const speed = length2(read.vel.x, read.vel.z);
  const x = landing ? landing.x : read.pos.x;
  return {
    shape: stroke.shape,
    depth: forgivenDepth(hit, speed),
    x: softClamp(x, -maxX, maxX, forgiven.wide, forgiven.wide, forgiven.strength),
    speed: clamp(
      Math.max(speed, response?.minSpeed ?? 0),
      assist.minShotSpeed,
      assist.maxShotSpeed * (response?.pace ?? 1),
    ),
    spin: copy(raw.spin),
  };
}

function forgivenDepth(hit: Hit, speed: number): number {
  const { read, landing, sign, config, stroke, forgiven, near, far } = hit;
  const { assist } = config;
  const { short, long, strength } = forgiven;
  const unknown = assist.honest ? read.pos.z * sign : 2 * derivedConstants(config).halfLength;
  let depth = landing ? landing.z * sign : unknown;
  if (stroke.easyRead && depth > far + long) {
    const easy = landingPoint(withoutSidespin(stroke.easyRead()), config);
    if (easy) depth = Math.max(near, Math.min(depth, easy.z * sign));
  }

  const forgivenAt = softClamp(depth, near, far, short, long, strength);
  if (depth >= near) return Math.max(0.05, forgivenAt);
  // A ball that would not cross the net is played over it, the faster the deeper.
  const pace = clamp((speed - assist.minShotSpeed) / (assist.maxShotSpeed - assist.minShotSpeed), 0, 1);
  const over = near + (far - near) * (0.45 + 0.55 * pace);
  return assist.honest ? over + (forgivenAt - over) * (1 - stroke.help) : over;
}

/** Pulls a value into a range; past a band around it, only the share `strength` of the way. */
function softClamp(
  value: number,
  low: number,
  high: number,
  bandLow: number,
  bandHigh: number,
  strength: number,
): number {
  if (value > high) return high + Math.max(0, value - high - bandHigh) * (1 - strength);
  if (value < low) return low - Math.max(0, low - value - bandLow) * (1 - strength);
  return value;
}

/** A named shape brings its own depth, pace and spin; a drive its topspin, a chop its backspin. */
function applyShape({ read, sign, config, stroke, response, weak, near, far }: Hit, plan: Plan): void {
  const { assist, shapes } = config;
  const { spin } = plan;
  const speed = length2(read.vel.x, read.vel.z);
  const topspin = spin.x * sign;
  const touchDepth = (gentlest: number, firmest: number) =>
    shapes.dropNear +
    (shapes.dropFar - shapes.dropNear) * clamp((stroke.touch - gentlest) / (firmest - gentlest), 0, 1);

  switch (plan.shape) {
    case 'smash':
      plan.speed = clamp(
        Math.max(speed, response?.minSpeed ?? 0),
        assist.minShotSpeed,
        Math.max(assist.maxShotSpeed * (response?.pace ?? 1), assist.smashSpeed),
      );
      plan.spin = scale(spin, shapes.smashSpin);
      return;
    case 'lob':
      plan.depth = far - shapes.lobLong;
      spin.x = sign * Math.max(topspin, shapes.lobTopspin);
      return;
    case 'drop':
      plan.depth = touchDepth(shapes.dropMinSwing, shapes.dropSwing);
      plan.speed = shapes.dropSpeed;
      return;
    case 'push':
      plan.depth = touchDepth(shapes.dropMinSwing, shapes.pushChop);
      plan.speed = shapes.dropSpeed;
      spin.x = sign * Math.min(topspin, -shapes.pushSpin);
      return;
    case 'flick':
      plan.depth = Math.max(plan.depth, near + (far - near) * shapes.flickDepth);
      plan.speed = clamp(speed, assist.minShotSpeed, shapes.flickSpeed);
      spin.x = sign * shapes.flickTopspin;
      return;
  }
  if (weak) spin.x = sign * Math.min(topspin, -shapes.pushSpin);
  else if (assist.drive && stroke.swing >= assist.drive.swing && topspin >= 0) {
    spin.x = sign * Math.max(topspin, assist.drive.topspin);
  }
}

/** Brings the plan onto the table and remembers what was not forgiven. */
function takeHonestMiss(hit: Hit, plan: Plan): HonestMiss {
  const { landing, config, stroke, forgiven, maxX, near, far } = hit;
  const { assist } = config;
  const miss: HonestMiss = { depth: null, aside: 0 };
  if (plan.depth < near || plan.depth > far) {
    miss.depth = plan.depth;
    plan.depth = clamp(plan.depth, near, far);
  }
  if (!landing) return miss;
  const lane = laneOf(hit, landing, (assist.wild?.lane ?? 0) * stroke.help);
  const over = Math.abs(lane.x) - lane.edge + assist.edgeMargin;
  if (over > forgiven.wide) {
    const direction = Math.sign(lane.x);
    miss.aside = direction * (over - forgiven.wide) * (1 - forgiven.strength);
    plan.x = direction * maxX;
  }
  return miss;
}

/** Aims where the racket steers. A target beside the table is brought nearer along its line, at a gentler pace. */
function steer({ raw, sign, config, maxX, near }: Hit, plan: Plan, steeredX: number): void {
  const { x, z } = raw.pos;
  const targetZ = plan.depth * sign;
  const flight = Math.abs(targetZ - z) / Math.max(1, plan.speed * meanPace);
  const aim = x + steeredX * flight;
  plan.x = clamp(aim, -maxX, maxX);
  if (plan.x === aim) return;
  const share = (plan.x - x) / (aim - x);
  const depth = (z + (targetZ - z) * share) * sign;
  if (share > 0 && share < 1 && depth >= near) {
    plan.depth = depth;
    plan.speed = Math.max(config.assist.minShotSpeed, plan.speed * Math.max(0.6, share));
  }
}

/** The launch of the plan, or of the nearest one that can be played: with less spin, or as a lob from below the table. */
function solveLaunch({ raw, side, sign, config, stroke, maxX, far }: Hit, plan: Plan): Vec3 | null {
  const { assist, shapes, table } = config;
  const from = raw.pos;
  const z = plan.depth * sign;
  if (plan.shape === 'lob') {
    const lob = solveApexShot(from, plan.spin, { x: plan.x, y: 0, z }, shapes.lobApex, side, config);
    if (lob.found) return lob.vel;
  }

  const clearance = assist.drive && !stroke.shape ? assist.drive.clearance : assist.netClearance;
  const land = (x: number, spin = plan.spin): Vec3 | null => {
    const launch = solveLanding(from, spin, { x, y: 0, z }, plan.speed, side, config, clearance);
    return launch.found ? launch.vel : null;
  };
  const curve = Math.sign(plan.spin.y * sign);

  // Sidespin may carry the ball aside of the aim: that is what the player brushed it for.
  let x = plan.x;
  if (curve !== 0) {
    const straight = land(plan.x, { ...plan.spin, y: 0 });
    if (straight) {
      const curved = xAtDepth({ pos: from, vel: straight, spin: plan.spin }, z, config) ?? curve * maxX;
      x = clamp(curved, Math.min(-maxX, plan.x), Math.max(maxX, plan.x));
    }
  }
  let vel = land(x);
  if (!vel && x !== plan.x) vel = land(plan.x);
  if (!vel && curve !== 0) {
    const aside = clamp(x + sidespinAside * curve, -maxX, maxX);
    if (aside !== x) vel = land(aside);
  }
  if (vel) return vel;

  if (assist.drive && plan.spin.x * sign > assist.drive.topspin) {
    plan.spin = scale(plan.spin, assist.drive.topspin / length(plan.spin));
    vel = land(x) ?? (x === plan.x ? null : land(plan.x));
    if (vel) return vel;
  }
  if (from.y >= table.height) return null;
  const target = { x: plan.x, y: 0, z: (far - shapes.lobLong) * sign };
  const lob = solveApexShot(from, plan.spin, target, shapes.lobApex, side, config);
  if (!lob.found) return null;
  plan.shape = 'lob';
  return lob.vel;
}
