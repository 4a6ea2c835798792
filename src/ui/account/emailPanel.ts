import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { providerNames } from '#elements/providerNames';
import type { AccountUser } from '#wire/account';
import type { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { accountSection, formButtons, smallMain } from './accountPage';
import { addressForm } from './addressForm';
import { resendControls } from './emailNotices';
import { newsBox } from './signIn';
import { whileStanding } from './whileStanding';

type Me = Readonly<AccountUser>;

/** The account's address on the account page. */
export function emailPanel(accounts: AccountScreens): HTMLElement | null {
  const { host, panels } = accounts;
  const me = host.actions.getMe();
  if (!me || me.hasPassword === undefined) return null;
  const form = panels.form('email');
  return accountSection(
    'Email',
    'account-email',
    ...(form ? [emailForm(accounts, form)] : overview(accounts, me)),
  );
}

/** Whether the shown address is in force. */
export function emailStatus({ email, pendingEmail }: Pick<AccountUser, 'email' | 'pendingEmail'>): {
  text: string;
  className: 'ok' | 'pending';
} | null {
  if (pendingEmail) return { text: 'Not confirmed', className: 'pending' };
  return email ? { text: 'Confirmed', className: 'ok' } : null;
}

function overview(accounts: AccountScreens, me: Me): Child[] {
  const { email, pendingEmail, hasPassword, identities } = me;
  const status = emailStatus(me);
  const address = makeElement(
    'p',
    { class: 'account-email-line' },
    makeElement('span', { testid: 'account-email-address' }, pendingEmail || email || 'No email yet'),
    status &&
      makeElement(
        'span',
        { class: `email-status ${status.className}`, testid: 'account-email-status' },
        status.text,
      ),
  );
  const provider =
    !hasPassword &&
    makeElement(
      'p',
      { class: 'set-note', testid: 'account-google' },
      `You sign in with ${providerNames(identities?.map((identity) => identity.provider))}.`,
    );
  if (!hasPassword && !identities) return [address, provider];

  const { emailAuth } = accounts;
  const [resend, resendError] = resendControls(accounts);
  const change = makeButton(
    pendingEmail || email ? 'Change email' : 'Add email',
    () => accounts.panels.open('email'),
    'btn btn-ghost btn-small',
    'account-email-change',
  );
  return [
    address,
    provider,
    email &&
      pendingEmail &&
      makeElement('p', { class: 'set-note' }, `${email} stays until the new address is confirmed.`),
    emailAuth && makeElement('div', { class: 'eb-actions' }, pendingEmail && resend, change),
    emailAuth && resendError,
    emailAuth &&
      !hasPassword &&
      email &&
      makeElement(
        'p',
        { class: 'set-note', testid: 'account-set-password-hint' },
        'To also sign in with a password, use “Forgot password” with your email.',
      ),
    newsToggle(accounts, me.newsOptIn),
  ];
}

function emailForm(accounts: AccountScreens, form: AccountForm): HTMLElement {
  const { host, panels } = accounts;
  const close = (): void => panels.close('email');
  const submit = form.submitButton('account-email-submit', 'Send link', smallMain);
  return addressForm(accounts, form, {
    id: 'account-email',
    className: 'rename-form',
    label: 'New email',
    submit,
    buttons: formButtons(close, 'account-email-cancel', submit),
    again: () => {
      if (!host.isShown('settings-account')) host.settingsPage('account', () => accounts.profile());
      panels.open('email', form);
    },
    done: close,
  });
}

/** A change that the server refuses turns back by itself. */
function newsToggle({ host, emailAuth }: AccountScreens, optIn: boolean | undefined): HTMLElement | null {
  if (!emailAuth || optIn === undefined) return null;
  return newsBox('account-news', optIn, (box) => {
    const wanted = box.checked;
    const settle = (ticked: boolean): void => {
      box.checked = ticked;
      box.disabled = false;
    };
    box.disabled = true;
    void whileStanding(
      () => box.isConnected,
      host.actions.setNews(wanted),
      () => settle(wanted),
      () => settle(!wanted),
    );
  });
}
