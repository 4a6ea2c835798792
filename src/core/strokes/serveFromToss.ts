/**
 * A player's serve. The swing decides spin, aim and length; the launch itself is solved, so that the ball bounces on
 * both halves whenever that can be done.
 */
import { clamp } from '#core/maths/detMath';
import { addScaled, dot, normalize, scale, sub, type Vec3 } from '#core/maths/vec3';
import type { MeasuredProfile } from '#core/physics/measuredFlight';
import {
  type BallState,
  derivedConstants,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { corkscrewComponent, corkscrewSpin, racketImpulse } from '#core/physics/racketContact';
import { solveServe } from './serveSolver';
import { highTossConfig, tossPowerOf } from './toss';

const shortest = 0.45; // m beyond the net, without a forward swing
const lineMargin = 0.15; // m inside the lines

export function serveFromToss(
  side: Side,
  ball: BallState,
  racket: RacketPose,
  config: PhysicsConfig,
  spinKeep = 1,
  profile?: MeasuredProfile | null,
): BallState {
  const raised = highTossConfig(config, tossPowerOf(ball, config));
  const sign = sideSign(side);
  const target = serveTarget(sign, racket, raised);
  const spin = serveSpin(sign, ball, racket, raised, spinKeep, target);
  return solveServe(ball.pos, spin, target, side, raised, profile);
}

function serveTarget(sign: -1 | 1, racket: RacketPose, config: PhysicsConfig): Vec3 {
  const { halfWidth, halfLength } = derivedConstants(config);
  const swing = Math.max(0, racket.vel.z * sign);
  const length = clamp((swing - 0.3) / 4, 0, 1);
  const maxX = halfWidth - lineMargin;
  return {
    x: clamp(racket.pos.x * 0.4 + racket.vel.x * 0.12, -maxX, maxX),
    y: 0,
    z: sign * (shortest + length * (halfLength - lineMargin - shortest)),
  };
}

function serveSpin(
  sign: -1 | 1,
  ball: BallState,
  racket: RacketPose,
  config: PhysicsConfig,
  spinKeep: number,
  target: Vec3,
): Vec3 {
  const { maxTopspin, maxBackspin, maxSidespin, maxCorkscrew } = config.serve;
  const { pos, vel, normal, curl } = racket;
  const raw = racketImpulse(meetFace(ball, racket, config), { pos, vel, normal }, config, spinKeep);
  const spin = {
    x: sign * clamp(raw.spin.x * sign, -maxBackspin, maxTopspin),
    y: clamp(raw.spin.y, -maxSidespin, maxSidespin),
    z: 0,
  };
  if (!curl) return spin;

  const made = corkscrewComponent(corkscrewSpin(curl, raw.vel, config), raw.vel) * spinKeep;
  const direction = normalize({ x: target.x - ball.pos.x, y: 0, z: target.z - ball.pos.z });
  return addScaled(spin, direction, clamp(made, -maxCorkscrew, maxCorkscrew));
}

/** A ball that the face isn't closing on is taken to come at it from the front at 1 m/s. */
function meetFace(ball: BallState, { vel, normal }: RacketPose, config: PhysicsConfig): BallState {
  const swing = scale(vel, config.racket.swingScale);
  if (dot(sub(ball.vel, swing), normal) <= 0) return ball;
  return { ...ball, vel: sub(swing, normal) };
}
