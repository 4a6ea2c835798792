import { actionButton, dataTable, downloadFile, inOneLine, smallButton } from '#admin/kit/blocks';
import { confirmDialog } from '#admin/kit/dialogs';
import { describeUserAgent } from '#admin/kit/formats';
import { block, type Draft, draftInput, emptying, sendButton, sendingForm } from '#admin/kit/formParts';
import { tellFailure } from '#admin/kit/tellFailure';
import { formatDateTime } from '#admin/kit/times';
import { adminToast } from '#admin/kit/toasts';
import { DossierCard, lockedHint } from '#admin/players/DossierCard';
import { type Child, makeElement } from '#elements/makeElement';
import { accountLimits, shortestPassword } from '#wire/accountRules';
import type { AdminPlayer, AdminSession } from '#wire/admin/players';
import { signInProviders } from './signInProviders';

const msgKey = 'password';

export class SecurityCard extends DossierCard {
  private readonly password: Draft = { text: '' };
  private sessions: readonly AdminSession[] | null = null; // until they are fetched
  private exporting = false;

  protected override async fetch(): Promise<void> {
    this.sessions = await this.env.ctx().api.sessions(this.env.player().id);
  }

  override isOutdated({ activeSessions }: AdminPlayer): boolean {
    return this.sessions !== null && this.sessions.length !== activeSessions;
  }

  protected body(player: AdminPlayer): readonly Child[] {
    return [
      block('admin-player-password', 'Password', ...this.passwordParts(player)),
      this.sessionsBlock(player),
      this.env.isSuper() && this.exportBlock(player),
    ];
  }

  private passwordParts(player: AdminPlayer): readonly Child[] {
    if (!player.hasPassword) {
      const providers = signInProviders(player) || 'Other';
      return [makeElement('p', {}, `${providers} sign-in only: this account has no password.`)];
    }
    if (!this.env.canEdit()) return [lockedHint(player)];
    const field = draftInput(
      {
        type: 'password',
        size: 28,
        autocomplete: 'new-password',
        maxlength: accountLimits.password,
        placeholder: `New password (${shortestPassword}+ characters)`,
        'aria-label': 'New password',
        testid: 'admin-password-input',
      },
      this.password,
    );
    const send = sendButton('Set password', 'admin-password-set', 'primary');
    send.disabled = this.busy;
    const row = makeElement('div', { class: 'adm-row' }, field, send);
    const form = sendingForm(() => void this.setPassword(player), row);
    form.noValidate = true;
    return [
      makeElement('p', { class: 'adm-dim' }, 'Ends every session of this account and mails them a notice.'),
      form,
      this.msgLine(msgKey),
    ];
  }

  private async setPassword({ id, username }: AdminPlayer): Promise<void> {
    const password = this.password.text;
    if (password.length < shortestPassword || !password.trim()) {
      this.say(msgKey, `The password needs at least ${shortestPassword} characters.`);
      return;
    }
    const isSure = await confirmDialog({
      title: 'Set password',
      body: `Set a new password for ${username}? All their sessions end, and a running match is forfeited.`,
      ok: 'Set password',
      danger: true,
    });
    if (!isSure) return;
    await this.run(
      () => this.env.ctx().api.setPlayerPassword(id, password),
      `New password set; ${username} is signed out everywhere.`,
      {
        msgKey,
        onDone: emptying(this.password),
      },
    );
  }

  private sessionsBlock(player: AdminPlayer): HTMLElement {
    const { sessions } = this;
    const testId = 'admin-sessions';
    if (!sessions) return block(testId, 'Sessions', this.loadingLine());
    const title = `Sessions ${sessions.length} active`;
    if (sessions.length === 0) {
      const none = makeElement(
        'p',
        { class: 'adm-dim', testid: 'admin-sessions-empty' },
        'Not signed in anywhere.',
      );
      return block(testId, title, none, this.guard());
    }
    const rows = sessions.map((session) => ({ id: session.id, cells: this.sessionCells(player, session) }));
    const everywhere = {
      title: 'Sign out everywhere',
      body: `End every session of ${player.username}? A running match is forfeited.`,
    };
    const signOut = actionButton(
      everywhere.title,
      'admin-sessions-revoke-all',
      () => this.revoke(player, null, everywhere),
      'danger',
    );
    return block(
      testId,
      title,
      dataTable('admin-sessions-table', inOneLine('Session', 'Browser', 'Signed in', 'Last used', ''), rows),
      this.writes(makeElement('div', {}, signOut)),
      this.guard(),
    );
  }

  private sessionCells(player: AdminPlayer, session: AdminSession): Child[] {
    const { id, userAgent = '', browser, createdAt, lastUsedAt } = session;
    const question = {
      title: 'End this session',
      body: `End session ${id} of ${player.username}? Their game on that device signs out.`,
    };
    return [
      makeElement('span', { class: 'adm-mono' }, id),
      makeElement('span', { title: userAgent }, browser ?? describeUserAgent(userAgent)),
      formatDateTime(createdAt),
      lastUsedAt === null ? makeElement('span', { class: 'adm-dim' }, '—') : formatDateTime(lastUsedAt),
      this.writes(smallButton('End', 'admin-session-revoke', () => this.revoke(player, id, question))),
    ];
  }

  private revoke(
    player: AdminPlayer,
    session: string | null,
    { title, body }: { title: string; body: string },
  ): void {
    void this.ask(
      { title, body, ok: session === null ? title : 'End session', danger: true },
      (reason) => this.env.ctx().api.revokeSessions(player.id, session, reason),
      (revoked: number | undefined) => `${revoked ?? 0} session${revoked === 1 ? '' : 's'} ended.`,
    );
  }

  private exportBlock({ id }: AdminPlayer): HTMLElement {
    const button = actionButton(
      this.exporting ? 'Exporting…' : 'Export JSON',
      'admin-export',
      () => void this.export(id),
    );
    button.disabled = this.exporting;
    return block(
      '',
      'Data export',
      makeElement(
        'p',
        { class: 'adm-dim' },
        'Everything about the account as JSON (no passwords or tokens).',
      ),
      makeElement('div', {}, button),
    );
  }

  /** Changes nothing, so other changes needn't wait for it. */
  private async export(id: string): Promise<void> {
    if (this.exporting) return;
    this.exporting = true;
    this.paint();
    try {
      const answer = await this.env.ctx().api.exportPlayer(id);
      downloadFile(`player-${id}.json`, JSON.stringify(answer, null, 2), 'application/json');
      adminToast('Export downloaded (the export is in the audit log).');
    } catch (error) {
      tellFailure(this.env.ctx(), error);
    }
    this.exporting = false;
    this.paint();
  }
}
