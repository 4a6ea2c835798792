/**
 * One online match, from the moment the player asks for it until its result has been left.
 *
 * This is the talk with the server, which arranges and records the match; `PairedPlay` plays it. The side is null until
 * two players are paired.
 */

import type { MatchPresenter } from '#client/MatchPresenter';
import type { MatchSession } from '#client/MatchSession';
import type { LookRoll } from '#core/catalogue/lookTypes';
import { normalizeLookRoll } from '#core/catalogue/sharedLooks';
import type { ArcadeFlags, MatchKind, RubberKind } from '#core/match/matchRules';
import { clamp } from '#core/maths/detMath';
import type { Side } from '#core/physics/physicsConfig';
import { verifyMatchDescriptor } from '#core/physics/physicsStamp';
import type { PadSide } from '#device/playerSettings';
import { levelText } from '#elements/levelText';
import { wallClockMs } from '#engine/wallClock';
import type { LinkConditions } from '#net/linkConditions';
import { SignalingSocket, type SocketIdentity } from '#net/SignalingSocket';
import { timeZoneRegion } from '#net/timeZoneRegion';
import type { LobbyState } from '#ui/online/lobbyState';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { PlayerSummary } from '#wire/account';
import { maxReportedHits } from '#wire/rooms';
import type { ClientMessage, IceRoute, IceServer, MatchTerms, ServerMessage } from '#wire/signalling';
import { NetStatusLine } from './NetStatusLine';
import { type HandOff, matchKindOf, type OnlineIntent, type Paired } from './onlineIntent';
import { onlinePhysicsInfo } from './onlinePhysicsInfo';
import type { OnlineResult, RecordedRating, RematchNews } from './onlineResult';
import { type AgreedPhysics, type OnlineHud, type OnlinePlace, PairedPlay } from './PairedPlay';
import { type PauseAnswer, PauseBudget, type PauseView } from './PauseBudget';
import { Rejoin } from './Rejoin';
import { roomClosedText } from './roomClosedText';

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
  onRating(rating: RecordedRating): void;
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

const reportMs = 5000;
const closeAfterMs = 300; // the last message gets through
const longestRttMs = 10_000;

const guestsRefused = "Guest play isn't available right now. Sign in to play online.";
const otherVersion =
  'This match needs a different version of the game than the one you have open. Reload to update, then play again.';
const leftBeforeStart = 'Your opponent left before the match started. Nothing was counted: no rating, no XP.';

const unknownOpponent: PlayerSummary = {
  id: '',
  name: 'Opponent',
  country: 'RO',
  rating: 1000,
  level: 1,
  resets: 0,
};

export class OnlineMatch implements MatchSession {
  kind: MatchKind;
  me: PlayerSummary;
  side: Side | null = null;
  opponent: PlayerSummary | null = null;
  arcade: ArcadeFlags | null;
  roll: LookRoll = normalizeLookRoll(null);
  rubbers: readonly [RubberKind, RubberKind] = ['inverted', 'inverted']; // side 0 first
  roomCode = '';
  signalingUp = false;

  private readonly hud: OnlineHud;
  private readonly status: NetStatusLine;
  private readonly pauses = new PauseBudget();
  private readonly rejoin: Rejoin;
  private readonly isResumed: boolean;
  private signaling: SignalingSocket | null = null;
  private ice: readonly IceServer[] = [];
  private agreed: AgreedPhysics | null = null;
  private play: PairedPlay | null = null;

  private welcomed = false;
  private asked = false; // the server knows what the player wants
  private ended = false;
  private handedOff = false;
  private refused = false; // the physics
  private connectFails = 0;
  private result: ClientMessage | null = null; // as this device saw the match end
  private rating: RecordedRating | null = null;
  private reportTimer: ReturnType<typeof setInterval> | undefined;

  constructor(
    private readonly options: OnlineOptions,
    private readonly hooks: OnlineHooks,
    private readonly place: OnlinePlace,
  ) {
    const { intent, me } = options;
    const hud = place[3];
    this.hud = hud;
    this.status = new NetStatusLine(hud);
    this.me = me;
    this.kind = matchKindOf(intent);
    this.arcade = (intent.kind === 'create' && intent.arcade) || null;
    this.isResumed = intent.kind === 'resume';
    this.rejoin = new Rejoin(intent.kind === 'resume' ? intent.saved : null);
  }

