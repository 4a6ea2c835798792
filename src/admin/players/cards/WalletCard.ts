import { opFor } from '#admin/api/RetryingOperation';
import { ledgerTable } from '#admin/economy/ledgerTable';
import { inlineField, statusBadge } from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { parseNumber } from '#admin/kit/formats';
import { type Draft, draftInput, emptying, sendButton, sendingForm } from '#admin/kit/formParts';
import { PagedList } from '#admin/kit/PagedList';
import { tellFailure } from '#admin/kit/tellFailure';
import { DossierCard } from '#admin/players/DossierCard';
import { type Child, makeElement } from '#elements/makeElement';
import type { LedgerRow, WalletAnswer } from '#wire/admin/economy';
import { mostAdjustedBolts } from '#wire/admin/formLimits';
import type { AdminPlayer } from '#wire/admin/players';
import { economyDefaults } from '#wire/store';

const testid = 'admin-wallet-ledger';

type Wallet = Pick<WalletAnswer, 'bolts' | 'earnedToday' | 'dailyCap'>;

export class WalletCard extends DossierCard {
  private wallet: Wallet | null = null; // until it is fetched
  private readonly delta: Draft = { text: '' };
  private readonly ledger = new PagedList<LedgerRow, Wallet>(async ({ api }, cursor) => {
    const { ledger: items, ...rest } = await api.wallet(this.env.player().id, cursor);
    return { items, ...rest };
  }, tellFailure);

  protected override async fetch(): Promise<void> {
    this.wallet = (await this.ledger.load(this.env.ctx())) ?? this.wallet;
  }

  override isOutdated({ bolts }: AdminPlayer): boolean {
    return this.wallet !== null && this.wallet.bolts !== bolts;
  }

  protected override titleExtra({ bolts }: AdminPlayer): Child {
    if (!this.wallet) return null;
    const balance = statusBadge(bolts === null ? 'no wallet' : `${bolts} Bolts`);
    balance.dataset.testid = 'admin-wallet-balance';
    return balance;
  }

  protected body(player: AdminPlayer): readonly Child[] {
    const { wallet } = this;
    if (!wallet) return [this.loadingLine()];
    return [
      makeElement('p', {}, `Earned today ${wallet.earnedToday} of ${wallet.dailyCap} (daily cap).`),
      this.env.isSuper() && this.guard(),
      this.env.isSuper() && this.adjustForm(player),
      makeElement('h4', {}, 'Ledger'),
      ledgerTable(this.ledger.items ?? [], testid, false),
      this.ledger.pager({ ...this.env.ctx(), repaint: () => this.paint() }, testid, ''),
    ];
  }

  private adjustForm(player: AdminPlayer): HTMLElement {
    const input = draftInput(
      {
        type: 'number',
        class: 'eco-delta',
        min: -mostAdjustedBolts,
        max: mostAdjustedBolts,
        placeholder: '+100 or -50',
        testid: 'admin-wallet-delta',
      },
      this.delta,
    );
    const form = sendingForm(
      () => {
        const delta = Math.round(parseNumber(this.delta.text) ?? 0);
        if (delta !== 0 && Math.abs(delta) <= mostAdjustedBolts) void this.adjust(player, delta);
        else input.focus();
      },
      makeElement(
        'div',
        { class: 'adm-row' },
        inlineField('Adjust Bolts', input),
        sendButton('Adjust', 'admin-wallet-adjust'),
      ),
    );
    form.noValidate = true;
    return this.writes(form);
  }

  private async adjust({ id, username, bolts: held }: AdminPlayer, delta: number): Promise<void> {
    const isTaking = delta < 0;
    const balance = held ?? economyDefaults.welcomeBolts; // the first change opens the wallet
    const opened = held === null ? ` The wallet is new and begins with ${balance}.` : '';
    const { ok, reason } = await reasonDialog({
      title: isTaking ? 'Take Bolts' : 'Add Bolts',
      body: `${username}: ${balance} → ${Math.max(0, balance + delta)} Bolts (never below 0). Recorded in the ledger as 'admin'.${opened}`,
      ok: isTaking ? `Take ${-delta}` : `Add ${delta}`,
      danger: isTaking,
      reasonRequired: true,
    });
    if (!ok) return;
    await this.runOp(
      opFor(`wallet:${id}`),
      { delta },
      reason,
      (opId, why) => this.env.ctx().api.adjustWallet(id, delta, why, opId),
      ({ bolts }) => `Balance now ${bolts ?? '?'} Bolts.`,
      { onDone: emptying(this.delta) },
    );
  }
}
