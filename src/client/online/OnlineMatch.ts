/**
 * One online match, from the moment the player asks for it until its result has been left.
 *
 * This is the talk with the server while two players are paired, and afterwards: `OnlineSeat` brings them together,
 * `AgreedTerms` holds what they play by, `PairedPlay` plays. The side is null until then.
 */

import type { MatchPresenter } from '#client/MatchPresenter';
import type { MatchSession } from '#client/MatchSession';
import type { MatchKind, RubberKind } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import type { PadSide } from '#device/playerSettings';
import type { LinkConditions } from '#net/linkConditions';
import type { SocketIdentity } from '#net/SignalingSocket';
import type { LobbyState } from '#ui/online/lobbyState';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { PlayerSummary, RatingUpdate } from '#wire/account';
import type { CancelReason, ResumedTerms, ServerMessage } from '#wire/signalling';
import { AgreedTerms } from './AgreedTerms';
import type { LinkKeeper } from './LinkKeeper';
import { MatchPauses } from './MatchPauses';
import { MatchReports } from './MatchReports';
import { NetStatusLine } from './NetStatusLine';
import { OnlineSeat } from './OnlineSeat';
import type { HandOff, OnlineIntent, Paired } from './onlineIntent';
import type { OnlineResult, RematchNews } from './onlineResult';
import { cancelledText } from './onlineTexts';
import { type OnlinePlace, PairedPlay } from './PairedPlay';
import type { PauseAnswer, PauseView } from './PauseBudget';
import { Rejoin } from './Rejoin';
import { roomClosedText } from './roomClosedText';
import { showPlayers } from './showPlayers';

/** What the game does as the match goes on. */
export interface OnlineHooks {
  onLobby(state: LobbyState): void;
  onBegin(side: Side, opponent: PlayerSummary, me: PlayerSummary): void;
  onStart(): void; // play begins, or goes on
  onCountdown(end: () => number): boolean; // true: the game counts down by itself
  onPause(view: PauseView): void;
  onConnectFailed(attempts: number): void;
  onPhysicsMismatch(reason: string): void;
  onEnd(result: OnlineResult): void;
  onRating(rating: RatingUpdate): void;
  onRatingMissed(): void; // the account has it by now
  onRematch(news: RematchNews): void;
  onAgain(paired: Paired): void;
}

export interface OnlineOptions {
  readonly intent: OnlineIntent;
  readonly me: PlayerSummary;
  readonly identity: SocketIdentity;
  readonly touch: { padSide: PadSide } | null;
  readonly conditions: LinkConditions | null;
}

type Forfeit = Extract<ServerMessage, { t: 'forfeit' }>;

const otherVersion =
  'This match needs a different version of the game than the one you have open. Reload to update, then play again.';

const unknownOpponent: PlayerSummary = {
  id: '',
  name: 'Opponent',
  country: 'RO',
  rating: 1000,
  level: 1,
  resets: 0,
};

export class OnlineMatch implements MatchSession {
  side: Side | null = null;
  opponent: PlayerSummary | null = null;
  isFreeToGo = false; // by the server's word: leaving doesn't cost the match
  rating: RatingUpdate | null = null; // once the server has written the match down
  readonly terms: AgreedTerms;
  readonly seat: OnlineSeat;

  private readonly status: NetStatusLine;
  private readonly pauses: MatchPauses;
  private readonly rejoin: Rejoin;
  private readonly reports: MatchReports;
  private isResumed: boolean; // and leaving forfeits it
  private play: PairedPlay | null = null;

  private ended = false;
  private refused = false; // the physics
  private hasForfeited = false; // which is settled only later if the opponent is away
  private connectFails = 0;
  private pairing: 'connecting-peer' | 'connect-failed' = 'connecting-peer'; // as last told

  constructor(
    private readonly options: OnlineOptions,
    private readonly hooks: OnlineHooks,
    private readonly place: OnlinePlace,
  ) {
    const { intent, me, identity } = options;
    this.status = new NetStatusLine(place.hud);
    this.terms = new AgreedTerms(intent, me);
    this.seat = new OnlineSeat(intent, identity, {
      lobby: (state) => hooks.onLobby(state),
      heard: (message) => this.onMessage(message),
      back: () => this.status.serverBack(this.linkUp),
      ring: () => place.stage[2].point(true),
    });
    this.pauses = new MatchPauses(this.seat, (view) => hooks.onPause(view));
    this.isResumed = intent.kind === 'resume';
    this.rejoin = new Rejoin(intent.kind === 'resume' ? intent.saved : null);
    this.reports = new MatchReports(this.seat, this.rejoin);
  }

