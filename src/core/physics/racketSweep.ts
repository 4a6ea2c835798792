/**
 * Whether a moving racket met the ball within a tick.
 *
 * Both move straight from their place at the start of the tick to that at its end; a fast swing covers more than a
 * blade's width in that time, so looking at the ends alone would let the ball pass through.
 */
import { clamp, length3 } from '#core/maths/detMath';
import { addScaled, distance, dot, lerp, sub, type Vec3 } from '#core/maths/vec3';
import { type BallState, type PhysicsConfig, type RacketPose, type Side, sideSign } from './physicsConfig';

export interface RacketSweepHit {
  t: number; // fraction of the tick, on the ball's way
  ballPos: Vec3;
  racket: RacketPose; // at the contact
  offset: Vec3; // of the ball from the blade centre, within the face
}

/** The first test for any stroke: the ball comes to the face, or else within reach of the blade centre. */
export function racketSweep(
  ball0: BallState,
  ball1: BallState,
  pose0: RacketPose,
  pose1: RacketPose,
  config: PhysicsConfig,
): RacketSweepHit | null {
  return (
    sweepFace(ball0.pos, ball1.pos, pose0, pose1, config) ??
    sweepClosest(ball0.pos, ball1.pos, pose0, pose1, config.racket.hitRadius)
  );
}

function sweepFace(
  ball0: Vec3,
  ball1: Vec3,
  pose0: RacketPose,
  pose1: RacketPose,
  { ball, racket }: PhysicsConfig,
): RacketSweepHit | null {
  const { normal } = pose1;
  const startHeight = heightOverFace(ball0, pose0.pos, normal);
  const sign = startHeight >= 0 ? 1 : -1;
  const startGap = startHeight * sign;
  const endGap = heightOverFace(ball1, pose1.pos, normal) * sign;
  if (endGap >= startGap || endGap > ball.radius) return null;
  const t = startGap <= ball.radius ? 0 : (startGap - ball.radius) / (startGap - endGap);
  const hit = hitAt(t, t, ball0, ball1, pose0, pose1);
  return length3(hit.offset.x, hit.offset.y, hit.offset.z) > racket.hitRadius ? null : hit;
}

function heightOverFace(pos: Vec3, centre: Vec3, normal: Vec3): number {
  return (pos.x - centre.x) * normal.x + (pos.y - centre.y) * normal.y + (pos.z - centre.z) * normal.z;
}

function sweepClosest(
  ball0: Vec3,
  ball1: Vec3,
  pose0: RacketPose,
  pose1: RacketPose,
  reach: number,
): RacketSweepHit | null {
  // The ball as seen from the blade centre: where it starts and how it moves.
  const x = ball0.x - pose0.pos.x;
  const y = ball0.y - pose0.pos.y;
  const z = ball0.z - pose0.pos.z;
  const dx = ball1.x - pose1.pos.x - x;
  const dy = ball1.y - pose1.pos.y - y;
  const dz = ball1.z - pose1.pos.z - z;
  const approach = x * dx + y * dy + z * dz;
  if (approach >= 0) return null;
  const way = dx * dx + dy * dy + dz * dz;
  const t = way < 1e-12 ? 0 : clamp(-approach / way, 0, 1);
  if (length3(x + dx * t, y + dy * t, z + dz * t) > reach) return null;
  return hitAt(t, t, ball0, ball1, pose0, pose1);
}

/**
 * The test for a computer's blade. Its long reach is for balls that would pass it, so it strikes no ball that still
 * comes nearer.
 */
export function sweepNearest(
  ball0: BallState,
  ball1: BallState,
  pose0: RacketPose,
  pose1: RacketPose,
  { racket }: PhysicsConfig,
): RacketSweepHit | null {
  const apart = sub(ball0.pos, pose0.pos);
  const way = sub(sub(ball1.pos, pose1.pos), apart);
  const size = dot(way, way);
  const t = size < 1e-12 ? 0 : Math.max(0, -dot(apart, way) / size);
  if (t >= 1) return null;
  const hit = hitAt(t, t, ball0.pos, ball1.pos, pose0, pose1);
  return distance(hit.ballPos, hit.racket.pos) > racket.hitRadius ? null : hit;
}

