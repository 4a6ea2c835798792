/** Balls to write into, and copies that share nothing with their original. */
import { copyInto, vec } from '#core/maths/vec3';
import type { BallState } from './physicsConfig';

export function newBall(): BallState {
  return { pos: vec(), vel: vec(), spin: vec() };
}

export function copyBallInto(out: BallState, ball: Readonly<BallState>): void {
  copyInto(out.pos, ball.pos);
  copyInto(out.vel, ball.vel);
  copyInto(out.spin, ball.spin);
}
