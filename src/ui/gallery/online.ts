/**
 * The screens between the menus and an online match, over a stand-in for the arena. Only the development server serves
 * this page: /src/ui/gallery/online.html#found opens at that screen. The window's event `news` is the server's next
 * word on a search, or a change of the operators' settings.
 */

import type { MatchKind } from '#core/match/matchRules';
import { defaultSettings, type PlayerSettings } from '#device/playerSettings';
import { makeIcon } from '#elements/makeIcon';
import type { LinkConditions } from '#net/linkConditions';
import type { AccountActions } from '#ui/account/accountActions';
import type { MenuActions } from '#ui/menuActions';
import { Menus } from '#ui/menus/Menus';
import type { LobbyState, QueueStatus } from '#ui/online/lobbyState';
import { RollOverlay } from '#ui/online/RollOverlay';
import type { RollRow } from '#ui/online/rollView';
import type { AccountUser, PlayerSummary } from '#wire/account';
import { type PublicConfig, parsePublicConfig } from '#wire/publicConfig';
import { paintArena } from './paintArena';
import { stillAccount, stillActions, stillOnline } from './stillActions';
import { samplePlayer } from './toyServer';

const layer = document.getElementById('ui') ?? document.body;
const nothing = (): void => {};
const touch = matchMedia('(pointer: coarse)').matches;
let me: AccountUser | null = null;
let config: PublicConfig | null = null;
let conditions: LinkConditions | null = null;
let settings: PlayerSettings = { ...defaultSettings };

const account: AccountActions = {
  ...stillAccount,
  getMe: () => me,
  login: async () => {
    me = samplePlayer;
  },
  logout: () => {
    me = null;
  },
  resendConfirmation: async () => {},
  leaderboard: async () => [],
};

const actions: MenuActions = {
  ...stillActions,
  account,
  online: {
    ...stillOnline,
    online: (request) => {
      console.info('online', JSON.stringify(request));
      const isRoom = request.kind === 'create' || request.kind === 'join';
      online.lobby({ s: 'connecting', resumed: false }, isRoom ? 'friend' : 'ranked', null);
    },
    cancelOnline: () => menus.main(),
    leaveSearch: () => console.info('search left'),
    retryConnect: () => scenes.found?.open(),
    getLinkConditions: () => conditions,
    setLinkConditions: (set) => {
      conditions = set;
    },
  },
  changeSettings: (change) => {
    settings = { ...settings, ...change };
  },
  changeRubber: (rubber) => actions.changeSettings({ rubber }),
  touch: () => touch,
  serviceConfig: () => config,
};

const menus = new Menus(layer, actions, () => settings);
const { online } = menus;

const rival: PlayerSummary = {
  id: 'rival',
  name: 'Bartholomew_1999',
  country: 'GB',
  rating: 1562,
  level: 38,
  resets: 2,
  rubber: 'anti',
};
const self: PlayerSummary = {
  id: 'me',
  name: 'Marguerite_2nd',
  country: 'BR',
  rating: 1284,
  level: 50,
  resets: 1,
};
const guest: PlayerSummary = {
  id: 'guest',
  name: 'Guest',
  country: 'JP',
  rating: 0,
  level: 1,
  resets: 0,
  guest: true,
};

const status = (news: Partial<QueueStatus> = {}): QueueStatus => ({
  waitedMs: 8000,
  open: false,
  offerComputer: false,
  online: 37,
  searching: 3,
  estimateMs: 30_000,
  at: performance.now(),
  ...news,
});
const late = { waitedMs: 64_000, open: true, offerComputer: true };

const rows: readonly RollRow[] = [
  { slot: 'table', mine: 'table-tournament', theirs: 'table-aurora', winner: 'opponent' },
  { slot: 'net', mine: 'paddle-retro', theirs: 'paddle-steampunk', winner: 'self' },
  { slot: 'background', mine: 'table-street-slate', theirs: 'table-arena-red', winner: 'self' },
  { slot: 'ball', mine: 'ball-classic', theirs: 'ball-supernova', winner: 'opponent' },
  { slot: 'trail', mine: 'trail-flames', theirs: 'trail-classic', winner: 'opponent' },
];

const mount = (overlay: HTMLElement): void => menus.root.before(overlay);
const plainRoll = new RollOverlay(mount);
const artRoll = new RollOverlay(mount, () => makeIcon('pingPong'));

function roll(overlay: RollOverlay, opponent: PlayerSummary, shown: readonly RollRow[]): void {
  const end = performance.timeOrigin + performance.now() + 60_000;
  const paddles = { mine: 'paddle-classic', theirs: 'paddle-phoenix' };
  menus.hide();
  overlay.show({ kind: 'ranked', me: self, opponent, paddles, rows: shown }, () => end);
}

interface Scene {
  readonly me?: Partial<AccountUser>;
  readonly config?: unknown;
  readonly open: () => void;
}

const lobby =
  (state: LobbyState, kind: MatchKind = 'ranked', hasArcade = false) =>
  (): void =>
    online.lobby(state, kind, hasArcade ? { wind: true, bigBall: true, slowMo: true } : null);

const pair = { opponent: rival, me: self, resumed: false };
const resumed = { opponent: rival, me: self, resumed: true };
const pending = { pendingEmail: 'marguerite@example.org', emailConfirmed: false, emailLocked: true };
const maintenance = { on: true, message: '', startsAt: null, endsAt: null };
const soon = { on: false, message: '', startsAt: Date.now() + 3_600_000, endsAt: null };
const ban = { kind: 'online', endsAt: null, reason: 'spam in names' };

