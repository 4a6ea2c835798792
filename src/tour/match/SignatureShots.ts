/** Watches a boss for the one shot that it is known for, and tells of it once a rally. */

import type { MatchEvent, ShotLabel } from '#core/match/matchState';
import { scale } from '#core/maths/vec3';
import {
  type BallState,
  basePhysicsConfig,
  matchPhysicsConfig,
  type PhysicsConfig,
  type Side,
} from '#core/physics/physicsConfig';
import type { ShapeTrait } from '#core/tour/tourTypes';
import { bounceKind, shotBySpin } from '#view/spinKinds';

const thresholds = {
  tossHeight: 0.25, // 0 plain to 1 highest
  shortPushDepth: 0.6, // m from the net
} as const;

interface Stroke {
  readonly serve: boolean;
  readonly shape: string | undefined;
}

export class SignatureShotDetector {
  private fired = false; // since the serve was ready
  private ended = false;
  private tossed = false; // the boss holds the ball in the air
  private flying: Stroke | null = null; // the boss's, until it lands
  private readonly spinUnit: number; // of the match, in spins of the classic physics
  private readonly speedFactor: number;

  constructor(
    private readonly shape: ShapeTrait,
    private readonly side: Side = 1,
    physics: PhysicsConfig = matchPhysicsConfig,
  ) {
    this.spinUnit = physics.ball.maxSpin / basePhysicsConfig.ball.maxSpin;
    this.speedFactor = basePhysicsConfig.assist.maxShotSpeed / physics.assist.maxShotSpeed;
  }

  /** Whether this event completes the shot. `ball` is the ball as the event's frame shows it. */
  event(event: MatchEvent, ball: BallState | null): boolean {
    const isSignature = this.follow(event, ball);
    if (!isSignature || this.fired || this.ended) return false;
    this.fired = true;
    return true;
  }

  private follow(event: MatchEvent, ball: BallState | null): boolean {
    switch (event.type) {
      case 'serveReady':
        this.fired = false;
        this.forgetStroke();
        return false;
      case 'toss':
        this.tossed = event.side === this.side;
        return this.tossed && this.shape === 'highToss' && (event.height ?? 0) >= thresholds.tossHeight;
      case 'hit': {
        const stroke = { serve: this.tossed, shape: event.shape };
        this.tossed = false;
        this.flying = event.side === this.side ? stroke : null;
        return this.flying !== null && this.isStruck(stroke, ball);
      }
      case 'bounce': {
        const { flying } = this;
        if (!flying || event.side === this.side) return false;
        this.flying = null;
        return this.hasLanded(flying, event);
      }
      case 'match':
        this.ended = true;
        return false;
      case 'point':
      case 'let':
        this.forgetStroke();
        return false;
      default:
        return false;
    }
  }

  private forgetStroke(): void {
    this.tossed = false;
    this.flying = null;
  }

  private isStruck({ serve, shape }: Stroke, ball: BallState | null): boolean {
    switch (this.shape) {
      case 'smash':
      case 'lob':
      case 'flick':
      case 'push':
        return shape === this.shape;
      case 'dropShot':
        return shape === 'drop';
      case 'corkServe':
        return serve && this.labelOf(ball) === 'cork';
      case 'float':
        return shape === undefined && this.labelOf(ball) === 'float';
      default:
        return false;
    }
  }

  private hasLanded(
    { serve, shape }: Stroke,
    { pos, vIn, vOut }: Extract<MatchEvent, { type: 'bounce' }>,
  ): boolean {
    if (this.shape === 'shortPush') return shape === 'push' && Math.abs(pos.z) <= thresholds.shortPushDepth;
    return this.shape === 'ghostServe' && serve && bounceKind(vIn, vOut, this.speedFactor) === 'grip';
  }

  private labelOf(ball: BallState | null): ShotLabel | undefined {
    return ball ? shotBySpin(scale(ball.spin, 1 / this.spinUnit), ball.vel) : undefined;
  }
}
