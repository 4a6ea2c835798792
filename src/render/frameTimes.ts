/** How frame times are summed up and compared. All in milliseconds. */

/** The mean without the fastest and the slowest tenth. Sorts the times in place. */
export function trimmedMean(times: Float64Array): number {
  times.sort();
  const cut = Math.floor(times.length * 0.1);
  let sum = 0;
  for (let i = cut; i < times.length - cut; i++) sum += times[i];
  return sum / Math.max(1, times.length - 2 * cut);
}

/** Slow, and clearly slower than it was. */
export function framesGotSlower(before: number, after: number): boolean {
  return after > 20 && after > 1.25 * before && after > before + 3;
}
