/** What the game does around one online match: screens, looks, telemetry, the result and what it was worth. */

import type { Awards } from '#client/app/Awards';
import type { Court } from '#client/app/Court';
import { arcadeProps, rallyProps, rubberProps, strokeProps } from '#client/app/matchFigures';
import type { PaddleControl } from '#client/app/PaddleControl';
import type { Pausing } from '#client/app/Pausing';
import type { PlayerLooks } from '#client/app/PlayerLooks';
import type { ServiceWatch } from '#client/app/ServiceWatch';
import type { Sessions } from '#client/app/Sessions';
import type { StoreHost } from '#client/app/StoreHost';
import { reportFrameTimes } from '#client/app/shellReports';
import type { Visitor } from '#client/app/Visitor';
import type { MatchPlace } from '#client/presenter/matchPlace';
import { lookById } from '#core/catalogue/currentCatalogue';
import { ownsLook } from '#core/catalogue/ownsLook';
import type { Side } from '#core/physics/physicsConfig';
import { loadHowToProgress } from '#device/howToProgress';
import { countPlayedMatch } from '#device/playedMatches';
import type { ApiClient } from '#net/ApiClient';
import type { EventProps } from '#net/EventBatcher';
import type { MatchTelemetry } from '#net/MatchTelemetry';
import { setPresenceInMatch } from '#net/presence';
import { productEvent, productScreen } from '#net/productAnalytics';
import { roomRef } from '#net/roomRef';
import type { StoreClient } from '#net/StoreClient';
import { serverNow } from '#net/serverClock';
import { track } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import type { Hud } from '#ui/hud/Hud';
import type { Menus } from '#ui/menus/Menus';
import { matchHighlight } from '#ui/menus/matchHighlight';
import type { LobbyState } from '#ui/online/lobbyState';
import { RollOverlay } from '#ui/online/RollOverlay';
import type { RollView } from '#ui/online/rollView';
import type { PlayerSummary, RatingUpdate } from '#wire/account';
import { rematchOfferMs } from '#wire/rooms';
import { earnedSince } from '#wire/store';
import { ClosedNetwork } from './ClosedNetwork';
import { mergeRolledLooks, playedWithLooks, rollRows } from './lookRoll';
import { loadThumbnails, lookThumbnail } from './lookThumbnails';
import { type OnlineHooks, OnlineMatch, type OnlineOptions } from './OnlineMatch';
import type { HandOff, OnlineIntent, Paired } from './onlineIntent';
import type { EndReason, OnlineResult, RematchNews } from './onlineResult';
import {
  endText,
  finishReason,
  isCounted,
  isForfeit,
  isPlayedOut,
  pendingRatingLine,
  ratingLine,
  wasPlayed,
} from './onlineTexts';
import type { PauseView } from './PauseBudget';
import { PauseMenus } from './PauseMenus';
import { roomClosedText } from './roomClosedText';
import { trackRoom } from './trackRoom';

const boltsWindowMs = 30_000; // the server's clock may be behind
const boltsRetryMs = 1500;
const readMs = 4000; // why there is no match

export interface RunParts {
  readonly account: ApiClient;
  readonly arena: Arena;
  readonly awards: Awards;
  readonly court: Court;
  readonly hud: Hud;
  readonly looks: PlayerLooks;
  readonly matches: MatchTelemetry;
  readonly menus: Menus;
  readonly paddle: PaddleControl;
  readonly pausing: Pausing;
  readonly place: MatchPlace;
  readonly service: ServiceWatch;
  readonly sessions: Sessions;
  readonly store: StoreClient;
  readonly storeHost: StoreHost;
  readonly visitor: Visitor;
}

/** Where a match leads. */
export interface OnlineWays {
  start(intent: OnlineIntent): Promise<void>;
  toOnline(): void; // the screen that online play is entered by
  requeue(): void;
  guestsRefused(): void;
}

export class OnlineRun implements OnlineHooks {
  readonly match: OnlineMatch;
  private readonly rollOverlay = new RollOverlay(
    (overlay) => this.parts.menus.root.before(overlay),
    lookThumbnail,
  );
  private rollView: RollView | null = null;
  private playedWith: readonly string[] = []; // what the opponent brought
  private playStartedAt: number | null = null; // monotonic ms
  private startedAt = serverNow();
  private won: boolean | null = null;
  private searchSince: number | null = null; // monotonic ms
  private readonly told = new Set<string>(); // what is reported once a match
  private rematch: RematchNews | null = null; // may come before the result shows
  private readonly closedNetwork = new ClosedNetwork(
    () => this.isActive && !this.match.seat.isHeard,
    () => this.siteAnswers(),
  );

