/**
 * How much help a player's stroke has earned: less for a hit on the rim, for a ball taken right off the bounce and for
 * one that has almost dropped back to the table.
 */
import { clamp, detAtan2, length2 } from '#core/maths/detMath';
import {
  type BallState,
  derivedConstants,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';

type Honest = NonNullable<PhysicsConfig['assist']['honest']>;

/** 1 for a clean stroke, 0 for one that gets no help. A named shape is never late or early. */
export function earnedHelp(
  ball: BallState,
  racket: RacketPose,
  side: Side,
  config: PhysicsConfig,
  rim: number,
  shaped: boolean,
): number {
  const { honest } = config.assist;
  if (!honest) return 1;
  const help = 1 - honest.rim * rim;
  const timing = shaped ? 1 : 1 - honest.timing * mistiming(ball, racket, side, config, honest);
  return clamp(help * timing, 0, 1);
}

function mistiming(
  ball: BallState,
  racket: RacketPose,
  side: Side,
  config: PhysicsConfig,
  honest: Honest,
): number {
  const height = ball.pos.y - config.ball.radius - config.table.height;
  const apex = height + (ball.vel.y * ball.vel.y) / (2 * config.gravity);
  const belowApex = apex < 0.001 ? 1 : 1 - Math.max(0, height) / apex;
  if (ball.vel.y >= 0) return smoothBetween(honest.earlyClean, honest.earlyFull, belowApex);

  const late = smoothBetween(honest.lateClean, honest.lateFull, belowApex);
  if (late <= 0) return 0;
  // Far behind the table a full swing may take the ball late.
  const { from, to, swingMin, swingFull, diagonal } = honest.lateDeep;
  const behind = Math.abs(ball.pos.z) - derivedConstants(config).halfLength;
  const swing = diagonalSwing(racket.vel.x, racket.vel.z * sideSign(side), diagonal);
  return late * (1 - smoothBetween(from, to, behind) * smoothBetween(swingMin, swingFull, swing));
}

/** A swing across the body counts for more than its forward part, less so the flatter it runs. */
function diagonalSwing(
  across: number,
  forward: number,
  { full, none }: Honest['lateDeep']['diagonal'],
): number {
  if (forward <= 0 || across === 0) return forward;
  const degrees = (detAtan2(Math.abs(across), forward) * 180) / Math.PI;
  const share = clamp((none - degrees) / (none - full), 0, 1);
  return forward + (length2(across, forward) - forward) * share;
}

function smoothBetween(from: number, to: number, value: number): number {
  const t = clamp((value - from) / (to - from), 0, 1);
  return t * t * (3 - 2 * t);
}
