import type { App } from '#client/App';
import { reportLoadFailed } from '#net/usageEvents';
import { backButton, buttonRow, mainButton, panelScreen, softLine } from '#ui/menus/panelScreen';

/**
 * For a match whose engine didn't load. The connection is down, or the site has a newer version by now and the old
 * engine is gone: then only a fresh page helps.
 */
export function leaveFailedMatch(app: App): void {
  reportLoadFailed('engine');
  app.endSession();
  app.menus.show(
    panelScreen(
      'match-failed',
      'The match could not start',
      softLine('A part of the game did not load. Check your connection, then press Reload.'),
      buttonRow(
        backButton('match-failed-back', () => app.menus.main()),
        mainButton('Reload', () => location.reload(), 'match-failed-reload', 'arrowCounterClockwise'),
      ),
    ),
  );
}
