import type { CatalogLook } from '#admin/api/AdminApi';
import { opFor } from '#admin/api/RetryingOperation';
import { actionButton, type BadgeLevel, statusBadge } from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { type Draft, draftInput, draftSelect } from '#admin/kit/formParts';
import { tellFailure } from '#admin/kit/tellFailure';
import { DossierCard } from '#admin/players/DossierCard';
import { isDefaultLook, lookTypes } from '#core/catalogue/lookTypes';
import { type Child, makeElement } from '#elements/makeElement';
import type { AdminPlayer, OwnedLook, PlayerLooksAnswer } from '#wire/admin/players';
import { catalogueOnce } from './catalogueOnce';

const mostListed = 200;

export class LooksCard extends DossierCard {
  private looks: PlayerLooksAnswer | null = null; // until it is fetched
  private readonly picked = new Set<string>(); // owned ones to take away
  private readonly granting = new Set<string>();
  private readonly slot: Draft = { text: '' }; // all of them
  private readonly filter: Draft = { text: '' };
  private isGrantOpen = false;
  private catalogue: readonly CatalogLook[] | null = null;

  protected override async fetch(): Promise<void> {
    this.looks = await this.env.ctx().api.looks(this.env.player().id);
    const owned = new Set(this.looks.owned.map(({ lookId }) => lookId));
    for (const id of this.picked) if (!owned.has(id)) this.picked.delete(id);
  }

  override isOutdated({ looksOwned }: AdminPlayer): boolean {
    return this.looks !== null && this.looks.owned.length !== looksOwned;
  }

  protected override titleExtra(): Child {
    return this.looks && statusBadge(`${this.looks.owned.length} owned`);
  }

  protected body(player: AdminPlayer): readonly Child[] {
    const { looks } = this;
    if (!looks) return [this.loadingLine()];
    const { owned, equipped } = looks;
    const groups = [...lookTypes, null].map((type) =>
      this.group(
        type ? `${type} · equipped ${equipped[type] ?? '—'}` : 'Left the catalogue',
        owned.filter((look) => look.type === type),
      ),
    );
    return [
      owned.length === 0 &&
        makeElement('p', { class: 'adm-dim', testid: 'admin-looks-none' }, 'Only the free classic looks.'),
      ...groups,
      makeElement(
        'p',
        { class: 'adm-dim', testid: 'admin-looks-rule' },
        'Looks the player paid for are never taken back (marked paid).',
      ),
      this.guard(),
      this.env.isSuper() && this.revokeRow(player),
      this.unequipRow(player),
      this.env.isSuper() && this.grantBlock(player, owned),
    ];
  }

  private group(title: string, looks: readonly OwnedLook[]): HTMLElement | null {
    if (looks.length === 0) return null;
    const chips = looks.map((look) => this.chip(look));
    return makeElement(
      'div',
      { class: 'adm-stack' },
      makeElement('h4', {}, title),
      makeElement('div', { class: 'adm-row' }, ...chips),
    );
  }

  private chip({ lookId, name, tier, source, paid }: OwnedLook): HTMLElement {
    const attributes = {
      class: paid ? 'adm-look paid' : 'adm-look',
      testid: 'admin-look',
      'data-look': lookId,
      'data-row': lookId,
      title: paid ? 'Paid for: cannot be revoked' : lookId,
    };
    const sourceLevel = (): BadgeLevel => {
      if (paid) return 'ok';
      return source === 'grant' || source === 'gift' ? 'warn' : 'dim';
    };
    const pick = this.env.isSuper() && this.pick('admin-look-pick', `Select ${name}`, lookId, this.picked);
    if (pick) pick.disabled = paid || this.busy || !this.env.canEdit();
    return makeElement(
      'label',
      attributes,
      pick,
      name,
      makeElement('span', { class: 'adm-dim' }, tier ?? 'retired'),
      statusBadge(source, sourceLevel()),
      paid && makeElement('span', { class: 'adm-dim', testid: 'admin-look-paid' }, 'paid'),
    );
  }

  private pick(testid: string, label: string, id: string, picks: Set<string>): HTMLInputElement {
    const box = makeElement('input', { type: 'checkbox', testid, 'aria-label': label, 'data-look': id });
    box.checked = picks.has(id);
    box.addEventListener('change', () => {
      if (box.checked) picks.add(id);
      else picks.delete(id);
      this.paint();
    });
    return box;
  }

  private revokeRow({ id, username }: AdminPlayer): HTMLElement {
    const lookIds = [...this.picked];
    const revoke = () =>
      this.once(
        'looks-revoke',
        { lookIds },
        {
          title: 'Revoke looks',
          body: `Take ${countOf(lookIds)} from ${username}: ${lookIds.join(', ')}. Equipped ones go back to classic.`,
          ok: 'Revoke',
          danger: true,
        },
        (opId, reason) => this.env.ctx().api.revokeLooks(id, lookIds, reason, opId),
        'Looks revoked.',
        this.picked,
      );
    const label = `Revoke selected (${lookIds.length})`;
    const button = actionButton(label, 'admin-looks-revoke', revoke, 'danger');
    button.disabled = lookIds.length === 0;
    return this.writes(makeElement('div', {}, button));
  }

