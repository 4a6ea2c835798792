/** How strong the effects are at a time. All times are seconds, unless a name says otherwise. */
import { clientConfig } from '#clientConfig';

const { table, paddle } = clientConfig.visuals.looks.pictureFx;

interface Wave {
  readonly periodS: number;
  readonly lo: number;
  readonly hi: number;
}

interface Flash {
  readonly flashMs: number;
  readonly fadeMs: number;
}

export function waveAt(timeS: number, { periodS, lo, hi }: Wave): number {
  return lo + (hi - lo) * (0.5 - 0.5 * Math.cos((2 * Math.PI * timeS) / periodS));
}

/** Full for a moment after a contact, then back to the base. */
export function flashAfter(sinceS: number, base: number, { flashMs, fadeMs }: Flash): number {
  const fading = (1000 * sinceS - flashMs) / fadeMs;
  if (fading >= 1) return base;
  return fading < 0 ? 1 : 1 - (1 - base) * fading;
}

/** Null once it has gone; its diameter in ball diameters. */
export function rippleSize(ageS: number): number | null {
  const { ms, from, to } = table.ripple;
  const left = 1 - (1000 * ageS) / ms;
  return left > 0 ? from + (to - from) * (1 - left * left) : null;
}

export const rippleOpacity = (ageS: number): number =>
  table.ripple.opacity * (1 - (1000 * ageS) / table.ripple.ms);

/** How far the band has come, 0 to 1; null while it rests. */
export function sweepShare(timeS: number): number | null {
  return crossing(timeS, table.sweep.periodS, table.sweep.travelS);
}

export const sweepOpacity = (share: number): number =>
  table.sweep.opacity * Math.min(1, 6 * share, 6 * (1 - share));

export function sparkleOpacity(ageS: number, lifeS: number): number {
  return ageS < lifeS ? table.sparkle.opacity * Math.sin((Math.PI * ageS) / lifeS) : 0;
}

/** Where the band is, as a share of the paddle's width, from beside it to beyond; null while it rests. */
export function shimmerPlace(timeS: number): number | null {
  const share = crossing(timeS, paddle.shimmer.periodS, paddle.shimmer.sweepS);
  return share === null ? null : -0.4 + 1.8 * share;
}

function crossing(timeS: number, periodS: number, travelS: number): number | null {
  const share = (timeS % periodS) / travelS;
  return share < 1 ? share : null;
}
