/** The racket packets of the last second, for the figures of the link: what got lost, and the longest silence. */

const keptMs = 1000;
const most = 256; // twice what an honest second brings
const enough = 10; // to speak of a loss

export class RacketArrivals {
  private readonly times: number[] = []; // ms, oldest first
  private readonly ticks: number[] = []; // of the same packets

  add(now: number, tick: number): void {
    const { times, ticks } = this;
    if (ticks.includes(tick)) return; // it came twice
    times.push(now);
    ticks.push(tick);
    while (times[0] < now - keptMs || times.length > most) {
      times.shift();
      ticks.shift();
    }
  }

  /** Share of the packets that never came, 0 to 1. */
  get loss(): number {
    const { ticks } = this;
    if (ticks.length < enough) return 0;
    let lowest = ticks[0];
    let highest = ticks[0];
    for (const tick of ticks) {
      lowest = Math.min(lowest, tick);
      highest = Math.max(highest, tick);
    }
    return 1 - ticks.length / (highest - lowest + 1);
  }

  /** The longest time without a packet, up to now; 0 when the last second brought none. */
  maxGapMs(now: number): number {
    let longest = 0;
    let last: number | null = null;
    for (const time of this.times) {
      if (time < now - keptMs) continue;
      if (last !== null) longest = Math.max(longest, time - last);
      last = time;
    }
    return last === null ? 0 : Math.max(longest, now - last);
  }
}
