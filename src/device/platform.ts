/**
 * Where the game runs: in a browser, or in the phone app, whose web view shows the same page. The app's user agent
 * carries the word KestrovaApp; its native bridge, when it is there, knows better.
 */

import { buildSettings } from '#buildSettings';

type PlatformName = 'web' | 'android' | 'ios';

interface Platform {
  isNative: boolean;
  platformName: PlatformName;
}

/** What the app's web view puts on the page before any script runs. */
export interface NativeBridge {
  isNativePlatform(): boolean;
  getPlatform(): string;
}

declare global {
  var Capacitor: NativeBridge | undefined;
}

export function detectPlatform(
  buildPlatform: string,
  bridge: NativeBridge | undefined,
  userAgent: string,
): Platform {
  const answer = askBridge(bridge);
  const name = answer.name;
  if (answer.isNative && (name === 'android' || name === 'ios'))
    return { isNative: true, platformName: name };
  if (!answer.isNative && buildPlatform !== 'native' && !/\bKestrovaApp\b/.test(userAgent)) {
    return { isNative: false, platformName: 'web' };
  }
  return { isNative: true, platformName: /iPhone|iPad|iPod/.test(userAgent) ? 'ios' : 'android' };
}

function askBridge(bridge: NativeBridge | undefined): { isNative: boolean; name: string } {
  try {
    return { isNative: bridge?.isNativePlatform() === true, name: bridge?.getPlatform() ?? '' };
  } catch {
    return { isNative: false, name: '' };
  }
}

const userAgent = typeof navigator === 'undefined' ? '' : navigator.userAgent;

export const { isNative, platformName } = detectPlatform(
  buildSettings.platform,
  globalThis.Capacitor,
  userAgent,
);

export function isAndroid(): boolean {
  return platformName === 'android';
}

export function isIos(): boolean {
  return platformName === 'ios';
}

/** The engine's version, for telling apart the many web views of phones. */
export function webviewVersion(agent: string = userAgent): string {
  const chrome = /Chrome\/(\d+)/.exec(agent);
  if (chrome) return chrome[1];
  const webkit = /AppleWebKit\/([\d.]+)/.exec(agent);
  return webkit ? `webkit-${webkit[1]}` : '';
}

/** The game's public address. In the app the page itself comes from the phone. */
export function siteBase(): string {
  return isNative ? buildSettings.siteUrl.replace(/\/+$/, '') : location.origin;
}

/** An absolute link into the game; `query` starts with "?". */
export function siteLink(query: string): string {
  return isNative ? `${siteBase()}/${query}` : `${location.origin}${location.pathname}${query}`;
}