  get presenter(): MatchPresenter | null {
    return this.play?.presenter ?? null;
  }

  get physics(): PhysicsInfo | null {
    return this.agreed?.info ?? null;
  }

  get isPaused(): boolean {
    return this.pauses.isOn || this.play?.frozen === true;
  }

  get isGuest(): boolean {
    return this.me.guest === true;
  }

  get opponentName(): string {
    return this.opponent?.name ?? unknownOpponent.name;
  }

  get linkUp(): boolean {
    return this.play?.link.isUp ?? false;
  }

  get linkRoute(): IceRoute | null {
    return this.play?.link.route ?? null;
  }

  get iceRttMs(): number | null {
    return this.play?.link.iceRttMs ?? null;
  }

  // The way to the match

  /** Once the hooks may be called. */
  open(): void {
    const { intent, identity } = this.options;
    if (intent.kind === 'again') {
      const { signaling, ice } = intent.handoff;
      this.ice = ice;
      this.welcomed = true;
      this.signalingUp = true;
      this.asked = true;
      this.listen(signaling);
      this.onMessage(intent.paired);
      return;
    }
    const signaling = new SignalingSocket(identity);
    if (intent.kind === 'resume') signaling.token = intent.saved.token;
    this.listen(signaling);
    this.tellConnecting();
  }

  private listen(signaling: SignalingSocket): void {
    this.signaling = signaling;
    signaling.onMessage = (message) => this.onMessage(message);
    signaling.onStatus = (isConnected) => {
      this.signalingUp = isConnected;
      if (isConnected) {
        this.status.serverBack(this.linkUp);
      } else if (this.side === null && !this.ended) {
        if (signaling.token === null) this.asked = false; // the search died with its connection
        this.tellConnecting();
      }
    };
  }

  private tellConnecting(): void {
    this.hooks.onLobby({ s: 'connecting', resumed: this.isResumed });
  }

  private onMessage(message: ServerMessage): void {
    const { hooks, pauses, side } = this;
    switch (message.t) {
      case 'welcome':
        this.ice = message.iceServers;
        this.welcomed = true;
        if (this.isGuest && message.you) this.me = message.you;
        this.ask();
        break;
      case 'queued':
        hooks.onLobby({ s: 'searching', status: null });
        break;
      case 'queue':
        if (side === null) hooks.onLobby({ s: 'searching', status: { ...message, at: performance.now() } });
        break;
      case 'room':
        this.roomCode = message.code;
        if (this.signaling) this.signaling.token = message.token;
        hooks.onLobby(message.side === 0 ? { s: 'waiting', code: message.code } : { s: 'joined' });
        break;
      case 'paired':
        if (this.ended) hooks.onAgain(message);
        else this.onPaired(message);
        break;
      case 'resumed':
        this.onResumed(message);
        break;
      case 'signal':
        this.play?.link.handleSignal(message.data);
        break;
      case 'paused':
        if (this.ended || side === null) break;
        pauses.paused(message.side, message.left, message.ms, performance.now());
        this.play?.freeze(message.tick, message.side, wallClockMs() + Math.max(0, message.ms));
        break;
      case 'pause-ended':
        if (!this.ended) this.endPause();
        break;
      case 'opponent-disconnected':
        if (!this.ended) this.onOpponentGone(message.graceMs);
        break;
      case 'opponent-reconnected':
        this.onOpponentBack();
        break;
      case 'forfeit':
        this.finish({ won: message.winner === side, score: this.ownScore(), reason: 'forfeit' });
        break;
      case 'opponent-left':
        if (message.aborted) this.abort();
        else this.finish({ won: true, score: this.ownScore(), reason: 'opponent-left' });
        break;
      case 'recorded':
        if (this.rating) break; // told again after a reconnect
        this.rating = message;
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
        if (side === null) this.giveUp({ message: roomClosedText(message.reason, false) });
        else hooks.onRematch({ s: 'closed', reason: message.reason });
        break;
      case 'error':
        this.onError(message.code, message.message);
        break;
    }
  }

