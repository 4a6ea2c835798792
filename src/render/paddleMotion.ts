/**
 * What makes a paddle look held.
 *
 * The engine knows a position, a velocity and a face. Springs add the rest: the paddle rolls into sideways moves,
 * tilts as it drives forward or pulls back, bobs as it rises, and gives way on contact.
 */
import { clientConfig } from '#clientConfig';
import type { Vec3 } from '#core/maths/vec3';

const cfg = clientConfig.visuals.paddleMotion;
const overshoot = 1.5; // how far past its limit a spring may be drawn
const maxStepS = 0.05;

interface SpringTuning {
  readonly hz: number;
  readonly damping: number;
}

interface SpringAxis {
  x: number;
  v: number;
}

function stepSpring(axis: SpringAxis, target: number, { hz, damping }: SpringTuning, dtS: number): void {
  const omega = 2 * Math.PI * hz;
  axis.v += (omega * omega * (target - axis.x) - 2 * damping * omega * axis.v) * dtS;
  axis.x += axis.v * dtS;
}

/** What the drawing adds to a paddle's pose. */
export interface PaddleSway {
  roll: number; // radians, in the picture's plane
  dy: number; // m
  dz: number; // m
  sx: number;
  sy: number;
}

export interface PaddleStep {
  toOpponent: 1 | -1; // along z
  viewSign: 1 | -1; // +1 with the camera at +z
  gain: number;
  kick: number; // 0 to 1: how hard the last stroke still pushes
  tilts: boolean; // false: the player's own control tilts the paddle
}

function limit(value: number, max: number): number {
  return Math.min(max, Math.max(-max, value));
}

function finite(value: number): number {
  return Number.isFinite(value) ? value : 0;
}

export class PaddleMotion {
  private readonly roll: SpringAxis = { x: 0, v: 0 };
  private readonly tilt: SpringAxis = { x: 0, v: 0 };
  private readonly bob: SpringAxis = { x: 0, v: 0 };
  private sideways = 0; // filtered velocities, as the viewer sees them
  private upward = 0;
  private forward = 0;

  reset(): void {
    this.sideways = 0;
    this.upward = 0;
    this.forward = 0;
    for (const axis of [this.roll, this.tilt, this.bob]) {
      axis.x = 0;
      axis.v = 0;
    }
  }

  /** A frame without time keeps the springs where they are. */
  step(velocity: Readonly<Vec3>, step: Readonly<PaddleStep>, dtS: number, out: PaddleSway): void {
    if (dtS > 0) this.advance(velocity, step, Math.min(dtS, maxStepS));
    const tilt = limit(this.tilt.x, overshoot * cfg.tilt.max);
    const cos = Math.cos(tilt);
    const squash = cfg.squash * step.gain * Math.min(1, Math.max(0, step.kick));
    out.roll = limit(this.roll.x, overshoot * cfg.roll.max);
    out.dz = step.toOpponent * cfg.tilt.pivot * Math.sin(tilt);
    out.dy = limit(this.bob.x, overshoot * cfg.bob.max) - cfg.tilt.pivot * (1 - cos);
    out.sx = 1 + squash;
    out.sy = cos * (1 - squash);
  }

  private advance(
    velocity: Readonly<Vec3>,
    { toOpponent, viewSign, gain, tilts }: Readonly<PaddleStep>,
    dtS: number,
  ): void {
    const share = 1 - Math.exp((-1000 * dtS) / cfg.velocityMs);
    this.sideways += (finite(velocity.x) * viewSign - this.sideways) * share;
    this.upward += (finite(velocity.y) - this.upward) * share;
    this.forward += (finite(velocity.z) * toOpponent - this.forward) * share;
    const { roll, tilt, bob } = cfg;
    stepSpring(this.roll, gain * limit(this.sideways * roll.perMps, roll.max), roll, dtS);
    stepSpring(this.tilt, tilts ? gain * limit(this.forward * tilt.perMps, tilt.max) : 0, tilt, dtS);
    stepSpring(this.bob, gain * limit(this.upward * bob.perMps, bob.max), bob, dtS);
  }
}
