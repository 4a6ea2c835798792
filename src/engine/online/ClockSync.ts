/**
 * How far the host's clock is ahead of ours, and how long a packet takes there and back.
 *
 * Each probe tells both. A probe that was held up tells the wrong offset, so the quickest few of the latest decide.
 */

interface Sample {
  rtt: number; // ms
  offset: number; // ms
}

const kept = 24;
const quickest = 5;
const enough = 5; // samples that make an estimate
const smoothing = 0.15;

export class ClockSync {
  rtt = 0; // ms, smoothed
  jitter = 0; // ms, smoothed deviation of the round trip
  offset = 0; // ms, host time minus local time
  count = 0; // probes answered so far
  private readonly samples: Sample[] = []; // oldest first

  get ready(): boolean {
    return this.count >= enough;
  }

  /** `sent` and `received` are of our clock, `answered` of the host's. */
  addSample(sent: number, answered: number, received: number): void {
    const rtt = Math.max(0, received - sent);
    const { samples } = this;
    samples.push({ rtt, offset: answered + rtt / 2 - received });
    if (samples.length > kept) samples.shift();
    this.count += 1;

    if (this.count === 1) {
      this.rtt = rtt;
    } else {
      this.jitter += (Math.abs(rtt - this.rtt) - this.jitter) * smoothing;
      this.rtt += (rtt - this.rtt) * smoothing;
    }
    const best = [...samples].sort((a, b) => a.rtt - b.rtt).slice(0, quickest);
    this.offset = best.reduce((sum, { offset }) => sum + offset, 0) / best.length;
  }
}
