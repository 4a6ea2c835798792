/**
 * How a ball flies, by measurement: gravity, drag and lift from fitted coefficients, and fading spin.
 *
 * The coefficients were fitted in real units, but the game runs slower than life: a profile's time scale s
 * says how much. Speeds and spins of the match are divided by s on the way in, the acceleration is
 * multiplied by s² on the way out, so a slowed ball draws the same path.
 */
import type { Vec3 } from '#core/maths/vec3';
import { aeroAcceleration, moment, useProfile } from './airForces';
import { withBall, withTimeScale } from './artifact';
import { copyBallInto } from './ballState';
import type { CoulombResponse, ElasticResponse } from './measuredContacts';
import type { BallState, PhysicsConfig } from './physicsConfig';

/** The drag coefficient as a function of the Reynolds number (re) and the spin ratio (s). */
export type DragForm =
  | { readonly kind: 'const'; readonly value: number }
  | {
      readonly kind: 'linearReS';
      readonly c: readonly [number, number, number];
      readonly reRef: number;
      readonly reScale: number;
      readonly sRef: number;
    };

/** The lift coefficient: grows with the spin ratio up to the cap, with a sharp or a soft bend. */
export interface LiftForm {
  readonly kind: 'slopeCap' | 'tanhCap';
  readonly slope: number;
  readonly cap: number;
}

export type Range = readonly [min: number, max: number];

export interface FlightCoefficients {
  readonly convention: 'CL'; // lift as a coefficient on the dynamic pressure
  readonly spinRatio: 'perpendicular'; // R·|ω × u| / |u|²
  readonly cd: DragForm;
  readonly cl: LiftForm;
  readonly cdMax: number;
  readonly clMax: number;
  readonly spinDecay: number; // per real second
  readonly domain: { readonly reynolds: Range; readonly spinRatio: Range }; // where the fit holds
}

/** The arcade spin layer: what makes heavy spin bite harder than it does in life. Spins in real rad/s. */
export interface ArcadeSpinLayer {
  readonly liftGain: number;
  readonly sideLiftGain: number; // on top, for the lift of sidespin
  readonly heavyKnee: number; // spin above which the heavy factor grows
  readonly heavySpan: number;
  readonly heavyGain: number;
  readonly heavyMax: number;
  readonly sideHeavy: number; // share of the heavy factor that sidespin gets
  readonly sideCapG: number; // most sidespin lift, in g
  readonly liftCapG: number; // most lift in all, in g
  readonly liftMaxG: number; // most upward lift, in g
  readonly bounceKick: number;
  readonly bounceLift: number;
  readonly bounceSpinRef: number; // spin that counts as one unit at a bounce
  readonly heavyBounce: number; // share of the heavy factor that a bounce gets
  readonly bounceCorkTurn: number; // rad per unit of corkscrew spin
  readonly bounceSideTurn: number; // rad per unit of sidespin
  readonly bounceTurnMax: number; // rad
}

interface IntegratorChoice {
  readonly kind: 'rk2' | 'rk4';
  readonly substeps: number; // per call, however short its time
}

export interface TimelineLimits {
  readonly contactBudget: number; // contacts resolved in one tick
  readonly separation: number; // m of travel below which a repeated touch is the same touch
  readonly refineIters: number; // bisections of a crossing search
  readonly paddleSamples: number; // samples before them
  readonly restSpeed: number; // real m/s; a slower bounce ends the bouncing
}

/** Everything the measured engines know about ball, air and surfaces. Never changed: variants are copies. */
export interface MeasuredProfile {
  readonly id: string;
  readonly hash: string; // SHA-256 of the physics content
  readonly checksum: string; // of the calibration's output
  readonly status: string;
  readonly provenance: string;
  readonly calibrated: boolean; // flight, table and rubbers all are
  readonly calibration: {
    readonly flight: boolean;
    readonly table: boolean;
    readonly rubbers: boolean;
    readonly spinDecay: boolean;
  };
  readonly ball: { readonly radius: number; readonly mass: number };
  readonly air: {
    readonly density: number; // kg/m³
    readonly kinematicViscosity: number; // m²/s
    readonly gravity: number; // real m/s²
  };
  readonly integrator: IntegratorChoice;
  readonly flight: FlightCoefficients;
  readonly table: CoulombResponse;
  readonly rubbers: {
    readonly inverted: ElasticResponse;
    readonly shortPips: ElasticResponse;
    readonly longPips: ElasticResponse;
    readonly anti: ElasticResponse;
  };
  readonly approximations: {
    readonly tableSide: CoulombResponse;
    readonly post: CoulombResponse;
    readonly floor: CoulombResponse;
  };
  readonly timeline: TimelineLimits;
  readonly timeScale: number; // game speed over real speed
  readonly math: number; // version of the deterministic maths
  readonly arcade: ArcadeSpinLayer | null;
}

/** A physics configuration joined to the profile that flies its ball at its speed. */
export interface MeasuredSetup {
  readonly cfg: PhysicsConfig;
  readonly profile: MeasuredProfile;
  readonly wind: Readonly<Vec3> | null; // game m/s
}

/** Share of its spin that a ball loses per game second. */
function spinDecayRate(profile: MeasuredProfile): number {
  return profile.flight.spinDecay * profile.timeScale;
}

const stillAir: Readonly<Vec3> = { x: 0, y: 0, z: 0 };