  constructor(
    private readonly options: OnlineOptions,
    private readonly parts: RunParts,
    private readonly ways: OnlineWays,
  ) {
    this.match = new OnlineMatch(options, this, { stage: parts.place, hud: parts.hud });
    const { intent } = options;
    if (intent.kind !== 'resume') return;
    this.playStartedAt = performance.now();
    parts.matches.resume('online', this.match.kind);
  }

  open(): void {
    const { match, parts, ways } = this;
    const leave = (): void => parts.sessions.backTo(() => ways.toOnline());
    parts.sessions.enterLobby({ kind: 'online', s: match, pauses: new PauseMenus(match, parts, leave) });
    match.open();
    void loadThumbnails().catch(() => {}); // a match without pictures is a match all the same
  }

  private get isActive(): boolean {
    return this.parts.court.session?.s === this.match;
  }

  private get isResultShown(): boolean {
    return this.isActive && this.parts.court.moment === 'result';
  }

  private once(what: string, tell: () => void): void {
    if (this.told.has(what)) return;
    this.told.add(what);
    tell();
  }

  // Before play

  onLobby(state: LobbyState): void {
    this.reportLobby(state);
    if (state.s === 'connecting') {
      const show = () => this.showLobby({ ...state, isBlocked: this.closedNetwork.isFound });
      this.closedNetwork.lookFor(show);
      show();
      return;
    }
    this.closedNetwork.forget();
    if (state.s === 'error') void this.showRefusal(state);
    else this.showLobby(state);
    if (state.s === 'cancelled' && state.isAlone) setTimeout(() => this.searchAgain(), readMs);
  }

  private searchAgain(): void {
    if (this.isActive && this.parts.court.moment === 'lobby') this.ways.requeue();
  }

  private async siteAnswers(): Promise<boolean> {
    const { service } = this.parts;
    await service.refresh();
    return !service.isUnreachable;
  }

  /** Together with what the account says of a ban by now, and the settings of maintenance. */
  private async showRefusal(state: Extract<LobbyState, { s: 'error' }>): Promise<void> {
    const { account, service } = this.parts;
    if (state.code === 'auth') await account.init();
    if (state.code === 'maintenance') await service.refresh();
    this.showLobby(state);
  }

  private showLobby(state: LobbyState): void {
    const { court, hud, matches, menus } = this.parts;
    const { arcade, kind } = this.match.terms;
    if (!this.isActive || court.moment === 'result') return;
    if (state.s === 'cancelled') {
      this.rollOverlay.close();
      hud.show(false);
      if (this.playStartedAt !== null) {
        matches.clear();
        setPresenceInMatch(false);
        this.playStartedAt = null;
      }
    }
    court.moment = 'lobby';
    menus.online.lobby(state, kind, arcade);
  }

  private reportLobby(state: LobbyState): void {
    const { intent } = this.options;
    const { kind } = this.match;
    if (state.s === 'waiting' && intent.kind === 'create') {
      this.once('invite', () => void trackRoom('invite_created', state.code));
    }
    if (state.s === 'searching') {
      this.once('search', () => {
        this.searchSince = performance.now();
        productEvent('search_started', { kind });
      });
      const { status } = state;
      if (status?.offerComputer) {
        this.once('offer', () =>
          track('ai_offer_shown', { kind, waitS: Math.floor(status.waitedMs / 1000) }),
        );
      }
    }
    if (state.s === 'connecting-peer' && !state.resumed) {
      const since = this.searchSince;
      const waited = since !== null && { waitS: Math.floor((performance.now() - since) / 1000) };
      this.once('found', () => productEvent('match_found', { kind, ...waited }));
    }
    if (state.s === 'error' && state.code === 'bad-message' && intent.kind === 'guest') {
      this.ways.guestsRefused();
    }
  }

  onBegin(side: Side, opponent: PlayerSummary, me: PlayerSummary): void {
    const { looks } = this.parts;
    const { kind, roll, rubbers } = this.match.terms;
    const mine = me.guest ? null : (me.looks ?? looks.own);
    const theirs = opponent.looks ?? null;
    looks.applyMatch({ side, theirs: theirs ?? {}, shared: mergeRolledLooks(mine, theirs, roll, side) });
    looks.applyRubbers(rubbers);

    const hasGuest = me.guest === true || opponent.guest === true;
    const rows = hasGuest ? [] : rollRows(mine, theirs, roll, side);
    const paddles = { mine: mine?.paddle ?? '', theirs: theirs?.paddle ?? '' };
    this.playedWith = opponent.guest ? [] : playedWithLooks(theirs, roll, side);
    this.rollView = rows.length > 0 ? { kind, me, opponent, paddles, rows } : null;
  }

