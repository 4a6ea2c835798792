/**
 * The phone's status and navigation bars, hidden during a match. The system brings them back when it likes: after a
 * visit to another app, a turn of the phone, a swipe from the edge.
 */

import { isNative } from './platform';
import { serialQueue } from './serialQueue';
import { setKeepAwake } from './shellAwake';
import { withPlugins } from './shellPlugins';

const resizeSettlesMs = 250;
const turnSettlesMs = 400;

const enqueue = serialQueue();
let immersive = false; // the bars should be hidden
let maybeShown = false; // the system may have brought them back

export function setImmersive(on: boolean): Promise<void> {
  if (!isNative) return Promise.resolve();
  immersive = on;
  return on ? hideBars() : showBars();
}

export async function reapplyImmersive(): Promise<void> {
  if (!immersive) return;
  maybeShown = false;
  await hideBars();
}

export function markBarsShown(): void {
  maybeShown = true;
}

/** A match has the whole screen and keeps it on. */
export async function setMatchMode(on: boolean): Promise<void> {
  if (isNative) await Promise.all([setKeepAwake(on), setImmersive(on)]);
}

export function watchSystemBars(doc: Document, win: Window): void {
  let resizeTimer: ReturnType<typeof setTimeout> | undefined;
  doc.addEventListener('visibilitychange', () => {
    if (doc.visibilityState === 'hidden') markBarsShown();
    else void reapplyImmersive();
  });
  win.addEventListener('resize', () => {
    clearTimeout(resizeTimer);
    if (immersive) resizeTimer = setTimeout(reapplyImmersive, resizeSettlesMs);
  });
  const hideAgain = (): void => {
    if (maybeShown) void reapplyImmersive();
  };
  win.addEventListener('pointerdown', hideAgain, { capture: true });
}

/** Some web views learn the safe areas only when a bar moves. So it moves once. */
export function fixSafeArea(doc: Document, win: Window): void {
  const fix = (): void => {
    const { style } = doc.documentElement;
    const edges = ['--safe-area-inset-top', '--safe-area-inset-bottom'];
    if (immersive || edges.some((edge) => style.getPropertyValue(edge) !== '')) return;
    void hideBars();
    void showBars();
  };
  win.requestAnimationFrame(() => win.requestAnimationFrame(fix));
  win.addEventListener('orientationchange', () => setTimeout(fix, turnSettlesMs));
}

const hideBars = (): Promise<void> => moveBars('hide');
const showBars = (): Promise<void> => moveBars('show');

function moveBars(how: 'hide' | 'show'): Promise<void> {
  return enqueue(() =>
    withPlugins(({ systemBars, statusBar }) => systemBars[how]().catch(() => statusBar[how]())),
  );
}
