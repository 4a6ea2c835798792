import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, mainButton, panelScreen } from '#elements/panelScreen';
import type { Menus } from '#ui/menus/Menus';

const patienceMs = 5000;

/**
 * Fetches a part of the game that loads on demand. Null when it didn't load, which the player is told, or when the
 * player has gone elsewhere meanwhile.
 */
export async function loadPart<Part>(
  menus: Menus,
  load: () => Promise<Part>,
  failure: string,
): Promise<Part | null> {
  const before = menus.screen?.dataset.testid;
  const part = await load().catch(() => null);
  if (menus.screen?.dataset.testid !== before) return null;
  if (!part) showLoadFailure(menus, failure);
  return part;
}

/**
 * The site may have a newer version by now, and the old files are gone: a fresh page helps. Without a connection there
 * would be no page at all, while this one can still play against the computer. A device may take itself for connected
 * and reach nobody, so Reload tries first.
 */
export function showLoadFailure(
  menus: Menus,
  title: string,
  otherwise = '',
  isOnline = navigator.onLine,
): void {
  const reload = async (): Promise<void> => {
    const page = fetch(location.href, { cache: 'no-store', signal: AbortSignal.timeout(patienceMs) });
    const isThere = await page.then(({ ok }) => ok).catch(() => false);
    if (!menus.isShown('load-failed')) return;
    if (isThere) location.reload();
    else showLoadFailure(menus, title, otherwise, false);
  };
  menus.show(
    panelScreen(
      'load-failed',
      title,
      makeElement(
        'p',
        { class: 'muted', role: 'alert' },
        'A part of the game did not load. ',
        isOnline
          ? 'There may be a newer version, or no connection: press Reload. '
          : 'You have no connection: try again when you are back online. ',
        otherwise,
      ),
      buttonRow(
        backButton('load-failed-back', () => menus.main()),
        isOnline && mainButton('Reload', () => void reload(), 'load-failed-reload', 'arrowCounterClockwise'),
      ),
    ),
  );
}
