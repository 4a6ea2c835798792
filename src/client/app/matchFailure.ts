import { reportLoadFailed } from '#net/usageEvents';
import type { Menus } from '#ui/menus/Menus';
import { backButton, buttonRow, mainButton, panelScreen, softLine } from '#ui/menus/panelScreen';
import type { Sessions } from './Sessions';

/**
 * For a match whose engine didn't load. The connection is down, or the site has a newer version by now and the old
 * engine is gone: then only a fresh page helps.
 */
export function leaveFailedMatch(sessions: Sessions, menus: Menus): void {
  reportLoadFailed('engine');
  sessions.end();
  menus.show(
    panelScreen(
      'match-failed',
      'The match could not be played',
      softLine('A part of the game did not load. Check your connection, then press Reload.'),
      buttonRow(
        backButton('match-failed-back', () => menus.main()),
        mainButton('Reload', () => location.reload(), 'match-failed-reload', 'arrowCounterClockwise'),
      ),
    ),
  );
}