  private ask(): void {
    const { intent } = this.options;
    if (this.asked || this.isResumed) return;
    this.asked = true;
    switch (intent.kind) {
      case 'quick':
      case 'guest':
        this.signaling?.send({ t: 'quick', region: timeZoneRegion() });
        break;
      case 'create':
        this.signaling?.send({ t: 'create', ...(intent.arcade && { arcade: intent.arcade }) });
        break;
      case 'join':
        this.signaling?.send({ t: 'join', code: intent.code });
        break;
      case 'rematch':
        this.signaling?.send({ t: 'rematch-join', ticket: intent.ticket });
        break;
    }
  }

  private onError(code: string, message: string): void {
    if (code === 'bad-token') {
      this.loseSeat();
      return;
    }
    const pause = this.pauses.refused(code);
    if (pause && !this.ended) this.hooks.onPause(pause);
    if (this.side !== null) return;
    const isNoGuest = this.kind === 'guest' && !this.welcomed && code === 'bad-message';
    this.giveUp({ code, message: isNoGuest ? guestsRefused : message });
  }

  /** The seat is gone, or taken by another window of this player, which must keep it. */
  private loseSeat(): void {
    const isUnpaired = this.side === null;
    if (isUnpaired && !this.rejoin.record) {
      this.giveUp({ message: roomClosedText('left', false) }); // a friend's room that nobody came to
      return;
    }
    this.hangUp();
    if (isUnpaired) this.showLostMatch();
    this.finish({ won: false, score: this.ownScore(), reason: 'unavailable' });
  }

  /** No match comes of it. */
  private giveUp(error: Readonly<Omit<Extract<LobbyState, { s: 'error' }>, 's'>>): void {
    this.hangUp();
    this.hooks.onLobby({ s: 'error', ...error });
  }

  private onPaired(message: Paired): void {
    const { token, code, side, opponent } = message;
    if (this.signaling) this.signaling.token = token;
    this.roomCode = code;
    this.takeTerms(message);
    if (this.acceptPhysics(message, side, opponent)) this.begin(side, opponent, false);
  }

  private onResumed(message: Extract<ServerMessage, { t: 'resumed' }>): void {
    const hadPause = this.pauses.isOn;
    if (message.you) this.me = message.you;
    this.pauses.reset(message.side, message.pauses);
    if (hadPause) this.hooks.onPause({ s: 'off' });
    this.thawIfFree();
    if (this.side !== null) {
      if (this.ended) {
        this.sendResult();
        return;
      }
      this.status.opponentPresent(this.linkUp); // the server tells again if not
      if (!this.linkUp) this.play?.link.restart();
      return;
    }
    this.takeTerms(message);
    this.roomCode = this.rejoin.record?.code ?? this.roomCode;
    const opponent = message.opponent ?? this.rejoin.record?.opponent ?? unknownOpponent;
    if (this.acceptPhysics(message, message.side, opponent)) this.begin(message.side, opponent, true);
  }

  private takeTerms({ you, kind, arcade, roll, side, pauses }: MatchTerms): void {
    if (you) this.me = you;
    if (kind) this.kind = kind;
    this.arcade = arcade;
    this.roll = roll;
    this.pauses.reset(side, pauses);
  }

  /** Both devices must run the same physics, and it must be the one that this match was made for. */
  private acceptPhysics({ physics, physicsHash }: MatchTerms, side: Side, opponent: PlayerSummary): boolean {
    const own = this.me.rubber ?? 'inverted';
    const theirs = opponent.rubber ?? 'inverted';
    this.rubbers = side === 0 ? [own, theirs] : [theirs, own];
    const { kind, rubbers, arcade } = this;
    const verified = verifyMatchDescriptor(physics, physicsHash, { kind, rubbers, arcade });
    if (verified.ok) {
      const { descriptor, hash } = verified;
      this.agreed = { descriptor, hash, info: onlinePhysicsInfo(hash) };
    } else {
      this.refusePhysics(verified.reason);
    }
    return verified.ok;
  }