/** Flies a ball for `dt` game seconds, meeting nothing. `out` may be the ball itself. */
export function integrateMeasured(
  ball: BallState,
  dt: number,
  wind: Readonly<Vec3> | null,
  profile: MeasuredProfile,
  out: BallState,
): BallState {
  copyBallInto(out, ball);
  if (!(dt > 0)) return out;

  const { kind, substeps } = profile.integrator;
  const h = dt / substeps;
  const air = wind ?? stillAir;
  useProfile(profile);
  for (let i = 0; i < substeps; i++) {
    if (kind === 'rk2') stepMidpoint(out, h, air, profile);
    else stepFourStages(out, h, air, profile);
  }
  return out;
}

function stepMidpoint(ball: BallState, h: number, air: Readonly<Vec3>, profile: MeasuredProfile): void {
  const { pos, vel, spin } = ball;
  const { x: vx, y: vy, z: vz } = vel;
  const { x: wx, y: wy, z: wz } = spin;
  const decay = -spinDecayRate(profile);
  aeroAcceleration(profile, vx - air.x, vy - air.y, vz - air.z, wx, wy, wz);
  const midVx = vx + (moment.ax * h) / 2;
  const midVy = vy + (moment.ay * h) / 2;
  const midVz = vz + (moment.az * h) / 2;
  const half = 1 + (decay * h) / 2;
  const midWx = wx * half;
  const midWy = wy * half;
  const midWz = wz * half;
  aeroAcceleration(profile, midVx - air.x, midVy - air.y, midVz - air.z, midWx, midWy, midWz);
  pos.x += midVx * h;
  pos.y += midVy * h;
  pos.z += midVz * h;
  vel.x = vx + moment.ax * h;
  vel.y = vy + moment.ay * h;
  vel.z = vz + moment.az * h;
  spin.x = wx + midWx * decay * h;
  spin.y = wy + midWy * decay * h;
  spin.z = wz + midWz * decay * h;
}

/** The classic four stages. The spin only fades, so its stages are plain factors. */
function stepFourStages(ball: BallState, h: number, air: Readonly<Vec3>, profile: MeasuredProfile): void {
  const { pos, vel, spin } = ball;
  const { x: vx, y: vy, z: vz } = vel;
  const { x: wx, y: wy, z: wz } = spin;
  const decay = -spinDecayRate(profile);
  const half = h / 2;
  const f2 = 1 + decay * half;
  const f3 = 1 + decay * half * f2;
  const f4 = 1 + decay * h * f3;

  aeroAcceleration(profile, vx - air.x, vy - air.y, vz - air.z, wx, wy, wz);
  const { ax: a1x, ay: a1y, az: a1z } = moment;
  const v2x = vx + a1x * half;
  const v2y = vy + a1y * half;
  const v2z = vz + a1z * half;
  aeroAcceleration(profile, v2x - air.x, v2y - air.y, v2z - air.z, wx * f2, wy * f2, wz * f2);
  const { ax: a2x, ay: a2y, az: a2z } = moment;
  const v3x = vx + a2x * half;
  const v3y = vy + a2y * half;
  const v3z = vz + a2z * half;
  aeroAcceleration(profile, v3x - air.x, v3y - air.y, v3z - air.z, wx * f3, wy * f3, wz * f3);
  const { ax: a3x, ay: a3y, az: a3z } = moment;
  const v4x = vx + a3x * h;
  const v4y = vy + a3y * h;
  const v4z = vz + a3z * h;
  aeroAcceleration(profile, v4x - air.x, v4y - air.y, v4z - air.z, wx * f4, wy * f4, wz * f4);
  const { ax: a4x, ay: a4y, az: a4z } = moment;

  const sixth = h / 6;
  pos.x += (vx + 2 * v2x + 2 * v3x + v4x) * sixth;
  pos.y += (vy + 2 * v2y + 2 * v3y + v4y) * sixth;
  pos.z += (vz + 2 * v2z + 2 * v3z + v4z) * sixth;
  vel.x = vx + (a1x + 2 * a2x + 2 * a3x + a4x) * sixth;
  vel.y = vy + (a1y + 2 * a2y + 2 * a3y + a4y) * sixth;
  vel.z = vz + (a1z + 2 * a2z + 2 * a3z + a4z) * sixth;
  const fade = 1 + decay * sixth * (1 + 2 * f2 + 2 * f3 + f4);
  spin.x = wx * fade;
  spin.y = wy * fade;
  spin.z = wz * fade;
}

const setups = new WeakMap<PhysicsConfig, WeakMap<MeasuredProfile, MeasuredSetup>>();

/** The setup of a configuration and a profile, made once for each pair. */
export function measuredSetup(cfg: PhysicsConfig, profile: MeasuredProfile): MeasuredSetup {
  let ofConfig = setups.get(cfg);
  if (!ofConfig) {
    ofConfig = new WeakMap();
    setups.set(cfg, ofConfig);
  }
  let setup = ofConfig.get(profile);
  if (!setup) {
    const scaled = withTimeScale(profile, cfg.racket.swingScale);
    setup = {
      cfg,
      profile: withBall(scaled, cfg.ball.radius, cfg.ball.mass),
      wind: cfg.ball.wind ?? null,
    };
    ofConfig.set(profile, setup);
  }
  return setup;
}
