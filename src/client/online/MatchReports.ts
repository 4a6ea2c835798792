/**
 * What the server is told of a match: how it stands, every few seconds, and how it ended.
 *
 * What a reloaded page must know of it is kept on the way.
 */

import { clamp } from '#core/maths/detMath';
import type { Side } from '#core/physics/physicsConfig';
import { maxReportedHits } from '#wire/rooms';
import type { ClientMessage } from '#wire/signalling';
import type { OnlineSeat } from './OnlineSeat';
import type { PairedPlay } from './PairedPlay';
import type { Rejoin } from './Rejoin';

const reportMs = 5000;
const longestRttMs = 10_000;

export class MatchReports {
  private play: PairedPlay | null = null;
  private result: ClientMessage | null = null; // until it is written down
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(
    private readonly seat: OnlineSeat,
    private readonly rejoin: Rejoin,
  ) {}

  begin(play: PairedPlay): void {
    this.play = play;
    this.timer = setInterval(() => this.send(), reportMs);
  }

  stop(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  /** The last ones known, in the order of the sides. */
  get points(): [number, number] {
    return this.play?.presenter.view?.score.points ?? this.rejoin.record?.points ?? [0, 0];
  }

  get isRecordDue(): boolean {
    return this.result !== null;
  }

  send(): void {
    const { hits, play, points, rejoin, seat, timer } = this;
    if (!play || timer === undefined || !seat.isConnected) return;
    const { isPlaying, lastRttMs, link, presenter } = play;
    const { stats, view } = presenter;
    // An engine that catches up serves nothing, and a host can keep it at that.
    const isHeld = isPlaying && view?.phase === 'serveReady' && stats?.lagTicks === 0;
    rejoin.keepHits(hits);
    seat.send({
      t: 'report',
      score: points,
      route: link.route,
      rttMs: lastRttMs === null ? null : clamp(lastRttMs, 0, longestRttMs),
      phase: view?.phase ?? (play.started ? 'serveReady' : 'connecting'),
      hits,
      ...(isHeld && { toServe: view.rally.server }),
      doubted: this.doubted,
    });
  }

  playedOut(winner: Side): void {
    const { doubted, hits } = this;
    const view = this.play?.presenter.view;
    if (view) this.result = { t: 'result', winner, score: view.score.points, hits, doubted };
    this.repeatResult();
  }

  /** After every reconnect: a broken connection may have swallowed it. */
  repeatResult(): void {
    if (this.result) this.seat.send(this.result);
  }

  /** The server has written the match down. */
  recorded(): void {
    this.result = null;
  }

  private get doubted(): number {
    return this.play?.presenter.stats?.net?.doubted ?? 0;
  }

  private get hits(): number {
    return clamp(Math.floor(this.play?.presenter.tally.hits ?? 0), 0, maxReportedHits);
  }
}