  get presenter(): MatchPresenter | null {
    return this.play?.presenter ?? null;
  }

  get physics(): PhysicsInfo | null {
    return this.terms.physics?.info ?? null;
  }

  get kind(): MatchKind {
    return this.terms.kind;
  }

  get rubbers(): readonly [RubberKind, RubberKind] {
    return this.terms.rubbers;
  }

  /** It was taken up again after a reload, and leaving forfeits it. */
  get isAtStake(): boolean {
    return this.isResumed && !this.ended;
  }

  get isPaused(): boolean {
    return this.pauses.isPaused;
  }

  get isGuest(): boolean {
    return this.terms.me.guest === true;
  }

  get opponentName(): string {
    return this.opponent?.name ?? unknownOpponent.name;
  }

  get link(): LinkKeeper | null {
    return this.play?.link ?? null;
  }

  private get linkUp(): boolean {
    return this.link?.isUp ?? false;
  }

  /** Once the hooks may be called. */
  open(): void {
    this.seat.open();
  }

  private onMessage(message: ServerMessage): void {
    const { hooks, pauses, side, terms } = this;
    switch (message.t) {
      case 'welcome':
        if (this.isGuest && message.you) terms.me = message.you;
        break;
      case 'room':
        this.side = null; // the match that was on is off, and the next one may have another opponent
        terms.kind = this.isGuest ? 'casual' : 'friend';
        break;
      case 'paired':
        if (this.ended) hooks.onAgain(message);
        else this.begin(message, message.opponent, false);
        break;
      case 'resumed':
        this.onResumed(message);
        break;
      case 'signal':
        this.link?.handleSignal(message.data);
        break;
      case 'paused':
        if (!this.ended && side !== null) pauses.paused(message);
        break;
      case 'pause-ended':
        if (!this.ended) pauses.ended();
        break;
      case 'leaving':
        this.setFreeToGo(message.free);
        break;
      case 'opponent-disconnected':
        if (!this.ended) this.onOpponentGone(message.graceMs);
        break;
      case 'opponent-reconnected':
        this.onOpponentBack();
        break;
      case 'forfeit':
        this.onDecided(message);
        break;
      case 'opponent-left':
        if (message.aborted) this.cancel(message.why);
        else this.finish({ won: true, score: this.ownScore(), reason: 'opponent-left' });
        break;
      case 'recorded':
        if (this.rating) break; // told again after a reconnect
        this.rating = message;
        this.reports.recorded();
        hooks.onRating(message);
        break;
      case 'rematch-offer':
        hooks.onRematch({ s: 'offered' });
        break;
      case 'rematch-ready':
        hooks.onRematch({ s: 'ready', ticket: message.ticket });
        break;
      case 'rematch-expired':
        hooks.onRematch({ s: 'expired' });
        break;
      case 'room-closed':
        this.status.stopCounting();
        this.status.clear();
        hooks.onRematch({ s: 'closed', reason: message.reason });
        break;
      case 'error':
        this.onError(message.code, message.message);
        break;
    }
  }

  private onError(code: string, message: string): void {
    if (code === 'bad-token') {
      this.loseSeat('unavailable', roomClosedText('left', false));
      return;
    }
    if (code === 'elsewhere') {
      this.loseSeat('elsewhere', message);
      return;
    }
    if (!this.ended) this.pauses.refused(code);
    if (this.side === null) this.seat.refused(code, message);
  }

  /** It is gone, or another window of this player has it and must keep it. */
  private loseSeat(reason: 'unavailable' | 'elsewhere', message: string): void {
    const { rejoin, seat, side } = this;
    if (side === null && !rejoin.record) {
      seat.giveUp({ message }); // a friend's room that nobody came to
      return;
    }
    seat.hangUp();
    if (this.ended) {
      this.hooks.onRematch({ s: 'expired' }); // nobody would hear the player ask
      return;
    }
    if (side === null) this.showLostMatch();
    this.finish({ won: false, score: this.ownScore(), reason });
  }

