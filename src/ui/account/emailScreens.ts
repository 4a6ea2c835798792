/** Adding, changing and confirming the account's address. */

import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, mainButton, panelScreen, slimScreen, softLine } from '#elements/panelScreen';
import { withIcon } from '#elements/widgets';
import { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { emailField } from './formFields';
import { offerSignIn } from './offerSignIn';
import { readEmail } from './readFields';

/**
 * One field and a button. `done` follows once the server has taken the address and mailed its link, `signedIn` when the
 * player had to sign in again for it.
 */
function emailForm(
  accounts: AccountScreens,
  label: string,
  initial: string,
  done: () => void,
  signedIn: () => void,
): { form: AccountForm; element: HTMLFormElement } {
  const form = new AccountForm();
  const send = (): void => {
    const address = readEmail(form, 'email-input');
    if (address === null) return;
    void form.send(
      () => accounts.host.actions.setEmail(address),
      () => {
        accounts.mailSent();
        done();
      },
      (error) => {
        form.refuseFor(error);
        offerSignIn(accounts, error, submit, { signedIn, testId: 'email-reauth' });
      },
    );
  };
  const submit = form.submitButton('email-submit', label);
  const element = form.draw(
    { errorId: 'email-error', submit: send },
    form.field(emailField('email-input'), initial),
    makeElement('div', { class: 'menu-buttons' }, submit),
  );
  return { form, element };
}

/** Stands before the game while the account must add an address. */
export function showEmailWall(accounts: AccountScreens, done: () => void): void {
  const { host } = accounts;
  const { form, element } = emailForm(accounts, 'Save', '', done, done);
  const signOut = makeButton(
    'Sign out',
    () => accounts.signOut(() => host.main()),
    'btn btn-ghost',
    'email-wall-signout',
  );
  host.show(
    panelScreen(
      'email-wall',
      'Add your email',
      softLine('Add your email to keep your account safe and play online.'),
      element,
      makeElement(
        'p',
        { class: 'set-note' },
        'We send a link to confirm it. Computer matches and the World Tour work meanwhile.',
      ),
      buttonRow(withIcon(signOut, 'signOut')),
    ),
  );
  form.focus();
}

export function showEmailChange(accounts: AccountScreens, back: () => void): void {
  const pending = accounts.host.actions.getMe()?.pendingEmail;
  const { form, element } = emailForm(accounts, 'Send link', pending ?? '', back, () =>
    showEmailChange(accounts, back),
  );
  accounts.host.show(
    panelScreen(
      'email-change-menu',
      pending ? 'Change email' : 'Add your email',
      softLine('We send a link to this address. Online play opens once you confirm it.'),
      element,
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
  host.show(
    slimScreen(
      'email-confirmed',
      'Email confirmed',
      makeElement('p', {}, 'Email confirmed. Online play and the Store are open.'),
      buttonRow(mainButton('Continue', next, 'email-continue')),
    ),
  );
}

export function showEmailRefused(accounts: AccountScreens, message: string | null, next: () => void): void {
  const { host } = accounts;
  const isSignedIn = host.actions.getMe() !== null;
  const signIn = (): void => accounts.signIn(() => host.main());
  host.show(
    slimScreen(
      'email-confirm-failed',
      'Link not valid',
      makeElement('p', {}, message ?? 'This link has expired. Sign in and press Resend.'),
      !isSignedIn &&
        makeButton('Forgot password?', () => accounts.forgot(), 'btn-text', 'email-confirm-forgot'),
      buttonRow(
        makeButton('Continue', next, isSignedIn ? 'btn btn-primary' : 'btn btn-ghost', 'email-continue'),
        !isSignedIn && mainButton('Sign in', signIn, 'email-confirm-signin'),
      ),
    ),
  );
}
