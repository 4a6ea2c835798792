/** The page of one account: its head, and a card for each side of it. */

import { playerFlagsCard } from '#admin/flags/playerFlagsCard';
import type { AdminContext } from '#admin/kit/AdminContext';
import { keepPlace } from '#admin/kit/keepPlace';
import { Latest } from '#admin/kit/Latest';
import { makeElement } from '#elements/makeElement';
import type { AdminPlayer } from '#wire/admin/players';
import { AccountCard } from './cards/AccountCard';
import { EmailCard } from './cards/EmailCard';
import { LooksCard } from './cards/LooksCard';
import { MailCard } from './cards/MailCard';
import { MessagesCard } from './cards/MessagesCard';
import { ModerationCard } from './cards/ModerationCard';
import { NotesCard } from './cards/NotesCard';
import { ProgressCard } from './cards/ProgressCard';
import { SecurityCard } from './cards/SecurityCard';
import { TimelineCard } from './cards/TimelineCard';
import { WalletCard } from './cards/WalletCard';
import type { DossierCard, DossierEnv } from './DossierCard';
import { backToPlayers, dossierHead } from './dossierHead';
import { mayEdit } from './mayEdit';

interface CardPlan {
  readonly Card: new (env: DossierEnv, name: string, title: string) => DossierCard;
  readonly name: string;
  readonly title: string;
  readonly shape?: 'wide' | 'tall';
}

/** In the order of the page. */
const plans: readonly CardPlan[] = [
  { Card: AccountCard, name: 'account', title: 'Account', shape: 'wide' },
  { Card: EmailCard, name: 'email', title: 'Email' },
  { Card: SecurityCard, name: 'security', title: 'Security' },
  { Card: ModerationCard, name: 'moderation', title: 'Moderation' },
  { Card: ProgressCard, name: 'progress', title: 'Progress', shape: 'tall' },
  { Card: WalletCard, name: 'wallet', title: 'Wallet' },
  { Card: LooksCard, name: 'looks', title: 'Looks', shape: 'wide' },
  { Card: MessagesCard, name: 'messages', title: 'Messages' },
  { Card: TimelineCard, name: 'timeline', title: 'Timeline', shape: 'wide' },
  { Card: NotesCard, name: 'notes', title: 'Notes' },
  { Card: MailCard, name: 'mail', title: 'Last mail' },
];

export class PlayerDossier {
  private readonly head = makeElement('header', { class: 'adm-dossier-head' });
  private readonly grid = makeElement('div', { class: 'adm-dossier-grid' });
  private readonly el = makeElement(
    'div',
    { class: 'adm-player-page', testid: 'admin-player' },
    this.head,
    this.grid,
  );
  private player: AdminPlayer | null = null; // until it is loaded
  private cards: readonly DossierCard[] = [];
  private readonly loads = new Latest();

  constructor(
    readonly id: string,
    private ctx: AdminContext,
  ) {}

  async load(ctx: AdminContext): Promise<void> {
    this.ctx = ctx;
    await this.fetchPlayer();
    await Promise.all(this.cards.map((card) => card.load()));
  }

  render(ctx: AdminContext): HTMLElement[] {
    this.ctx = ctx;
    if (this.player) return [this.el];
    const loading = !ctx.error && makeElement('span', { class: 'adm-dim' }, 'Loading…');
    return [makeElement('div', { class: 'adm-row' }, backToPlayers(), loading)];
  }

  private async fetchPlayer(): Promise<void> {
    const isLatest = this.loads.ask();
    const player = await this.ctx.api.player(this.id);
    if (isLatest()) this.accept(player);
  }

  private accept(player: AdminPlayer): void {
    if (player.id !== this.id) return;
    this.player = player;
    if (this.cards.length === 0) this.build(player);
    keepPlace(this.el, () => {
      this.head.replaceChildren(...dossierHead(player, mayEdit(this.ctx.me, player)));
      for (const card of this.cards) card.draw();
    });
    for (const card of this.cards) if (card.isOutdated(player)) void card.load();
  }

  private build(first: AdminPlayer): void {
    const env: DossierEnv = {
      ctx: () => this.ctx,
      player: () => this.player ?? first,
      canEdit: () => mayEdit(this.ctx.me, env.player()),
      isSuper: () => this.ctx.me.role === 'superadmin',
      isOwner: () => this.ctx.me.isOwner === true,
      reload: () => this.fetchPlayer().catch((error) => this.ctx.fail(error)),
      accept: (player) => this.accept(player),
    };
    this.cards = plans.map(({ Card, name, title }) => new Card(env, name, title));
    plans.forEach(({ shape }, index) => {
      if (shape) this.cards[index].el.classList.add(shape);
    });
    this.grid.append(...this.cards.map(({ el }) => el));
    if (!env.isSuper()) return;
    const flags = makeElement(
      'section',
      { class: 'adm-card adm-dcard', testid: 'admin-card-flags' },
      makeElement('h3', { class: 'adm-dcard-title' }, 'Flags'),
      playerFlagsCard(this.ctx, this.id),
    );
    this.cards.find(({ name }) => name === 'messages')?.el.after(flags);
  }
}
