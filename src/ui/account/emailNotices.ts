/** What reminds a player of an address that waits to be confirmed, and sends the link once more. */

import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import type { AccountScreens } from './AccountScreens';
import { messageOf } from './messageOf';
import { whileStanding } from './whileStanding';

const confirmTexts = {
  online: 'Confirm your email to play online.',
  store: 'Confirm your email to buy in the Store.',
} as const;

const addTexts = {
  online: 'Add your email to play online.',
  store: 'Add your email to buy in the Store.',
} as const;

/** Known to its owner, and to nobody who looks over a shoulder: "a•••@example.com". */
export function maskEmail(address: string): string {
  const at = address.lastIndexOf('@');
  const first = at === 0 ? '' : address.slice(0, 1);
  return `${first}•••${at < 0 ? '' : address.slice(at)}`;
}

const linkSentText = (address: string): string => `We sent a link to ${maskEmail(address)}`;

/** A button and the line for its troubles. All such buttons rest together after a mail was sent. */
export function resendControls(accounts: AccountScreens): readonly [HTMLButtonElement, HTMLElement] {
  const error = makeElement('p', {
    class: 'error-text email-error',
    role: 'alert',
    testid: 'email-resend-error',
    hidden: '',
  });
  let timer = 0;
  const refresh = (): void => {
    const restMs = accounts.mailRestsUntil - Date.now();
    const rests = restMs > 0;
    button.textContent = rests ? 'Sent' : 'Resend';
    button.disabled = rests;
    clearTimeout(timer);
    if (rests) timer = window.setTimeout(refresh, restMs);
  };
  const resend = (): void => {
    button.disabled = true;
    error.hidden = true;
    const sent = accounts.host.actions.resendConfirmation().then(() => accounts.mailSent());
    void whileStanding(
      () => button.isConnected,
      sent,
      refresh,
      (failure) => {
        error.textContent = messageOf(failure, 'Could not send the mail.');
        error.hidden = false;
        refresh();
      },
    );
  };
  const button = makeButton('Resend', resend, 'btn btn-small', 'email-resend');
  refresh();
  return [button, error];
}

/** On the main menu, in place of the operators' banner. */
export function emailBanner(accounts: AccountScreens): HTMLElement | null {
  const me = accounts.host.actions.getMe();
  if (!me?.pendingEmail || me.emailConfirmed !== false) return null;
  const [resend, error] = resendControls(accounts);
  return makeElement(
    'div',
    { class: 'email-banner', testid: 'email-banner', role: 'status' },
    makeElement(
      'p',
      { class: 'eb-text' },
      makeElement('b', {}, confirmTexts.online),
      ' ',
      makeElement('span', { testid: 'email-banner-to' }, linkSentText(me.pendingEmail)),
    ),
    makeElement(
      'div',
      { class: 'eb-actions' },
      resend,
      changeButton('Change email', () => accounts.emailChange()),
    ),
    error,
  );
}

/** In place of what an unconfirmed address keeps closed. `back` leads there again. */
export function emailLockPanel(
  accounts: AccountScreens,
  locked: 'online' | 'store',
  back: () => void,
): HTMLElement {
  const pending = accounts.host.actions.getMe()?.pendingEmail;
  const text = (pending ? confirmTexts : addTexts)[locked];
  const [resend, error] = resendControls(accounts);
  return makeElement(
    'div',
    { class: 'email-lock', testid: `${locked}-locked` },
    makeElement('p', { class: 'el-text' }, makeIcon('lockSimple', 'ic ic-sm'), makeElement('b', {}, text)),
    pending && locked === 'online' && makeElement('p', { class: 'el-to' }, linkSentText(pending)),
    makeElement(
      'div',
      { class: 'eb-actions' },
      pending && resend,
      changeButton(pending ? 'Change email' : 'Add email', () => accounts.emailChange(back)),
    ),
    error,
  );
}

const changeButton = (label: string, onClick: () => void): HTMLButtonElement =>
  makeButton(label, onClick, 'btn btn-ghost btn-small', 'email-change');
