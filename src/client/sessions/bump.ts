import { clientConfig } from '#clientConfig';
import { curves, motionLevel, tryAnimate } from '#ui/hud/motion';

/** A short swell of a figure that has just grown. */
export function bump(element: Element): void {
  if (motionLevel() !== 'full') return;
  const timing = { duration: clientConfig.hudFx.scoreFlashMs, easing: curves.easeOut };
  tryAnimate(element, [{ scale: 1.35 }, { scale: 1 }], timing);
}
