import type { ArcadeFlags, MatchKind, RubberKind } from '#core/match/matchRules';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { buttonRow, mainButton, panelScreen, softLine } from '#elements/panelScreen';
import { serviceNotice } from '#elements/serviceBanner';
import { withIcon } from '#elements/widgets';
import { serverNow } from '#net/serverClock';
import { arcadeLabel, rankedRulesNote, rubberLabel } from '#view/playTexts';
import type { PlayerSummary } from '#wire/account';
import { maintenanceState, maintenanceText, onlineBanText } from '#wire/serviceNotices';
import { copyInvite } from './copyInvite';
import { linkPanel } from './linkPanel';
import type { LobbyState } from './lobbyState';
import type { OnlineScreens } from './OnlineScreens';
import { friendMatchNote, guestMatchNote, lobbyTitles, pairedNote } from './pairing';
import { openSeat, takenSeat } from './seat';

type State<S extends LobbyState['s']> = Extract<LobbyState, { s: S }>;

/** What goes on between the player's wish and the first ball. `search` is the body of a search. */
export function drawLobby(
  online: OnlineScreens,
  state: LobbyState,
  kind: MatchKind,
  arcade: ArcadeFlags | null,
  search: HTMLElement | null = null,
): HTMLElement {
  const isSearching = state.s === 'searching';
  const screen = panelScreen(
    `lobby-${state.s}`,
    lobbyTitles[kind],
    maintenanceNotice(online),
    ...(search ? [search] : body(online, state, kind, arcade)),
    isSearching && kind === 'ranked' && softNote('rubber-ranked-note', rankedRulesNote),
    isSearching && online.host.controlChoice(),
    isSearching && linkPanel(online.host.actions),
    buttonRow(...buttons(online, state, kind)),
  );
  screen.classList.add('overlay', 'lobby');
  return screen;
}

function body(
  online: OnlineScreens,
  state: LobbyState,
  kind: MatchKind,
  arcade: ArcadeFlags | null,
): readonly Child[] {
  switch (state.s) {
    case 'connecting':
      return [
        ...(state.resumed ? rejoining() : [openSeat(callingText())]),
        state.isBlocked &&
          softLine('Your network seems to block online play. Try another one, such as mobile data.'),
      ];
    case 'searching':
      return [];
    case 'waiting':
      return waiting(online, state, kind, arcade);
    case 'joined':
      return [
        openSeat('Waiting for your friend to come back…'),
        softLine("You're in their room: the match starts by itself."),
      ];
    case 'connecting-peer':
      return state.resumed ? rejoining(state) : found(state, kind, arcade);
    case 'connect-failed':
      return failed(state);
    case 'cancelled':
      return [
        makeElement(
          'p',
          { class: 'lobby-news', role: 'alert', testid: 'lobby-cancelled-text' },
          state.message,
        ),
      ];
    case 'error':
      return [
        makeElement(
          'p',
          { class: 'lobby-news', role: 'alert', testid: 'lobby-error-text' },
          banText(online, state) ?? state.message,
        ),
      ];
  }
}

const callingText = (): string =>
  navigator.onLine ? 'Connecting to server…' : 'No connection. This goes on when you are back online.';

/** A ban reads as it does in the menus, with its end in the player's own time. */
function banText(online: OnlineScreens, { code }: State<'error'>): string | null {
  const ban = code === 'auth' ? onlineBanText(online.host.actions.getMe()?.ban, serverNow()) : null;
  if (ban) online.banShown();
  return ban;
}

function rejoining({ opponent, free }: Partial<State<'connecting-peer'>> = {}): readonly Child[] {
  const call = openSeat('Reconnecting to your match…');
  call.dataset.testid = 'lobby-rejoin-text';
  return [
    makeElement(
      'div',
      { class: 'lobby-rejoin', testid: 'lobby-rejoin' },
      opponent && takenSeat('Your match against ', opponent),
      call,
      softNote(
        'lobby-cancel-note',
        free ? "Leaving now doesn't count as a forfeit." : 'Leaving now counts as a forfeit.',
      ),
    ),
  ];
}

function waiting(
  online: OnlineScreens,
  { code, isAgain }: State<'waiting'>,
  kind: MatchKind,
  arcade: ArcadeFlags | null,
): readonly Child[] {
  const isCasual = kind === 'casual';
  return [
    isCasual ? matchNote('casual-note', guestMatchNote) : matchNote('friendly-note', friendMatchNote),
    !isCasual && softLine('If your friend joins as a guest, it is a casual match: no XP.'),
    arcadeTag(arcade),
    makeElement(
      'div',
      { class: 'room-invite' },
      makeElement('p', {}, 'Share this code with your opponent:'),
      makeElement('p', { class: 'room-code', testid: 'room-code' }, code),
      copyInvite(online, code),
    ),
    openSeat(isAgain ? 'Waiting for your friend to come back…' : 'Waiting for them to join…'),
  ];
}