/**
 * A second chance for a fast swing toward the opponent: it hits when the ways of ball and blade come close, whether
 * or not they were there at the same moment. Heights count less than distances on the level.
 */
export function sweptCatch(
  ball0: BallState,
  ball1: BallState,
  pose0: RacketPose,
  pose1: RacketPose,
  side: Side,
  swept: { readonly minSpeed: number; readonly reachY: number },
  config: PhysicsConfig,
): RacketSweepHit | null {
  const forward = sideSign(side);
  if (pose1.vel.z * forward < swept.minSpeed) return null;
  if ((pose1.pos.z - pose0.pos.z) * forward < 0) return null;
  const reach = config.racket.hitRadius;
  const squash = reach / (reach + Math.max(0, swept.reachY));

  const ballX = ball1.pos.x - ball0.pos.x;
  const ballY = (ball1.pos.y - ball0.pos.y) * squash;
  const ballZ = ball1.pos.z - ball0.pos.z;
  const bladeX = pose1.pos.x - pose0.pos.x;
  const bladeY = (pose1.pos.y - pose0.pos.y) * squash;
  const bladeZ = pose1.pos.z - pose0.pos.z;
  const apartX = ball0.pos.x - pose0.pos.x;
  const apartY = (ball0.pos.y - pose0.pos.y) * squash;
  const apartZ = ball0.pos.z - pose0.pos.z;

  // The closest points of the two ways, as fractions.
  const ballWay = ballX * ballX + ballY * ballY + ballZ * ballZ;
  const bladeWay = bladeX * bladeX + bladeY * bladeY + bladeZ * bladeZ;
  const bladeApart = bladeX * apartX + bladeY * apartY + bladeZ * apartZ;
  const ballApart = ballX * apartX + ballY * apartY + ballZ * apartZ;
  const ballStill = ballWay <= 1e-12;
  const bladeStill = bladeWay <= 1e-12;
  let onBall = 0;
  let onBlade = 0;
  if (ballStill) {
    if (!bladeStill) onBlade = clamp(bladeApart / bladeWay, 0, 1);
  } else if (bladeStill) {
    onBall = clamp(-ballApart / ballWay, 0, 1);
  } else {
    const along = ballX * bladeX + ballY * bladeY + ballZ * bladeZ;
    const spread = ballWay * bladeWay - along * along; // 0 for parallel ways
    if (spread > 1e-12) onBall = clamp((along * bladeApart - ballApart * bladeWay) / spread, 0, 1);
    onBlade = (along * onBall + bladeApart) / bladeWay;
    if (onBlade < 0) {
      onBlade = 0;
      onBall = clamp(-ballApart / ballWay, 0, 1);
    } else if (onBlade > 1) {
      onBlade = 1;
      onBall = clamp((along - ballApart) / ballWay, 0, 1);
    }
  }

  const x = apartX + ballX * onBall - bladeX * onBlade;
  const y = apartY + ballY * onBall - bladeY * onBlade;
  const z = apartZ + ballZ * onBall - bladeZ * onBlade;
  if (x * x + y * y + z * z > reach * reach) return null;
  if (onBlade === 0 && z * forward < 0) return null; // the ball was behind the blade already
  const hit = hitAt(onBall, onBlade, ball0.pos, ball1.pos, pose0, pose1);
  hit.offset.y *= squash;
  return hit;
}

/** The contact with the ball and the blade at these fractions of their ways. */
function hitAt(
  onBall: number,
  onBlade: number,
  ball0: Vec3,
  ball1: Vec3,
  pose0: RacketPose,
  pose1: RacketPose,
): RacketSweepHit {
  const { normal, curl } = pose1;
  const ballPos = lerp(ball0, ball1, onBall);
  const pos = lerp(pose0.pos, pose1.pos, onBlade);
  const racket: RacketPose = { pos, vel: lerp(pose0.vel, pose1.vel, onBlade), normal };
  if (curl) racket.curl = curl;
  const apart = sub(ballPos, pos);
  return { t: onBall, ballPos, racket, offset: addScaled(apart, normal, -dot(apart, normal)) };
}
