/** Milliseconds on a clock that the page and its worker share: each adds its own time origin. */
export function wallClockMs(): number {
  return performance.timeOrigin + performance.now();
}