  onCountdown(end: () => number): boolean {
    return this.isActive && this.rollView !== null && this.rollOverlay.show(this.rollView, end);
  }

  onConnectFailed(attempt: number): void {
    productEvent('peer_connect_failed', { kind: this.match.kind, attempt });
  }

  onPhysicsMismatch(reason: string): void {
    track('physics_mismatch', { reason, kind: this.match.kind });
  }

  // Play

  onStart(): void {
    const { court, hud, matches, menus, paddle } = this.parts;
    const { match } = this;
    if (this.playStartedAt === null) {
      paddle.choose();
      this.playStartedAt = performance.now();
      this.startedAt = serverNow();
      const props = { mode: 'online', kind: match.kind, physics: match.physics?.engine ?? 'measured' };
      const started = {
        ...props,
        ...rubberProps(match.mine(match.rubbers)),
        ...arcadeProps(match.terms.arcade ?? undefined),
      };
      void matches.start(started, match.seat.roomCode ? roomRef(match.seat.roomCode) : undefined);
      productScreen('match-online');
    }
    if (match.presenter) match.presenter.onFirstReturn = () => matches.firstReturn();
    if (!this.isActive) return;
    setPresenceInMatch(true);
    if (court.moment === 'pause') return;
    court.moment = 'play';
    menus.hide();
    hud.show(true);
  }

  onPause(view: PauseView): void {
    const { session } = this.parts.court;
    if (session?.kind === 'online' && this.isActive && !this.isResultShown) session.pauses.show(view);
  }

  // The end

  onEnd(result: OnlineResult): void {
    const { matches } = this.parts;
    const { reason, won } = result;
    const isPlayed = wasPlayed(reason);
    this.won = won;
    if (!isPlayed) matches.clear();
    else if (this.playStartedAt !== null) this.recordMatch(result, this.playStartedAt);
    this.rollOverlay.close();
    void this.showEnd(result);
  }

  private async showEnd(result: OnlineResult): Promise<void> {
    if (result.cause === 'removed') await this.parts.account.init(); // which knows of a ban by now
    if (!this.isActive) return;
    this.showResult(result);
    if (this.rematch) this.onRematch(this.rematch);
    if (wasPlayed(result.reason)) this.showPlayedWith();
  }

  private showPlayedWith(): void {
    const { account, menus, sessions, storeHost } = this.parts;
    const { kind } = this.match;
    const looks = this.playedWith.map(lookById).filter((look) => look !== null);
    menus.showPlayedWith(looks, lookThumbnail, (look) => {
      const { id, type } = look;
      const owned = ownsLook(id, account.looks?.owned ?? []);
      track('store_opened_from_match', { look: id, type, owned, kind });
      sessions.backTo(() => void storeHost.open('match', look));
    });
  }

  private recordMatch(result: OnlineResult, playStartedAt: number): void {
    const { matches } = this.parts;
    const { kind, presenter, terms } = this.match;
    if (result.reason === 'left') {
      matches.abandon('quit', rallyProps(presenter));
    } else {
      const props: EventProps = {
        mode: 'online',
        kind,
        won: result.won,
        durationS: Math.round((performance.now() - playStartedAt) / 1000),
        ...rubberProps(this.match.mine(this.match.rubbers)),
        ...arcadeProps(terms.arcade ?? undefined, presenter?.tally.tornados),
        ...(presenter && strokeProps(presenter)),
        ...rallyProps(presenter),
      };
      matches.finish(finishReason(result), props);
    }
    countPlayedMatch();
  }

