/** What the phone tells the game: its back button and whether the app is in front. And the few things it is told. */

import { isAndroid, isNative } from './platform';
import { type DeviceDetails, loadBridge, subscribe, type Unsubscribe, withPlugins } from './shellPlugins';

const nothingToDrop: Unsubscribe = () => {};
const splashFadeMs = 200;

export function listenBackButton(fn: () => void): Unsubscribe {
  return isNative ? subscribe(({ app }) => app.onBackButton(fn)) : nothingToDrop;
}

export function listenAppState(fn: (active: boolean) => void): Unsubscribe {
  return isNative ? subscribe(({ app }) => app.onActiveChange(fn)) : nothingToDrop;
}

export async function minimizeAndroidApp(): Promise<void> {
  if (isAndroid()) await withPlugins(({ app }) => app.minimize());
}

export async function hideSplash(): Promise<void> {
  if (!isNative) return;
  await withPlugins(async ({ splash, splashGate }) => {
    const isHidden =
      splashGate &&
      (await splashGate
        .hide()
        .then(() => true)
        .catch(() => false));
    if (!isHidden) await splash.hide(splashFadeMs);
  });
}

/** Null in a browser, which keeps such things to itself. */
export async function deviceInfo(): Promise<DeviceDetails | null> {
  if (!isNative) return null;
  try {
    const { model, osVersion } = await (await loadBridge()).deviceDetails();
    return { model, osVersion };
  } catch {
    return null;
  }
}
