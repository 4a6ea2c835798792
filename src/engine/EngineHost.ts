/**
 * The worker's side of the protocol: starts the match that the page asks for, and keeps it running.
 *
 * A timer that fires more often than ticks are due asks the match for news and posts them.
 */

import { decodePoses, type ToWorker } from '#wire/engineProtocol';
import { DrillLoop } from './DrillLoop';
import type { EngineLoop, LoopThread } from './EngineLoop';
import { OnlineMatchLoop } from './online/OnlineMatchLoop';
import { SingleMatchLoop } from './SingleMatchLoop';
import { warmUpStrokes } from './warmUp';

/** What the host needs of its thread. */
interface EngineThread extends LoopThread {
  readonly setTimer: (callback: () => void, delayMs: number) => number;
  readonly clearTimer: (timer: number) => void;
  readonly close: () => void;
}

const pumpMs = 2;
const longestRestMs = 1000; // after failures in a row

export class EngineHost {
  private loop: EngineLoop | null = null;
  private timer: number | null = null; // null until the first match
  private failures = 0; // pumps in a row that threw

  constructor(private readonly thread: EngineThread) {}

  dispatchEngineMessage(message: ToWorker): void {
    const { thread } = this;
    const now = thread.now();
    switch (message.k) {
      case 'init-single':
        this.run(new SingleMatchLoop(message, now, thread.now), now);
        break;
      case 'init-lab':
        this.run(new DrillLoop(message, now, thread.now), now);
        break;
      case 'init-online':
        this.run(new OnlineMatchLoop(message, thread), now);
        break;
      case 'poses':
        // Should the page's clock run ahead, its poses still count at once.
        decodePoses(message.n, message.data, (time, pose) => this.loop?.pose(Math.min(time, now), pose));
        break;
      case 'dispose':
        this.dispose();
        break;
      default:
        this.loop?.control(message, now);
    }
  }

  private run(loop: EngineLoop, now: number): void {
    this.loop = loop;
    if (this.timer !== null) return;
    this.pumpEngine(now);
    warmUpStrokes();
  }

  /** An error goes on to the page, which reports it. The match goes on as well, if it can. */
  private pumpEngine(now: number): void {
    this.failures += 1; // until it went well
    try {
      const frame = this.loop?.pump(now);
      if (frame) this.thread.post({ k: 'frame', ...frame });
      this.failures = 0;
    } finally {
      const delayMs = Math.min(longestRestMs, pumpMs * 2 ** this.failures);
      this.timer = this.thread.setTimer(this.onTimer, delayMs);
    }
  }

  private readonly onTimer = (): void => this.pumpEngine(this.thread.now());

  private dispose(): void {
    if (this.timer !== null) this.thread.clearTimer(this.timer);
    this.timer = null;
    this.loop = null;
    this.thread.close();
  }
}
