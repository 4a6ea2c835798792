/**
 * What a racket does to the ball it hits, before any help for the player.
 *
 * The face throws the ball back and grips it. Spin comes from brushing: moving the face across the ball. Slow
 * brushing makes none, or a plain push would never be flat. The wrist's curl adds corkscrew, which turns about the
 * line of flight.
 */
import { clamp, length2 } from '#core/maths/detMath';
import {
  add,
  addScaled,
  clampLength,
  copy,
  cross,
  dot,
  length,
  normalize,
  scale,
  sub,
  type Vec3,
  vec,
} from '#core/maths/vec3';
import { frictionImpulse } from './classicBall';
import type { BallState, PhysicsConfig, RacketPose } from './physicsConfig';

const unlimited = 1e6; // friction; the face grips until the ball rolls

/** The ball as it leaves the racket. `spinKept` is the share of all its spin that a float leaves. */
export function racketImpulse(
  ball: BallState,
  pose: RacketPose,
  config: PhysicsConfig,
  spinKept = 1,
): BallState {
  const { restitution, grip, brushSpin, spinRetain, swingScale } = config.racket;
  const { radius, maxSpin } = config.ball;
  const swing = scale(pose.vel, swingScale);
  const incoming = sub(ball.vel, swing);
  // The racket hits with whichever face the ball comes to.
  const normal = dot(incoming, pose.normal) > 0 ? scale(pose.normal, -1) : pose.normal;
  const approach = dot(incoming, normal);
  const push = -approach * (1 + restitution);
  const gripped = frictionImpulse(incoming, ball.spin, normal, push, unlimited, radius, grip).vel;
  const vel = add(swing, add(addScaled(incoming, normal, push), gripped));

  const brush = brushVelocity(addScaled(swing, normal, -dot(swing, normal)), normal, config);
  const made = scale(cross(scale(normal, -1), brush), brushSpin / radius);
  let spin = add(scale(ball.spin, spinRetain), made);
  if (pose.curl) spin = add(spin, corkscrewSpin(pose.curl, vel, config));
  return { pos: copy(ball.pos), vel, spin: scale(clampLength(spin, maxSpin), spinKept) };
}

/** The part of the racket's velocity within its face that makes spin. */
function brushVelocity(vel: Vec3, normal: Vec3, { racket }: PhysicsConfig): Vec3 {
  const level = vec(normal.z, 0, -normal.x); // the face's horizontal axis
  if (length(level) < 1e-6) return vel;
  const sideways = normalize(level);
  const across = dot(vel, sideways);
  const alongVel = addScaled(vel, sideways, -across);
  const along = length(alongVel);
  const alongShare = along > 1e-9 ? softDeadzone(along, racket.brushDeadzone) / along : 0;
  const brush = addScaled(
    scale(alongVel, alongShare),
    sideways,
    softDeadzone(across, racket.sideBrushDeadzone),
  );

  const { brushKnee, brushTopGain = 0 } = racket;
  const speed = length(brush);
  if (brushKnee === undefined || speed <= brushKnee) return brush;
  const over = speed - brushKnee;
  return scale(brush, (speed + brushTopGain * over * Math.sqrt(over)) / speed);
}

/** What is left of a value past a zone around 0 that doesn't count. */
export function softDeadzone(value: number, zone: number): number {
  return Math.sign(value) * Math.max(0, Math.abs(value) - zone);
}

/** Spin about the ball's level direction of travel. */
export function corkscrewSpin(curl: number, vel: Vec3, { racket }: PhysicsConfig): Vec3 {
  const forward = length2(vel.x, vel.z);
  if (forward < 1e-6) return vec();
  const { swingScale, corkSpin, maxCorkscrew } = racket;
  const spin = clamp(curl * swingScale * corkSpin, -maxCorkscrew, maxCorkscrew);
  return vec((vel.x / forward) * spin, 0, (vel.z / forward) * spin);
}

/** How much of a spin is corkscrew; 0 for a ball that flies straight up or down. */
export function corkscrewComponent(spin: Vec3, vel: Vec3): number {
  const forward = length2(vel.x, vel.z);
  return forward < 1e-6 ? 0 : (spin.x * vel.x + spin.z * vel.z) / forward;
}

/** How far a hit was off the sweet spot: 0 within it, 1 at the reach of the racket. */
export function rimFactor(offset: Vec3, { racket }: PhysicsConfig): number {
  const width = racket.hitRadius - racket.sweetRadius;
  if (width <= 0) return 0;
  const share = clamp((length(offset) - racket.sweetRadius) / width, 0, 1);
  return share * share * (3 - 2 * share);
}

/** A pose that brushes more or less: the velocity within the face is scaled along it (up) and across it (sideways). */
export function scaleTangential(pose: RacketPose, along: number, across = along): RacketPose {
  if (along === 1 && across === 1) return pose;
  const { normal, vel } = pose;
  const size = dot(normal, normal);
  if (!(size > 1e-12)) return pose;
  const through = dot(vel, normal) / size;
  const within = addScaled(vel, normal, -through);
  const sideways = vec(normal.z, 0, -normal.x);
  const sidewaysSize = dot(sideways, sideways);
  let reshaped = scale(within, along);
  if (across !== along && sidewaysSize > 1e-12) {
    const side = dot(within, sideways) / sidewaysSize;
    reshaped = addScaled(scale(addScaled(within, sideways, -side), along), sideways, side * across);
  }
  return { ...pose, pos: copy(pose.pos), normal: copy(normal), vel: addScaled(reshaped, normal, through) };
}
