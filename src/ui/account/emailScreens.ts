/** Adding, changing and confirming the account's address. */

import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { backButton, buttonRow, mainButton, panelScreen, slimScreen, softLine } from '#elements/panelScreen';
import { withIcon } from '#elements/widgets';
import { isEmailLocked } from '#net/accountFacts';
import type { AccountUser } from '#wire/account';
import { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { addressForm } from './addressForm';
import { maskEmail, resendControls } from './emailNotices';

function emailForm(
  accounts: AccountScreens,
  form: AccountForm,
  label: string,
  again: () => void,
  done: () => void,
): HTMLFormElement {
  const submit = form.submitButton('email-submit', label);
  const buttons = makeElement('div', { class: 'menu-buttons' }, submit);
  return addressForm(accounts, form, { id: 'email', submit, buttons, again, done });
}

/** Stands before the game while the account must add an address, unless the player does without one for now. */
export function showEmailWall(accounts: AccountScreens, done: () => void, form = new AccountForm()): void {
  const { host } = accounts;
  const again = (): void => showEmailWall(accounts, done, form);
  const signOut = makeButton(
    'Sign out',
    () => accounts.signOut(() => host.main()),
    'btn btn-ghost',
    'email-wall-signout',
  );
  const later = (): void => {
    accounts.putOffEmail();
    done();
  };
  host.redraw(
    panelScreen(
      'email-wall',
      'Add your email',
      softLine(
        'You are signed in as ',
        makeElement('b', { testid: 'email-wall-name' }, host.actions.getMe()?.username),
        '. Add your email to keep this account safe and play online.',
      ),
      emailForm(accounts, form, 'Save', again, done),
      makeElement(
        'p',
        { class: 'set-note' },
        'We send a link to confirm it. Computer matches and the World Tour work meanwhile.',
      ),
      buttonRow(withIcon(signOut, 'signOut'), makeButton('Later', later, 'btn', 'email-wall-later')),
    ),
    { account: done }, // added on another device, or signed out from there
  );
  form.focus();
}

export function showEmailChange(accounts: AccountScreens, back: () => void, form = new AccountForm()): void {
  const again = (): void => showEmailChange(accounts, back, form);
  accounts.host.redraw(
    panelScreen(
      'email-change-menu',
      accounts.host.actions.getMe()?.pendingEmail ? 'Change email' : 'Add your email',
      softLine('We send a link to this address. Online play opens once you confirm it.'),
      emailForm(accounts, form, 'Send link', again, back),
      buttonRow(backButton('email-change-back', back)),
    ),
  );
  form.select();
}

/** While the server looks at a link. */
export function showEmailConfirming({ host }: AccountScreens): void {
  host.show(slimScreen('email-confirming', 'Confirming your email', waitingLine()));
}

export function waitingLine(): HTMLElement {
  return makeElement('p', { class: 'muted pulsing', role: 'status' }, 'One moment…');
}

export function showEmailConfirmed({ host }: AccountScreens, next: () => void): void {
  const me = host.actions.getMe();
  const isOpen = me === null || !isEmailLocked(me); // or the link was for another player of this computer
  host.show(
    slimScreen(
      'email-confirmed',
      'Email confirmed',
      makeElement(
        'p',
        {},
        isOpen
          ? 'Email confirmed. Online play and the Store are open.'
          : `Email confirmed. You are signed in as ${me.username}.`,
      ),
      buttonRow(mainButton('Continue', next, 'email-continue')),
    ),
  );
}

export function showEmailRefused(accounts: AccountScreens, message: string | null, next: () => void): void {
  const { host } = accounts;
  const me = host.actions.getMe();
  const toResend = (): void => showEmailRefused(accounts, null, next);
  const signIn = (): void => accounts.signIn(message ? () => host.main() : toResend);
  const [resend, error] = resendControls(accounts);
  host.show(
    slimScreen(
      'email-confirm-failed',
      'Link not valid',
      me
        ? makeElement('p', {}, message ?? 'This link has expired.', ...whoIsSignedIn(me))
        : makeElement('p', {}, message ?? 'This link has expired. Sign in and press Resend.'),
      me?.pendingEmail && makeElement('div', { class: 'eb-actions' }, resend),
      me?.pendingEmail && error,
      !me && makeButton('Forgot password?', () => accounts.forgot(), 'btn-text', 'email-confirm-forgot'),
      buttonRow(
        makeButton('Continue', next, me ? 'btn btn-primary' : 'btn btn-ghost', 'email-continue'),
        !me && mainButton('Sign in', signIn, 'email-confirm-signin'),
      ),
    ),
  );
}

/** The link may have been for another account, or for one whose address is confirmed by now. */
function whoIsSignedIn({ username, email, pendingEmail }: Readonly<AccountUser>): Child[] {
  const address = pendingEmail || email;
  const standing = pendingEmail ? 'is not confirmed yet' : 'is confirmed';
  return [
    ' You are signed in as ',
    makeElement('b', {}, username),
    address ? `, and ${maskEmail(address)} ${standing}.` : '.',
  ];
}
