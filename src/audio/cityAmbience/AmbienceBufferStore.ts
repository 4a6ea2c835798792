/** Renders loops in idle moments, one at a time, and keeps them for the graph that plays them. */
import type { Samples } from './renderLoops';

export interface RenderJob {
  key: string;
  rate: number; // Hz
  render: () => Samples;
}

interface BufferEntry {
  rate: number;
  data: Samples | null; // until a graph has its copy
  buf: AudioBuffer | null;
  ctx: BaseAudioContext | null; // the graph of `buf`
}

export type Schedule = (step: () => void) => void;

export function idleSchedule(step: () => void): void {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(step, { timeout: 300 });
  else setTimeout(step, 16);
}

export class AmbienceBufferStore {
  renders = 0;
  private readonly entries = new Map<string, BufferEntry>();
  private queue: RenderJob[] = [];
  private busy = false;

  constructor(
    private readonly schedule: Schedule,
    private readonly onReady: () => void, // nothing is left to render
  ) {}

  has(key: string): boolean {
    return this.entries.has(key);
  }

  /** Whether all is rendered; what isn't, will be. */
  ensure(jobs: readonly RenderJob[]): boolean {
    const missing = jobs.filter(({ key }) => !this.has(key));
    if (missing.length === 0) return true;
    for (const job of missing) {
      if (!this.queue.some(({ key }) => key === job.key)) this.queue.push(job);
    }
    this.pump();
    return false;
  }

  buffer(ctx: BaseAudioContext, key: string): AudioBuffer | null {
    const entry = this.entries.get(key);
    if (!entry) return null;
    if (entry.buf && entry.ctx === ctx) return entry.buf;
    if (!entry.data) {
      this.entries.delete(key); // its samples went to another graph
      return null;
    }
    const buffer = toBuffer(ctx, entry.data, entry.rate);
    this.entries.set(key, { rate: entry.rate, data: null, buf: buffer, ctx });
    return buffer;
  }

  evict(keep: (key: string) => boolean): void {
    for (const key of [...this.entries.keys()]) if (!keep(key)) this.entries.delete(key);
    this.queue = this.queue.filter(({ key }) => keep(key));
  }

  pump(): void {
    if (this.busy || this.queue.length === 0) return;
    this.busy = true;
    this.schedule(() => this.step());
  }

  private step(): void {
    this.busy = false;
    const job = this.queue.shift(); // none when its city was left meanwhile
    if (job && !this.has(job.key)) {
      this.entries.set(job.key, { rate: job.rate, data: job.render(), buf: null, ctx: null });
      this.renders++;
    }
    if (this.queue.length > 0) this.pump();
    else this.onReady();
  }
}

export function toBuffer(ctx: BaseAudioContext, samples: Samples, rate: number): AudioBuffer {
  const buffer = ctx.createBuffer(1, samples.length, rate);
  buffer.copyToChannel(samples, 0);
  return buffer;
}
