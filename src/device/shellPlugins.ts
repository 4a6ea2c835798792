/**
 * The phone app around the page, as the game sees it. A call that fails, or a shell that isn't there, costs the native
 * nicety and nothing else.
 */

import { isNative } from './platform';
import { PlatformError } from './shellErrors';

interface Bars {
  hide(): Promise<void>;
  show(): Promise<void>;
}

export type Unsubscribe = () => void;

export type ImpactStrength = 'light' | 'medium' | 'heavy';

export interface ShellPlugins {
  systemBars: Bars;
  statusBar: Bars & { setDark(): Promise<void> };
  splash: { hide(fadeMs: number): Promise<void> };
  splashGate: { hide(): Promise<void> } | null; // the app's own splash, in newer versions of the app
  app: {
    onBackButton(fn: () => void): Promise<Unsubscribe>;
    onActiveChange(fn: (active: boolean) => void): Promise<Unsubscribe>;
    onLink(fn: (url: string) => void): Promise<Unsubscribe>;
    launchLink(): Promise<string | null>;
    minimize(): Promise<void>;
  };
  browser: { open(url: string): Promise<void> };
  haptics: { vibrate(ms: number): Promise<void>; impact(strength: ImpactStrength): Promise<void> };
  keepAwake: { on(): Promise<void>; off(): Promise<void>; isOn(): Promise<boolean> };
}

export interface DeviceDetails {
  model: string;
  osVersion: string;
}

export interface GoogleSheet {
  initialize(webClientId: string): Promise<void>;
  signIn(): Promise<string | null>; // the ID token; raises SignInCancelled
}

/** What binds the game to a shell. The plugins come as one set; the rest loads when it is first needed. */
export interface ShellBridge {
  loadPlugins(): Promise<ShellPlugins>;
  deviceDetails(): Promise<DeviceDetails>;
  loadGoogleSheet(): Promise<GoogleSheet>;
}

export async function loadBridge(): Promise<ShellBridge> {
  // Only the app's build sets this, so that no other carries the bridge.
  if (import.meta.env.KESTROVA_NATIVE && isNative) return (await import('./shellBridge')).shellBridge;
  throw new PlatformError('not-available', 'Not in the app.');
}

let loading: Promise<ShellPlugins> | null = null;
let loaded: ShellPlugins | null = null;

export function loadBridgePlugins(): Promise<ShellPlugins> {
  loading ??= loadOnce();
  return loading;
}

async function loadOnce(): Promise<ShellPlugins> {
  const bridge = await loadBridge();
  loaded = await bridge.loadPlugins();
  return loaded;
}

/** For what can't wait, such as a buzz under the finger. */
export function loadedPlugins(): ShellPlugins | null {
  return loaded;
}

export async function withPlugins(act: (plugins: ShellPlugins) => unknown): Promise<void> {
  try {
    await act(await loadBridgePlugins());
  } catch {
    // The game plays on without it.
  }
}

/** Dropping a subscription before the shell has made it drops it as soon as it exists. */
export function subscribe(connect: (plugins: ShellPlugins) => Promise<Unsubscribe>): Unsubscribe {
  let dropped = false;
  let drop: Unsubscribe | null = null;
  void withPlugins(async (plugins) => {
    if (dropped) return;
    drop = await connect(plugins);
    if (dropped) drop();
  });
  return () => {
    dropped = true;
    drop?.();
  };
}
