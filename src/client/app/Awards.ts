/** What a match is worth on the player's account. The server decides; the result screen waits for its answer. */

import type { SoundEngine } from '#audio/SoundEngine';
import { earnSummary } from '#elements/boltsTexts';
import type { ApiClient, ResultReply, ResultReport } from '#net/ApiClient';
import { ApiError } from '#net/ApiError';
import { productEvent } from '#net/productAnalytics';
import type { StoreClient } from '#net/StoreClient';
import type { Menus } from '#ui/menus/Menus';
import type { XpKind } from '#ui/menus/xpNews';
import type { XpUpdate } from '#wire/account';
import { type Earning, economyDefaults } from '#wire/store';
import type { Court } from './Court';
import type { Visitor } from './Visitor';
import { xpHeadsUp } from './xpHeadsUp';

const restsMs = [0, 2000, 5000, 15_000, 60_000] as const; // before each attempt to report a match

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

  /** Without an answer the result screen says nothing about it, but for a sign-in that had ended. */
  async report(result: ResultReport): Promise<void> {
    const { account, court, menus } = this.parts;
    const { session } = court;
    const hadAccount = account.loggedIn;
    const answer = await this.tell(result);
    const isShown = court.moment === 'result' && court.session === session;
    if (answer) this.credit(answer, isShown);
    else if (isShown && hadAccount && !account.loggedIn) menus.earned?.tellSignedOut();
  }

  /** What a match against the computer was worth. */
  credit({ xp, bolts }: Earned, shown: boolean): void {
    const { store } = this.parts;
    if (bolts && store.state) store.state.bolts = bolts.balance;
    if (xp) this.take(xp, { shown, kind: 'ai' });
    if (bolts && shown) this.showBolts(bolts);
  }

  /** While the server is away, maybe behind its proxy, or has too much to do, it is told again. It counts a result once. */
  private async tell(result: ResultReport): Promise<Earned | null> {
    const { account } = this.parts;
    const player = account.me?.id;
    for (const restMs of restsMs) {
      if (restMs > 0) await rest(restMs); // at once from a page that closes
      if (!player || account.me?.id !== player) return null;
      try {
        const xp = await account.reportSingleResult(result);
        return { xp, bolts: account.lastResultBolts };
      } catch (error) {
        const mayPass =
          error instanceof ApiError && (error.status === 0 || error.status === 429 || error.status >= 500);
        if (!mayPass) return null;
      }
    }
    return null;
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

/** Without a connection the next attempt would only be used up. */
async function rest(ms: number): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, ms));
  if (!navigator.onLine) await new Promise((resolve) => addEventListener('online', resolve, { once: true }));
}
