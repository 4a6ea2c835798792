import type { Menus } from '#ui/menus/Menus';
import { backButton, buttonRow, mainButton, panelScreen, softLine } from '#ui/menus/panelScreen';

/**
 * For a part of the game that didn't load. The connection is down, or the site has a newer version by now and the old
 * files are gone: then only a fresh page helps.
 */
export function showLoadFailure(menus: Menus, title: string): void {
  menus.show(
    panelScreen(
      'load-failed',
      title,
      softLine('A part of the game did not load. Check your connection, then press Reload.'),
      buttonRow(
        backButton('load-failed-back', () => menus.main()),
        mainButton('Reload', () => location.reload(), 'load-failed-reload', 'arrowCounterClockwise'),
      ),
    ),
  );
}