  private unequipRow({ id, username }: AdminPlayer): HTMLElement {
    const slots = [['', 'Every slot'], ...lookTypes.map((type) => [type, type] as const)] as const;
    const unequip = () => {
      const slot = lookTypes.find((type) => type === this.slot.text) ?? null;
      void this.ask(
        {
          title: 'Back to classic',
          body: `${username}'s ${slot ?? 'every'} slot goes back to the classic look (nothing is taken).`,
          ok: 'Unequip',
        },
        (reason) => this.env.ctx().api.unequipLooks(id, slot, reason),
        'Back to classic.',
      );
    };
    return this.writes(
      makeElement(
        'div',
        { class: 'adm-row' },
        draftSelect({ testid: 'admin-looks-slot', 'aria-label': 'Slot' }, slots, this.slot),
        actionButton('Unequip', 'admin-looks-unequip', unequip),
      ),
    );
  }

  private grantBlock(player: AdminPlayer, owned: readonly OwnedLook[]): HTMLElement {
    const label = this.isGrantOpen ? 'Hide the catalogue' : 'Grant looks…';
    const toggle = makeElement(
      'div',
      {},
      actionButton(label, 'admin-looks-grant-open', () => this.toggleGrant()),
    );
    if (!this.isGrantOpen) return this.writes(toggle);
    const filter = draftInput(
      {
        type: 'search',
        placeholder: 'Filter by name, id, type or tier',
        'aria-label': 'Filter the catalogue',
        testid: 'admin-looks-grant-filter',
      },
      this.filter,
    );
    const list = makeElement('div', { class: 'adm-grant-list', testid: 'admin-looks-grant-list' });
    const draw = () => list.replaceChildren(...this.grantRows(owned));
    filter.addEventListener('input', draw);
    draw();
    return this.writes(toggle, filter, list, this.grantButtons(player));
  }

  private toggleGrant(): void {
    this.isGrantOpen = !this.isGrantOpen;
    this.paint();
    if (this.catalogue || !this.isGrantOpen) return;
    catalogueOnce(this.env.ctx().api).then(
      (catalogue) => {
        this.catalogue = catalogue;
        this.paint();
      },
      (error) => tellFailure(this.env.ctx(), error),
    );
  }

  private grantRows(owned: readonly OwnedLook[]): HTMLElement[] {
    if (!this.catalogue) return [makeElement('p', { class: 'adm-dim' }, 'Loading the catalogue…')];
    const looks = grantable(this.catalogue, owned, this.filter.text).slice(0, mostListed);
    if (looks.length === 0) return [makeElement('p', { class: 'adm-dim' }, 'Nothing to grant.')];
    return looks.map(({ id, name, type, tier }) =>
      makeElement(
        'label',
        { class: 'adm-row', 'data-row': id },
        this.pick('admin-grant-pick', `Grant ${name}`, id, this.granting),
        name,
        makeElement('span', { class: 'adm-dim' }, `${type} · ${tier}`),
      ),
    );
  }

  private grantButtons({ id, username }: AdminPlayer): HTMLElement {
    const { api } = this.env.ctx();
    const grantPicked = () => {
      const lookIds = [...this.granting];
      if (lookIds.length === 0) return;
      void this.once(
        'looks-grant',
        { lookIds },
        {
          title: 'Grant looks',
          body: `Give ${username} ${countOf(lookIds)}: ${lookIds.join(', ')}. Source 'grant' (revocable).`,
          ok: 'Grant',
        },
        (opId, reason) => api.grantLooks(id, lookIds, reason, opId),
        'Looks granted.',
        this.granting,
      );
    };
    const grantAll = () =>
      this.once(
        'looks-grant',
        { lookIds: 'all' },
        {
          title: 'Grant every look',
          body: `Give ${username} every look in the catalogue (owned ones are skipped).`,
          ok: 'Grant all',
          confirmText: username,
        },
        (opId, reason) => api.grantLooks(id, 'all', reason, opId),
        'Every look granted.',
        this.granting,
      );
    return makeElement(
      'div',
      { class: 'adm-row' },
      actionButton('Grant selected', 'admin-looks-grant', grantPicked, 'primary'),
      actionButton('Grant every look', 'admin-looks-grant-all', grantAll),
    );
  }

  /** A change that must happen once, with its reason. `picks` are unticked when it has. */
  private async once(
    kind: 'looks-grant' | 'looks-revoke',
    payload: object,
    question: Parameters<typeof reasonDialog>[0],
    perform: (opId: string, reason: string) => Promise<unknown>,
    success: string,
    picks: Set<string>,
  ): Promise<void> {
    const { ok, reason } = await reasonDialog({ ...question, reasonRequired: true });
    if (!ok) return;
    const operation = opFor(`${kind}:${this.env.player().id}`);
    await this.runOp(operation, payload, reason, perform, success, { onDone: () => picks.clear() });
  }
}

const countOf = ({ length }: readonly unknown[]): string => `${length} look${length === 1 ? '' : 's'}`;

/** What the player lacks and the filter names. The classic looks are everybody's. */
export function grantable(
  catalogue: readonly CatalogLook[],
  owned: readonly Pick<OwnedLook, 'lookId'>[],
  filter: string,
): CatalogLook[] {
  const ownedIds = new Set(owned.map(({ lookId }) => lookId));
  const wanted = filter.trim().toLowerCase();
  return catalogue.filter(
    ({ id, name, type, tier }) =>
      !ownedIds.has(id) &&
      !isDefaultLook(id) &&
      `${name} ${id} ${type} ${tier}`.toLowerCase().includes(wanted),
  );
}
