/** What a match is worth on the player's account. The server decides; the result screen waits for its answer. */

import type { SoundEngine } from '#audio/SoundEngine';
import { AccountRecords } from '#device/AccountRecords';
import { loadAuthToken } from '#device/authToken';
import { serialQueue } from '#device/serialQueue';
import { loadUnsentMatches, saveUnsentMatches, type UnsentMatch } from '#device/unsentMatches';
import { earnSummary } from '#elements/boltsTexts';
import type { ApiClient, ResultReply, ResultReport } from '#net/ApiClient';
import { productEvent } from '#net/productAnalytics';
import { randomHexId } from '#net/roomRef';
import type { StoreClient } from '#net/StoreClient';
import { sendResults } from '#net/sendResults';
import type { Menus } from '#ui/menus/Menus';
import type { XpKind } from '#ui/menus/xpNews';
import type { XpUpdate } from '#wire/account';
import { type Earning, economyDefaults } from '#wire/store';
import type { Court } from './Court';
import type { Visitor } from './Visitor';
import { xpHeadsUp } from './xpHeadsUp';

const restsMs = [2000, 5000, 15_000] as const; // before further attempts to report a match that has just ended
const mostUnsent = 50; // they bring more than a day's XP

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

interface ReportedMatch {
  readonly id: string;
  readonly session: Court['session'];
  readonly settled: Promise<void>; // its result stands, or the player has gone on
}

export class Awards {
  private readonly queue = serialQueue();
  private readonly unsent = new AccountRecords({ load: loadUnsentMatches, save: saveUnsentMatches });
  private last: ReportedMatch | null = null;

  constructor(private readonly parts: Parts) {}

  /**
   * The last point of a quick match has fallen. It waits on this device until the server has answered. Till then the
   * result screen says nothing about it, but for a sign-in that has ended.
   */
  async report(match: Omit<UnsentMatch, 'id'>, settled: Promise<void>): Promise<void> {
    const { account, court, menus } = this.parts;
    const { player } = this;
    if (player === null) return;
    const id = randomHexId();
    this.last = { id, session: court.session, settled };
    this.unsent.change(player, (matches) => [...matches, { id, ...match }].slice(-mostUnsent));
    await this.send(); // the page may be about to close
    await settled;
    for (const restMs of restsMs) {
      if (!this.unsent.read(player).some((unsent) => unsent.id === id)) return;
      if (account.token === null && this.isShown(id)) menus.earned?.tellSignedOut();
      await rest(restMs);
      await this.sendUnsent();
    }
  }

  /** Also before the account has arrived: the page may have opened out of reach of the server. */
  private get player(): string | null {
    const { me, token } = this.parts.account;
    if (me) return me.id;
    const stored = loadAuthToken();
    return token !== null && stored.token === token ? stored.player : null;
  }

  /** Not in the middle of a match: nobody wants to hear of a new level there. */
  async sendUnsent(): Promise<void> {
    if (!this.parts.court.inMatch) await this.send();
  }

  private async send(): Promise<void> {
    const { account, visitor } = this.parts;
    const drop = (player: string, { id }: UnsentMatch): void =>
      this.unsent.change(player, (matches) => matches.filter((unsent) => unsent.id !== id));
    const waiting = {
      userId: () => account.me?.id ?? null,
      first: (player: string) => this.unsent.read(player)[0],
      send: (match: UnsentMatch) => account.sendResult(reportOf(match)),
      answered: async (player: string, match: UnsentMatch, reply: ResultReply) => {
        drop(player, match);
        if (this.last?.id === match.id) await this.last.settled;
        if (player !== account.me?.id) return;
        this.credit(reply, this.isShown(match.id));
        if (!reply.bolts) void visitor.loadStore(); // it was counted before, and that answer was lost
      },
      refused: drop,
      failing: () => reportError(new Error('The server fails at a quick match')),
    };
    await this.queue(() => sendResults(waiting).catch((error) => reportError(error)));
  }

  /** The match's result is still in sight. */
  private isShown(id: string): boolean {
    const { court } = this.parts;
    return this.last?.id === id && court.moment === 'result' && court.session === this.last.session;
  }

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

/** Without a connection the next attempt would only be used up. */
async function rest(ms: number): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, ms));
  if (!navigator.onLine) await new Promise((resolve) => addEventListener('online', resolve, { once: true }));
}

function reportOf({ id, difficulty, won, scoreFor, scoreAgainst, durationS }: UnsentMatch): ResultReport {
  const detail = `quick:${difficulty}`;
  return { id, mode: 'quick', difficulty, detail, won, scoreFor, scoreAgainst, durationS };
}
