/**
 * The match itself, once two players are paired: the engine worker that plays it, the peer link that carries it, and
 * what the match display says of both. What the server has to do with it is `OnlineMatch`'s.
 */

import type { MatchPresenter } from '#client/MatchPresenter';
import type { MatchPlace } from '#client/presenter/matchPlace';
import { EngineStage } from '#client/sessions/EngineStage';
import { clientConfig } from '#clientConfig';
import { type ArcadeFlags, defaultMatchRules, type MatchKind, type RubberKind } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import { setupMatchPhysics } from '#core/physics/physicsStamp';
import { playedMatches } from '#device/playedMatches';
import type { PadSide } from '#device/playerSettings';
import { ratingRank } from '#elements/ratingRanks';
import type { LinkConditions } from '#net/linkConditions';
import type { Hud } from '#ui/hud/Hud';
import { showsRating } from '#ui/online/pairing';
import type { PlayerSummary } from '#wire/account';
import type { EngineStats, InitOnline, OnlineStatus } from '#wire/engineProtocol';
import type { IceServer, PeerSignal } from '#wire/signalling';
import type { AgreedPhysics } from './AgreedTerms';
import { LinkKeeper } from './LinkKeeper';
import type { NetStatusLine } from './NetStatusLine';
import { StartDigits } from './StartDigits';

type OnlineHud = Pick<
  Hud,
  | 'clearMessage'
  | 'holdScoreTile'
  | 'message'
  | 'setGames'
  | 'setNetStatus'
  | 'setPauseShown'
  | 'setPing'
  | 'setPlayers'
  | 'setScore'
  | 'setScoreVisible'
  | 'setServer'
  | 'toast'
>;

/** As much of the page as an online match uses. */
export interface OnlinePlace {
  readonly stage: MatchPlace;
  readonly hud: OnlineHud;
}

interface Pairing {
  readonly side: Side;
  readonly opponent: PlayerSummary;
  readonly kind: MatchKind;
  readonly arcade: ArcadeFlags | null;
  readonly rubbers: readonly [RubberKind, RubberKind];
  readonly physics: AgreedPhysics;
  readonly rejoined: boolean; // the opponent has the match
  readonly soFar: { readonly hits: number; readonly points: readonly [number, number] }; // after a reload
  readonly ice: readonly IceServer[];
  readonly touch: { padSide: PadSide } | null;
  readonly conditions: LinkConditions | null;
}

interface PlayHooks {
  signal(data: PeerSignal): void;
  linked(): void; // the way to the opponent is known
  failed(): void; // the first connection didn't come about
  started(): void; // play begins, or goes on
  countdown(end: () => number): boolean; // true: somebody else counts down
  paused(): void;
  unpaused(): void; // by the host's word: the server's may take longer
  refused(reason: string): void; // the opponent's physics differs
  points(points: readonly [number, number]): void; // in the order of the sides
  playedOut(winner: Side, score: [number, number]): void; // the player's points first
}

const { awayMinMs, awayNoteMs, pingStaleMs } = clientConfig.net;

export class PairedPlay {
  isOver = false;
  started = false; // the countdown to the first serve has begun once
  frozen = false; // by a pause
  lastRttMs: number | null = null;
  readonly link: LinkKeeper;
  private readonly stage: EngineStage;
  private readonly hud: OnlineHud;
  private readonly digits: StartDigits;
  private engineStatus: OnlineStatus['s'] | null = null;
  private playingSince = 0; // monotonic ms
  private hiddenAt: number | null = null; // monotonic ms

  constructor(
    private readonly pairing: Pairing,
    private readonly hooks: PlayHooks,
    private readonly status: NetStatusLine,
    { stage, hud }: OnlinePlace,
  ) {
    const { side, opponent, arcade, rubbers, physics, rejoined, soFar, ice, touch, conditions } = pairing;
    const { descriptor, hash, info } = physics;
    this.hud = hud;
    this.digits = new StartDigits(hud);
    const { points } = soFar;
    const init: InitOnline = {
      k: 'init-online',
      side,
      needsSync: rejoined,
      physics: descriptor,
      physicsHash: hash,
      points,
    };
    this.stage = new EngineStage(
      init,
      {
        localSide: side,
        opponentName: opponent.name,
        gamesToWin: defaultMatchRules.gamesToWin,
        spinReasons: playedMatches() < clientConfig.hudFx.spinFaultMatches,
        physics: setupMatchPhysics(descriptor).config,
        arcade,
        touch,
        rubbers,
      },
      info,
      stage,
      {
        frame: (view, events, stats) => {
          if (this.isOver) return;
          if (events.some(({ type }) => type === 'point')) hooks.points(view.score.points);
          this.showPing(stats);
        },
        send: (packet, reliable) => this.link.send(packet, reliable),
        online: (news) => this.onEngineStatus(news),
      },
    );
    const { engine, presenter } = this.stage;
    presenter.tally.hits = soFar.hits;
    presenter.onMatchEnd = hooks.playedOut;
    this.link = new LinkKeeper(
      ice,
      side,
      {
        signal: hooks.signal,
        packet: (packet) => engine.net(packet),
        up: (isUp) => this.onLink(isUp),
        failed: () => {
          if (!this.isOver && !this.started) hooks.failed();
        },
      },
      conditions,
    );
  }

