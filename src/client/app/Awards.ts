/** What a match is worth on the player's account. The server decides; the result screen waits for its answer. */

import type { App } from '#client/App';
import type { ResultReport } from '#net/ApiClient';
import { productEvent } from '#net/productAnalytics';
import type { XpUpdate } from '#wire/account';
import { xpHeadsUp } from './xpHeadsUp';

const dailyComputerXp = 150;

export class Awards {
  constructor(private readonly app: App) {}

  /** Without an answer the result screen just says nothing about it. */
  async report(result: ResultReport): Promise<void> {
    const { app } = this;
    const { account, active } = app;
    if (!account.loggedIn) return;
    const xp = await account.reportSingleResult(result).catch(() => null);
    if (xp) this.take(xp, app.inResult && app.active === active);
  }

  private take(xp: XpUpdate, isShown: boolean): void {
    const { account, menus, sfx } = this.app;
    const { me } = account;
    if (!me) return;
    me.xp = xp.xp;
    me.level = xp.level;
    if (isShown) menus.showXp(xp, 'ai', xpHeadsUp(xp.gained, me.aiXpToday, dailyComputerXp));
    if (xp.leveledUp) {
      menus.levelUp(xp.level);
      sfx.levelUp();
      productEvent('level_up', { level: xp.level });
      this.app.sendVisitProps();
    }
    this.app.redrawMainMenu();
  }
}
