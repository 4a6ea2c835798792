import { isNative } from '#device/platform';
import { coverPage } from '#elements/coverPage';
import { deafAtFirst } from '#elements/deafAtFirst';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { buttonRow, mainButton } from '#elements/panelScreen';
import { signOutDialogEvent } from '#net/productAnalytics';
import { keepPresses } from '#ui/hud/keepPresses';

let open: (() => void) | null = null; // closes the sheet that is open

/** In the phone app, where a thumb slips, signing out takes a second press. On the web it is done at once. */
export function confirmSignOut(
  parent: HTMLElement,
  hasPassword: boolean | undefined,
  confirm: () => void,
  inApp = isNative,
): void {
  if (!inApp) {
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
      makeElement('p', { testid: 'signout-text' }, signOutText(hasPassword)),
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

function signOutText(hasPassword: boolean | undefined): string {
  return hasPassword === false
    ? "You'll need to sign in again to play with this account."
    : "You'll need your password to sign back in.";
}