  private refusePhysics(reason: string): void {
    if (this.refused) return;
    this.refused = true;
    this.hooks.onPhysicsMismatch(reason);
    this.rejoin.forget();
    this.seat.send({ t: 'leave', unfit: true });
    if (this.side !== null) this.finish({ won: false, score: [0, 0], reason: 'physics' });
    else this.seat.giveUp({ message: otherVersion, reload: true });
  }

  // The match begins

  private onResumed(message: ResumedTerms): void {
    if (this.side === null) {
      const { record } = this.rejoin;
      this.seat.roomCode ||= record?.code ?? '';
      this.isResumed ||= message.soFar !== undefined; // by the friend's link
      this.begin(message, message.opponent ?? record?.opponent ?? unknownOpponent, true);
      return;
    }
    this.terms.me = message.you ?? this.terms.me;
    if (this.ended) {
      this.reports.repeatResult(); // and no more: the next match may be on the screen
      return;
    }
    this.setFreeToGo(false); // the server tells again if so
    this.pauses.take(message);
    this.reports.send();
    this.status.opponentPresent(this.linkUp); // the server tells again if not
    if (!this.linkUp) this.link?.restart();
  }

  private begin(message: ResumedTerms, opponent: PlayerSummary, rejoined: boolean): void {
    const { hooks, place, rejoin, seat, terms } = this;
    const { side } = message;
    const physics = terms.take(message, side, opponent);
    if (typeof physics === 'string') {
      this.refusePhysics(physics);
      return;
    }
    const { arcade, kind, me, rubbers } = terms;
    const { conditions, touch } = this.options;
    this.side = side;
    this.opponent = opponent;
    seat.isPaired = true;
    const match = { token: seat.token, side, code: seat.roomCode, opponent, me, kind, arcade };
    rejoin.begin(match, message.soFar);
    this.tellPairing('connecting-peer');

    const { hits = 0, points = [0, 0] } = rejoin.record ?? {};
    const soFar = { hits, points };
    const { ice } = seat;
    this.play = new PairedPlay(
      { side, opponent, kind, arcade, rubbers, physics, rejoined, soFar, ice, touch, conditions },
      {
        signal: (data) => seat.send({ t: 'signal', data }),
        linked: () => this.reports.send(),
        failed: () => this.onConnectFailed(),
        started: () => {
          hooks.onStart();
          this.reports.send();
        },
        countdown: (end) => hooks.onCountdown(end),
        paused: () => this.pauses.tell(),
        unpaused: () => this.pauses.ended(),
        refused: (reason) => this.refusePhysics(reason),
        points: (points) => rejoin.keepPoints(points),
        playedOut: (winner, score) => this.onPlayedOut(winner, score),
      },
      this.status,
      place,
    );
    hooks.onBegin(side, opponent, me);

    showPlayers(place.hud, [me, opponent], this.ownScore());
    place.hud.setPauseShown(false);
    this.play.begin();
    this.pauses.begin(this.play, message);
    this.reports.begin(this.play);
  }

  private setFreeToGo(isFree: boolean): void {
    const isNews = isFree !== this.isFreeToGo;
    this.isFreeToGo = isFree;
    this.status.freeToGo(isFree);
    if (isNews && !this.ended && this.play?.started === false) this.tellPairing(this.pairing);
  }

  private tellPairing(s: 'connecting-peer' | 'connect-failed'): void {
    const { opponent, isFreeToGo: free, isResumed: resumed, terms } = this;
    this.pairing = s;
    if (opponent) this.hooks.onLobby({ s, opponent, me: terms.me, resumed, free });
  }

  private onConnectFailed(): void {
    this.status.clear();
    this.connectFails += 1;
    this.hooks.onConnectFailed(this.connectFails);
    this.tellPairing('connect-failed');
  }

  retryConnect(): void {
    const { play } = this;
    if (!play || this.ended || play.started) return;
    this.tellPairing('connecting-peer');
    play.retryConnect();
  }

  frame(dtS: number, menuOpen: boolean): void {
    this.play?.frame(dtS, menuOpen);
  }

