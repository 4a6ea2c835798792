/** Places laid along the ball's way at equal distances, whatever the frame rate. */
import { Vector3 } from 'three';
import { type BallTracker, farthestFlight } from './BallTracker';

export class Strides {
  readonly at = new Vector3(); // the place laid last
  readonly along = new Vector3(); // from there towards the ball
  since = 0; // when the ball was there
  private begun = false;

  constructor(private readonly tracker: BallTracker) {}

  /** Once a frame, before `next`. */
  begin(dtS: number): void {
    const { ball, emitting } = this.tracker;
    if (this.begun && emitting && this.at.distanceTo(ball) <= farthestFlight(dtS)) return;
    this.at.copy(ball);
    this.begun = emitting;
  }

  /** Goes on by `length` metres; false when the ball isn't that far yet. */
  next(length: number): boolean {
    const { ball, clock, speed } = this.tracker;
    const ahead = this.at.distanceTo(ball) - length;
    if (!this.begun || ahead < 0) return false;
    this.along.subVectors(ball, this.at).normalize();
    this.at.addScaledVector(this.along, length);
    this.since = clock - ahead / Math.max(speed, 0.5);
    return true;
  }

  restart(place: Readonly<Vector3>): void {
    this.at.copy(place);
    this.begun = true;
  }
}
