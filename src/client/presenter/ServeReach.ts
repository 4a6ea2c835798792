/**
 * A serve is struck as soon as the falling ball comes within the server's reach, which is well above the paddle. The
 * opponent's paddle is drawn rising to the ball, so that the two are seen to meet.
 */

import { clamp, length2 } from '#core/maths/detMath';
import { setVec, type Vec3, vec } from '#core/maths/vec3';
import type { BallState, RacketPose, Side } from '#core/physics/physicsConfig';
import type { FrameView } from '#wire/engineProtocol';

const riseS = 0.2;
const sinkS = 0.08; // to a third of the height

export class ServeReach {
  private raised = 0; // m, of the drawn paddle above the true one
  private readonly drawn: RacketPose = { pos: vec(), vel: vec(), normal: vec() };

  constructor(private readonly reach: number) {}

  /** The paddle as it is drawn, in a record that the next call writes anew. */
  draw(view: FrameView, side: Side, dtS: number): Readonly<RacketPose> {
    const { drawn } = this;
    const { pos, vel, normal } = view.rackets[side];
    this.raised *= Math.exp(-dtS / sinkS);
    if (view.phase === 'toss' && view.rally.server === side && view.ball.vel.y < 0) {
      this.raised = Math.max(this.raised, this.rise(view.ball, pos));
    }
    setVec(drawn.pos, pos.x, pos.y + this.raised, pos.z);
    drawn.vel = vel;
    drawn.normal = normal;
    return drawn;
  }

  /** Up to the height at which the ball will be struck; not at all for a paddle beside the ball. */
  private rise({ pos, vel }: BallState, paddle: Readonly<Vec3>): number {
    const { reach } = this;
    const aside = Math.min(reach, length2(pos.x - paddle.x, pos.z - paddle.z));
    const height = Math.sqrt(reach * reach - aside * aside);
    const above = pos.y - paddle.y;
    const leftS = Math.max(0, above - height) / -vel.y;
    return clamp(above, 0, height) * clamp(1 - leftS / riseS, 0, 1) ** 2;
  }
}
