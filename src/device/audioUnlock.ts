/**
 * Browsers let a page sound only after a gesture, and differ in what counts: a mouse does when it presses, a finger when
 * it is lifted. So every gesture tries, until there is sound. Some browsers fall silent again while the page is away.
 */

const gestures = ['pointerdown', 'pointerup', 'touchend', 'click', 'keydown'] as const;
const capture = true; // some buttons keep presses to themselves

export function unlockAudioOnGesture(unlock: () => void, isRunning: () => boolean): void {
  const tryUnlock = (): void => {
    unlock();
    if (isRunning()) for (const gesture of gestures) removeEventListener(gesture, tryUnlock, { capture });
  };
  const listen = (): void => {
    for (const gesture of gestures) addEventListener(gesture, tryUnlock, { capture, passive: true });
  };
  listen();
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible' && !isRunning()) listen();
  });
}