function found(
  { me, opponent }: State<'connecting-peer'>,
  kind: MatchKind,
  arcade: ArcadeFlags | null,
): readonly Child[] {
  const note = pairedNote(kind, me, opponent);
  const isRoom = kind === 'friend' || kind === 'casual';
  return [
    takenSeat('Opponent found: ', opponent, kind),
    note && matchNote(kind === 'casual' ? 'casual-note' : 'friendly-note', note),
    isRoom && paddles(me, opponent),
    arcadeTag(arcade),
    openSeat('Connecting directly…'),
    softNote('lobby-cancel-note', "The match hasn't started: cancelling now doesn't count."),
  ];
}

function failed({ opponent, resumed, free }: State<'connect-failed'>): readonly Child[] {
  return [
    makeElement(
      'div',
      { class: 'lobby-failed', role: 'alert', testid: 'lobby-connect-failed-body' },
      takenSeat('', opponent),
      makeElement('h3', { testid: 'connect-failed-title' }, 'Could not connect to your opponent'),
      makeElement(
        'p',
        {},
        resumed
          ? `The direct connection did not come back. Try again, or leave the match (it ${free ? "doesn't count" : 'counts'} as a forfeit).`
          : "The direct connection to your opponent didn't work. Try again, or leave: the match hasn't started, so it doesn't count.",
      ),
    ),
  ];
}

function paddles(me: PlayerSummary, opponent: PlayerSummary): HTMLElement {
  const paddle = (name: string, testId: string, rubber: RubberKind = 'inverted'): HTMLElement =>
    makeElement('span', {}, `${name} `, makeElement('b', { testid: testId }, rubberLabel(rubber)));
  return makeElement(
    'p',
    { class: 'lobby-rubbers', testid: 'lobby-rubbers' },
    paddle('You', 'lobby-rubber-you', me.rubber),
    paddle(opponent.name, 'lobby-rubber-opp', opponent.rubber),
  );
}

function arcadeTag(arcade: ArcadeFlags | null): HTMLElement | null {
  if (!arcade) return null;
  const tag = makeElement('p', { class: 'arcade-tag', testid: 'lobby-arcade' }, arcadeLabel(arcade));
  return withIcon(tag, 'tornado');
}

function maintenanceNotice(online: OnlineScreens): HTMLElement | null {
  const now = serverNow();
  const maintenance = maintenanceState(online.host.actions.serviceConfig()?.maintenance, now);
  if (maintenance.state === 'off') return null;
  online.noticeShown(maintenance.state === 'on' ? 'maintenance' : 'scheduled', 'lobby');
  return serviceNotice(maintenanceText(maintenance, now), 'lobby-notice');
}

function buttons(online: OnlineScreens, state: LobbyState, kind: MatchKind): readonly Child[] {
  const { actions } = online.host;
  const isQueue = kind === 'ranked' || kind === 'guest';
  const away = (label: string, testId: string): HTMLElement =>
    makeButton(label, () => actions.cancelOnline(), 'btn', testId);
  const searchAgain = (): void => {
    actions.leaveSearch();
    online.multi();
  };
  switch (state.s) {
    case 'error':
      return [
        away('Back', 'lobby-back'),
        againButton(online, state),
        (state.reload || state.code === 'version') &&
          mainButton('Reload', () => location.reload(), 'lobby-reload'),
        kind === 'guest' &&
          state.code !== 'no-peers' && // which an account doesn't change
          mainButton('Sign in', () => online.leaveToSignIn(), 'lobby-signin'),
      ];
    case 'cancelled':
      return [
        away('Back', 'lobby-back'),
        isQueue && mainButton('Find another match', searchAgain, 'lobby-search-again'),
      ];
    case 'connect-failed':
      return [
        away(state.resumed && !state.free ? 'Leave match (forfeit)' : 'Leave', 'lobby-leave'),
        mainButton('Retry', () => actions.retryConnect(), 'lobby-retry'),
      ];
    default:
      return [away('Cancel', 'lobby-cancel'), state.s === 'searching' && isQueue && friendButton(online)];
  }
}

function againButton(online: OnlineScreens, { again }: State<'error'>): HTMLButtonElement | null {
  return again ? mainButton('Try again', () => online.play(again, 'friend'), 'lobby-again') : null;
}

function friendButton(online: OnlineScreens): HTMLButtonElement {
  const button = makeButton('Play a friend', () => online.friendFromSearch(), 'btn', 'lobby-friend');
  return online.host.actions.getMe() ? button : withIcon(button, 'lockSimple');
}

const softNote = (testId: string, text: string): HTMLElement =>
  makeElement('p', { class: 'muted', testid: testId }, text);

const matchNote = (testId: string, text: string): HTMLElement =>
  makeElement('p', { class: 'friendly-note', testid: testId }, text);
