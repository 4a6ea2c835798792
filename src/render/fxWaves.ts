/** The courses that light effects and shakes take. `k` is the share of the time that has passed. */

/** From 0 at one speed to 1 at another, with soft ends; 0 for a speed that is no number. */
export function smoothRamp(from: number, to: number, value: number): number {
  if (!Number.isFinite(value)) return 0;
  const t = Math.min(1, Math.max(0, (value - from) / (to - from || 1)));
  return t * t * (3 - 2 * t);
}

/** Jumps up, eases back. */
export function kickCourse(k: number): number {
  if (!(k > 0 && k < 1)) return 0;
  return k < 0.15 ? k / 0.15 : (1 - (k - 0.15) / 0.85) ** 2;
}

/** Swings out. */
export function decayingWave(k: number, cycles: number, phase: number): number {
  if (!(k >= 0 && k < 1)) return 0;
  return (1 - k) ** 2 * Math.sin(2 * Math.PI * cycles * k + phase);
}
