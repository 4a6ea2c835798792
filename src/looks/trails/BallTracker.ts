/** What every trail wants to know of the ball: its way through the last moments, its speed, the colours of now. */
import { Color, Vector3 } from 'three';
import { TimedPath } from './TimedPath';
import type { TrailStep, TrailTargets } from './trail';

const slowest = 0.8; // m/s; a slower ball leaves nothing
const spinTint = 0.65;
const pathMarginS = 0.05;

/** A ball that is farther away than this after a frame was put there. */
export const farthestFlight = (dtS: number) => 0.15 + 30 * dtS;

interface TrackingManner {
  readonly lingerS?: number; // how long the path outlives the ball
  readonly scale?: number;
}

export class BallTracker {
  clock = 0; // s
  path = new TimedPath();
  active = false; // the trail is the one to draw
  restarted = false; // the ball has come into sight or was put somewhere else
  emitting = false; // active, and the ball is fast enough
  speed = 0; // m/s; 0 while not active
  trailS = 0.09;
  readonly ball = new Vector3();
  readonly direction = new Vector3(0, 0, -1); // of flight

  private hiddenS = 0;
  private readonly own: readonly Color[];
  private readonly tinted: readonly Color[];
  private readonly tint = new Color();
  private readonly scratch = new Vector3();

  constructor(
    private readonly targets: TrailTargets,
    colours: readonly number[],
    private readonly manner: TrackingManner = {},
  ) {
    this.own = colours.map((colour) => new Color(colour));
    this.tinted = colours.map((colour) => new Color(colour));
  }

  /** The measure of all sizes, m: the drawn ball's diameter, or more for a trail of small parts. */
  get ballSize(): number {
    return this.targets.ballSize * (this.manner.scale ?? 1);
  }

  /** The trail's colours in turn, turned towards that of the spin. */
  colour(index: number): Color {
    return this.tinted[index % this.tinted.length];
  }

  track({ dtS, drawing, ball, vel, tint, trailS }: Readonly<TrailStep>): void {
    this.clock += dtS;
    this.trailS = trailS;
    for (let i = 0; i < this.own.length; i++) {
      this.tinted[i].copy(this.own[i]);
      if (tint !== null) this.tinted[i].lerp(this.tint.set(tint), spinTint);
    }
    this.active = drawing;
    this.hiddenS = drawing ? 0 : this.hiddenS + dtS;
    this.follow(ball, dtS);
    this.speed = drawing && vel ? Math.hypot(vel.x, vel.y, vel.z) : 0;
    if (vel && this.speed > 0.001) this.direction.copy(vel).divideScalar(this.speed);
    this.emitting = this.speed > slowest && this.path.size > 1;
  }

  private follow(ball: TrailStep['ball'], dtS: number): void {
    const { path } = this;
    this.restarted = false;
    this.ball.copy(ball);
    if (this.active) {
      const { last } = path;
      this.restarted = !last || last.distanceTo(this.ball) > farthestFlight(dtS);
      if (this.restarted) path.clear();
      path.push(this.clock, this.ball);
    } else if (this.hiddenS >= (this.manner.lingerS ?? 0)) {
      path.clear();
    }
    path.prune(this.clock - this.trailS - pathMarginS);
  }

  /** How long ago the ball was so many diameters back on its way, s. */
  delay(diameters: number): number {
    return Math.min((diameters * this.ballSize) / Math.max(this.speed, 0.5), 0.4 * this.trailS);
  }

  /** Where the ball was `delayS` ago; false when it wasn't in flight then. */
  before(delayS: number, out: Vector3): boolean {
    return this.path.at(this.clock - delayS, out);
  }

  /** The direction in which the ball came to where it is. */
  incoming(out: Vector3): Vector3 {
    const { last } = this.path;
    if (!last || !this.before(0.03, this.scratch)) return out.copy(this.direction);
    out.subVectors(last, this.scratch);
    return out.length() > 1e-4 ? out.normalize() : out.copy(this.direction);
  }
}
