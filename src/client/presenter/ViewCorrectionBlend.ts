/**
 * Hides the corrections of an online match.
 *
 * A late word from the other device can change what the simulation holds to be true, and the ball with it. The drawn
 * ball then starts from where it was and slides over. A leap too long to hide is shown at once.
 */

import { length3 } from '#core/maths/detMath';
import { setVec, vec } from '#core/maths/vec3';
import type { FrameView } from '#wire/engineProtocol';

export class ViewCorrectionBlend {
  readonly offset = vec(); // m, from the true ball to the drawn one
  readonly drawnJump = { last: 0, max: 0 }; // m, by which corrections moved the drawn ball
  private previous: FrameView | null = null;

  constructor(
    private readonly tauMs: number,
    private readonly snapM: number,
  ) {}

  see(view: FrameView): void {
    const { previous, offset } = this;
    this.previous = view;
    if (!previous) return;
    const isServed = previous.phase === 'toss' && view.phase === 'rally'; // the ball flies on
    if (view.phase !== previous.phase && !isServed) setVec(offset, 0, 0, 0);
    else if (view.corrections !== previous.corrections) this.correct(previous, view);
  }

  private correct(previous: FrameView, view: FrameView): void {
    const { offset } = this;
    const passedS = (view.time - previous.time) / 1000;
    const { pos, vel } = previous.ball;
    const actual = view.ball.pos;
    offset.x += pos.x + vel.x * passedS - actual.x;
    offset.y += pos.y + vel.y * passedS - actual.y;
    offset.z += pos.z + vel.z * passedS - actual.z;

    const leap = length3(offset.x, offset.y, offset.z);
    const isHidden = leap <= this.snapM;
    if (!isHidden) setVec(offset, 0, 0, 0);
    this.noteJump(isHidden ? 0 : leap);
  }

  decay(dtS: number): void {
    const { offset, drawnJump } = this;
    const kept = Math.exp((-dtS * 1000) / this.tauMs);
    const moved = length3(offset.x, offset.y, offset.z) * (1 - kept);
    setVec(offset, offset.x * kept, offset.y * kept, offset.z * kept);
    if (moved > drawnJump.last) this.noteJump(moved);
  }

  private noteJump(metres: number): void {
    this.drawnJump.last = metres;
    this.drawnJump.max = Math.max(this.drawnJump.max, metres);
  }
}
