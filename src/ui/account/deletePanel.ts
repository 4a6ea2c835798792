import { groupedNumber } from '#elements/boltsTexts';
import { deafAtFirst } from '#elements/deafAtFirst';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { buttonRow, mainButton, slimScreen } from '#elements/panelScreen';
import { track } from '#net/usageEvents';
import type { AccountUser } from '#wire/account';
import type { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { formButtons } from './accountPage';
import { type FormField, passwordField, passwordOwner } from './formFields';
import { formatLongDate } from './renamePolicy';

/** Deleting the account: asked for twice, proven by password or name, and undone by signing in again. */
export function deletePanel(accounts: AccountScreens): HTMLElement | null {
  const { host, panels } = accounts;
  const me = host.actions.getMe();
  if (!me) return null;
  const form = panels.form('delete');
  const open = (): void => {
    track('account_delete_dialog', { action: 'open' });
    panels.open('delete');
  };
  return makeElement(
    'div',
    { class: 'set-group' },
    makeElement(
      'section',
      { class: 'account-section', testid: 'account-delete' },
      form
        ? deleteForm(accounts, form, me)
        : makeButton('Delete my account', open, 'btn btn-ghost btn-small', 'account-delete-open'),
    ),
  );
}

function nameField(username: string): FormField {
  return {
    testId: 'account-delete-username',
    label: `Type your username (${username})`,
    codes: ['wrong-name'],
    attributes: {
      type: 'text',
      autocomplete: 'off',
      autocapitalize: 'off',
      spellcheck: 'false',
      placeholder: username,
      'aria-label': 'Your username',
    },
  };
}

function deleteForm(accounts: AccountScreens, form: AccountForm, me: Readonly<AccountUser>): HTMLElement {
  const { host, panels } = accounts;
  const { username } = me;
  const byPassword = me.hasPassword !== false;
  const field = byPassword
    ? passwordField('account-delete-password', 'current-password', 'Your password')
    : nameField(username);
  const cancel = (): void => {
    track('account_delete_dialog', { action: 'cancel' });
    panels.close('delete');
  };
  const send = (): void => {
    const typed = form.text(field.testId);
    const name = typed.trim();
    const missing = byPassword
      ? !typed && 'Enter your password to delete your account.'
      : !name && 'Type your username to delete your account.';
    const isOther = !byPassword && name.toLowerCase() !== username.toLowerCase();
    const wrong = missing || (isOther && 'That is not your username.');
    if (wrong) {
      form.refuse(wrong, field.testId);
      return;
    }
    track('account_delete_dialog', { action: 'confirm' });
    void form.send(
      () => host.actions.deleteAccount(byPassword ? { password: typed } : { confirm: name }),
      ({ eraseAt }) => showDeleted(accounts, eraseAt),
      (error) => form.refuseFor(error, 'Could not delete the account.'),
    );
  };
  return form.draw(
    { className: 'rename-form', errorId: 'account-delete-error', submit: send },
    makeElement('p', { class: 'account-email-line', testid: 'account-delete-text' }, 'Delete your account?'),
    makeElement(
      'p',
      { class: 'set-note' },
      'You can undo this by signing in again within 30 days. After that your name, email, progress and sign-in are erased for good. Matches stay in your opponents’ history as “Deleted player”, and purchase records are kept as the law requires.',
    ),
    makeElement(
      'p',
      { class: 'set-note', testid: 'account-delete-bolts' },
      boltsLine(host.actions.getBolts()),
    ),
    byPassword && passwordOwner(username),
    form.field(field),
    deafAtFirst(
      formButtons(
        cancel,
        'account-delete-cancel',
        form.submitButton('account-delete-confirm', 'Delete', { className: 'btn btn-small btn-danger' }),
      ),
    ),
  );
}

function boltsLine(bolts: number | null): string {
  return bolts
    ? `You still have ${groupedNumber(bolts)} Bolts. They and your looks are lost when the account is erased.`
    : 'Any Bolts and looks you have are lost when the account is erased.';
}

function showDeleted({ host }: AccountScreens, eraseAt: number | null): void {
  const when = eraseAt === null ? 'in 30 days' : `on ${formatLongDate(eraseAt)}`;
  host.show(
    slimScreen(
      'account-deleted',
      'Account deleted',
      makeElement(
        'p',
        {},
        `Your account is hidden now and will be erased ${when}. Sign in before then to keep it.`,
      ),
      buttonRow(mainButton('OK', () => host.main(), 'account-deleted-ok')),
    ),
  );
}
