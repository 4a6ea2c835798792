/**
 * Where the incoming ball will be, worked out once a stroke instead of once a frame.
 *
 * A ball that nobody strikes flies to the last bit as foretold. So a forecast serves every later frame that finds the
 * ball on it, and one that doesn't makes a new one.
 */

import type { MeasuredProfile } from '#core/physics/measuredFlight';
import {
  type BallState,
  basePhysicsConfig,
  type PhysicsConfig,
  type Side,
} from '#core/physics/physicsConfig';
import { betweenBounces, sampleFromStart, type TrajectorySample } from '#core/physics/prediction';
import type { FrameView } from '#wire/engineProtocol';

const foreseenS = 1.5; // from any frame on
const foreseenTicks = foreseenS * basePhysicsConfig.tickRate;

export class BallForecast {
  path: readonly TrajectorySample[] = []; // a sample a tick
  now = 0; // the ball's place on the path

  private firstTick = 0;
  private playable = { from: 0, to: 0 }; // between its first and its second bounce on the player's side
  private physics = basePhysicsConfig;
  private measured: MeasuredProfile | null = null; // null is the classic flight

  constructor(readonly side: Side) {}

  /** Where the player may hit the ball: places on the path from the first up to the second. */
  get from(): number {
    return Math.max(this.playable.from, this.now);
  }

  get to(): number {
    return Math.min(this.playable.to, this.now + foreseenTicks + 1);
  }

  see(view: FrameView, physics: PhysicsConfig, measured: MeasuredProfile | null): void {
    this.now = view.tick - this.firstTick;
    const isSameFlight = physics === this.physics && measured === this.measured;
    if (isSameFlight && this.hasForetold(view.ball)) return;
    this.physics = physics;
    this.measured = measured;
    this.foretell(view);
  }

  private hasForetold({ pos, vel }: BallState): boolean {
    const { path, now } = this;
    if (now < 0 || now > foreseenTicks || now >= path.length) return false;
    const { pos: place, vel: speed } = path[now];
    return (
      pos.x === place.x &&
      pos.y === place.y &&
      pos.z === place.z &&
      vel.x === speed.x &&
      vel.y === speed.y &&
      vel.z === speed.z
    );
  }

  private foretell({ tick, ball, rally }: FrameView): void {
    const { side, physics, measured } = this;
    this.path = sampleFromStart(ball, physics, 2 * foreseenS, measured);
    this.playable = betweenBounces(this.path, side, rally.bounces[side] >= 1);
    this.firstTick = tick;
    this.now = 0;
  }
}
