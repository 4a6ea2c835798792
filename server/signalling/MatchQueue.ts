/**
 * Players who wait for an opponent, the longest first.
 *
 * Each accepts ratings within a window that grows while they wait, of their own region only; once the window is endless,
 * anybody from anywhere. Of two players, the one who has waited longer decides.
 *
 * Nobody's match begins unseen. Whoever looks elsewhere is called once there is an opponent, who meanwhile searches on.
 */

import type { PlayerSummary } from '#wire/account';
import type { QueueEntry } from '#wire/admin/live';
import type { QueueNews } from '#wire/signalling';
import type { World } from '../World';
import type { Line, Present } from './Line';
import type { Refused, TellSearch } from './onlineServices';

interface Searcher extends Present {
  region: string | null; // null: unknown, matches any
  since: number;
  toldAt: number;
  isAwaited: boolean; // could play, if the two looked at the game
}

export interface QueueRules {
  /** The difference in rating that is accepted after a wait. */
  window(waitedMs: number): number;
  offerComputerAfterMs(): number;
  /** What searchers are told of the others online. */
  figures(): Pick<QueueNews, 'online' | 'signedInSearching'>;
  closedNow(): Refused | null;
  /** Again and again while somebody searches, who may be signed out by then. */
  lookAfter(line: Line): void;
  mayMeet(pair: readonly [Present, Present]): boolean;
  pair(longestFirst: [Searcher, Searcher]): void;
  tellSearch(event: Parameters<TellSearch>[0], line: Line): void;
}

const chooseMs = 4000; // who looks for "Play a friend" beside the search has found it by then
const lookAgainMs = 1000;
const newsGapMs = 5000;
const rememberedWaits = 20;

export class MatchQueue {
  private readonly searchers = new Map<Line, Searcher>();
  private readonly waits: number[] = []; // of the players paired last
  private changed = false; // since the last news
  private timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly rules: QueueRules,
    private readonly world: World,
  ) {}

  get size(): number {
    return this.searchers.size;
  }

  get estimateMs(): number | null {
    return this.waits.toSorted((a, b) => a - b)[Math.floor(this.waits.length / 2)] ?? null;
  }

  get recentWaitsMs(): number[] {
    return [...this.waits];
  }

  has(line: Line): boolean {
    return this.searchers.has(line);
  }

  /** As operators see them. */
  entries(): QueueEntry[] {
    const now = this.world.now();
    return [...this.searchers.values()].map(({ player: { name, country, rating }, region, since }) => {
      const waitedMs = now - since;
      const window = this.rules.window(waitedMs);
      const open = window === Number.POSITIVE_INFINITY;
      return { name, country, rating, region, waitedMs, open, window: open ? null : window };
    });
  }

  add(line: Line, player: PlayerSummary, region: string | null): void {
    if (!player.guest) this.replace(player.id);
    const now = this.world.now();
    const searcher = { line, player, region, since: now, toldAt: now, isAwaited: false };
    this.searchers.set(line, searcher);
    this.rules.tellSearch('search_joined', line);
    this.changed = true;
    line.send({ t: 'queued' });
    line.send({ t: 'queue', ...this.newsFor(searcher, now) });
    this.timer ??= setInterval(() => this.look(), lookAgainMs);
  }

  remove(line: Line): void {
    if (!this.searchers.delete(line)) return;
    this.changed = true;
    if (this.searchers.size === 0) this.dispose();
  }

  dispose(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  /** An account searches once, and not while it plays. */
  replace(accountId: string): void {
    for (const { line, player } of this.searchers.values()) {
      if (player.id !== accountId) continue;
      this.remove(line);
      line.refuse('replaced', 'You started another search elsewhere.');
    }
  }

  private look(): void {
    const refused = this.rules.closedNow();
    if (refused) {
      for (const line of this.searchers.keys()) {
        this.remove(line);
        line.refuse(refused.code, refused.message);
      }
      return;
    }
    const now = this.world.now();
    this.pairAll(now);
    this.callAll(now);
    for (const searcher of this.searchers.values()) {
      this.rules.lookAfter(searcher.line);
      if (!this.changed && now - searcher.toldAt < newsGapMs) continue;
      searcher.toldAt = now;
      searcher.line.send({ t: 'queue', ...this.newsFor(searcher, now) });
    }
    this.changed = false;
  }

  private pairAll(now: number): void {
    for (const longer of this.searchers.values()) {
      const shorter = longer.line.isSeen && this.closestTo(longer, now, ({ line }) => line.isSeen);
      if (!shorter) continue;
      for (const { line, since } of [longer, shorter]) {
        this.remove(line);
        this.waits.push(now - since);
        this.rules.tellSearch('search_paired', line);
      }
      this.waits.splice(0, this.waits.length - rememberedWaits);
      this.rules.pair([longer, shorter]);
    }
  }

  /** Those who are left could play if they looked at the game. */
  private callAll(now: number): void {
    const awaited = new Set<Searcher>();
    for (const longer of this.searchers.values()) {
      const shorter = this.closestTo(longer, now, () => true);
      if (shorter) awaited.add(longer).add(shorter);
    }
    for (const searcher of this.searchers.values()) {
      const isAwaited = awaited.has(searcher);
      this.changed ||= isAwaited !== searcher.isAwaited;
      searcher.isAwaited = isAwaited;
      searcher.line.call(isAwaited && !searcher.line.isSeen);
    }
  }

  private closestTo(longer: Searcher, now: number, isMeant: (other: Searcher) => boolean): Searcher | null {
    if (now - longer.since < chooseMs) return null;
    const window = this.rules.window(now - longer.since);
    let closest: Searcher | null = null;
    let closestGap = Number.POSITIVE_INFINITY;
    for (const other of this.searchers.values()) {
      const gap = Math.abs(other.player.rating - longer.player.rating);
      const isNear = !other.region || !longer.region || other.region === longer.region;
      const isAccepted = window === Number.POSITIVE_INFINITY || (isNear && gap <= window);
      if (other === longer || !isAccepted || gap >= closestGap) continue;
      if (now - other.since < chooseMs || !isMeant(other)) continue;
      if (!this.rules.mayMeet([longer, other])) continue;
      closest = other;
      closestGap = gap;
      if (gap === 0) break; // thousands of guests may search, all alike
    }
    return closest;
  }

  private newsFor({ since, isAwaited }: Searcher, now: number): QueueNews {
    const waitedMs = now - since;
    return {
      waitedMs,
      open: this.rules.window(waitedMs) === Number.POSITIVE_INFINITY,
      offerComputer: waitedMs >= this.rules.offerComputerAfterMs(),
      searching: this.searchers.size,
      estimateMs: this.estimateMs,
      ...(isAwaited && { calling: true }),
      ...this.rules.figures(),
    };
  }
}