  private showResult(result: OnlineResult): void {
    const { account, arena, hud, menus, sessions } = this.parts;
    const { match, ways } = this;
    const { kind, isGuest, rating } = match;
    const { reason, score } = result;
    const won = wasPlayed(reason) ? result.won : null;
    const playedOut = isPlayedOut(reason);
    sessions.showResult();
    hud.holdScoreTile('result', true);
    hud.show(true);
    reportFrameTimes(arena, kind);

    const { presenter } = match;
    const highlight =
      presenter && matchHighlight(presenter.tally.figures(result.won), loadHowToProgress().done);
    const text = endText(result, account.me?.ban) || highlight || '';
    const menu = (): void => sessions.backTo(() => menus.main());
    const forfeit = isForfeit(reason);
    if (reason === 'physics') {
      const reload = { label: 'Reload', action: () => location.reload() };
      menus.result({ won, score, text, primary: reload, menu });
      return;
    }
    const signIn = (label: string) => ({
      label,
      testid: 'result-signin',
      action: () =>
        sessions.backTo(() => menus.accounts.signInFor({ from: 'online' }, () => menus.accounts.online())),
    });
    if (kind === 'guest') {
      menus.result({
        won,
        score,
        text,
        primary: { label: 'Find another guest', action: () => ways.requeue() },
        menu,
        extra: signIn('Sign in to keep your wins and earn XP'),
        forfeit,
      });
      return;
    }
    const isRoom = kind === 'friend' || kind === 'casual';
    const friendly = isRoom && playedOut;
    menus.result({
      won,
      score,
      text,
      primary: {
        label: 'Play online again',
        // Friends' rooms ask for an account; a guest finds other guests.
        action: () => (isRoom && account.me ? sessions.backTo(() => menus.online.friend()) : ways.requeue()),
      },
      menu,
      rating: this.firstRatingLine(reason),
      rematch: playedOut ? () => this.askRematch() : null,
      extra: isGuest ? signIn('Sign in to earn XP') : null,
      friendly,
      forfeit,
    });
    if (playedOut && !friendly) {
      setTimeout(() => {
        if (this.isResultShown) menus.expireRematch();
      }, rematchOfferMs);
    }
    if (isCounted(reason) && rating?.xp) menus.showXp(rating.xp, this.xpKind);
  }

  private firstRatingLine(reason: EndReason): string | null {
    if (!isCounted(reason)) return null;
    const { kind, rating } = this.match;
    return rating ? ratingLine(kind, rating) : pendingRatingLine(kind);
  }

  private get xpKind(): 'friend' | 'ranked' {
    return this.match.kind === 'friend' ? 'friend' : 'ranked';
  }

  /** The server wrote the match down, before or after its end shows here. */
  onRating(rating: RatingUpdate): void {
    const { account, awards, menus } = this.parts;
    const { kind, terms } = this.match;
    const { delta, ranked, xp } = rating;
    const won = delta === 0 ? (this.won ?? true) : delta > 0; // one may win by leaving
    const shown = this.isResultShown;
    const line = ratingLine(kind, rating);
    if (shown && line) menus.showRating(line);
    if (account.me && account.me.id !== terms.me.id) return; // somebody else has signed in since
    this.updateAccount(rating);
    if (!xp) return;
    const streak = xp.note !== 'short' && (ranked || kind === 'friend');
    awards.take(xp, { shown, kind: this.xpKind, ...(streak && { won }) });
    if (xp.gained > 0) void this.showBolts(true);
  }

  /** The line to the server broke meanwhile, or the device slept. */
  async onRatingMissed(): Promise<void> {
    const { account, visitor } = this.parts;
    await account.init();
    await visitor.loadStore();
  }

  /** Wins and losses come with the account itself: read since the match ended, it counts this one already. */
  private updateAccount({ rating, ranked }: RatingUpdate): void {
    const { account } = this.parts;
    if (account.me && ranked) account.me.stats.rating = rating;
    void account.init();
  }

  /** The Store remembers what the last match earned, a moment after it was recorded. */
  private async showBolts(mayRetry: boolean): Promise<void> {
    const { awards, store, visitor } = this.parts;
    await visitor.loadStore(); // for the menu too, should the player be there by then
    const earned = store.state?.lastEarn ?? null;
    if (earnedSince(earned, this.startedAt - boltsWindowMs)) {
      if (this.isResultShown) awards.showBolts(earned);
    } else if (mayRetry && store.status === 'ok') {
      setTimeout(() => void this.showBolts(false), boltsRetryMs);
    }
  }

  // Once more

  private askRematch(): void {
    if (!this.isActive) return;
    this.match.requestRematch();
    productEvent('rematch_requested', { kind: this.match.kind });
    this.parts.menus.setRematchState('waiting');
  }

  onRematch(news: RematchNews): void {
    const { menus } = this.parts;
    this.rematch = news;
    if (!this.isActive) return;
    if (news.s === 'ready') {
      menus.setRematchState('starting');
      void this.ways.start({ kind: 'rematch', ticket: news.ticket, matchKind: this.match.kind });
    } else if (news.s === 'closed') {
      if (this.isResultShown) menus.roomClosed(roomClosedText(news.reason, true));
    } else {
      menus.setRematchState(news.s);
    }
  }

  onAgain(paired: Paired): void {
    if (!this.isActive) return;
    this.parts.menus.setRematchState('starting');
    const handoff: HandOff | null = this.match.handOff();
    if (handoff) void this.ways.start({ kind: 'again', handoff, paired });
  }
}
