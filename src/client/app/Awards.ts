/** What a match is worth on the player's account. The server decides; the result screen waits for its answer. */

import type { SoundEngine } from '#audio/SoundEngine';
import { earnSummary } from '#elements/boltsTexts';
import type { ApiClient, ResultReply } from '#net/ApiClient';
import { productEvent } from '#net/productAnalytics';
import type { StoreClient } from '#net/StoreClient';
import type { Menus } from '#ui/menus/Menus';
import type { XpKind } from '#ui/menus/xpNews';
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

type Earned = Readonly<Pick<ResultReply, 'xp' | 'bolts'>>;

interface XpNews {
  readonly shown: boolean; // the match's result is still in sight
  readonly kind: XpKind;
  readonly won?: boolean; // for the winning streak; absent when the match has no part in it
}

export class Awards {
  constructor(private readonly parts: Parts) {}

  /** What a match against the computer was worth. */
  credit({ xp, bolts }: Earned, shown: boolean): void {
    const { store } = this.parts;
    if (bolts && store.state) store.state.bolts = bolts.balance;
    if (xp) this.take(xp, { shown, kind: 'ai' });
    if (bolts && shown) this.showBolts(bolts);
  }

  take(xp: XpUpdate, { shown, kind, won }: XpNews): void {
    const { account, court, menus, sfx, store, visitor } = this.parts;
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
      if (!court.inMatch) {
        menus.levelUp(xp.level); // of a match before it nobody wants to hear in the middle of a rally
        sfx.levelUp();
      }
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