  private refusePhysics(reason: string): void {
    if (this.refused) return;
    this.refused = true;
    this.hooks.onPhysicsMismatch(reason);
    this.rejoin.forget();
    this.signaling?.send({ t: 'leave' });
    if (this.side !== null) this.finish({ won: false, score: [0, 0], reason: 'physics' });
    else this.giveUp({ message: otherVersion, reload: true });
  }

  // The match begins

  private begin(side: Side, opponent: PlayerSummary, rejoined: boolean): void {
    const { agreed: physics, arcade, hooks, hud, ice, kind, me, rejoin, rubbers } = this;
    if (!physics) return;
    const { conditions, touch } = this.options;
    this.side = side;
    this.opponent = opponent;
    const token = this.signaling?.token ?? '';
    rejoin.begin({ token, side, code: this.roomCode, opponent, me, kind, arcade });
    this.tellPairing('connecting-peer');

    const hits = rejoin.record?.hits ?? 0;
    const pairing = {
      side,
      opponent,
      kind,
      arcade,
      rubbers,
      physics,
      rejoined,
      hits,
      ice,
      touch,
      conditions,
    };
    this.play = new PairedPlay(
      pairing,
      {
        signal: (data) => this.signaling?.send({ t: 'signal', data }),
        linked: () => this.sendReport(),
        failed: () => this.onConnectFailed(),
        started: () => hooks.onStart(),
        countdown: (end) => hooks.onCountdown(end),
        paused: () => hooks.onPause(this.pauses.view()),
        refused: (reason) => this.refusePhysics(reason),
        points: (points) => rejoin.keepPoints(points),
        playedOut: (winner, score) => this.onPlayedOut(winner, score),
      },
      this.status,
      this.place,
    );
    hooks.onBegin(side, opponent, me);

    this.showPlayers(opponent);
    hud.setScore([0, 0], false);
    hud.setPauseShown(false);
    this.play.begin();
    clearInterval(this.reportTimer);
    this.reportTimer = setInterval(() => this.sendReport(), reportMs);
  }

  private showPlayers(opponent: PlayerSummary): void {
    const { hud, me } = this;
    const areRated = !me.guest && !opponent.guest;
    hud.setPlayers(
      [me.country, opponent.country],
      [me.name || 'You', opponent.name],
      areRated ? [levelText(me), levelText(opponent)] : undefined,
    );
    hud.setGames(null);
    hud.setScoreVisible(true);
  }

  private tellPairing(s: 'connecting-peer' | 'connect-failed'): void {
    const { me, opponent, isResumed: resumed } = this;
    if (opponent) this.hooks.onLobby({ s, opponent, me, resumed });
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
    this.play?.setHidden(isHidden, this.signalingUp);
  }

  // Pauses, and players who drop out

  pause(): PauseAnswer {
    if (this.ended || this.side === null) return 'menu';
    const mayPause = this.play?.isPlaying === true && this.signalingUp; // a late request would turn play back
    const answer = this.pauses.request(mayPause, performance.now());
    if (answer === 'send') this.signaling?.send({ t: 'pause', tick: this.presenter?.view?.tick ?? 0 });
    return answer;
  }

  unpause(): void {
    if (this.pauses.isMine) this.signaling?.send({ t: 'unpause' });
  }

  private endPause(): void {
    this.pauses.ended();
    this.play?.thaw();
    this.hooks.onPause({ s: 'off' });
  }

  private thawIfFree(): void {
    if (this.play?.frozen && !this.pauses.isOn) this.play.thaw();
  }

  private onOpponentGone(graceMs: number): void {
    const hadPause = this.pauses.isOn;
    const left = this.side === null ? 0 : this.pauses.opponentDropped();
    if (hadPause) this.hooks.onPause({ s: 'off' });
    this.status.opponentGone(this.opponentName, graceMs, left);
  }

  private onOpponentBack(): void {
    if (this.ended) {
      this.status.stopCounting();
      this.status.clear();
      return;
    }
    this.thawIfFree();
    this.status.opponentBack();
    this.play?.link.restart();
  }

  // Reports and the end

