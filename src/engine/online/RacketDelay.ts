/**
 * How far in the past the opponent's racket is drawn: late enough that its next pose has mostly arrived, so that
 * it glides from pose to pose instead of leaping. Changes slowly, which nobody sees. In ticks.
 */
import { clamp } from '#core/maths/detMath';

const least = 2;
const most = 18;
const slewDown = 0.01; // per frame
const slewUp = 0.05;
const smoothing = 0.05;

export class RacketDelay {
  ticks = 4;
  private mean = 0; // lateness of the poses
  private deviation = 0;
  private hasSample = false;

  arrival(late: number): void {
    if (!this.hasSample) {
      this.mean = late;
      this.hasSample = true;
      return;
    }
    this.mean += (late - this.mean) * smoothing;
    this.deviation += (Math.abs(late - this.mean) - this.deviation) * smoothing;
  }

  /** Once a frame. */
  step(): void {
    if (!this.hasSample) return;
    const target = clamp(this.mean + 2 * this.deviation, least, most);
    this.ticks += clamp(target - this.ticks, -slewDown, slewUp);
  }
}
