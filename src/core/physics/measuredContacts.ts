/**
 * What a surface does to the ball, by measurement, and the extra kick that arcade spin gives a table bounce.
 *
 * How bouncy and how grippy a contact is depends on the real speeds of the ball against the surface; the answer is
 * then applied in game units, so a slowed bounce keeps its shape.
 */
import { clamp, detCos, detSin } from '#core/maths/detMath';
import type { Vec3 } from '#core/maths/vec3';
import { heavySpinFactor } from './airForces';
import type { ArcadeSpinLayer, MeasuredProfile, Range } from './measuredFlight';
import type { BallState } from './physicsConfig';

/** c0 + c1 · approach speed / 10 + c2 · slip speed / 10 */
type SpeedPolynomial = readonly [number, number, number];

interface ResponseDomain {
  readonly normalSpeed: Range; // real m/s, as slipSpeed
  readonly slipSpeed: Range;
}

/** A hard surface: it grips up to a friction limit. */
export interface CoulombResponse {
  readonly model: 'coulomb';
  readonly en: SpeedPolynomial; // normal restitution
  readonly enMax?: number;
  readonly mu: number;
  readonly domain: ResponseDomain;
  readonly source: string;
}

/** A rubber: it gives back a share of the slip. */
export interface ElasticResponse {
  readonly model: 'elastic';
  readonly en: SpeedPolynomial;
  readonly alpha: SpeedPolynomial; // share of the slip taken away; above two fifths the ball spins the other way
  readonly domain: ResponseDomain;
  readonly source: string;
}

export type ResponseModel = CoulombResponse | ElasticResponse;

export interface ContactInfo {
  normalSpeed: number; // real m/s
  slipSpeed: number; // real m/s
  restitution: number;
  tangential: number; // share of the slip taken away
  sticking: boolean;
}

/** The share of slip whose loss brings a hollow ball to rolling. */
const rollingShare = 0.4;
/** Moment of inertia of a thin hollow sphere, over mass and squared radius. */
const hollowInertia = 2 / 3;
const maxTangential = 0.8;

function polynomialAt(c: SpeedPolynomial, domain: ResponseDomain, normalSpeed: number, slip: number): number {
  const un = clamp(normalSpeed, domain.normalSpeed[0], domain.normalSpeed[1]);
  const ut = clamp(slip, domain.slipSpeed[0], domain.slipSpeed[1]);
  return c[0] + (c[1] * un) / 10 + (c[2] * ut) / 10;
}

export function restitutionAt(model: ResponseModel, normalSpeed: number, slip: number): number {
  const top = (model.model === 'coulomb' ? model.enMax : undefined) ?? 1;
  return clamp(polynomialAt(model.en, model.domain, normalSpeed, slip), 0, top);
}

export function tangentialAt(model: ElasticResponse, normalSpeed: number, slip: number): number {
  return clamp(polynomialAt(model.alpha, model.domain, normalSpeed, slip), 0, maxTangential);
}

/**
 * Bounces the ball off a surface whose unit normal points toward it. `out` may be the ball itself.
 * Returns false, and changes nothing, for a ball that isn't approaching.
 */
