/**
 * What the incoming spin does to a return. Topspin pops up off the racket, backspin dives, sidespin goes aside, unless
 * the player answers with the brush or the angle of the racket.
 */
import type { SpinFaultKind } from '#core/match/matchState';
import { clamp, length2 } from '#core/maths/detMath';
import { dot, scale, sub, type Vec3, vec } from '#core/maths/vec3';
import {
  type BallState,
  type PhysicsConfig,
  type RacketPose,
  type Side,
  sideSign,
} from '#core/physics/physicsConfig';
import { landingPoint } from '#core/physics/prediction';
import { corkscrewComponent, racketImpulse, softDeadzone } from '#core/physics/racketContact';

export interface SpinResponse {
  read: BallState; // the return of a ball without spin: what the player could expect
  up: number; // push that was left unanswered, as a share of the horizontal speed
  across: number; // toward +x
  pace: number; // factor on the greatest speed
  minSpeed: number; // m/s; a block keeps the pace of the ball
}

export function withoutSpin(ball: BallState): BallState {
  return { ...ball, spin: vec() };
}

/** The racket without its brush: only what it does along its face normal. */
export function withoutBrush({ pos, vel, normal }: RacketPose): RacketPose {
  return { pos, vel: scale(normal, dot(vel, normal)), normal };
}

export function spinResponse(
  ball: BallState,
  racket: RacketPose,
  side: Side,
  config: PhysicsConfig,
  raw: BallState,
  spinKeep: number,
): SpinResponse {
  const { assist } = config;
  const response = assist.spinResponse;
  const deadzones = 1 / Math.sqrt(response);
  const sign = sideSign(side);
  const plain = withoutSpin(ball);

  const read = racketImpulse(plain, racket, config, spinKeep);
  const felt = racketImpulse({ ...ball, spin: feltSpin(ball, sign, config, deadzones) }, racket, config);
  const kick = sub(felt.vel, read.vel);
  const still = racketImpulse(plain, withoutBrush(racket), config).vel;
  const square = { pos: racket.pos, vel: vec(0, 0, racket.vel.z), normal: vec(0, 0, sign) };
  const brush = sub(read.vel, still);
  const face = sub(still, racketImpulse(plain, square, config).vel);

  const leftUp = unanswered(kick.y, brush.y, Math.min(0, face.y));
  const leftAcross = unanswered(kick.x, brush.x, face.x);
  const speed = length2(raw.vel.x, raw.vel.z);
  const upGain = leftUp < 0 ? assist.diveGain : assist.popGain;

  const vertical = Math.abs(kick.y) >= Math.abs(kick.x);
  const [strongest, left] = vertical ? [kick.y, leftUp] : [kick.x, leftAcross];
  const answered = strongest !== 0 && Math.abs(left) <= Math.abs(strongest) / 2;
  const onTheRise = ball.vel.y > assist.riseSpeed;

  const topspin = -sign * ball.spin.x;
  const blocks = racket.vel.z * sign < assist.blockSwing && topspin > assist.topspinDeadzone * deadzones;
  return {
    read,
    up: clamp((response * upGain * leftUp) / speed, -assist.maxSpinTurn, assist.maxSpinTurn),
    across: clamp((response * assist.sideGain * leftAcross) / speed, -assist.maxSpinTurn, assist.maxSpinTurn),
    pace: 1 + (answered ? assist.answerPace * response : 0) + (onTheRise ? assist.counterPace * response : 0),
    minSpeed: blocks ? assist.blockPace * length2(ball.vel.x, ball.vel.z) : 0,
  };
}

/** The part of the incoming spin that is strong enough to disturb. */
function feltSpin(ball: BallState, sign: -1 | 1, config: PhysicsConfig, deadzones: number): Vec3 {
  const { spinDeadzone, topspinDeadzone } = config.assist;
  const topspin = -sign * ball.spin.x;
  const spin = vec(
    -sign * softDeadzone(topspin, (topspin > 0 ? topspinDeadzone : spinDeadzone) * deadzones),
    softDeadzone(ball.spin.y, spinDeadzone * deadzones),
    0,
  );
  const corkscrew = softDeadzone(corkscrewComponent(ball.spin, ball.vel), spinDeadzone * deadzones);
  if (corkscrew !== 0) {
    const speed = length2(ball.vel.x, ball.vel.z);
    spin.x += (ball.vel.x / speed) * corkscrew;
    spin.z += (ball.vel.z / speed) * corkscrew;
  }
  return scale(spin, config.racket.spinKick);
}

/** What is left of a kick after the answers that work against it. */
function unanswered(kick: number, ...answers: number[]): number {
  let answer = 0;
  for (const one of answers) if (one * kick < 0) answer += Math.abs(one);
  return Math.sign(kick) * Math.max(0, Math.abs(kick) - answer);
}

/** How the spin's push spoiled a stroke, or null when it hardly moved the landing. */
export function spinFaultKind(
  pushed: BallState,
  untouched: BallState,
  side: Side,
  config: PhysicsConfig,
): SpinFaultKind | null {
  const there = landingPoint(pushed, config);
  const wished = landingPoint(untouched, config);
  if (!there || !wished) return null;
  const deeper = (there.z - wished.z) * sideSign(side);
  const aside = Math.abs(there.x - wished.x);
  if (Math.max(Math.abs(deeper), aside) < config.assist.spinFaultShift) return null;
  if (Math.abs(deeper) < aside) return 'wide';
  return deeper < 0 ? 'net' : 'long';
}
