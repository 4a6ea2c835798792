/**
 * The real menus over a stand-in for the arena. Only the development server serves this page:
 * /src/ui/gallery/menus.html#arcade opens at the screen of that name, and from there every button works. With the
 * window's event `news` it costs nothing any more to leave an online match, and with the next one it does again.
 */

import { lookById } from '#core/catalogue/currentCatalogue';
import { drillById, visibleDrills } from '#core/practice/drills';
import type { LabProgress } from '#device/labProgress';
import { defaultSettings, type PlayerSettings } from '#device/playerSettings';
import { makeIcon } from '#elements/makeIcon';
import { panelScreen } from '#elements/panelScreen';
import type { AccountActions } from '#ui/account/accountActions';
import type { MenuActions } from '#ui/menuActions';
import { countryChip, signupCountry } from '#ui/menus/countryPicker';
import { Menus } from '#ui/menus/Menus';
import { matchHighlight } from '#ui/menus/matchHighlight';
import { arcadeSetup, controlChoice } from '#ui/menus/pickers';
import { xpMeter } from '#ui/menus/xpMeter';
import type { AccountUser } from '#wire/account';
import type { PublicConfig } from '#wire/publicConfig';
import { paintArena } from './paintArena';
import { stillAccount, stillActions, stillOnline } from './stillActions';
import { samplePlayer } from './toyServer';

let settings: PlayerSettings = { ...defaultSettings };
let newcomer = false;
let banner: PublicConfig['banner'] = null;
let me: AccountUser | null = null;
let locked = false;
let isFreeToGo = false;
const touch = matchMedia('(pointer: coarse)').matches;

const labProgress: LabProgress = Object.fromEntries(
  visibleDrills
    .slice(0, 5)
    .map(({ id }, at) => [id, at === 3 ? { best: 7, done: false } : { best: 10 + at, done: true }]),
);

/** A started match is told on the console, and paused at once. */
const starts =
  (what: string) =>
  (...options: readonly unknown[]): void => {
    console.info(what, ...options);
    menus.pause(offlinePause);
  };

const account: AccountActions = {
  ...stillAccount,
  getMe: () => me,
  getBolts: () => 12_500,
  login: async () => {
    me = samplePlayer;
    locked = false;
  },
  logout: () => {
    me = null;
  },
};

const actions: MenuActions = {
  ...stillActions,
  account,
  online: { ...stillOnline, online: starts('online'), cancelOnline: () => toMenu() },
  store: { open: starts('store') },
  tour: { open: starts('tour') },
  quickMatch: starts('quick match'),
  newcomer: () => newcomer,
  playNow: starts('play now'),
  practice: starts('practice'),
  spinLab: starts('drill'),
  labProgress: () => labProgress,
  howToPlay: () => menus.online.howToDone(() => {}, 0),
  locked: () => locked,
  setCountry: (country) => actions.changeSettings({ country }),
  toggleMute: () => actions.changeSettings({ muted: !settings.muted }),
  privacyChoices: () => console.info('privacy choices'),
  changeSettings: (change) => {
    settings = { ...settings, ...change };
  },
  previewSound: () => console.info('sound'),
  changeRubber: (rubber) => actions.changeSettings({ rubber }),
  touch: () => touch,
  cameraZoom: () => settings.cameraZoom,
  resetCameraZoom: () => actions.changeSettings({ cameraZoom: 1 }),
  serviceConfig: () => ({
    disabled: { ranked: false, guests: false, signUps: false, google: false, friendRooms: false },
    maintenance: { on: false, message: '', startsAt: null, endsAt: null },
    banner,
    emailAuth: false,
    googleClientId: null,
    serverVersion: '0.1.0',
    debugPanel: false,
    homeUrl: null,
    flagsRevision: 0,
    now: null,
  }),
};

const layer = document.getElementById('ui') ?? document.body;
const menus = new Menus(layer, actions, () => settings);
const toMenu = (): void => menus.main();

const offlinePause = {
  resume: toMenu,
  restart: toMenu,
  quit: toMenu,
  control: touch ? { current: 'drag' as const, set: () => {} } : null,
};
const running = { ...offlinePause, online: true, isFree: () => isFreeToGo };
const onlinePause = {
  until: performance.now() + 42_000,
  left: 1,
  resume: toMenu,
  leave: toMenu,
  isFree: running.isFree,
  control: touch
    ? { current: 'pad' as const, set: () => {}, note: 'A change applies between points.' }
    : null,
};
const figures = {
  won: true,
  points: 11,
  deficit: 2,
  run: 4,
  returns: 31,
  averageRally: 6,
  longestRally: 24,
  fastestShot: 13,
};
const highlight = matchHighlight(figures, true);
const rematch = { label: 'Rematch', action: toMenu };
const again = { label: 'Play online again', action: toMenu };
const earned = {
  at: 0,
  gained: 12,
  levelBonus: 0,
  capped: false,
  firstWin: 10,
  tour: 0,
  halfRate: false,
  reason: null,
};
const award = { gained: 45, note: null, xp: 1180, level: 4, leveledUp: false };

