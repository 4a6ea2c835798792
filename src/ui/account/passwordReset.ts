/** A forgotten password: asking for a link, and what the link opens. */

import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, mainButton, panelScreen, slimScreen, softLine } from '#elements/panelScreen';
import { ApiError } from '#net/ApiError';
import { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { waitingLine } from './emailScreens';
import { emailField, passwordField, passwordOwner } from './formFields';
import { readEmail, readNewPassword } from './readFields';

/** The answer is the same whether or not the address has an account. */
export function showForgot({ host }: AccountScreens, initial: string, back: () => void): void {
  const form = new AccountForm();
  const send = (): void => {
    const address = readEmail(form, 'forgot-email');
    if (address === null) return;
    void form.send(
      () => host.actions.forgotPassword(address),
      () =>
        body.replaceWith(
          makeElement(
            'p',
            { class: 'friendly-note', testid: 'forgot-sent', role: 'status' },
            'If that address has an account, we sent a link. Check spam too.',
          ),
        ),
    );
  };
  const body = form.draw(
    { errorId: 'forgot-error', submit: send },
    form.field(emailField('forgot-email'), initial),
    makeElement('div', { class: 'menu-buttons' }, form.submitButton('forgot-submit', 'Send link')),
  );
  host.show(
    panelScreen(
      'forgot-menu',
      'Forgot password',
      softLine("Enter your account's email. We send a link to choose a new password."),
      body,
      buttonRow(backButton('forgot-back', back)),
    ),
  );
  form.focus();
}

const newPasswordTitle = 'Choose a new password';

export function showResetChecking({ host }: AccountScreens): void {
  host.show(slimScreen('reset-checking', newPasswordTitle, waitingLine()));
}

/** The link's secret lives as long as this screen. `username` is empty when the server didn't tell whose link it is. */
export function showNewPassword(accounts: AccountScreens, token: string, username: string): void {
  const { host } = accounts;
  const form = new AccountForm();
  const save = (): void => {
    const password = readNewPassword(form, 'reset-password', 'reset-password2');
    if (password === null) return;
    void form.send(
      () => host.actions.resetPassword(token, password),
      () => showResetDone(accounts),
      (error) => {
        if (error instanceof ApiError && error.code === 'invalid-token') showResetExpired(accounts);
        else form.refuseFor(error);
      },
    );
  };
  host.show(
    panelScreen(
      'reset-menu',
      newPasswordTitle,
      softLine(
        ...(username ? ['For ', makeElement('b', {}, username), '. '] : []),
        'You stay signed in here; every other device is signed out.',
      ),
      form.draw(
        { errorId: 'reset-error', submit: save },
        username && passwordOwner(username),
        form.field(passwordField('reset-password', 'new-password', 'New password')),
        form.field(passwordField('reset-password2', 'new-password', 'New password again')),
        makeElement('div', { class: 'menu-buttons' }, form.submitButton('reset-submit', 'Save password')),
      ),
      buttonRow(makeButton('Cancel', () => host.main(), 'btn', 'reset-cancel')),
    ),
  );
  form.focus();
}

export function showResetExpired(accounts: AccountScreens): void {
  const { host } = accounts;
  const main = (): void => host.main();
  host.show(
    slimScreen(
      'reset-expired',
      'Link expired',
      makeElement('p', {}, 'This link has expired. Request a new one.'),
      buttonRow(
        makeButton('Continue', main, 'btn btn-ghost', 'reset-continue'),
        mainButton('Request a new link', () => accounts.forgot('', main), 'reset-forgot'),
      ),
    ),
  );
}

function showResetDone(accounts: AccountScreens): void {
  const { host } = accounts;
  const next = (): void => accounts.afterSignIn(() => host.main());
  host.show(
    slimScreen(
      'reset-done',
      'Password changed',
      makeElement(
        'p',
        {},
        'You are signed in as ',
        makeElement('b', {}, host.actions.getMe()?.username),
        '. Other devices need the new password.',
      ),
      buttonRow(mainButton('Continue', next, 'reset-continue')),
    ),
  );
}
