/**
 * Gathers paddle poses, of which there are far more than frames, and posts them together every few milliseconds.
 */

import type { RacketPose } from '#core/physics/physicsConfig';
import { maxPoseBatch, newPoseBatch, packPose } from '#wire/engineProtocol';

interface PosePost {
  now(): number; // ms on any steady clock
  post(data: Float64Array<ArrayBuffer>, count: number): void;
  schedule(callback: () => void, delayMs: number): void;
}

export class PoseBatcher {
  private readonly buffer = newPoseBatch();
  private count = 0;
  private lastFlush = Number.NEGATIVE_INFINITY; // ms; the first pose goes out at once
  private isTimed = false; // a flush is scheduled

  constructor(
    private readonly host: PosePost,
    private readonly maxDelayMs: number,
  ) {}

  push(time: number, pose: Readonly<RacketPose>): void {
    if (this.count === maxPoseBatch) this.flush();
    packPose(this.buffer, this.count, time, pose);
    this.count += 1;

    const now = this.host.now();
    const waited = now - this.lastFlush;
    if (waited >= this.maxDelayMs) {
      this.flush(now);
    } else if (!this.isTimed) {
      this.isTimed = true;
      this.host.schedule(this.onTimer, this.maxDelayMs - waited);
    }
  }

  flush(now = this.host.now()): void {
    const { buffer, count } = this;
    if (count === 0) return;
    this.count = 0;
    this.lastFlush = now;
    this.host.post(buffer.slice(0, (buffer.length / maxPoseBatch) * count), count);
  }

  private readonly onTimer = (): void => {
    this.isTimed = false;
    this.flush();
  };
}
