import { expect, it } from 'vitest';
import { fullscreenMode, onFullscreenChange } from './fullscreen';

const view = (installed: boolean) => ({
  navigator: {},
  matchMedia: (query: string) => ({ matches: installed && query === '(display-mode: standalone)' }),
});
const able = { fullscreenEnabled: true };
const ableByOldName = { webkitFullscreenEnabled: true };

it.each([
  ['a desktop browser', false, able, false, false, 'api'],
  ['one with an older name for it', true, ableByOldName, false, false, 'api'],
  ['a phone browser without full screen', true, {}, false, false, 'home-screen'],
  ['the same, opened from the home screen', true, {}, true, false, null],
  ['a desktop browser without full screen', false, {}, false, false, null],
  ['the phone app', true, able, false, true, null],
] as const)('%s gets the button it can use', (_, touch, page, installed, native, mode) => {
  expect(fullscreenMode(touch, page, view(installed), native)).toBe(mode);
});

it('passes a change on once, however many events report it', () => {
  class Page extends EventTarget {
    fullscreenElement: Element | null = null;
    webkitFullscreenElement: Element | null | undefined = undefined;
  }
  const page = new Page();
  const states: boolean[] = [];
  const stop = onFullscreenChange((on) => states.push(on), page);
  const report = (on: boolean): void => {
    Object.assign(page, { fullscreenElement: on ? {} : null });
    page.dispatchEvent(new Event('fullscreenchange'));
    page.dispatchEvent(new Event('webkitfullscreenchange'));
  };
  report(false);
  report(true);
  report(false);
  stop();
  report(true);
  expect(states).toEqual([true, false]);
});