  /** Turns a pair by side into one with the player's part first. */
  mine<Item>([near, far]: readonly [Item, Item]): [Item, Item] {
    const side = this.side ?? this.rejoin.record?.side;
    return side === 1 ? [far, near] : [near, far];
  }

  /** The last ones known, in the order of the sides. */
  private get points(): [number, number] {
    return this.presenter?.view?.score.points ?? this.rejoin.record?.points ?? [0, 0];
  }

  private ownScore(): [number, number] {
    return this.mine(this.points);
  }

  private get hits(): number {
    return clamp(Math.floor(this.presenter?.tally.hits ?? 0), 0, maxReportedHits);
  }

  private sendReport(): void {
    const { presenter, signaling } = this;
    if (this.ended || !this.signalingUp || this.side === null) return;
    if (presenter) this.rejoin.keepHits(this.hits);
    const rttMs = this.play?.lastRttMs ?? null;
    signaling?.send({
      t: 'report',
      score: this.points,
      route: this.linkRoute,
      rttMs: rttMs === null ? null : clamp(rttMs, 0, longestRttMs),
      phase: presenter?.view?.phase ?? 'connecting',
      ...(presenter && { hits: this.hits }),
    });
  }

  /** `score` has the player's points first. */
  private onPlayedOut(winner: Side, score: [number, number]): void {
    if (this.ended) return;
    const points = this.presenter?.view?.score.points;
    if (points) this.result = { t: 'result', winner, score: points, hits: this.hits };
    this.sendResult();
    this.finish({ won: winner === this.side, score, reason: 'match' });
  }

  /** Again after every reconnect until it is written down: a broken connection may have swallowed it. */
  private sendResult(): void {
    if (this.result && !this.rating) this.signaling?.send(this.result);
  }

  private finish(result: OnlineResult): void {
    if (this.ended) return;
    this.stopPlay();
    if (result.reason !== 'match') this.hud.message('');
    this.hooks.onEnd({ ...result, rating: this.rating });
  }

  private stopPlay(): void {
    this.ended = true;
    this.play?.end();
    this.status.stopCounting();
    clearInterval(this.reportTimer);
    this.rejoin.forget();
    this.status.clear();
    this.hud.setPing(null);
    this.hud.setPauseShown(false);
  }

  /** The opponent left before the first serve: nothing has happened. */
  private abort(): void {
    if (this.ended) return;
    this.stopPlay();
    this.play?.link.halt();
    this.hooks.onLobby({ s: 'cancelled', message: leftBeforeStart });
  }

  /** The match that was to be taken up again is gone. */
  private showLostMatch(): void {
    const { record } = this.rejoin;
    if (!record) return;
    this.me = record.me;
    this.showPlayers(record.opponent);
    this.hud.setScore(this.ownScore(), false);
  }

  leave(): void {
    if (this.side === null || this.ended) {
      this.signaling?.send({ t: 'cancel' });
      if (this.isResumed) this.rejoin.forget();
      return;
    }
    this.signaling?.send({ t: 'leave' });
    const neverStarted = !this.play?.started && !this.play?.link.wasUp && !this.isResumed;
    if (neverStarted) this.stopPlay();
    else this.finish({ won: false, score: this.ownScore(), reason: 'left' });
  }

  requestRematch(): void {
    this.signaling?.send({ t: 'rematch' });
  }

  /** The next match in this room goes on with the same socket. */
  handOff(): HandOff | null {
    const { signaling, ice, me, kind } = this;
    if (!signaling) return null;
    this.handedOff = true;
    this.status.stopCounting();
    return { signaling, ice, me, kind };
  }

  dispose(): void {
    this.ended = true;
    this.status.stopCounting();
    clearInterval(this.reportTimer);
    this.play?.dispose();
    if (!this.handedOff) this.hangUp();
  }

  private hangUp(): void {
    const { signaling } = this;
    if (!signaling) return;
    signaling.onStatus = null;
    signaling.onMessage = (message) => {
      if (message.t === 'recorded') this.onMessage(message); // the account has it, whatever is on the screen
    };
    setTimeout(() => signaling.close(), closeAfterMs);
  }
}
