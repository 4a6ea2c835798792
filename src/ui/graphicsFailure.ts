/** The two notices for when there is no 3D picture: for good, or until the graphics driver has caught itself. */

import './graphicsFailure.css';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { withIcon } from '#elements/widgets';
import type { GraphicsFailure } from '#view/arenaFrame';

const failedToStart = 'Your browser has 3D graphics (WebGL), but they failed to start.';

const reasons: Readonly<Record<GraphicsFailure, string>> = {
  'no-webgl': 'Your browser did not give Kestrova access to 3D graphics (WebGL).',
  'webgl1-only': 'Your browser only offers an older kind of 3D graphics (WebGL 1). Kestrova needs WebGL 2.',
  'renderer-error': failedToStart,
  forced: failedToStart,
};

const tips: readonly string[] = [
  // A browser whose graphics crashed twice in two minutes refuses them to a page that reloads itself.
  'Press your browser’s own reload button, or close the game and open it again.',
  'Update your browser to the latest version.',
  'Turn on hardware acceleration ("Use graphics acceleration") in your browser settings.',
  'Try Chrome, Safari or Firefox.',
];

const retryDelayMs = 2500; // most browsers are back by then

const reload = (): void => location.reload();

function retryButton(onClick: () => void, className: string, testId: string): HTMLButtonElement {
  return withIcon(makeButton('Retry', onClick, className, testId), 'arrowCounterClockwise');
}

/** Takes the place of the whole game. */
export function showGraphicsFailure(ui: HTMLElement, failure: GraphicsFailure): void {
  document.getElementById('boot')?.remove();
  const screen = makeElement(
    'div',
    { class: 'screen panel gfx-fail', testid: 'gfx-fail', role: 'alert' },
    makeElement('h2', {}, '3D graphics could not start'),
    makeElement('p', { testid: 'gfx-fail-reason' }, reasons[failure]),
    makeElement('p', { class: 'muted' }, 'Try these in turn:'),
    makeElement('ol', { class: 'gfx-tips' }, ...tips.map((tip) => makeElement('li', {}, tip))),
    makeElement('div', { class: 'row' }, retryButton(reload, 'btn btn-primary', 'gfx-retry')),
  );
  ui.replaceChildren(makeElement('div', { class: 'menus' }, screen));
}

/** Lies over the game while the browser brings its graphics back. */
export class GraphicsResetOverlay {
  private el: HTMLElement | null = null;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly parent: HTMLElement,
    private readonly onRetry: () => void = reload,
  ) {}

  show(): void {
    if (this.el) return;
    const retry = retryButton(this.onRetry, 'btn btn-small btn-primary', 'gfx-reset-retry');
    retry.hidden = true;
    this.el = makeElement(
      'div',
      { class: 'gfx-reset', testid: 'gfx-reset', role: 'status', 'aria-live': 'polite' },
      makeElement(
        'div',
        { class: 'gfx-reset-card' },
        makeElement('div', { class: 'gfx-reset-spin', 'aria-hidden': 'true' }),
        makeElement('span', {}, 'Graphics were reset — restoring…'),
        retry,
      ),
    );
    this.parent.append(this.el);
    this.retryTimer = setTimeout(() => {
      retry.hidden = false;
    }, retryDelayMs);
  }

  hide(): void {
    clearTimeout(this.retryTimer);
    this.el?.remove();
    this.el = null;
  }
}
