/** How much may move, and the curves along which it does. */

export type MotionLevel = 'full' | 'reduced' | 'off'; // reduced: fades only; off: the end state at once

export const curves = {
  overshoot: 'cubic-bezier(0.2, 0.9, 0.25, 1.12)', // arrives
  easeOut: 'cubic-bezier(0.22, 0.8, 0.3, 1)',
  easeIn: 'cubic-bezier(0.5, 0, 0.75, 0.3)', // leaves
} as const;

let reducedMotion: MediaQueryList | null | undefined; // asked once, then read live

export function motionLevel(): MotionLevel {
  if (document.hidden) return 'off';
  reducedMotion ??= window.matchMedia?.('(prefers-reduced-motion: reduce)') ?? null;
  return reducedMotion?.matches ? 'reduced' : 'full';
}

/** Null where elements can't be animated: what would have moved then simply stands at its end. */
export function tryAnimate(
  element: Element,
  keyframes: Keyframe[],
  timing: KeyframeAnimationOptions,
): Animation | null {
  return typeof element.animate === 'function' ? element.animate(keyframes, timing) : null;
}
