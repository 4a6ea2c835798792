/**
 * Keeps the phone's screen on during a match. The web view's own wake lock comes first; where it is refused, the
 * shell does it.
 */

import { isNative } from './platform';
import { serialQueue } from './serialQueue';
import { withPlugins } from './shellPlugins';

type KeepAwakeWay = 'wakelock' | 'plugin';

/** What was found when the menus came back. */
interface KeepAwakeRelease {
  held: boolean;
  keptAwake: boolean | null; // by the shell's own account; null when it didn't say
}

const enqueue = serialQueue();
let settled: Promise<void> = Promise.resolve(); // when all that was asked for is done
let wanted = false;
let lock: WakeLockSentinel | null = null;
let usesPlugin = false;
let isWatching = false;
let report: (way: KeepAwakeWay) => void = () => {};

export function setKeepAwakeReporter(reporter: (way: KeepAwakeWay) => void): void {
  report = reporter;
}

export function setKeepAwake(on: boolean): Promise<void> {
  if (!isNative || on === wanted) return settled;
  wanted = on;
  watchVisibility();
  settled = enqueue(on ? acquire : release);
  return settled;
}

/** Makes sure that the screen may sleep in the menus. Null while a match wants it on. */
export async function releaseKeepAwake(): Promise<KeepAwakeRelease | null> {
  if (!isNative || wanted) return null;
  let found: KeepAwakeRelease | null = null;
  settled = enqueue(async () => {
    if (wanted) return;
    const held = lock !== null || usesPlugin;
    usesPlugin = false;
    await releaseLock();
    let keptAwake: boolean | null = null;
    await withPlugins(async ({ keepAwake }) => {
      keptAwake = await keepAwake.isOn().catch(() => null);
      if (!wanted) await keepAwake.off();
    });
    found = { held, keptAwake };
  });
  await settled;
  return found;
}

async function acquire(): Promise<void> {
  if (await takeLock()) {
    report('wakelock');
    return;
  }
  usesPlugin = true;
  report('plugin');
  await withPlugins(({ keepAwake }) => keepAwake.on());
}

async function release(): Promise<void> {
  await releaseLock();
  if (!usesPlugin) return;
  usesPlugin = false;
  await withPlugins(({ keepAwake }) => keepAwake.off());
}

async function takeLock(): Promise<boolean> {
  try {
    const taken = await navigator.wakeLock.request('screen');
    lock = taken;
    taken.addEventListener('release', () => {
      if (lock === taken) lock = null;
    });
    return true;
  } catch {
    return false;
  }
}

async function releaseLock(): Promise<void> {
  const held = lock;
  lock = null;
  await held?.release().catch(() => {});
}

/** The system takes the lock away whenever the page is hidden. */
function watchVisibility(): void {
  if (isWatching) return;
  isWatching = true;
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState !== 'visible') return;
    settled = enqueue(async () => {
      if (wanted && !lock) await takeLock();
    });
  });
}
