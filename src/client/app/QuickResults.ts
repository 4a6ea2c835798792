/** Brings finished quick matches to the server. Each waits on this device until its player's account has it. */

import { serialQueue } from '#device/serialQueue';
import { loadUnsentMatches, saveUnsentMatches, type UnsentMatch } from '#device/unsentMatches';
import type { ApiClient, ResultReply, ResultReport } from '#net/ApiClient';
import { randomHexId } from '#net/roomRef';
import { sendResults } from '#net/sendResults';
import type { Menus } from '#ui/menus/Menus';
import type { Awards } from './Awards';
import type { Court } from './Court';
import type { Visitor } from './Visitor';

const restsMs = [2000, 5000, 15_000] as const; // before further attempts to report a match that has just ended
const mostUnsent = 50; // they bring more than a day's XP

interface Parts {
  readonly account: Pick<ApiClient, 'me' | 'playsFor' | 'sendResult' | 'token'>;
  readonly awards: Pick<Awards, 'credit'>;
  readonly court: Court;
  readonly menus: Pick<Menus, 'earned'>;
  readonly visitor: Pick<Visitor, 'loadStore'>;
}

interface ReportedMatch {
  readonly id: string;
  readonly session: Court['session'];
  readonly settled: Promise<void>; // its result stands, or the player has gone on
}

export class QuickResults {
  private readonly queue = serialQueue();
  private last: ReportedMatch | null = null;

  constructor(private readonly parts: Parts) {}

  /**
   * The last point of a match has fallen. Until the server has answered, the result screen says nothing about it, but for
   * a sign-in that has ended.
   */
  async report(match: Omit<UnsentMatch, 'id'>, settled: Promise<void>): Promise<void> {
    const { account, court, menus } = this.parts;
    const player = account.playsFor;
    if (player === null) return;
    const id = randomHexId();
    this.last = { id, session: court.session, settled };
    saveUnsentMatches(player, [...loadUnsentMatches(player), { id, ...match }].slice(-mostUnsent));
    await this.send(); // the page may be about to close
    await settled;
    for (const restMs of restsMs) {
      if (!loadUnsentMatches(player).some((unsent) => unsent.id === id)) return;
      if (account.token === null && this.isShown(id)) menus.earned?.tellSignedOut();
      await rest(restMs);
      await this.sendUnsent();
    }
  }

  /** Not in the middle of a match: nobody wants to hear of a new level there. */
  async sendUnsent(): Promise<void> {
    if (!this.parts.court.inMatch) await this.send();
  }

  private async send(): Promise<void> {
    const { account, awards, menus, visitor } = this.parts;
    const drop = (player: string, { id }: UnsentMatch): void =>
      saveUnsentMatches(
        player,
        loadUnsentMatches(player).filter((unsent) => unsent.id !== id),
      );
    const waiting = {
      userId: () => account.me?.id ?? null,
      first: (player: string) => loadUnsentMatches(player)[0],
      send: (match: UnsentMatch) => account.sendResult(reportOf(match)),
      answered: async (player: string, match: UnsentMatch, reply: ResultReply) => {
        drop(player, match);
        if (this.last?.id === match.id) await this.last.settled;
        if (player !== account.me?.id) return;
        awards.credit(reply, this.isShown(match.id));
        if (!reply.bolts) void visitor.loadStore(); // it was counted before, and that answer was lost
      },
      refused: drop,
      failing: () => reportError(new Error('The server fails at a quick match')),
    };
    await this.queue(() => sendResults(waiting).catch((error) => reportError(error)));
    if (account.me && this.last && this.isShown(this.last.id)) menus.earned?.tellSignedIn();
  }

  /** The match's result is still in sight. */
  private isShown(id: string): boolean {
    const { court } = this.parts;
    return this.last?.id === id && court.moment === 'result' && court.session === this.last.session;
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
