/** The account page of the settings, but for what players without an account see there too. */

import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { mainButton } from '#elements/panelScreen';
import { withIcon } from '#elements/widgets';
import { ApiError } from '#net/ApiError';
import { hasRenames } from '#net/accountFacts';
import type { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { passwordField, passwordOwner, usernameField } from './formFields';
import { nameBar } from './profile';
import { readNewPassword, readUsername } from './readFields';
import { renamePolicy } from './renamePolicy';

/** Who is signed in, or the way to sign in. */
export function accountHead(accounts: AccountScreens): HTMLElement {
  const { host } = accounts;
  const me = host.actions.getMe();
  if (me) return nameBar(me.country, me.username);
  const again = (): void => host.redrawSettings();
  return makeElement(
    'div',
    { class: 'set-group', testid: 'settings-signed-out' },
    makeElement('p', {}, 'Sign in to keep your level and progress, and to play online.'),
    makeElement(
      'div',
      { class: 'row' },
      mainButton('Sign in', () => accounts.signInFor({ from: 'settings' }, again, again), 'settings-signin'),
    ),
  );
}

/** A heading over what opens into a form. */
export function accountSection(title: string, testId: string, ...children: readonly Child[]): HTMLElement {
  return makeElement(
    'div',
    { class: 'set-group' },
    makeElement('h3', {}, title),
    makeElement('section', { class: 'account-section', testid: testId }, ...children),
  );
}

/** The last row of an open form: the way back and the way on. */
export function formButtons(cancel: () => void, cancelId: string, submit: HTMLElement): HTMLElement {
  return makeElement(
    'div',
    { class: 'row' },
    makeButton('Cancel', cancel, 'btn btn-ghost btn-small', cancelId),
    submit,
  );
}

export const smallMain = { className: 'btn btn-small btn-primary' };

export function renamePanel(accounts: AccountScreens): HTMLElement | null {
  const { host, panels } = accounts;
  const me = host.actions.getMe();
  if (!me || !hasRenames(me)) return null;
  const { allowed, text } = renamePolicy(me, Date.now());
  const policy = makeElement('p', { class: 'set-note rename-policy', testid: 'rename-policy' }, text);
  const form = panels.form('rename');
  if (form) return accountSection('Name', 'rename-panel', renameForm(accounts, form, me.username, policy));
  const open = makeButton('Change name', () => panels.open('rename'), 'btn btn-small', 'rename-open');
  open.disabled = !allowed;
  return accountSection('Name', 'rename-panel', policy, open);
}

function renameForm(
  { host, panels }: AccountScreens,
  form: AccountForm,
  current: string,
  policy: HTMLElement,
): HTMLElement {
  const close = (): void => panels.close('rename');
  const save = (): void => {
    const name = readUsername(form, 'rename-input');
    if (name === null) return;
    if (name === current) close();
    else {
      void form.send(
        () => host.actions.rename(name),
        close,
        (error) => {
          const nextRenameAt = error instanceof ApiError && error.code === 'rename-too-soon' && error.nextAt;
          if (nextRenameAt) form.refuse(renamePolicy({ nextRenameAt }, 0).text, 'rename-input');
          else form.refuseFor(error, 'Could not change your name.');
        },
      );
    }
  };
  return form.draw(
    { className: 'rename-form', errorId: 'rename-error', submit: save },
    form.field(usernameField('rename-input', 'rename-limit', 'New name'), current),
    policy,
    formButtons(close, 'rename-cancel', form.submitButton('rename-submit', 'Save', smallMain)),
  );
}

export function passwordPanel(accounts: AccountScreens): HTMLElement | null {
  const { host, panels } = accounts;
  const me = host.actions.getMe();
  if (me?.hasPassword !== true) return null;
  const form = panels.form('password');
  if (form) return accountSection('Password', 'account-password', passwordForm(accounts, form, me.username));
  return accountSection(
    'Password',
    'account-password',
    panels.wasSaved('password') &&
      makeElement(
        'p',
        { class: 'store-bought', testid: 'account-password-done', role: 'status' },
        makeIcon('check', 'ic ic-sm'),
        'Password changed. Other devices are signed out.',
      ),
    makeButton('Change password', () => panels.open('password'), 'btn btn-small', 'account-password-open'),
  );
}

function passwordForm({ host, panels }: AccountScreens, form: AccountForm, username: string): HTMLElement {
  const save = (): void => {
    const password = readNewPassword(form, 'account-password-new', 'account-password-confirm');
    if (password === null) return;
    void form.send(
      () => host.actions.changePassword(form.text('account-password-current'), password),
      () => panels.close('password', true),
      (error) => form.refuseFor(error, 'Could not change your password.'),
    );
  };
  return form.draw(
    { className: 'rename-form', errorId: 'account-password-error', submit: save },
    passwordOwner(username),
    form.field(passwordField('account-password-current', 'current-password', 'Current password')),
    form.field(passwordField('account-password-new', 'new-password', 'New password')),
    form.field(passwordField('account-password-confirm', 'new-password', 'New password again')),
    formButtons(
      () => panels.close('password'),
      'account-password-cancel',
      form.submitButton('account-password-submit', 'Save', smallMain),
    ),
  );
}

export function signOutRow(accounts: AccountScreens): HTMLElement | null {
  const { host } = accounts;
  if (!host.actions.getMe()) return null;
  const signOut = (): void => accounts.signOut(() => host.main());
  const button = makeButton('Sign out', signOut, 'btn btn-ghost', 'account-signout');
  return makeElement(
    'div',
    { class: 'set-group' },
    makeElement('div', { class: 'row' }, withIcon(button, 'signOut')),
  );
}
