import { hasUnsavedRecords } from '#device/keptRecords';
import { isNative } from '#device/platform';
import { hasUnsentTourResults } from '#device/tourTrace';
import { loadUnsentMatches } from '#device/unsentMatches';
import { coverPage } from '#elements/coverPage';
import { deafAtFirst } from '#elements/deafAtFirst';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { buttonRow, mainButton } from '#elements/panelScreen';
import { signOutDialogEvent } from '#net/productAnalytics';
import { keepPresses } from '#ui/hud/keepPresses';
import type { AccountUser } from '#wire/account';

let open: (() => void) | null = null; // closes the sheet that is open

/**
 * Signing out takes a second press in the phone app, where a thumb slips, and wherever the device holds matches that the
 * account hasn't got: on a borrowed one they would stay behind. Else it is done at once.
 */
export function confirmSignOut(
  parent: HTMLElement,
  me: Pick<AccountUser, 'id' | 'hasPassword'> | null,
  confirm: () => void,
  inApp = isNative,
): void {
  const leavesMatches = me !== null && (hasUnsentTourResults(me.id) || loadUnsentMatches(me.id).length > 0);
  if (!inApp && !leavesMatches) {
    confirm();
    return;
  }
  open?.();
  signOutDialogEvent('open');
  const close = (): void => {
    sheet.remove();
    free();
    open = null;
  };
  const dismiss = (): void => {
    signOutDialogEvent('cancel');
    close();
  };
  const signOut = (): void => {
    signOutDialogEvent('confirm');
    close();
    confirm();
  };
  const cancel = makeButton('Cancel', dismiss, 'btn btn-ghost', 'signout-cancel');
  const sheet = makeElement(
    'div',
    {
      class: 'wash signout-sheet',
      testid: 'signout-sheet',
      role: 'alertdialog',
      'aria-modal': 'true',
      'aria-labelledby': 'signout-title',
    },
    makeElement(
      'div',
      { class: 'panel signout-panel' },
      makeElement('h2', { id: 'signout-title' }, 'Sign out?'),
      leavesMatches &&
        makeElement('p', { testid: 'signout-unsent' }, hasUnsavedRecords() ? unsavedText : unsentText),
      makeElement('p', { testid: 'signout-text' }, signOutText(me?.hasPassword)),
      buttonRow(cancel, deafAtFirst(mainButton('Sign out', signOut, 'signout-confirm'))),
    ),
  );
  sheet.addEventListener('click', ({ target }) => {
    if (target === sheet) dismiss();
  });
  keepPresses(sheet);
  parent.append(sheet);
  const free = coverPage(sheet, cancel, dismiss);
  open = close;
}

const unsentText =
  'Your last matches have not reached your account yet. If you sign out now, they wait on this device until you sign in here again. Go online first, and they are sent by themselves.';

const unsavedText =
  'Your last matches have not reached your account yet, and this device has no room to keep them. Go online before you sign out, or they are lost when you close the game.';

function signOutText(hasPassword: boolean | undefined): string {
  return hasPassword === false
    ? "You'll need to sign in again to play with this account."
    : "You'll need your password to sign back in.";
}
