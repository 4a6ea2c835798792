/** What only the phone app tells product analytics. */

import { isNative } from '#device/platform';
import { releaseKeepAwake } from '#device/shellAwake';
import { productEvent } from '#net/productAnalytics';
import type { Arena } from '#render/Arena';

export function shellEvent(name: string, props: Readonly<Record<string, unknown>> = {}): void {
  if (isNative) productEvent(name, props);
}

/** In the menus the phone may sleep. If something still keeps it awake, we want to know. */
export async function letScreenSleep(at: 'boot' | 'menu'): Promise<void> {
  const found = await releaseKeepAwake();
  if (!found) return;
  const { held, keptAwake } = found;
  shellEvent('wake_lock', { state: 'off', at, held, ...(keptAwake !== null && { kept_awake: keptAwake }) });
}

export function reportFrameTimes(arena: Arena, mode: string): void {
  const stats = isNative && arena.frameStats();
  if (stats) shellEvent('webview_perf', { ...stats, mode });
}
