/** What comes from outside the screens: keys, the window, the phone, and the page's own end. */

import type { App } from '#client/App';
import { isEditableTarget } from '#client/input/keyTargets';
import { listenAppState, listenBackButton } from '#device/shellEvents';
import { flushEvents } from '#net/usageEvents';
import { onBackButton } from './backButton';
import { rallyProps } from './matchFigures';
import { pause, pauseUnattended, togglePause } from './pausing';
import { shellEvent } from './shellReports';

const escapeEchoMs = 400; // the key that freed the mouse has paused already

export function listenToInput(app: App): void {
  let lockLostAt = Number.NEGATIVE_INFINITY;
  app.input.onRightClick = () => pause(app);
  app.input.onLockLost = () => {
    lockLostAt = performance.now();
    pause(app);
  };
  addEventListener('keydown', ({ key, target, repeat, ctrlKey, metaKey, altKey }) => {
    if (repeat || ctrlKey || metaKey || altKey || isEditableTarget(target)) return;
    const isEscape = key === 'Escape';
    if (isEscape && performance.now() - lockLostAt < escapeEchoMs) return;
    if (isEscape || key.toLowerCase() === 'p') togglePause(app);
  });
}

export function listenToPage(app: App): void {
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) pauseUnattended(app);
    app.graphics.armReload();
  });
  addEventListener('resize', () => app.resize());
  addEventListener('pagehide', () => {
    app.zoomSaver.matchEnded();
    if (app.matches.active) app.matches.abandon('page-hidden-left', rallyProps(app.presenter));
    flushEvents();
  });
}

export function listenToShell(app: App): void {
  listenBackButton(() => onBackButton(app));
  let leftAt: number | null = null;
  listenAppState((isActive) => {
    const now = performance.now();
    const away = isActive && leftAt !== null && { seconds_away: Math.floor((now - leftAt) / 1000) };
    leftAt = isActive ? null : now;
    const inMatch = app.active !== null && !app.inResult;
    shellEvent(isActive ? 'app_foreground' : 'app_background', { in_match: inMatch, ...away });
    if (isActive) {
      app.sfx.resumeIfStarted();
      return;
    }
    pauseUnattended(app);
    app.sfx.suspend();
  });
}
