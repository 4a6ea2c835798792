/**
 * The blade hangs off the hand by its handle. It lags behind when the hand speeds up, catches up when it brakes, and
 * that lean shows in the picture, in the face, and as extra spin when it whips through the ball.
 *
 * Angles in radians, rates in rad/s. Roll leans sideways, pitch along the table.
 */

import { clientConfig } from '#clientConfig';
import { clamp } from '#core/maths/detMath';
import type { RacketPose, Side } from '#core/physics/physicsConfig';

const { sway } = clientConfig.controls;

interface SwaySettings {
  readonly amount: number;
  readonly maxAngle: number;
  readonly velLean: number;
  readonly satSpeed: number; // m/s
  readonly accelLean: number;
  readonly accelSat: number; // m/s²
  readonly brakeShare: number;
  readonly attackSlowMs: number;
  readonly attackFastMs: number;
  readonly returnMs: number;
  readonly rateCap: number;
}

const pitchGain = clamp(sway.pitchGain, 0, 4);
const pitchSlow = sway.pitchSlow > 0 ? sway.pitchSlow : 1;

export const rollSway: SwaySettings = sway;
export const pitchSway: SwaySettings = {
  ...sway,
  amount: sway.amount * pitchGain,
  maxAngle: sway.pitchMaxAngle,
  attackSlowMs: sway.attackSlowMs * pitchSlow,
  attackFastMs: sway.attackFastMs * pitchSlow,
  returnMs: sway.returnMs * pitchSlow,
  rateCap: sway.rateCap * pitchGain,
};

const longestStep = 0.05; // s
const speedTau = 0.025; // s
const accelTau = 0.04; // s
const maxAccel = 40; // m/s²
const slowest = 0.2; // m/s, from which the lean gets quicker
const quickest = 3; // m/s, from which it is as quick as it gets

export class SwayFilter {
  angle = 0;
  rate = 0;
  private speed = 0;
  private accel = 0;
  private lastMs: number | null = null;

  constructor(private readonly settings: SwaySettings) {}

  /** `input` is the hand's speed in m/s. */
  step(input: number, timeMs: number): void {
    const dt = this.lastMs === null ? 0 : clamp((timeMs - this.lastMs) / 1000, 0, longestStep);
    this.lastMs = timeMs;
    if (!(dt > 0)) return;

    const { settings, angle } = this;
    const before = this.speed;
    this.speed += ((Number.isFinite(input) ? input : 0) - this.speed) * follow(dt, speedTau);
    const accel = clamp((this.speed - before) / dt, -maxAccel, maxAccel);
    this.accel += (accel - this.accel) * follow(dt, accelTau);

    const target = leanTarget(this.speed, this.accel, settings);
    const tau = this.leanTau(target) / 1000;
    const cap = Math.max(0, settings.rateCap) * dt;
    const next = clamp(angle + (target - angle) * follow(dt, tau), angle - cap, angle + cap);
    this.rate = (next - angle) / dt;
    this.angle = next;
  }

  /** Leaning further is quick, falling back slow, and swinging over to the other side between the two; ms. */
  private leanTau(target: number): number {
    const { settings, angle } = this;
    const activity = Math.max(Math.abs(this.speed), 0.05 * Math.abs(this.accel));
    const leanMs = leanTime(activity, settings);
    if (Math.abs(target) > Math.abs(angle) && target * angle >= 0) return Math.max(1, leanMs);
    const half = Math.max(1e-6, 0.5 * settings.amount * settings.maxAngle);
    const reversal = target * angle < 0 ? clamp(Math.abs(target) / half, 0, 1) : 0;
    return Math.max(1, settings.returnMs + (leanMs - settings.returnMs) * reversal);
  }
}

const follow = (dt: number, tau: number): number => 1 - Math.exp(-dt / tau);

function leanTarget(speed: number, accel: number, settings: SwaySettings): number {
  const { satSpeed, accelSat, maxAngle } = settings;
  const gate = smooth(clamp((Math.abs(speed) - 0.15) / 0.45, 0, 1));
  const byVelocity = satSpeed > 0 ? settings.velLean * Math.tanh(speed / satSpeed) * gate : 0;
  const braking = accel * speed < 0 ? clamp(settings.brakeShare, 0, 1) : 1;
  const byAccel = accelSat > 0 ? settings.accelLean * Math.tanh(accel / accelSat) * braking : 0;
  const limit = Math.max(0, maxAngle);
  return settings.amount * clamp(-(byVelocity + byAccel), -limit, limit);
}

function leanTime(activity: number, { attackSlowMs, attackFastMs }: SwaySettings): number {
  const share = Math.log(Math.max(activity, slowest) / slowest) / Math.log(quickest / slowest);
  return attackSlowMs + (attackFastMs - attackSlowMs) * clamp(share, 0, 1);
}

const smooth = (share: number): number => share * share * (3 - 2 * share);

/** 0 up to the zone's size, 1 from twice that. */
function smoothDeadzone(value: number, zone: number): number {
  return zone <= 0 ? 1 : smooth(clamp((Math.abs(value) - zone) / zone, 0, 1));
}

/** The blade's own forward speed from its whip, in m/s away from the net. */
export function whipSpin(rate: number, forwardSpeed: number): number {
  return sway.whipPerRate * smoothDeadzone(forwardSpeed, sway.spinDeadzone) * rate;
}

interface Lean {
  readonly angle: number;
  readonly rate: number;
}

/** Leans the pose about the grip; `right` and `forward` are the hand's speed along x and toward the net. */
export function applySway(
  pose: RacketPose,
  roll: Lean,
  pitch: Lean,
  speedX: number,
  forward: number,
  side: Side,
): void {
  if (sway.amount <= 0 || (roll.angle === 0 && roll.rate === 0 && pitch.angle === 0 && pitch.rate === 0))
    return;
  const half = side === 0 ? 1 : -1;
  const { pos, vel, normal } = pose;
  const rollCos = Math.cos(roll.angle);
  pos.x += sway.pivot * Math.sin(roll.angle);
  pos.y -= sway.pivot * (1 - rollCos * Math.cos(pitch.angle));
  pos.z += sway.pivot * rollCos * Math.sin(pitch.angle) * half;

  vel.x += sway.brushPerRate * roll.rate;
  vel.z += whipSpin(pitch.rate, forward) * half;

  const tilt = sway.pitchFace * pitch.angle * half;
  const { y, z } = normal;
  normal.y = y * Math.cos(tilt) - z * Math.sin(tilt);
  normal.z = y * Math.sin(tilt) + z * Math.cos(tilt);

  const cork = sway.corkPerRate * smoothDeadzone(speedX, sway.spinDeadzone) * roll.rate * half;
  pose.curl = (pose.curl ?? 0) + cork || undefined;
}
