/**
 * A player's hand without a page: it moves the real paddle into the ball's way and swings through it, always in the
 * same way. It plays one kind of ball, and a few of them in a rally.
 *
 * Depth is the distance from the net; metres, seconds, m/s.
 */
import { PaddleController } from '#client/input/PaddleController';
import { profileForEngine } from '#core/physics/artifact';
import { matchPhysicsConfig, type RacketPose } from '#core/physics/physicsConfig';
import { sampleTrajectory, type TrajectorySample } from '#core/physics/prediction';
import type { FrameView } from '#wire/engineProtocol';

export interface Swing {
  readonly stand: number; // depth of the place where the hand waits
  readonly forward: number;
  readonly isDue: (ball: TrajectorySample) => boolean; // after the bounce: here the paddle meets the ball
}

interface Stroke {
  readonly x: number;
  readonly depth: number;
  readonly at: number; // tick
}

const serveDepth = 1.6;
const aside = 1.8; // x where no ball comes
const falling = -1; // speed of the tossed ball at which the hand swings
const halfSwing = 12; // ticks
const walk = 4; // m/s
const mostReturns = 3; // in a rally; then it lets the ball go
const noScreen = { pointerToPlane: () => null };
const profile = profileForEngine('measured');

export class SwingingHand {
  private readonly paddle = new PaddleController(0);
  private readonly place = { x: 0, depth: serveDepth };
  private stroke: Stroke | null = null;
  private returns = 0;

  constructor(private readonly swing: Swing) {
    this.paddle.measured = profile;
    this.paddle.arcade = true;
    this.paddle.padTable = (x, depth) => ({ x, depth });
  }

  /** Where the paddle is after this tick. */
  follow(view: FrameView): Readonly<RacketPose> {
    const { paddle, place } = this;
    const { phase, rally, tick, time } = view;
    if (phase === 'serveReady') this.returns = 0;
    if (phase !== 'rally' || rally.lastHitter !== 1) {
      if (this.stroke) this.returns++;
      this.stroke = null;
    } else if (this.returns < mostReturns) {
      this.stroke ??= this.plan(view);
    }

    if (this.stroke) this.strike(this.stroke, tick);
    else if (phase !== 'rally' && rally.server === 0) this.serve(view);
    else this.go(this.returns < mostReturns ? 0 : aside, this.swing.stand);
    paddle.sample(noScreen, place.x, place.depth, time);
    return paddle.frame(noScreen, view, time, 1 / matchPhysicsConfig.tickRate);
  }

  private plan({ ball, rally, tick }: FrameView): Stroke | null {
    const path = sampleTrajectory(ball, matchPhysicsConfig, 2, 1, profile);
    const meeting = path.find(
      (sample) => sample.bounces[0] + rally.bounces[0] === 1 && this.swing.isDue(sample),
    );
    if (!meeting) return null;
    const { t, pos } = meeting;
    return { x: pos.x, depth: pos.z, at: tick + Math.round(t * matchPhysicsConfig.tickRate) };
  }

  private serve({ ball, phase }: FrameView): void {
    if (phase === 'toss' && ball.vel.y < falling)
      this.place.depth -= this.swing.forward / matchPhysicsConfig.tickRate;
    else this.go(0, serveDepth);
  }

  private strike({ x, depth, at }: Stroke, tick: number): void {
    const { forward } = this.swing;
    const ticks = Math.min(halfSwing, Math.max(-halfSwing, tick - at));
    const seconds = ticks / matchPhysicsConfig.tickRate;
    const goal = { x, depth: depth - forward * seconds };
    if (ticks === -halfSwing) this.go(goal.x, goal.depth);
    else Object.assign(this.place, goal);
  }

  private go(x: number, depth: number): void {
    const { place } = this;
    const away = Math.hypot(x - place.x, depth - place.depth);
    const share = Math.min(1, walk / matchPhysicsConfig.tickRate / Math.max(away, 1e-9));
    place.x += (x - place.x) * share;
    place.depth += (depth - place.depth) * share;
  }
}
