/** Binds the game to the shell's plugins. Nothing else imports them. */

import { App } from '@capacitor/app';
import { Browser } from '@capacitor/browser';
import { Capacitor, registerPlugin, SystemBars } from '@capacitor/core';
import { Haptics, ImpactStyle } from '@capacitor/haptics';
import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar, Style } from '@capacitor/status-bar';
import { KeepAwake } from '@capacitor-community/keep-awake';
import { SignInCancelled } from './shellErrors';
import type { GoogleSheet, ImpactStrength, ShellBridge, ShellPlugins, Unsubscribe } from './shellPlugins';

const impactStyles: Readonly<Record<ImpactStrength, ImpactStyle>> = {
  light: ImpactStyle.Light,
  medium: ImpactStyle.Medium,
  heavy: ImpactStyle.Heavy,
};

/**
 * Turns a listener handle into a plain function. The removal is started but not awaited, since an
 * Unsubscribe returns nothing to wait for.
 */
const dropOf =
  (handle: { remove(): Promise<void> }): Unsubscribe =>
  () =>
    void handle.remove();

/**
 * Fits the plugins to the game's own small interface: plain arguments go in, and results and
 * events are unwrapped to the one value the game uses.
 */
function makePlugins(): ShellPlugins {
  // Asked first because not every app has this plugin. Null sends hideSplash straight to the
  // standard splash.
  const hasGate = Capacitor.isPluginAvailable('SplashGate');
  return {
    systemBars: SystemBars,
    statusBar: {
      hide: () => StatusBar.hide(),
      show: () => StatusBar.show(),
      setDark: () => StatusBar.setStyle({ style: Style.Dark }),
    },
    splash: { hide: (fadeOutDuration) => SplashScreen.hide({ fadeOutDuration }) },
    splashGate: hasGate ? registerPlugin<{ hide(): Promise<void> }>('SplashGate') : null,
    app: {
      onBackButton: async (fn) => dropOf(await App.addListener('backButton', () => fn())),
      onActiveChange: async (fn) =>
        dropOf(await App.addListener('appStateChange', ({ isActive }) => fn(isActive))),
      onLink: async (fn) => dropOf(await App.addListener('appUrlOpen', ({ url }) => fn(url))),
      // An app that wasn't started by a link has no launch address, which becomes null here.
      launchLink: async () => (await App.getLaunchUrl())?.url ?? null,
      minimize: () => App.minimizeApp(),
    },
    browser: { open: (url) => Browser.open({ url }) },
    haptics: {
      vibrate: (duration) => Haptics.vibrate({ duration }),
      impact: (strength) => Haptics.impact({ style: impactStyles[strength] }),
    },
    keepAwake: {
      on: () => KeepAwake.keepAwake(),
      off: () => KeepAwake.allowSleep(),
      isOn: async () => (await KeepAwake.isKeptAwake()).isKeptAwake,
    },
  };
}

/**
 * The sign-in plugin is imported only when this is called, so starting the game doesn't load it.
 */
async function loadGoogleSheet(): Promise<GoogleSheet> {
  const { SocialLogin } = await import('@capgo/capacitor-social-login');
  return {
    initialize: (webClientId) => SocialLogin.initialize({ google: { webClientId, mode: 'online' } }),
    signIn: async () => {
      try {
        const { result } = await SocialLogin.login({ provider: 'google', options: {} });
        // Only an answer of the online kind carries the ID token in this form; for another kind
        // the caller gets null.
        return result.responseType === 'online' ? result.idToken : null;
      } catch (error) {
        // Closing the sheet arrives as an error like any other. It gets its own class so that
        // callers can tell it from a real failure, which is passed on unchanged.
        throw isCancel(error) ? new SignInCancelled() : error;
      }
    },
  };
}

/**
 * Goes by the error's code, not its class or message, and first makes sure that there is an object
 * with a code to look at.
 */
function isCancel(error: unknown): boolean {
  return typeof error === 'object' && error !== null && 'code' in error && error.code === 'USER_CANCELLED';
}

export const shellBridge: ShellBridge = {
  loadPlugins: async () => makePlugins(),
  // Also imported on demand, and separate from the plugin set, so a failure here doesn't spoil the
  // others.
  deviceDetails: async () => (await import('@capacitor/device')).Device.getInfo(),
  loadGoogleSheet,
};
