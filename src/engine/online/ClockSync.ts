/**
 * How far the host's clock is ahead of ours, and how long a packet takes there and back.
 *
 * Each probe tells both. A probe that was held up tells the wrong offset, so the quickest few of the latest decide.
 * A clock may stand still while its device sleeps: what was measured before no longer counts.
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
  private samples: Sample[] = []; // oldest first

  get ready(): boolean {
    return this.count >= enough;
  }

  /** Whether a probe was answered since the link came up. */
  get isMeasured(): boolean {
    return this.samples.length > 0;
  }

  /** When a link is lost: the devices may sleep until the next one. */
  forget(): void {
    this.samples.length = 0;
  }

  /** `sent` and `received` are of our clock, `answered` of the host's. */
  addSample(sent: number, answered: number, received: number): void {
    const rtt = Math.max(0, received - sent);
    const offset = answered + rtt / 2 - received;
    const isPossible = (old: Sample): boolean => Math.abs(old.offset - offset) <= old.rtt + rtt;
    this.samples = this.samples.filter(isPossible).slice(1 - kept);
    this.samples.push({ rtt, offset });
    this.count += 1;

    if (this.count === 1) {
      this.rtt = rtt;
    } else {
      this.jitter += (Math.abs(rtt - this.rtt) - this.jitter) * smoothing;
      this.rtt += (rtt - this.rtt) * smoothing;
    }
    const best = [...this.samples].sort((a, b) => a.rtt - b.rtt).slice(0, quickest);
    this.offset = best.reduce((sum, sample) => sum + sample.offset, 0) / best.length;
  }
}
