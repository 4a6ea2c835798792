/** The cover that the start page paints before any script has arrived, and the marks of what happens behind it. */

import { isNative } from '#device/platform';

const longestFadeMs = 500;
const longestIconWaitMs = 300;

/** In the phone app only, where a start can't be watched in any other way. */
export function bootMark(name: string): void {
  if (!isNative) return;
  try {
    performance.mark(`kestrova:${name}`);
    console.info(`[boot] ${name} ${Math.round(performance.now())} ms`);
  } catch {
    // A start without marks is a start all the same.
  }
}

export function liftBootCover(): void {
  const cover = document.getElementById('boot');
  if (!cover) return;
  const remove = (): void => cover.remove();
  cover.classList.add('gone');
  cover.addEventListener('transitionend', remove, { once: true });
  setTimeout(remove, longestFadeMs);
}

export function afterTwoFrames(callback: () => void): void {
  requestAnimationFrame(() => requestAnimationFrame(callback));
}

/** Settles when the cover shows the app's icon: the splash of the phone shell may give way to it then. */
export async function waitBootMark(): Promise<void> {
  const icon = document.querySelector<HTMLImageElement>('#boot .boot-mark');
  if (!icon) return;
  const timeout = new Promise((resolve) => setTimeout(resolve, longestIconWaitMs));
  await Promise.race([icon.decode().catch(() => {}), timeout]);
  await new Promise<void>(afterTwoFrames);
}
