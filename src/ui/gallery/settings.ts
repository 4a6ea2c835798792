/**
 * The settings, the privacy card, the service's news, the statistics and the graphics notices over a stand-in for the
 * arena. Only the development server serves this page: /src/ui/gallery/settings.html#audio opens at that screen.
 */

import { graphicsFlags } from '#device/graphicsFlags';
import { defaultSettings, type PlayerSettings } from '#device/playerSettings';
import { removeKey } from '#device/store';
import { panelScreen } from '#elements/panelScreen';
import { buildServiceBanner, serviceNotice } from '#elements/serviceBanner';
import { applyConsent } from '#net/applyConsent';
import { ConsentDialog } from '#ui/consent/ConsentDialog';
import { GraphicsResetOverlay, showGraphicsFailure } from '#ui/graphicsFailure';
import type { MenuActions } from '#ui/menuActions';
import { Menus } from '#ui/menus/Menus';
import { StatsPanel } from '#ui/StatsPanel';
import { serviceTexts } from '#wire/serviceNotices';
import { paintArena } from './paintArena';
import { sampleFrame } from './sampleStats';
import { stillActions } from './stillActions';

const layer = document.getElementById('ui') ?? document.body;
const touch = matchMedia('(pointer: coarse)').matches;
const nothing = (): void => {};
let settings: PlayerSettings = { ...defaultSettings };

/** Any key ends the match. */
function playMatch(): void {
  const end = (): void => {
    consent.setIdle(true);
    menus.main();
  };
  menus.hide();
  consent.setIdle(false);
  addEventListener('keydown', end, { once: true });
}

const actions: MenuActions = {
  ...stillActions,
  quickMatch: playMatch,
  setCountry: (country) => actions.changeSettings({ country }),
  toggleMute: () => actions.changeSettings({ muted: !settings.muted }),
  privacyChoices: () => consent.open(true),
  changeSettings: (change) => {
    settings = { ...settings, ...change };
    console.info('settings', JSON.stringify(change));
  },
  previewSound: () => console.info('sound'),
  touch: () => touch,
  cameraZoom: () => settings.cameraZoom,
  resetCameraZoom: () => actions.changeSettings({ cameraZoom: 1 }),
};

const menus = new Menus(layer, actions, () => settings);
const stats = new StatsPanel(layer);
const resetNotice = new GraphicsResetOverlay(document.body, nothing);
let consent = askAnew();

function askAnew(): ConsentDialog {
  removeKey('brimvale.consent.v1');
  return new ConsentDialog(document.body, (record) => {
    applyConsent(record);
    console.info('consent', JSON.stringify(record));
  });
}

const hub = (): void => menus.settings();
const banner = {
  text: 'Doubles week: twice the XP until Sunday.',
  link: '/news',
  startsAt: null,
  endsAt: null,
};

const sheets: Readonly<Record<string, () => void>> = {
  settings: hub,
  audio: () => menus.settingsPage('audio'),
  video: () => menus.settingsPage('video'),
  'video-slow': () => {
    Object.assign(graphicsFlags, { roomRememberedSlow: true, autoScaleLowered: true });
    menus.settingsPage('video');
  },
  gameplay: () => {
    actions.changeSettings({ cameraZoom: 1.06 });
    menus.settingsPage('gameplay');
  },
  account: () => menus.settingsPage('account'),
  changelog: () => menus.changelog(),
  'in-match': () => menus.settings(hub, true),
  'in-match-gameplay': () => menus.settingsPage('gameplay', hub, true),
  consent: () => {
    menus.main();
    consent.open(false);
  },
  'consent-settings': () => {
    menus.main();
    consent.open(false);
    document.querySelector<HTMLElement>('[data-testid="consent-settings"]')?.click();
  },
  choices: () => {
    menus.settingsPage('account');
    consent.open(true);
  },
  notices: () =>
    menus.show(
      panelScreen(
        'notices',
        'Notices',
        buildServiceBanner(banner, { clicked: nothing, dismissed: nothing }),
        buildServiceBanner({ ...banner, link: null }, { clicked: nothing, dismissed: nothing }),
        serviceNotice(serviceTexts.ranked, 'warn'),
        serviceNotice('You are banned from online play until tomorrow 18:00: spam in names', 'bad', 'bad'),
      ),
    ),
  stats: () => {
    menus.hide();
    showStats('online');
  },
  'stats-menu': () => {
    hub();
    showStats('menu');
    stats.setVisible(false);
  },
  'no-graphics': () => showGraphicsFailure(layer, 'no-webgl'),
  'graphics-reset': () => resetNotice.show(),
};

function showStats(mode: string): void {
  stats.setVersions('0.1.0+abc1234', '0.1.0');
  stats.setAllowed(true);
  stats.setVisible(true);
  stats.update(sampleFrame(mode));
}

document.body.dataset.sheets = Object.keys(sheets).join(' ');

/** Every screen starts as on a first visit. */
function reset(): void {
  settings = { ...defaultSettings };
  Object.assign(graphicsFlags, { roomRememberedSlow: false, autoScaleLowered: false });
  resetNotice.hide();
  stats.setAllowed(false);
  layer.replaceChildren(menus.root, stats.root);
  consent.close();
  document.querySelector('.consent')?.remove();
  consent = askAnew();
}

function show(): void {
  const canvas = document.querySelector<HTMLCanvasElement>('#game');
  if (canvas) paintArena(canvas);
  reset();
  const name = location.hash.slice(1);
  (sheets[name] ?? hub)();
  document.title = name || 'Settings';
}

addEventListener('hashchange', show);
show();
