/**
 * The serve before the strike: where the ball is held, where the racket waits, how high the toss goes and when
 * a swing meets the falling ball.
 *
 * The serve box lies behind the end line of the server's half; its distances are measured from the net.
 */
import { clamp } from '#core/maths/detMath';
import { distance, type Vec3 } from '#core/maths/vec3';
import { measuredTuning } from '#core/physics/measuredTuning';
import {
  type BallState,
  derivedConstants,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';

const tossPowerSteps = 255; // a toss power travels as one byte

interface ServeBox {
  maxX: number; // m either side of the centre line
  near: number; // m behind the net
  far: number; // m behind the net
}

export function serveBox(config: PhysicsConfig): ServeBox {
  const { halfWidth, halfLength } = derivedConstants(config);
  const near = halfLength + config.serve.behindEndLine;
  return { maxX: halfWidth + config.serve.boxWide, near, far: near + config.serve.boxDepth };
}

/** Where the ball is held while this racket waits to serve. */
export function serveHoldPosition(side: Side, racket: Pick<RacketPose, 'pos'>, config: PhysicsConfig): Vec3 {
  const box = serveBox(config);
  const sign = sideSign(side);
  return {
    x: clamp(racket.pos.x, -box.maxX, box.maxX),
    y: config.table.height + config.serve.holdHeight,
    z: -sign * clamp(-sign * racket.pos.z, box.near, box.far),
  };
}

/** Where a computer server's racket waits. */
export function serveSpot(side: Side, config: PhysicsConfig, x = 0): Vec3 {
  return {
    x,
    y: config.table.height + config.serve.holdHeight - config.serve.holdAbove,
    z: -sideSign(side) * serveBox(config).near,
  };
}

export function inServeReach(ballPos: Vec3, racket: RacketPose, config: PhysicsConfig): boolean {
  return distance(ballPos, racket.pos) <= config.serve.reach;
}

export function quantizeTossPower(power: number): number {
  if (!Number.isFinite(power)) return 0;
  return Math.round(clamp(power, 0, 1) * tossPowerSteps) / tossPowerSteps;
}

/** The upward speed of a toss of this power, 0 to 1. */
export function tossSpeed(power: number, config: PhysicsConfig): number {
  const { tossSpeed: normal, maxTossSpeed } = config.serve;
  const share = quantizeTossPower(power);
  return share === 0 ? normal : normal + (maxTossSpeed - normal) * share;
}

/** The toss power read back from how fast the ball falls. */
export function tossPowerOf(ball: BallState, config: PhysicsConfig): number {
  const { tossSpeed: normal, maxTossSpeed } = config.serve;
  const range = maxTossSpeed - normal;
  return range <= 0 ? 0 : clamp((-ball.vel.y - normal) / range, 0, 1);
}

/** A high toss allows a faster serve with more spin. */
export function highTossConfig(config: PhysicsConfig, power: number): PhysicsConfig {
  if (power <= 0) return config;
  const { serve } = config;
  const pace = 1 + serve.highTossPace * power;
  const spin = 1 + serve.highTossSpin * power;
  return {
    ...config,
    serve: {
      ...serve,
      maxSpeed: serve.maxSpeed * pace,
      maxTopspin: serve.maxTopspin * spin,
      maxBackspin: serve.maxBackspin * spin,
      maxSidespin: serve.maxSidespin * spin,
      maxCorkscrew: serve.maxCorkscrew * spin,
    },
  };
}

/**
 * Whether a forward swing meets the tossed ball during one tick. It looks for the moment of closest horizontal
 * approach, before the ball has dropped out of play, and forgives much in height.
 */
export function tossStrike(
  ballBefore: BallState,
  ballAfter: BallState,
  racketBefore: RacketPose,
  racketAfter: RacketPose,
  side: Side,
  config: PhysicsConfig,
): boolean {
  if (racketAfter.vel.z * sideSign(side) < measuredTuning.tossSwing) return false;

  const lowest = config.table.height - measuredTuning.tossBelow;
  const startY = ballBefore.pos.y;
  const endY = ballAfter.pos.y;
  if (startY < lowest) return false;
  const usable = endY < lowest ? (startY - lowest) / (startY - endY) : 1;

  const x = ballBefore.pos.x - racketBefore.pos.x;
  const y = startY - racketBefore.pos.y;
  const z = ballBefore.pos.z - racketBefore.pos.z;
  const dx = ballAfter.pos.x - racketAfter.pos.x - x;
  const dy = endY - racketAfter.pos.y - y;
  const dz = ballAfter.pos.z - racketAfter.pos.z - z;

  const moved = dx * dx + dz * dz;
  const t = moved <= 1e-12 ? usable : clamp(-(x * dx + z * dz) / moved, 0, usable);
  const nearX = x + dx * t;
  const nearZ = z + dz * t;
  const above = y + dy * t;
  return (
    Math.sqrt(nearX * nearX + nearZ * nearZ) <= measuredTuning.tossReach &&
    above <= measuredTuning.tossAbove &&
    above >= -measuredTuning.tossReach
  );
}
