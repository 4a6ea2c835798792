/**
 * Browsers let a page sound only after a gesture. One press is enough there; the web view of the phone app also falls
 * silent again when the app was away, and doesn't count every kind of gesture.
 */

import { isNative } from './platform';

const appGestures = ['pointerdown', 'pointerup', 'touchend', 'click', 'keydown'] as const;

export function unlockAudioOnGesture(unlock: () => void, isRunning: () => boolean): void {
  if (!isNative) {
    addEventListener('pointerdown', unlock, { once: true, capture: true }); // some buttons keep presses to themselves
    return;
  }
  const tryUnlock = (): void => {
    unlock();
    if (isRunning()) for (const gesture of appGestures) removeEventListener(gesture, tryUnlock);
  };
  const listen = (): void => {
    for (const gesture of appGestures) addEventListener(gesture, tryUnlock, { passive: true });
  };
  listen();
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible' && !isRunning()) listen();
  });
}
