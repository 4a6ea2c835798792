/**
 * The full-screen button.
 *
 * Some phone browsers have no full screen. There the button explains how to get it all the same: by playing from
 * the phone's home screen. The phone app fills the screen anyway and has no button.
 */

import './fullscreen.css';
import { isNative } from '#device/platform';
import { isTouchDevice } from '#device/touchDevice';
import { coverPage } from '#elements/coverPage';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { keepPresses } from './hud/keepPresses';

type FullscreenMode = 'api' | 'home-screen';

/** Some browsers have it under names of their own, beside the standard or in its place. */
interface FullscreenSupport {
  readonly fullscreenEnabled?: boolean;
  readonly webkitFullscreenEnabled?: boolean;
}

interface FullscreenState {
  readonly fullscreenElement?: Element | null;
  readonly webkitFullscreenElement?: Element | null;
}

interface FullscreenDocument extends Document {
  webkitExitFullscreen?(): void;
}

interface FullscreenElement extends HTMLElement {
  webkitRequestFullscreen?(): void;
}

interface StandaloneProbe {
  readonly navigator: object; // some browsers say it here, in `standalone`
  matchMedia(query: string): { readonly matches: boolean };
}

/** Whether the page was opened from the home screen, without the browser around it. */
function isStandalone(view: StandaloneProbe = window): boolean {
  try {
    const { navigator } = view;
    return (
      ('standalone' in navigator && navigator.standalone === true) ||
      view.matchMedia('(display-mode: standalone)').matches ||
      view.matchMedia('(display-mode: fullscreen)').matches
    );
  } catch {
    return false;
  }
}

export function fullscreenMode(
  touch: boolean,
  page: FullscreenSupport = document,
  view: StandaloneProbe = window,
  native = isNative,
): FullscreenMode | null {
  if (native) return null;
  if (page.fullscreenEnabled || page.webkitFullscreenEnabled) return 'api';
  return touch && !isStandalone(view) ? 'home-screen' : null;
}

function isFullscreen(page: FullscreenState = document): boolean {
  return Boolean(page.fullscreenElement ?? page.webkitFullscreenElement);
}

/** A browser may refuse; then everything stays as it is. */
async function toggleFullscreen(): Promise<void> {
  const page: FullscreenDocument = document;
  const root: FullscreenElement = page.documentElement;
  try {
    if (isFullscreen(page)) await (page.exitFullscreen ?? page.webkitExitFullscreen)?.call(page);
    else await (root.requestFullscreen ?? root.webkitRequestFullscreen)?.call(root);
  } catch {}
}

/** Some browsers report one change by two events; it is passed on once. Returns what ends the listening. */
export function onFullscreenChange(
  listener: (on: boolean) => void,
  page: (EventTarget & FullscreenState) | undefined = globalThis.document,
): () => void {
  if (!page) return () => {};
  let last = isFullscreen(page);
  const check = (): void => {
    const on = isFullscreen(page);
    if (on === last) return;
    last = on;
    listener(on);
  };
  const types = ['fullscreenchange', 'webkitfullscreenchange'];
  for (const type of types) page.addEventListener(type, check);
  return () => {
    for (const type of types) page.removeEventListener(type, check);
  };
}

/** Null where full screen is no question. */
export function makeFullscreenButton(testId: string, showHelp: () => void): HTMLButtonElement | null {
  const mode = fullscreenMode(isTouchDevice());
  if (!mode) return null;
  const button = makeElement(
    'button',
    { class: 'sq-btn fs-btn', type: 'button', testid: testId, 'data-mode': mode },
    makeIcon('cornersOut', 'ic ic-on'),
  );
  keepPresses(button);
  if (mode === 'home-screen') {
    button.setAttribute('aria-label', 'Full screen');
    button.addEventListener('click', showHelp);
  } else {
    button.append(makeIcon('cornersIn', 'ic ic-off'));
    showState(button, isFullscreen());
    button.addEventListener('click', () => void toggleFullscreen());
  }
  return button;
}

function showState(button: Element, on: boolean): void {
  button.classList.toggle('on', on);
  button.setAttribute('aria-label', on ? 'Exit fullscreen' : 'Fullscreen');
}

export function syncFullscreenButtons(root: ParentNode, on: boolean): void {
  for (const button of root.querySelectorAll('.fs-btn[data-mode="api"]')) showState(button, on);
}

interface HelpDialog {
  readonly element: HTMLElement;
  readonly close: HTMLButtonElement;
}

let help: HelpDialog | null = null; // one for the page, moved to where it is asked for
let freePage: (() => void) | null = null; // while it is shown

export function showHomeScreenHelp(parent: HTMLElement): void {
  help ??= buildHelp();
  const { element, close } = help;
  if (element.parentElement !== parent) parent.append(element);
  element.hidden = false;
  freePage ??= coverPage(element, close, hideHomeScreenHelp);
}

export function hideHomeScreenHelp(): void {
  if (help) help.element.hidden = true;
  freePage?.();
  freePage = null;
}

function buildHelp(): HelpDialog {
  const close = makeButton('Got it', hideHomeScreenHelp, 'btn btn-primary', 'fs-help-close');
  const element = makeElement(
    'div',
    {
      class: 'wash',
      testid: 'fs-help',
      role: 'dialog',
      'aria-modal': 'true',
      'aria-labelledby': 'fs-help-title',
      hidden: '',
    },
    makeElement(
      'div',
      { class: 'panel fs-help-panel' },
      makeElement('h2', { id: 'fs-help-title' }, 'Play full screen'),
      makeElement(
        'p',
        {},
        "This phone's browser can't go full screen. Add Kestrova to your Home Screen and play from its icon: no browser bars.",
      ),
      makeElement(
        'ol',
        {},
        makeElement('li', {}, 'Tap Share in your browser.'),
        makeElement('li', {}, 'Choose ', makeElement('b', {}, 'Add to Home Screen'), '.'),
        makeElement('li', {}, 'Open Kestrova from the new icon.'),
      ),
      close,
    ),
  );
  keepPresses(element);
  return { element, close };
}
