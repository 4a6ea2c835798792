/** How one play of a recorded sound is drawn from its takes: which one, from where, how high and how loud. */

export function peakLevel(samples: Float32Array): number {
  let peak = 0;
  for (const sample of samples) peak = Math.max(peak, Math.abs(sample));
  return peak;
}

const headroomS = 0.0005; // a start right on the flank would click

/** Seconds of silence that an encoder put before the sound; a stroke must not come late. */
export function findOnset(
  samples: Float32Array,
  sampleRate: number,
  threshold = 0.05,
  windowS = 0.06,
): number {
  const peak = peakLevel(samples);
  if (peak === 0) return 0;
  const end = Math.min(samples.length, Math.ceil(windowS * sampleRate));
  for (let i = 0; i < end; i++) {
    if (Math.abs(samples[i]) >= threshold * peak) return Math.max(0, i / sampleRate - headroomS);
  }
  return windowS;
}

/** The gain, cut so far that the sample stays below full scale at full volume. */
export function clipSafeGain(gain: number, peak: number, master = 0.8, limit = 0.97): number {
  return peak <= 0 ? gain : Math.min(gain, limit / (peak * master));
}

/** `u1` and `u2` are uniform in 0 to 1. */
export function soundJitter(
  u1: number,
  u2: number,
  cents: number,
  dB: number,
): { rate: number; gain: number } {
  return { rate: 2 ** (((2 * u1 - 1) * cents) / 1200), gain: 10 ** (((2 * u2 - 1) * dB) / 20) };
}

/** Never the one that played last (-1 for none), as long as there is another. */
export function pickVariant(count: number, last: number, u: number): number {
  if (count <= 1) return 0;
  if (last < 0 || last >= count) return Math.floor(u * count);
  const pick = Math.floor(u * (count - 1));
  return pick < last ? pick : pick + 1;
}
