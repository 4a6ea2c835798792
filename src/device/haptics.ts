/** A short buzz under the finger: for the player's own hits, and for what the menus want felt. */

import { clientConfig } from '#clientConfig';
import { isNative } from './platform';
import { type ImpactStrength, loadedPlugins } from './shellPlugins';

const impactMs: Readonly<Record<ImpactStrength, number>> = { light: 10, medium: 18, heavy: 25 };
const { buzzMs, smashBuzzMs } = clientConfig.pad;
const { smashSpeed } = clientConfig.visuals.fx;

const hapticFeedback = {
  supported(): boolean {
    return isNative || (typeof navigator !== 'undefined' && 'vibrate' in navigator);
  },
  vibrate(ms: number): void {
    if (isNative) loadedPlugins()?.haptics.vibrate(ms).catch(ignore);
    else vibrateHere(ms);
  },
  impact(strength: ImpactStrength): void {
    if (isNative) loadedPlugins()?.haptics.impact(strength).catch(ignore);
    else vibrateHere(impactMs[strength]);
  },
};

let hitsBuzz = false;

export function setVibration(on: boolean): void {
  hitsBuzz = on && hapticFeedback.supported();
}

export function canVibrate(): boolean {
  return hapticFeedback.supported();
}

/** For a hit of the player, with the ball's speed in m/s. */
export function buzzHit(speed: number): void {
  if (!hitsBuzz || !(speed > 0)) return;
  const isSmash = speed >= smashSpeed;
  if (isNative) hapticFeedback.impact(isSmash ? 'heavy' : 'light');
  else vibrateHere(isSmash ? smashBuzzMs : buzzMs);
}

function vibrateHere(ms: number): void {
  try {
    navigator.vibrate(ms);
  } catch {
    // Some browsers lack it.
  }
}

const ignore = (): void => {};
