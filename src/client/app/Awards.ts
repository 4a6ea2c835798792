/** What a match is worth on the player's account. The server decides; the result screen waits for its answer. */

import type { SoundEngine } from '#audio/SoundEngine';
import type { ApiClient, ResultReport } from '#net/ApiClient';
import { productEvent } from '#net/productAnalytics';
import type { Menus } from '#ui/menus/Menus';
import type { XpUpdate } from '#wire/account';
import type { Court } from './Court';
import type { Visitor } from './Visitor';
import { xpHeadsUp } from './xpHeadsUp';

const dailyComputerXp = 150;

interface Parts {
  readonly court: Court;
  readonly account: ApiClient;
  readonly menus: Menus;
  readonly sfx: SoundEngine;
  readonly visitor: Visitor;
}

export class Awards {
  constructor(private readonly parts: Parts) {}

  /** Without an answer the result screen just says nothing about it. */
  async report(result: ResultReport): Promise<void> {
    const { account, court } = this.parts;
    const { session } = court;
    if (!account.loggedIn) return;
    const xp = await account.reportSingleResult(result).catch(() => null);
    if (xp) this.take(xp, court.moment === 'result' && court.session === session);
  }

  private take(xp: XpUpdate, isShown: boolean): void {
    const { account, menus, sfx, visitor } = this.parts;
    const { me } = account;
    if (!me) return;
    me.xp = xp.xp;
    me.level = xp.level;
    if (isShown) menus.showXp(xp, 'ai', xpHeadsUp(xp.gained, me.aiXpToday, dailyComputerXp));
    if (xp.leveledUp) {
      menus.levelUp(xp.level);
      sfx.levelUp();
      productEvent('level_up', { level: xp.level });
      visitor.describe();
    }
    visitor.redrawMainMenu();
  }
}