const sheets: Readonly<Record<string, () => void>> = {
  main: () => {
    me = samplePlayer;
    toMenu();
  },
  'main-out': toMenu,
  newcomer: () => {
    newcomer = true;
    banner = {
      text: 'Doubles week: twice the XP until Sunday.',
      link: '/news',
      startsAt: null,
      endsAt: null,
    };
    toMenu();
  },
  playnow: () => {
    newcomer = true;
    toMenu();
    layer.querySelector<HTMLElement>('[data-testid="menu-playnow"]')?.click();
  },
  single: () => menus.single(),
  quick: () => menus.quick(),
  locked: () => {
    locked = true;
    menus.quick();
  },
  arcade: () => menus.arcade(),
  practice: () => menus.practiceScreen(),
  drills: () => menus.spinLab(),
  cleared: () => {
    const drill = drillById('backspin') ?? visibleDrills[0];
    if (drill)
      menus.labCleared(drill, 12, visibleDrills[1] ?? null, { next: toMenu, retry: toMenu, back: toMenu });
  },
  howto: () => menus.online.howToDone(() => {}, 0),
  country: () => menus.countryPicker(toMenu, 'Choose your country', toMenu, 'settings'),
  pause: () => menus.pause(offlinePause),
  'pause-drill': () => menus.pause({ ...offlinePause, quitLabel: 'Back to Spin Lab' }),
  'pause-running': () => menus.pause(running),
  'pause-online': () => menus.pauseOnline(onlinePause),
  'pause-card': () =>
    menus.pauseCard({ ...onlinePause, name: 'Mina Brandt', until: performance.now() + 12_000 }),
  'pause-over': () => menus.pauseOverBudget(running),
  won: () => menus.result({ won: true, score: [11, 7], text: highlight, primary: rematch, menu: toMenu }),
  lost: () => menus.result({ won: false, score: [9, 11], text: highlight, primary: rematch, menu: toMenu }),
  'won-online': () => {
    menus.result({
      won: true,
      score: [11, 9],
      primary: again,
      menu: toMenu,
      rating: 'Rating 1284 (+14)',
      rematch: toMenu,
    });
    menus.showXp(award, 'ranked');
    menus.showBolts(earned, { main: '+12 Bolts', none: false, extras: ['+10 first win of the day'] });
    menus.setRematchState('offered');
    menus.levelUp(5);
  },
  'played-with': () => {
    sheets['won-online']?.();
    const looks = ['paddle-phoenix', 'ball-supernova', 'table-aurora']
      .map(lookById)
      .filter((look) => look !== null);
    menus.showPlayedWith(looks, () => makeIcon('pingPong'), toMenu);
  },
  'no-match': () =>
    menus.result({
      won: null,
      score: [0, 0],
      text: 'That match is no longer available.',
      primary: again,
      menu: toMenu,
    }),
  forfeit: () => {
    menus.result({
      won: true,
      score: [4, 2],
      primary: again,
      menu: toMenu,
      forfeit: true,
      friendly: true,
      rematch: toMenu,
    });
    menus.showBolts(
      { ...earned, gained: 0, reason: 'short' },
      { main: 'Too short to earn Bolts', none: true, extras: [] },
    );
    menus.showXp({ ...award, gained: 0, note: 'short' }, 'friend', 'Two more games count for XP today.');
    menus.roomClosed('Your friend left, so the room is closed.');
  },
  pieces: () =>
    menus.show(
      panelScreen(
        'pieces',
        'Pieces',
        xpMeter({ xp: 1180, resets: 2 }),
        xpMeter({ xp: 1e9, level: 50 }),
        countryChip('RO', () => {}, 'chip'),
        signupCountry(menus, 'signup', () => sheets.pieces?.()),
        arcadeSetup(menus, 'friend').el,
        controlChoice(menus, true),
      ),
    ),
};

document.body.dataset.sheets = Object.keys(sheets).join(' ');

function show(): void {
  const canvas = document.querySelector<HTMLCanvasElement>('#game');
  if (canvas) paintArena(canvas);
  const name = location.hash.slice(1);
  const open = sheets[name] ?? toMenu;
  newcomer = false;
  banner = null;
  me = null;
  locked = false;
  isFreeToGo = false;
  open();
  document.title = name || 'Menus';
}

addEventListener('news', () => {
  isFreeToGo = !isFreeToGo;
});
addEventListener('hashchange', show);
addEventListener('resize', show);
show();
