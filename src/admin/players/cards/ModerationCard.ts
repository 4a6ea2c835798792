import { actionButton, inlineField, smallButton, statusBadge } from '#admin/kit/blocks';
import {
  block,
  type Draft,
  draftInput,
  draftSelect,
  emptying,
  sendButton,
  sendingForm,
} from '#admin/kit/formParts';
import { formatDate, formatDateTime } from '#admin/kit/times';
import { DossierCard } from '#admin/players/DossierCard';
import { type Child, makeElement } from '#elements/makeElement';
import { longest, mostBanDays } from '#wire/admin/formLimits';
import type { AdminBan, AdminPlayer } from '#wire/admin/players';

export class ModerationCard extends DossierCard {
  private readonly kind: Draft = { text: 'online' };
  private readonly days: Draft = { text: '7' };
  private readonly publicReason: Draft = { text: '' };

  protected override titleExtra({ bans = [] }: AdminPlayer): Child {
    const count = bans.filter(({ active }) => active).length;
    return count > 0 && statusBadge(`${count} active ban${count === 1 ? '' : 's'}`, 'bad');
  }

  protected body(player: AdminPlayer): readonly Child[] {
    const { bans } = player;
    if (!bans) return [makeElement('p', {}, 'This server is older than the console.')];
    const active = bans.filter((ban) => ban.active);
    const past = bans.filter((ban) => !ban.active);
    const listOf = (list: readonly AdminBan[], testid: string) =>
      makeElement('ul', { class: 'adm-items', testid }, ...list.map((ban) => this.banItem(player, ban)));
    return [
      this.guard(),
      block(
        '',
        'Active bans',
        active.length > 0
          ? listOf(active, 'admin-bans-active')
          : makeElement('p', { class: 'adm-dim', testid: 'admin-bans-none' }, 'No active ban.'),
      ),
      this.writes(this.newBan(player)),
      past.length > 0 &&
        makeElement(
          'details',
          { testid: 'admin-bans-past-part' },
          makeElement('summary', {}, `Past bans (${past.length})`),
          listOf(past, 'admin-bans-past'),
        ),
      this.life(player),
    ];
  }

  private banItem({ username, bans = [] }: AdminPlayer, ban: AdminBan): HTMLElement {
    const { id, kind, active, reason, note, createdByName, liftedAt } = ban;
    const isOnlyOne = !bans.some((other) => other.active && other.id !== id);
    const outcome = isOnlyOne
      ? `${username} can ${kind === 'full' ? 'sign in' : 'play online'} again at once.`
      : `Another ban of ${username} stays in force.`;
    const lift = () =>
      this.ask(
        {
          title: 'Lift the ban',
          body: `${outcome} A match that the ban ended stays lost until it is voided.`,
          ok: 'Lift ban',
        },
        (why) => this.env.ctx().api.liftBan(id, why),
        'Ban lifted.',
      );
    const lifted = liftedAt === null ? '' : ` · lifted ${formatDateTime(liftedAt)}`;
    return makeElement(
      'li',
      { testid: 'admin-ban', 'data-row': id },
      makeElement('p', {}, statusBadge(kind, active ? 'bad' : 'dim'), ' ', banSummary(ban)),
      makeElement('p', { class: 'adm-text' }, `“${reason}”`),
      note && makeElement('p', { class: 'adm-text', testid: 'admin-ban-note' }, `Private note: ${note}`),
      makeElement('p', { class: 'adm-dim' }, `By ${createdByName ?? 'a removed admin'}${lifted}`),
      active && this.writes(makeElement('div', {}, smallButton('Lift', 'admin-ban-lift', lift))),
    );
  }

  private newBan(player: AdminPlayer): HTMLElement {
    const kinds = [
      ['online', 'Online (no online play)'],
      ['full', 'Full (cannot sign in)'],
    ] as const;
    const days = {
      type: 'number',
      min: 1,
      max: mostBanDays,
      placeholder: 'forever',
      testid: 'admin-ban-days',
    };
    const reason = draftInput(
      { maxlength: longest.banReason, placeholder: 'Shown to the player', testid: 'admin-ban-reason' },
      this.publicReason,
    );
    return sendingForm(
      () => this.ban(player, reason),
      makeElement('h4', {}, 'New ban'),
      inlineField('Kind', draftSelect({ testid: 'admin-ban-kind' }, kinds, this.kind)),
      inlineField('Days (empty = until lifted)', draftInput(days, this.days)),
      inlineField('Public reason', reason),
      makeElement('div', {}, sendButton('Ban', 'admin-ban-create', 'adm-btn-danger')),
    );
  }

