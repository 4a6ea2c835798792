/*
 * Turns growing packet and byte counters into rates per second. Callers pass totals and a time in
 * milliseconds to sample(); a call within a second of the kept sample changes nothing, so the last
 * rates stand.
 */
import type { NetStats } from '#wire/netStats';

type Counters = Pick<NetStats, 'packetsIn' | 'packetsOut' | 'bytesIn' | 'bytesOut'>;

const sampleMs = 1000;

/** Makes rates per second out of counters that grow, and start anew with every match. */
export class NetRates {
  pktIn = 0;
  pktOut = 0;
  kbIn = 0;
  kbOut = 0;
  private last: (Counters & { t: number }) | null = null;

  sample({ packetsIn, packetsOut, bytesIn, bytesOut }: Readonly<Counters>, now: number): void {
    const { last } = this;
    if (last && now - last.t < sampleMs) return;
    if (last) {
      const seconds = (now - last.t) / 1000;
      // A counter that fell below its kept value gives 0, not a negative rate.
      const rate = (count: number, before: number): number => Math.max(0, count - before) / seconds;
      this.pktIn = rate(packetsIn, last.packetsIn);
      this.pktOut = rate(packetsOut, last.packetsOut);
      this.kbIn = rate(bytesIn, last.bytesIn) / 1024;
      this.kbOut = rate(bytesOut, last.bytesOut) / 1024;
    }
    this.last = { t: now, packetsIn, packetsOut, bytesIn, bytesOut };
  }
}
