import './online.css';
import type { ArcadeFlags, MatchKind } from '#core/match/matchRules';
import { takeFocus } from '#elements/coverPage';
import { productEvent } from '#net/productAnalytics';
import { track } from '#net/usageEvents';
import type { AccountScreens } from '#ui/account/AccountScreens';
import type { AccountActions } from '#ui/account/accountActions';
import type { ServiceActions } from '#ui/menuActions';
import type { ScreenNews } from '#ui/menus/MenuShell';
import type { ArcadeSetup } from '#ui/menus/pickers';
import { drawBlocked } from './blocked';
import { drawFriend } from './friend';
import { type HowToChoice, showHowToDone } from './howToDone';
import { drawLobby } from './lobby';
import type { LobbyState, OnlineRequest } from './lobbyState';
import type { OnlineActions } from './onlineActions';
import { SearchBody } from './SearchBody';

/** What the online screens need of the menus that they stand in. */
export interface OnlineHost {
  readonly accounts: AccountScreens;
  readonly actions: OnlineActions & ServiceActions & Pick<AccountActions, 'getMe'>;
  show(screen: HTMLElement, news?: ScreenNews): void;
  redraw(screen: HTMLElement, news?: ScreenNews): void;
  isShown(testId: string): boolean;
  tick(tick: () => void): void; // four times a second, while the shown screen stands
  main(): void;
  quick(): void;
  tour(): void;
  practice(): void;
  paddlePicker(): HTMLElement;
  arcadeSetup(): ArcadeSetup;
  controlChoice(): HTMLElement | null;
}

type FriendOpener = 'menu' | 'search' | 'profile';

/** The screens between the menus and an online match. Each stands in its own module; this is the list of them. */
export class OnlineScreens {
  lastOnline: 'queue' | 'friend' | null = null; // the way into online play that was taken last
  friendCode = ''; // typed on the friend screen
  private friendOpenedFrom: FriendOpener = 'menu';
  private search: SearchBody | null = null;
  private readonly noticesSeen = new Set<string>();

  private readonly blockedNews: ScreenNews = {
    account: () => this.refreshBlocked(),
    service: () => this.refreshBlocked(),
  };

  constructor(readonly host: OnlineHost) {}

  /** Looks for an opponent; without an account, among the guests. */
  multi(): void {
    const blocked = drawBlocked(this);
    if (blocked) this.host.show(blocked, this.blockedNews);
    else this.play({ kind: this.host.actions.getMe() ? 'quick' : 'guest' }, 'queue');
  }

  play(request: OnlineRequest, from: 'queue' | 'friend'): void {
    this.lastOnline = from;
    this.host.actions.online(request);
  }

  /** What kept the player out may be over. */
  refreshBlocked(): void {
    const blocked = drawBlocked(this);
    if (blocked) this.host.redraw(blocked, this.blockedNews);
    else this.host.main();
  }

  // A friend

  friend(code = '', openedFrom = this.friendOpenedFrom): void {
    const { host } = this;
    this.friendOpenedFrom = openedFrom;
    if (!host.actions.getMe()) {
      host.main();
      return;
    }
    if (code || !host.isShown('friend-menu')) this.friendCode = code;
    const screen = drawFriend(this);
    host.redraw(screen, { account: () => this.friend(), service: () => this.friend() });
    if (code) offerJoin(screen);
  }

  friendFromSearch(): void {
    const { accounts, actions } = this.host;
    const signedIn = actions.getMe() !== null;
    const friend = (): void => this.friend('', 'search');
    actions.leaveSearch();
    productEvent('play_friend_opened', { from: 'search', signedIn });
    if (signedIn) friend();
    else accounts.signInFor({ from: 'online', item: 'friend' }, friend);
  }

  /** In the middle of a search or instead of one; afterwards the search begins with the account. */
  leaveToSignIn(): void {
    const { accounts, actions } = this.host;
    actions.leaveSearch();
    accounts.signInFor({ from: 'online' }, () => this.multi());
  }

  friendBackTo(): void {
    const { accounts, main } = this.host;
    if (this.friendOpenedFrom === 'search') this.multi();
    else if (this.friendOpenedFrom === 'profile') accounts.profile();
    else main();
  }

  // On the way to a match

  lobby(state: LobbyState, kind: MatchKind, arcade: ArcadeFlags | null): void {
    const { host } = this;
    if (state.s !== 'searching') {
      host.redraw(drawLobby(this, state, kind, arcade));
      return;
    }
    if (this.search && host.isShown('lobby-searching')) {
      this.search.update(state.status);
      return;
    }
    const search = new SearchBody(this, kind, state.status);
    this.search = search;
    host.show(drawLobby(this, state, kind, arcade, search.element));
    host.tick(() => search.tick());
  }

  howToDone(onChoice: (choice: HowToChoice) => void, skipped = 0): void {
    showHowToDone(this, onChoice, skipped);
  }

  // What is reported once

  noticeShown(kind: 'maintenance' | 'scheduled' | 'ranked', where: 'multi' | 'lobby'): void {
    this.once(`${kind}:${where}`, () => track('maintenance_shown', { kind, where }));
  }

  banShown(): void {
    this.once('ban', () => track('ban_shown', { kind: 'online' }));
  }

  private once(what: string, tell: () => void): void {
    if (this.noticesSeen.has(what)) return;
    this.noticesSeen.add(what);
    tell();
  }
}

/** Who comes with a code has one press to make, wherever the button is on a small page. */
function offerJoin(screen: HTMLElement): void {
  const join = screen.querySelector<HTMLElement>('[data-testid="online-join"]');
  if (!join) return;
  join.scrollIntoView({ block: 'nearest' });
  takeFocus(join);
}