  setHidden(isHidden: boolean): void {
    this.seat.setHidden(isHidden);
    this.play?.setHidden(isHidden, this.seat.isConnected);
  }

  // Pauses, and players who drop out

  pause(): PauseAnswer {
    return this.ended || this.side === null ? 'menu' : this.pauses.ask();
  }

  unpause(): void {
    this.pauses.resume();
  }

  private onOpponentGone(graceMs: number): void {
    const left = this.side === null ? 0 : this.pauses.opponentDropped();
    this.status.opponentGone(this.opponentName, graceMs, left);
  }

  private onOpponentBack(): void {
    if (this.ended) {
      this.status.stopCounting();
      this.status.clear();
      return;
    }
    this.pauses.thawIfFree();
    this.status.opponentBack();
    this.link?.restart();
  }

  // Reports and the end

  /** Turns a pair by side into one with the player's part first. */
  mine<Item>([near, far]: readonly [Item, Item]): [Item, Item] {
    const side = this.side ?? this.rejoin.record?.side;
    return side === 1 ? [far, near] : [near, far];
  }

  private ownScore(): [number, number] {
    return this.mine(this.reports.points);
  }

  /** `score` has the player's points first. */
  private onPlayedOut(winner: Side, score: [number, number]): void {
    if (this.ended) return;
    this.reports.playedOut(winner);
    this.finish({ won: winner === this.side, score, reason: 'match' });
  }

  /** By the server. A match that was played to its end has been decided while this device couldn't see it. */
  private onDecided({ winner, played, reason }: Forfeit): void {
    const score = played ? this.mine(played) : this.ownScore();
    const cause = reason ?? null;
    this.finish({ won: winner === this.side, score, reason: played ? 'unseen' : 'forfeit', cause });
  }

  private finish(result: OnlineResult): void {
    if (this.ended) return;
    this.stopPlay();
    if (result.reason !== 'match') this.place.hud.message('');
    this.hooks.onEnd(result);
  }

  private stopPlay(): void {
    const { hud } = this.place;
    this.ended = true;
    this.play?.end();
    this.status.stopCounting();
    this.reports.stop();
    this.rejoin.forget();
    this.setFreeToGo(false);
    this.status.clear();
    hud.setPing(null);
    hud.setPauseShown(false);
  }

  /** The match ends without a winner, and nothing is counted. */
  private cancel(why: CancelReason): void {
    if (this.ended) return;
    this.stopPlay();
    this.link?.halt();
    const isAlone = why === 'absent';
    this.hooks.onLobby({ s: 'cancelled', message: cancelledText(why), ...(isAlone && { isAlone }) });
  }

  /** The match that was to be taken up again is gone. */
  private showLostMatch(): void {
    const { record } = this.rejoin;
    if (!record) return;
    this.terms.me = record.me;
    showPlayers(this.place.hud, [record.me, record.opponent], this.ownScore());
  }

  leave(): void {
    this.play?.presenter.tellEnd(); // a decided match counts, however soon its player turns away
    if (this.side === null || this.ended) {
      this.reports.repeatResult(); // a server that has missed it would take the player for one who gives up
      this.seat.send({ t: 'cancel' });
      if (this.isResumed) this.rejoin.forget();
      return;
    }
    this.seat.send({ t: 'leave' });
    const hasStarted = this.play?.started || this.isResumed;
    if (hasStarted) {
      this.hasForfeited = true;
      this.finish({ won: false, score: this.ownScore(), reason: 'left' });
    } else {
      this.stopPlay();
    }
  }

  requestRematch(): void {
    this.seat.send({ t: 'rematch' });
  }

  /** For the next match in this room. */
  handOff(): HandOff | null {
    const line = this.seat.handOff();
    if (!line) return null;
    this.status.stopCounting();
    const { me, kind } = this.terms;
    return { ...line, me, kind };
  }

  dispose(): void {
    this.ended = true;
    this.status.stopCounting();
    this.reports.stop();
    this.play?.dispose();
    const isWritten = this.kind === 'ranked' || this.kind === 'friend'; // others aren't written down
    const due = this.hasForfeited ? 'leaving' : this.reports.isRecordDue ? 'result' : 'nothing';
    this.seat.hangUp(isWritten ? due : 'nothing', () => this.hooks.onRatingMissed());
  }
}
