import { expect, it } from 'vitest';
import { detectPlatform, type NativeBridge, webviewVersion } from './platform';
import { isTouchDevice } from './touchDevice';

const bridge = (isNative: boolean, platform: string): NativeBridge => ({
  isNativePlatform: () => isNative,
  getPlatform: () => platform,
});
const broken: NativeBridge = {
  isNativePlatform: () => {
    throw new Error('not ready');
  },
  getPlatform: () => 'ios',
};

it.each([
  ['a browser', 'web', undefined, 'Mozilla/5.0 (iPad)', 'web'],
  ['a browser beside a bridge that says so', 'web', bridge(false, 'web'), 'Mozilla/5.0', 'web'],
  ['the app by its user agent', 'web', undefined, 'Mozilla/5.0 (iPad) KestrovaApp/3', 'ios'],
  ['a word that only looks like it', 'web', undefined, 'NotKestrovaApp', 'web'],
  ['the app by its bridge', 'web', bridge(true, 'android'), 'Mozilla/5.0 (iPad) KestrovaApp', 'android'],
  ['the app with a broken bridge', 'native', broken, 'Mozilla/5.0 (Linux; Android 14)', 'android'],
])('tells %s', (_, build, native, agent, platformName) => {
  expect(detectPlatform(build, native, agent)).toEqual({ isNative: platformName !== 'web', platformName });
});

it.each([
  ['Mozilla/5.0 AppleWebKit/537.36 Chrome/126.0.1 Safari/537.36', '126'],
  ['Mozilla/5.0 AppleWebKit/605.1.15 Mobile', 'webkit-605.1.15'],
  ['curl', ''],
])('reads the web view of %s', (agent, version) => expect(webviewVersion(agent)).toBe(version));

const mouse = { coarse: false, hoverNone: false, touchPoints: 0, touchEvents: false, mobileOs: false };

it.each([
  ['a mouse', mouse, false],
  ['a laptop with a touch screen', { ...mouse, touchPoints: 10, touchEvents: true }, false],
  ['a phone', { coarse: true, hoverNone: true, touchPoints: 5, touchEvents: true, mobileOs: true }, true],
  ['a tablet with a mouse', { ...mouse, touchPoints: 5, mobileOs: true }, true],
  ['a page without a mouse attached', { ...mouse, hoverNone: true }, false],
])('%s', (_, probe, touch) => expect(isTouchDevice(probe)).toBe(touch));
