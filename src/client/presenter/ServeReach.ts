/**
 * A serve is struck as soon as the falling ball comes within the server's reach, which is well above the paddle. The
 * opponent's paddle is drawn rising to the ball, so that the two are seen to meet.
 */

import { clamp } from '#core/maths/detMath';
import { setVec, vec } from '#core/maths/vec3';
import type { RacketPose, Side } from '#core/physics/physicsConfig';
import type { FrameView } from '#wire/engineProtocol';

const riseS = 0.2;
const sinkS = 0.08; // to a third of the height

export class ServeReach {
  private raised = 0; // m, of the drawn paddle above the true one
  private readonly drawn: RacketPose = { pos: vec(), vel: vec(), normal: vec() };

  constructor(private readonly reach: number) {}

  /** The paddle as it is drawn, in a record that the next call writes anew. */
  draw({ ball, phase, rally, rackets }: FrameView, side: Side, dtS: number): Readonly<RacketPose> {
    const { drawn, reach } = this;
    const { pos, vel, normal } = rackets[side];
    if (phase === 'toss' && rally.server === side && ball.vel.y < 0) {
      const above = ball.pos.y - pos.y;
      const leftS = Math.max(0, above - reach) / -ball.vel.y;
      this.raised = clamp(above, 0, reach) * clamp(1 - leftS / riseS, 0, 1) ** 2;
    } else {
      this.raised *= Math.exp(-dtS / sinkS);
    }
    setVec(drawn.pos, pos.x, pos.y + this.raised, pos.z);
    drawn.vel = vel;
    drawn.normal = normal;
    return drawn;
  }
}
