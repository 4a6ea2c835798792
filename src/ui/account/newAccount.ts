/** What a new account takes: a name, a password, a country, and an address where the server can send mail. */

import { makeElement } from '#elements/makeElement';
import type { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { emailField, passwordField, usernameField } from './formFields';
import { readEmail, readUsername } from './readFields';

/** The start of its fields' test ids; the word also tells where players come from. */
type Origin = 'auth' | 'invite';

export function newAccountFields(accounts: AccountScreens, form: AccountForm, origin: Origin): HTMLElement[] {
  return [
    form.field({
      ...usernameField(`${origin}-username`, `${origin}-username-limit`),
      errorId: origin === 'auth' ? 'auth-username-error' : undefined,
    }),
    ...(accounts.emailAuth ? [form.field(emailField(`${origin}-email`))] : []),
    form.field(passwordField(`${origin}-password`, 'new-password')),
  ];
}

/** Gives what makes the account, or says in the form why it can't be made. */
export function newAccountRequest(
  accounts: AccountScreens,
  form: AccountForm,
  origin: Origin,
  newsOptIn = false,
): (() => Promise<void>) | null {
  const { actions, getSettings } = accounts.host;
  const username = readUsername(form, `${origin}-username`);
  if (username === null) return null;
  const email = accounts.emailAuth ? readEmail(form, `${origin}-email`) : '';
  if (email === null) return null;
  const password = form.text(`${origin}-password`);
  return async () => {
    await actions.register(username, email, password, getSettings().country, newsOptIn);
    if (email) accounts.mailSent();
  };
}

export function signUpsOffNote(): HTMLElement {
  return makeElement('p', { class: 'set-note', testid: 'signups-off' }, 'Sign-ups are paused right now.');
}
