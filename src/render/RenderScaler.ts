/**
 * Trades sharpness for smooth frames, a step at a time.
 *
 * Fewer pixels help only when pixels are what takes the time. So each step down is assessed, and undone when frames
 * came no faster; after a long smooth stretch a finer step is tried, and undone when frames got slower. Whatever was
 * undone is left alone for minutes. Steps wait for a quiet frame: the picture never changes during a rally.
 *
 * All times are milliseconds of drawn frames, so a page that was away has missed nothing.
 */
import { clientConfig } from '#clientConfig';
import { framesGotSlower, trimmedMean } from './frameTimes';

const {
  steps,
  slowMs: tooSlowMs,
  windowMs: usualWindowMs,
  checkMs,
  stepHelp,
  stepGapMs,
  upAfterMs,
  trialMs,
  retryAfterMs,
} = clientConfig.visuals.renderBudget;

const memory = 512; // frames

interface FrameTimes {
  frames: number;
  avgMs: number;
  p95Ms: number;
  slow: number; // frames longer than asked about
}

export class RenderScaler {
  level = 0; // of `steps`
  enabled = true;
  downs = 0;
  downsUndone = 0;
  ups = 0;
  upsUndone = 0;
  lastMeanMs: number | null = null;

  private readonly times = new Float32Array(memory); // a ring
  private readonly sorted = new Float64Array(memory); // scratch
  private head = 0; // where the next frame time goes
  private count = 0; // frames since the last reset

  private clock = 0;
  private windowFrom = 0;
  private nextCheck = 0;
  private lastStepAt = Number.NEGATIVE_INFINITY;
  private stableSince = 0; // no slow check since
  private noTrialUntil = 0;
  private noDownUntil = 0;
  private meanBeforeTrial: number | null = null; // while a finer step is on trial
  private meanBeforeDown: number | null = null; // while a step down awaits its assessment
  private wantDown = false; // with the next quiet frame

  get factor(): number {
    return steps[this.level];
  }

  get trialing(): boolean {
    return this.meanBeforeTrial !== null;
  }

  /** Takes one frame's time and answers whether the factor changed. While `waiting`, nothing counts. */
  frame(ms: number, quiet: boolean, waiting: boolean): boolean {
    this.clock += ms;
    if (waiting) {
      this.reset();
      return false;
    }
    this.times[this.head] = ms;
    this.head = (this.head + 1) % memory;
    this.count++;
    if (this.wantDown && quiet) return this.stepDown();
    if (this.clock < this.nextCheck) return false;
    this.nextCheck = this.clock + checkMs;
    return this.check(quiet);
  }

  /** Forgets the frames so far: they were drawn under other conditions. A trial begins anew. */
  reset(): void {
    this.count = 0;
    this.windowFrom = this.clock;
    this.wantDown = false;
  }

  /** Back to full scale, with nothing held against any step. */
  restart(dynamic: boolean): void {
    this.enabled = dynamic;
    this.level = 0;
    this.meanBeforeTrial = null;
    this.meanBeforeDown = null;
    this.noTrialUntil = 0;
    this.noDownUntil = 0;
    this.stableSince = this.clock;
    this.reset();
  }

  /** The trimmed mean of the newest frames that fill the window. */
  meanMs(windowMs = usualWindowMs): number | null {
    return this.count === 0 ? null : trimmedMean(this.newest(windowMs));
  }

  frameStats(slowMs = 25): FrameTimes | null {
    if (this.count === 0) return null;
    const frames = this.newest(Number.POSITIVE_INFINITY).sort();
    const { length } = frames;
    let sum = 0;
    let slow = 0;
    for (const ms of frames) {
      sum += ms;
      if (ms > slowMs) slow++;
    }
    const p95 = Math.min(length - 1, Math.ceil(0.95 * length) - 1);
    return { frames: length, avgMs: sum / length, p95Ms: frames[p95], slow };
  }

  /** In scratch memory that the next call writes over. */
  private newest(windowMs: number): Float64Array {
    const known = Math.min(this.count, memory);
    let length = 0;
    for (let sum = 0; length < known && sum < windowMs; length++) {
      const ms = this.times[(this.head - 1 - length + memory) % memory];
      this.sorted[length] = ms;
      sum += ms;
    }
    return this.sorted.subarray(0, length);
  }

  private check(quiet: boolean): boolean {
    const measured = this.clock - this.windowFrom;
    if (this.meanBeforeTrial !== null) return measured >= trialMs && this.judgeTrial(this.meanBeforeTrial);
    if (measured < usualWindowMs) return false;
    const mean = trimmedMean(this.newest(usualWindowMs));
    this.lastMeanMs = mean;
    if (!this.enabled) return false;

    if (this.meanBeforeDown !== null) {
      if (!quiet) return false;
      const before = this.meanBeforeDown;
      this.meanBeforeDown = null;
      if (mean > before * stepHelp) return this.undoDown();
    }
    return mean > tooSlowMs ? this.askDown(quiet) : this.maybeTry(mean, quiet);
  }

  private askDown(quiet: boolean): boolean {
    this.stableSince = this.clock;
    const allowed =
      this.level < steps.length - 1 &&
      this.clock - this.lastStepAt >= stepGapMs &&
      this.clock >= this.noDownUntil;
    if (!allowed) return false;
    this.wantDown = true;
    return quiet && this.stepDown();
  }

  private stepDown(): boolean {
    this.downs++;
    this.meanBeforeDown = this.lastMeanMs;
    this.stableSince = this.clock;
    return this.step(1);
  }

  private undoDown(): boolean {
    this.downsUndone++;
    this.noDownUntil = this.clock + retryAfterMs * 2 ** Math.min(this.downsUndone - 1, 4);
    return this.step(-1);
  }

  private maybeTry(mean: number, quiet: boolean): boolean {
    this.wantDown = false;
    const allowed =
      quiet &&
      this.level > 0 &&
      this.clock - this.stableSince >= upAfterMs &&
      this.clock >= this.noTrialUntil &&
      this.clock - this.lastStepAt >= stepGapMs;
    if (!allowed) return false;
    this.meanBeforeTrial = mean;
    return this.step(-1);
  }

  private judgeTrial(before: number): boolean {
    const mean = trimmedMean(this.newest(trialMs));
    this.lastMeanMs = mean;
    this.meanBeforeTrial = null;
    this.stableSince = this.clock;
    if (mean <= tooSlowMs && !framesGotSlower(before, mean)) {
      this.ups++;
      this.reset();
      return false;
    }
    this.upsUndone++;
    this.noTrialUntil = this.clock + retryAfterMs;
    return this.step(1);
  }

  private step(by: 1 | -1): true {
    this.level += by;
    this.lastStepAt = this.clock;
    this.reset();
    return true;
  }
}
