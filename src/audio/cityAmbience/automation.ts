/** Changing a parameter that is already on its way somewhere, without a jump. Times are the graph's, in seconds. */

/** Forgets what was planned from `time` on and stays at the value reached by then. */
function holdParam(param: AudioParam, time: number): void {
  if (typeof param.cancelAndHoldAtTime === 'function') {
    param.cancelAndHoldAtTime(time);
    return;
  }
  const { value } = param;
  param.cancelScheduledValues(time);
  param.setValueAtTime(value, time);
}

export function fadeToSilence(param: AudioParam, now: number, durationS: number): void {
  const { value } = param;
  holdParam(param, now);
  param.setValueAtTime(value, now); // a straight line starts at the last event, however long ago that was
  param.linearRampToValueAtTime(0, now + durationS);
}

interface Approach {
  to: number;
  afterS?: number; // from now
  tau: number; // s
}

/** Heads for each value in turn. */
export function approach(param: AudioParam, now: number, ...steps: readonly Approach[]): void {
  holdParam(param, now);
  for (const { to, afterS = 0, tau } of steps) param.setTargetAtTime(to, now + afterS, tau);
}

/** Starts at `from` and goes in straight lines. */
export function bend(
  param: AudioParam,
  now: number,
  from: number,
  ...points: readonly (readonly [value: number, afterS: number])[]
): void {
  holdParam(param, now);
  param.setValueAtTime(from, now);
  for (const [value, afterS] of points) param.linearRampToValueAtTime(value, now + afterS);
}