export function contactImpulse(
  ball: BallState,
  normal: Readonly<Vec3>,
  surfaceVel: Readonly<Vec3>,
  model: ResponseModel,
  profile: MeasuredProfile,
  out: BallState,
  info: ContactInfo | null = null,
): boolean {
  const { x: vx, y: vy, z: vz } = ball.vel;
  const { x: wx, y: wy, z: wz } = ball.spin;
  const { x: nx, y: ny, z: nz } = normal;
  const radius = profile.ball.radius;
  const s = profile.timeScale;
  if (out !== ball) {
    out.pos.x = ball.pos.x;
    out.pos.y = ball.pos.y;
    out.pos.z = ball.pos.z;
    out.vel.x = vx;
    out.vel.y = vy;
    out.vel.z = vz;
    out.spin.x = wx;
    out.spin.y = wy;
    out.spin.z = wz;
  }

  // The point of the ball that touches, against the surface.
  const rx = vx - radius * (wy * nz - wz * ny) - surfaceVel.x;
  const ry = vy - radius * (wz * nx - wx * nz) - surfaceVel.y;
  const rz = vz - radius * (wx * ny - wy * nx) - surfaceVel.z;
  const approach = rx * nx + ry * ny + rz * nz;
  if (!(approach < 0)) return false;

  const tx = rx - approach * nx;
  const ty = ry - approach * ny;
  const tz = rz - approach * nz;
  const slip = Math.sqrt(tx * tx + ty * ty + tz * tz);
  const realApproach = -approach / s;
  const realSlip = slip / s;
  const restitution = restitutionAt(model, realApproach, realSlip);
  const push = -(1 + restitution) * approach;

  let tangential = 0;
  let sticking = true;
  if (model.model === 'elastic') {
    tangential = tangentialAt(model, realApproach, realSlip);
    sticking = tangential >= rollingShare;
  } else if (slip > 1e-12) {
    const limit = Math.max(model.mu, 0) * push;
    const stick = rollingShare * slip;
    sticking = stick <= limit;
    tangential = Math.min(stick, limit) / slip;
  }

  const dx = -tangential * tx;
  const dy = -tangential * ty;
  const dz = -tangential * tz;
  out.vel.x = vx + push * nx + dx;
  out.vel.y = vy + push * ny + dy;
  out.vel.z = vz + push * nz + dz;
  const turn = 1 / (hollowInertia * radius);
  out.spin.x = wx - turn * (ny * dz - nz * dy);
  out.spin.y = wy - turn * (nz * dx - nx * dz);
  out.spin.z = wz - turn * (nx * dy - ny * dx);

  if (info) {
    info.normalSpeed = realApproach;
    info.slipSpeed = realSlip;
    info.restitution = restitution;
    info.tangential = tangential;
    info.sticking = sticking;
  }
  return true;
}

/**
 * Makes a table bounce show its spin: topspin skids on faster and lower, backspin sits up, side and corkscrew spin
 * turn the path. `before` is the ball just before the bounce, `after` the one just after it, which is changed.
 */
export function arcadeBounceKick(before: BallState, after: BallState, profile: MeasuredProfile): void {
  const layer = profile.arcade;
  if (!layer) return;
  const { vel, spin } = before;
  const pace = Math.sqrt(vel.x * vel.x + vel.z * vel.z);
  if (pace <= 1e-12) return;

  const s = profile.timeScale;
  const topspin = (spin.x * vel.z - spin.z * vel.x) / pace / s;
  const allSpin = Math.sqrt(spin.x * spin.x + spin.y * spin.y + spin.z * spin.z) / s;
  const strength = clamp(topspin / layer.bounceSpinRef, -1.5, 1.5) * bounceWeight(layer, allSpin);
  const kick = clamp(1 + layer.bounceKick * strength, 0.5, 1.8);
  after.vel.x *= kick;
  after.vel.z *= kick;
  if (after.vel.y > 0) after.vel.y *= clamp(1 - layer.bounceLift * strength, 0.5, 1.8);
  arcadeBounceTurn(before, after, layer, pace, allSpin, s);
}

function bounceWeight(layer: ArcadeSpinLayer, allSpin: number): number {
  return 1 + (heavySpinFactor(layer, allSpin) - 1) * layer.heavyBounce;
}

function arcadeBounceTurn(
  before: BallState,
  after: BallState,
  layer: ArcadeSpinLayer,
  pace: number,
  allSpin: number,
  s: number,
): void {
  if (layer.bounceCorkTurn === 0 && layer.bounceSideTurn === 0) return;
  if (!(layer.bounceSpinRef > 0)) return;
  const { vel, spin } = before;
  const corkscrew = (spin.x * vel.x + spin.z * vel.z) / pace / s;
  const sidespin = spin.y / s;
  const angle =
    (layer.bounceCorkTurn * clamp(corkscrew / layer.bounceSpinRef, -1.5, 1.5) -
      layer.bounceSideTurn * clamp(sidespin / layer.bounceSpinRef, -1.5, 1.5)) *
    bounceWeight(layer, allSpin);
  const most = Math.max(layer.bounceTurnMax, 0);
  const turn = clamp(angle, -most, most);
  if (turn === 0) return;
  const cos = detCos(turn);
  const sin = detSin(turn);
  const { x, z } = after.vel;
  after.vel.x = x * cos - z * sin;
  after.vel.z = z * cos + x * sin;
}
