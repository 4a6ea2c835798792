/**
 * The form that gives the account an address. With one of their own, whoever finds a signed-in device could take the
 * account away. So the server may want proof: the password, which is then asked for right here, or a fresh sign-in of
 * who has none.
 */

import { takeFocus } from '#elements/coverPage';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { ApiError } from '#net/ApiError';
import type { AccountUser } from '#wire/account';
import type { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { emailField, passwordField, passwordOwner } from './formFields';
import { readEmail } from './readFields';

interface Plan {
  readonly id: 'email' | 'account-email'; // start of the test ids
  readonly className?: string;
  readonly label?: string; // of the field
  readonly submit: HTMLButtonElement;
  readonly buttons: HTMLElement; // `submit` is among them
  readonly again: () => void; // shows the form, with what was typed, wherever the player is
  readonly done: () => void; // the server has taken the address and mailed its link
}

export function addressForm(accounts: AccountScreens, form: AccountForm, plan: Plan): HTMLFormElement {
  const { id, className, label, submit, buttons, again, done } = plan;
  const { actions } = accounts.host;
  const me = actions.getMe();
  const passwordId = `${id}-password`;
  const owner = me?.hasPassword && (me.email || form.needed.has(passwordId)) ? me : null;

  const send = (): void => {
    const address = readEmail(form, `${id}-input`);
    if (address === null) return;
    const password = form.text(passwordId);
    if (owner && !password) {
      form.refuse('Enter your password.', passwordId);
      return;
    }
    void form.send(
      () => actions.setEmail(address, password || undefined),
      () => {
        accounts.mailSent();
        done();
      },
      (error) => {
        const isProofWanted = error instanceof ApiError && error.code === 'reauth-required';
        if (isProofWanted && me?.hasPassword) {
          form.needed.add(passwordId);
          again();
          form.focus(passwordId);
          return;
        }
        form.refuseFor(error, 'Could not change your email.');
        if (isProofWanted) offerSignIn();
      },
    );
  };
  const signInAgain = (): void => {
    form.forgive();
    accounts.signInAgain(again);
  };
  const offerSignIn = (): void => {
    const button = makeButton('Sign in again', signInAgain, submit.className, `${id}-reauth`);
    const hadFocus = document.activeElement === submit;
    submit.replaceWith(button);
    if (hadFocus) takeFocus(button);
  };

  const forgot = (address: string): void => {
    form.forgive();
    accounts.forgot(address, again);
  };

  return form.draw(
    { className, errorId: `${id}-error`, submit: send },
    form.field(emailField(`${id}-input`, label), me?.pendingEmail ?? ''),
    owner && passwordOwner(owner.username),
    owner && form.field(passwordField(passwordId, 'current-password', `Password of ${owner.username}`)),
    owner && forgotten(owner, `${id}-forgot`, forgot),
    buttons,
  );
}

/**
 * A link helps where an address can take it, and one that was never confirmed may be mistyped. Who has none keeps the
 * account as long as this device does.
 */
function forgotten(
  { email, pendingEmail }: Readonly<AccountUser>,
  testId: string,
  forgot: (address: string) => void,
): HTMLElement {
  const address = email || pendingEmail;
  const lead = address ? 'If no mail comes, you' : 'Forgot it? You';
  return makeElement(
    'div',
    {},
    address && makeButton('Forgot password?', () => forgot(address), 'btn-text', testId),
    !email &&
      makeElement('p', { class: 'set-note' }, `${lead} can still play here, as long as you don’t sign out.`),
  );
}