  get presenter(): MatchPresenter {
    return this.stage.presenter;
  }

  get isPlaying(): boolean {
    return this.engineStatus === 'playing';
  }

  begin(): void {
    this.status.connecting();
    this.link.begin(this.pairing.rejoined);
  }

  retryConnect(): void {
    this.status.connecting();
    this.link.retry();
  }

  freeze(tick: number, side: Side, until: number): void {
    this.stage.engine.freeze(tick, side, until);
  }

  thaw(): void {
    this.stage.engine.thaw();
  }

  frame(dtS: number, menuOpen: boolean): void {
    this.presenter.frame(dtS, !this.frozen, !this.frozen && !menuOpen);
  }

  private onLink(isUp: boolean): void {
    const { hooks, link, status } = this;
    this.stage.engine.link(isUp);
    if (this.isOver) return;
    if (isUp) {
      status.linkBack();
      void link.detectRoute().then(hooks.linked);
      return;
    }
    this.hud.setPing('down');
    status.linkLost();
    link.keepRestarting();
  }

  private onEngineStatus(news: OnlineStatus): void {
    if (this.isOver) return;
    const { digits, hooks, hud } = this;
    const before = this.engineStatus;
    const isCounting = news.s === 'countdown' || news.s === 'resuming';
    if (isCounting && before === news.s) {
      digits.end = news.at;
      return;
    }
    this.engineStatus = news.s;
    if (news.s !== 'paused-link') this.frozen = news.s === 'paused';
    hud.setPauseShown(news.s === 'playing' || news.s === 'paused-link'); // the way out, should the link never return
    hud.holdScoreTile('countdown', isCounting);
    switch (news.s) {
      case 'countdown':
        this.start(news.at);
        if (!hooks.countdown(() => digits.end)) digits.run(this.versusLine(), false);
        break;
      case 'resuming':
        if (before === 'paused' && this.pairing.side === 1) hooks.unpaused(); // a host waits for the server
        this.start(news.at);
        hud.setScore(this.presenter.mine(news.points), false);
        hud.setServer(news.server === this.pairing.side ? 0 : 1);
        hooks.points(news.points);
        digits.run('Resuming', true);
        break;
      case 'playing':
        if (before !== 'playing') this.playingSince = performance.now();
        digits.stop();
        if (before === 'resuming') this.presenter.resumed();
        break;
      case 'paused':
        hooks.paused(); // not before: nobody is to play on behind a menu
        break;
      case 'paused-link':
        if (this.link.isUp) this.status.opponentSilent();
        else this.status.linkLost();
        break;
      case 'physics-mismatch':
        hooks.refused(news.reason);
        break;
    }
  }

  private start(at: number): void {
    this.started = true;
    this.link.startedPlay();
    if (document.hidden) this.hiddenAt ??= performance.now();
    this.hooks.started();
    this.status.clear();
    if (this.link.isUp) this.hud.setPing(this.lastRttMs);
    this.digits.end = at;
  }

  private versusLine(): string {
    const { kind, opponent } = this.pairing;
    const { name, rating } = opponent;
    return showsRating(kind, opponent) ? `vs ${name} · ${rating} ${ratingRank(rating)}` : `vs ${name}`;
  }

  private showPing({ rttMs, net }: EngineStats): void {
    const isStale =
      this.isPlaying &&
      net !== undefined &&
      net.remoteAgeMs > pingStaleMs &&
      performance.now() - this.playingSince > pingStaleMs;
    const isHeld = this.engineStatus === 'paused-link'; // a host waits for its guest, and no time passes
    const isDown = isStale || isHeld || (this.link.wasUp && !this.link.isUp);
    this.hud.setPing(isDown ? 'down' : (rttMs ?? this.lastRttMs));
    this.lastRttMs = rttMs ?? this.lastRttMs;
  }

  /** The match goes on while the player looks elsewhere; who comes back is told so. */
  setHidden(isHidden: boolean, serverUp: boolean): void {
    const now = performance.now();
    if (!this.started || this.isOver) {
      this.hiddenAt = null;
      return;
    }
    if (isHidden) {
      this.hiddenAt ??= now;
      return;
    }
    if (this.hiddenAt === null) return;
    if (now - this.hiddenAt >= awayMinMs) {
      this.hud.toast('You left the game — the match kept going', 'away', awayNoteMs, true);
    }
    this.hiddenAt = null;
    if (!this.link.isUp) this.status.linkLost();
    else if (!serverUp) this.status.showServerLost();
  }

  /** The picture stays below the result. */
  end(): void {
    this.isOver = true;
    this.link.stopTimers();
    this.digits.stop();
  }

  dispose(): void {
    this.isOver = true;
    this.digits.halt();
    this.stage.dispose();
    this.link.close();
  }
}
