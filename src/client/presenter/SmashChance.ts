import type { PaddleController } from '#client/input/PaddleController';
import { otherSide, type PhysicsConfig } from '#core/physics/physicsConfig';
import { closestApproach } from '#core/physics/prediction';
import type { FrameView } from '#wire/engineProtocol';

const keptMs = 100; // a prediction is too dear for every frame
const horizonS = 2.5;

/** Whether the ball comes high enough to be smashed. */
export class SmashChance {
  private readonly smashable: number; // m above the floor
  private lookedAt = Number.NEGATIVE_INFINITY; // ms
  private meetingY: number | null = null;

  constructor(private readonly config: PhysicsConfig) {
    this.smashable = config.table.height + config.shapes.smashHeight;
  }

  isOn(view: FrameView | null, paddle: PaddleController, now: number): boolean {
    if (view?.phase !== 'rally' || view.rally.lastHitter !== otherSide(paddle.side)) {
      this.lookedAt = Number.NEGATIVE_INFINITY;
      return false;
    }
    const height = paddle.meetY ?? this.predict(view, paddle, now);
    return height !== null && height >= this.smashable;
  }

  private predict({ ball, rally }: FrameView, paddle: PaddleController, now: number): number | null {
    if (now - this.lookedAt < keptMs) return this.meetingY;
    const { side, measured, current } = paddle;
    const { x, z } = current.pos;
    const bounced = rally.bounces[side] > 0;
    const nearest = closestApproach(ball, x, z, side, this.config, bounced, horizonS, measured);
    this.lookedAt = now;
    this.meetingY = nearest?.pos.y ?? null;
    return this.meetingY;
  }
}
