/** What a match is worth on the player's account. The server decides; the result screen waits for its answer. */

import type { SoundEngine } from '#audio/SoundEngine';
import { earnSummary } from '#elements/boltsTexts';
import type { ApiClient, ResultReport } from '#net/ApiClient';
import { productEvent } from '#net/productAnalytics';
import type { StoreClient } from '#net/StoreClient';
import type { Menus } from '#ui/menus/Menus';
import type { XpKind } from '#ui/menus/result';
import type { XpUpdate } from '#wire/account';
import { type Earning, economyDefaults } from '#wire/store';
import type { Court } from './Court';
import type { Visitor } from './Visitor';
import { xpHeadsUp } from './xpHeadsUp';

interface Parts {
  readonly court: Court;
  readonly account: ApiClient;
  readonly menus: Menus;
  readonly sfx: SoundEngine;
  readonly store: StoreClient;
  readonly visitor: Visitor;
}

interface XpNews {
  readonly shown: boolean; // the match's result is still in sight
  readonly kind: XpKind;
  readonly won?: boolean; // for the winning streak; absent when the match has no part in it
}

export class Awards {
  constructor(private readonly parts: Parts) {}

  /** Without an answer the result screen just says nothing about it. */
  async report(result: ResultReport): Promise<void> {
    const { account, court, store } = this.parts;
    const { session } = court;
    if (!account.loggedIn) return;
    const xp = await account.reportSingleResult(result).catch(() => null);
    const earned = account.lastResultBolts;
    const shown = court.moment === 'result' && court.session === session;
    if (earned && store.state) store.state.bolts = earned.balance;
    if (xp) this.take(xp, { shown, kind: 'ai' });
    if (earned && shown) this.showBolts(earned);
  }

  take(xp: XpUpdate, { shown, kind, won }: XpNews): void {
    const { account, menus, sfx, store, visitor } = this.parts;
    const { me } = account;
    if (!me) return;
    me.xp = xp.xp;
    me.level = xp.level;
    if (won !== undefined) me.winStreak = won ? (me.winStreak ?? 0) + 1 : 0;
    if (shown) {
      const dailyXp = store.state?.rules.aiDailyXp ?? economyDefaults.aiDailyXp;
      menus.showXp(xp, kind, kind === 'ai' ? xpHeadsUp(xp.gained, me.aiXpToday, dailyXp) : '');
    }
    if (xp.leveledUp) {
      menus.levelUp(xp.level);
      sfx.levelUp();
      productEvent('level_up', { level: xp.level });
      visitor.describe();
    }
    visitor.redrawMainMenu();
  }

  showBolts(earned: Earning): void {
    const { menus, store } = this.parts;
    menus.showBolts(earned, earnSummary(earned, store.state?.rules));
  }
}