  private ban({ id, username, bans = [] }: AdminPlayer, reasonField: HTMLElement): void {
    const kind = this.kind.text === 'full' ? 'full' : 'online';
    const reason = this.publicReason.text.trim();
    if (!reason) {
      reasonField.focus();
      return;
    }
    const typed = this.days.text.trim();
    const days = typed ? Math.max(1, Math.round(Number(typed))) : null;
    const length = days === null ? 'until lifted' : `for ${days} day${days === 1 ? '' : 's'}`;
    const what =
      kind === 'full'
        ? 'Full ban: signed out everywhere and cannot sign in'
        : 'Online ban: no ranked, rooms or quick match';
    const already = bans.some(({ active }) => active) ? `${username} is banned already. ` : '';
    void this.ask(
      {
        title: `Ban ${username}`,
        body: `${already}${what} ${length}. A running match is forfeited. They see: “${reason}”.`,
        ok: 'Ban',
        danger: true,
        reasonLabel: 'Private note (admins only, optional)',
        mostCharacters: longest.banNote,
      },
      (note) => this.env.ctx().api.ban(id, { kind, reason, days, note }),
      `${username} is banned (${kind}).`,
      { onDone: emptying(this.publicReason) },
    );
  }

  /** Deleting the account and taking that back. Nothing where there is nothing to say or do. */
  private life(player: AdminPlayer): HTMLElement | null {
    const line = deletedLine(player);
    const buttons = this.lifeButtons(player);
    if (!line && buttons.length === 0) return null;
    const warning = line && makeElement('p', { class: 'adm-error', testid: 'admin-deleted-line' }, line);
    const row = buttons.length > 0 && this.writes(makeElement('div', { class: 'adm-row' }, ...buttons));
    return block('admin-life', 'Account', warning, row);
  }

  private lifeButtons({ id, username, deletedAt, anonymizedAt }: AdminPlayer): HTMLElement[] {
    const { api } = this.env.ctx();
    const buttons: HTMLElement[] = [];
    if (this.env.isSuper() && deletedAt === null) {
      const question = {
        title: `Delete ${username}`,
        body: 'Signs them out everywhere; the name stays reserved. Restorable for 30 days, then anonymized.',
        ok: 'Delete',
        danger: true,
        reasonRequired: true,
        confirmText: username,
      };
      const remove = () =>
        this.ask(question, (reason) => api.deletePlayer(id, reason), `${username} is deleted.`);
      buttons.push(actionButton('Delete account', 'admin-delete', remove, 'danger'));
    }
    if (this.env.isSuper() && deletedAt !== null && !anonymizedAt) {
      const question = {
        title: `Restore ${username}`,
        body: 'They can sign in again.',
        ok: 'Restore',
        reasonRequired: true,
      };
      const restore = () =>
        this.ask(question, (reason) => api.restorePlayer(id, reason), `${username} is restored.`);
      buttons.push(actionButton('Restore account', 'admin-restore', restore));
    }
    if (this.env.isOwner() && !anonymizedAt) {
      const question = {
        title: `Anonymize ${username}`,
        body: 'Cannot be undone: the name, email, sign-ins and progress go; matches and the Bolts ledger stay.',
        ok: 'Anonymize',
        danger: true,
        reasonRequired: true,
        confirmText: username,
      };
      const anonymize = () =>
        this.ask(question, (reason) => api.anonymizePlayer(id, reason), 'Account anonymized.');
      buttons.push(actionButton('Anonymize now', 'admin-anonymize', anonymize, 'danger'));
    }
    return buttons;
  }
}

function banSummary({ kind, createdAt, endsAt }: AdminBan): string {
  const what = kind === 'full' ? 'Full ban (no sign-in)' : 'Online ban';
  const until = endsAt === null ? 'until lifted' : `until ${formatDateTime(endsAt)}`;
  return `${what} · since ${formatDate(createdAt)} · ${until}`;
}

function deletedLine({ id, deletedAt, deletedBy, anonymizedAt }: AdminPlayer): string {
  if (deletedAt === null) return '';
  const by = deletedBy === id ? ' by the player' : ' by an admin';
  const next = anonymizedAt
    ? `Anonymized ${formatDateTime(anonymizedAt)}.`
    : 'Anonymized 30 days after deletion.';
  return `Deleted ${formatDateTime(deletedAt)}${deletedBy ? by : ''}. ${next}`;
}
