import type { PaddleController } from '#client/input/PaddleController';
import { wallClockMs } from '#engine/wallClock';

/** Tells whether a ball only bounced off a paddle that nobody moved. Such a return counts for nothing. */
export class IdlePaddle {
  static readonly text = { title: 'Not counted', line: 'Move your paddle to play the ball' };
  private lastBallAt = wallClockMs();

  constructor(
    private readonly paddle: PaddleController,
    private readonly isAutomatic: boolean, // played by a bot, which uses no pointer
  ) {}

  /** For every ball that is decided: has the paddle stood still since the one before? */
  endBall(): boolean {
    const stoodStill = !this.isAutomatic && this.paddle.lastSampleTime <= this.lastBallAt;
    this.lastBallAt = wallClockMs();
    return stoodStill;
  }
}
