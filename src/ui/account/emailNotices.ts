/** What reminds a player of an address that waits to be confirmed, and sends the link once more. */

import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { isEmailLocked } from '#net/accountFacts';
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

/**
 * A button and the line for its troubles. All such buttons rest together after a mail was sent. `to` tells where the link
 * went, unless there is none: too many were asked for, or a new password has ended it.
 */
export function resendControls(
  accounts: AccountScreens,
  to?: HTMLElement,
): readonly [HTMLButtonElement, HTMLElement] {
  const error = makeElement('p', {
    class: 'error-text email-error',
    role: 'alert',
    testid: 'email-resend-error',
    hidden: '',
  });
  const { getMe, resendConfirmation } = accounts.host.actions;
  const isLinkOut = (): boolean => getMe()?.linkSent !== false;
  let timer = 0;
  const refresh = (): void => {
    const restMs = isLinkOut() ? accounts.mailRestsUntil - Date.now() : 0;
    const rests = restMs > 0;
    button.textContent = rests ? 'Sent' : 'Resend';
    button.disabled = rests;
    if (to) {
      const text = isLinkOut() ? 'We sent a link to' : 'Press Resend for a link to';
      to.textContent = `${text} ${maskEmail(getMe()?.pendingEmail ?? '')}`;
    }
    clearTimeout(timer);
    if (rests) timer = window.setTimeout(refresh, restMs);
  };
  const resend = (): void => {
    button.disabled = true;
    error.hidden = true;
    const sent = resendConfirmation().then(() => accounts.mailSent());
    const fail = (failure: unknown): void => {
      error.textContent = messageOf(failure, 'Could not send the mail.');
      error.hidden = false;
      refresh();
    };
    void whileStanding(
      () => button.isConnected,
      sent,
      () => (isLinkOut() ? refresh() : fail(null)),
      fail,
    );
  };
  const button = makeButton('Resend', resend, 'btn btn-small', 'email-resend');
  refresh();
  return [button, error];
}

/** On the main menu, in place of the operators' banner. */
export function emailBanner(accounts: AccountScreens): HTMLElement | null {
  const me = accounts.host.actions.getMe();
  if (!me?.pendingEmail || !isEmailLocked(me)) return null;
  const to = makeElement('span', { testid: 'email-banner-to' });
  const [resend, error] = resendControls(accounts, to);
  return makeElement(
    'div',
    { class: 'email-banner', testid: 'email-banner', role: 'status' },
    makeElement('p', { class: 'eb-text' }, makeElement('b', {}, confirmTexts.online), ' ', to),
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
  const to = makeElement('p', { class: 'el-to' });
  const [resend, error] = resendControls(accounts, to);
  return makeElement(
    'div',
    { class: 'email-lock', testid: `${locked}-locked` },
    makeElement('p', { class: 'el-text' }, makeIcon('lockSimple', 'ic ic-sm'), makeElement('b', {}, text)),
    pending && locked === 'online' && to,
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