const scenes: Readonly<Record<string, Scene>> = {
  connecting: { me: {}, open: lobby({ s: 'connecting', resumed: false }) },
  'connecting-blocked': { me: {}, open: lobby({ s: 'connecting', resumed: false, isBlocked: true }) },
  searching: { me: {}, open: () => lobby({ s: 'searching', status: status() })() },
  calling: { me: {}, open: () => lobby({ s: 'searching', status: status({ calling: true }) })() },
  widened: {
    me: {},
    open: () => lobby({ s: 'searching', status: status(late) })(),
  },
  'searching-soon': {
    me: {},
    config: { maintenance: soon },
    open: () => lobby({ s: 'searching', status: status(late) })(),
  },
  guests: { open: () => lobby({ s: 'searching', status: status() }, 'guest')() },
  'guests-offer': {
    open: () => lobby({ s: 'searching', status: status({ ...late, signedInSearching: 4 }) }, 'guest')(),
  },
  friend: { me: {}, open: () => online.friend('', 'menu') },
  'friend-code': { me: {}, open: () => online.friend('ABC234', 'menu') },
  'friend-arcade': {
    me: {},
    open: () => {
      settings = { ...settings, arcade: { on: true, wind: true, bigBall: false, slowMo: true } };
      online.friend('', 'menu');
    },
  },
  'friend-locked': { me: pending, open: () => online.friend('ABC234', 'menu') },
  'friend-paused': { me: {}, config: { maintenance }, open: () => online.friend('', 'menu') },
  waiting: {
    me: {},
    config: { homeUrl: 'http://192.168.1.20:8080' },
    open: lobby({ s: 'waiting', code: 'WKM234' }, 'friend'),
  },
  'waiting-arcade': { me: {}, open: lobby({ s: 'waiting', code: 'WKM234' }, 'friend', true) },
  'waiting-again': { me: {}, open: lobby({ s: 'waiting', code: 'WKM234', isAgain: true }, 'friend') },
  joined: { me: {}, open: lobby({ s: 'joined' }, 'friend') },
  taken: {
    me: {},
    open: lobby(
      {
        s: 'error',
        code: 'room-full',
        message:
          'Two are in that game already. Is it open in another window? Go on there, or ask your friend for a new link.',
        again: { kind: 'join', code: 'WKM234' },
      },
      'friend',
    ),
  },
  found: { me: {}, open: lobby({ s: 'connecting-peer', ...pair }) },
  'found-friend': { me: {}, open: lobby({ s: 'connecting-peer', ...pair }, 'friend', true) },
  'found-guest': {
    open: lobby({ s: 'connecting-peer', opponent: rival, me: guest, resumed: false }, 'casual'),
  },
  failed: { me: {}, open: lobby({ s: 'connect-failed', ...pair }) },
  'failed-resumed': { me: {}, open: lobby({ s: 'connect-failed', ...resumed }) },
  rejoin: { me: {}, open: lobby({ s: 'connecting', resumed: true }) },
  'rejoin-opponent': { me: {}, open: lobby({ s: 'connecting-peer', ...resumed }) },
  cancelled: {
    me: {},
    open: lobby({
      s: 'cancelled',
      message: 'Your opponent left before the match started. Nothing was counted: no rating, no XP.',
    }),
  },
  absent: {
    me: {},
    open: lobby({
      s: 'cancelled',
      message: "The match didn't begin, as one of you was away. Nothing was counted, and the search goes on.",
    }),
  },
  error: {
    me: {},
    open: lobby({
      s: 'error',
      code: 'version',
      message:
        'This match needs a different version of the game than the one you have open. Reload to update, then play again.',
    }),
  },
  'error-guest': {
    open: lobby(
      {
        s: 'error',
        code: 'bad-message',
        message: "Guest play isn't available right now. Sign in to play online.",
      },
      'guest',
    ),
  },
  blocked: { me: {}, config: { maintenance }, open: () => online.multi() },
  'blocked-ban': { me: { ban }, open: () => online.multi() },
  'blocked-email': { me: pending, open: () => online.multi() },
  'blocked-guest': { config: { disabled: { guests: true } }, open: () => online.multi() },
  howto: { me: {}, open: () => online.howToDone(nothing) },
  'howto-out': { open: () => online.howToDone(nothing) },
  roll: { open: () => roll(plainRoll, rival, rows) },
  'roll-art': { open: () => roll(artRoll, rival, rows) },
  'roll-one': { open: () => roll(artRoll, { ...rival, country: 'JP', name: 'Jun' }, rows.slice(0, 1)) },
};

function show(): void {
  const canvas = document.querySelector<HTMLCanvasElement>('#game');
  if (canvas) paintArena(canvas);
  const name = location.hash.slice(1) || 'searching';
  const scene = scenes[name] ?? scenes.searching;
  me = scene.me ? { ...samplePlayer, ...scene.me } : null;
  config = parsePublicConfig(scene.config ?? {});
  settings = { ...defaultSettings };
  plainRoll.close();
  artRoll.close();
  scene.open();
  document.title = name;
}

function hearNews(): void {
  if (menus.isShown('lobby-searching')) lobby({ s: 'searching', status: status(late) })();
  menus.tell('service');
}

document.body.dataset.sheets = Object.keys(scenes).join(' ');
addEventListener('news', hearNews);
addEventListener('hashchange', show);
show();
