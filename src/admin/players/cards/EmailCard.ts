import { actionButton, statusBadge, switchControl } from '#admin/kit/blocks';
import { confirmDialog } from '#admin/kit/dialogs';
import { type Draft, draftInput, emptying, sendButton, sendingForm, setting } from '#admin/kit/formParts';
import { DossierCard, lockedHint } from '#admin/players/DossierCard';
import { type Child, makeElement } from '#elements/makeElement';
import type { AdminPlayer } from '#wire/admin/players';
import { signInProviders } from './signInProviders';

const msgKey = 'email';

export class EmailCard extends DossierCard {
  private readonly address: Draft = { text: '' };

  protected body(player: AdminPlayer): readonly Child[] {
    const { hasPassword } = player;
    const providers = signInProviders(player);
    const providersLine =
      providers &&
      makeElement(
        'p',
        { testid: 'admin-player-providers' },
        hasPassword ? `Also signs in with ${providers}.` : `${providers} sign-in only (no password).`,
      );
    const changes = this.env.canEdit()
      ? [this.addressForm(player), this.actions(player), this.exemption(player), this.msgLine(msgKey)]
      : [lockedHint(player)];
    return [
      makeElement(
        'div',
        { class: 'adm-stack', testid: 'admin-player-email' },
        ...addresses(player),
        providersLine,
        ...changes,
      ),
    ];
  }

  private addressForm(player: AdminPlayer): HTMLElement {
    const { id, email: own, pendingEmail } = player;
    const set = async (): Promise<void> => {
      const email = this.address.text.trim();
      if (!email) {
        this.say(msgKey, 'Type the address first.');
        return;
      }
      if (!(await mayReplace(player, own ?? pendingEmail ?? 'no address', email))) return;
      await this.run(
        () => this.env.ctx().api.setPlayerEmail(id, email),
        `Email set to ${email} (confirmed).`,
        {
          msgKey,
          onDone: emptying(this.address),
        },
      );
    };
    const field = draftInput(
      {
        type: 'email',
        placeholder: 'name@example.com',
        'aria-label': 'Email address',
        testid: 'admin-email-input',
      },
      this.address,
    );
    const send = sendButton('Set email', 'admin-email-set', 'primary');
    send.disabled = this.busy;
    return sendingForm(() => void set(), makeElement('div', { class: 'adm-row' }, field, send));
  }

  private actions(player: AdminPlayer): HTMLElement | null {
    const { id, email, pendingEmail, hasPassword } = player;
    const { api } = this.env.ctx();
    const action = (
      label: string,
      testId: string,
      change: () => Promise<unknown>,
      success: string,
      isSure = async () => true,
    ) => {
      const act = async () => (await isSure()) && this.run(change, success, { msgKey });
      const button = actionButton(label, testId, () => void act());
      button.disabled = this.busy;
      return button;
    };
    const buttons = [
      ...(pendingEmail
        ? [
            action(
              'Mark confirmed',
              'admin-email-confirm',
              () => api.confirmPlayerEmail(id, pendingEmail),
              `${pendingEmail} is confirmed.`,
              async () => !email || mayReplace(player, email, pendingEmail),
            ),
            action(
              'Resend confirmation',
              'admin-email-resend',
              () => api.resendConfirmation(id),
              `Confirmation link sent to ${pendingEmail}.`,
            ),
          ]
        : []),
      ...(email && hasPassword
        ? [
            action(
              'Send reset link',
              'admin-reset-link',
              () => api.sendResetLink(id),
              `Password-reset link sent to ${email}.`,
            ),
          ]
        : []),
    ];
    return buttons.length > 0 ? makeElement('div', { class: 'adm-row' }, ...buttons) : null;
  }

  private exemption({ id, emailExempt: on }: AdminPlayer): HTMLElement {
    const label = 'Email exempt';
    const flip = () =>
      this.run(() => this.env.ctx().api.setEmailExempt(id, !on), `Email exempt is ${on ? 'off' : 'on'}.`, {
        msgKey,
      });
    return setting(
      label,
      'Never asked for an email (shared and test accounts).',
      switchControl({ on, label, testid: 'admin-email-exempt', disabled: this.busy, onClick: flip }),
    );
  }
}

const mayReplace = ({ username }: AdminPlayer, old: string, email: string): Promise<boolean> =>
  confirmDialog({
    title: 'Set email',
    body: `${username}: ${old} → ${email}. Whoever reads the new address can get into this account.`,
    ok: 'Set email',
    danger: true,
  });

function addresses({ email, pendingEmail }: AdminPlayer): HTMLElement[] {
  const line = (mark: HTMLElement, address: string, testId: string) =>
    makeElement('p', {}, mark, ' ', makeElement('span', { class: 'adm-mono', testid: testId }, address));
  const lines = [
    ...(email ? [line(statusBadge('Confirmed', 'ok'), email, 'admin-email-confirmed')] : []),
    ...(pendingEmail ? [line(statusBadge('Pending', 'warn'), pendingEmail, 'admin-email-pending')] : []),
  ];
  if (lines.length > 0) return lines;
  return [makeElement('p', { class: 'adm-dim', testid: 'admin-email-none' }, 'No email address.')];
}
