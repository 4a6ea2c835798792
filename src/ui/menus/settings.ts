/**
 * The settings: a list of pages, and below it the version and what's new.
 *
 * There is no Save: every control stores its value at once. Over a running match (`overlay`) the account page is left
 * out.
 */

import './settings.css';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, panelScreen, softLine } from '#elements/panelScreen';
import { whatsNew } from '#elements/whatsNew';
import { subSlab } from '#elements/widgets';
import type { AccountScreens } from '#ui/account/AccountScreens';
import { accountHead, passwordPanel, renamePanel, signOutRow } from '#ui/account/accountPage';
import { deletePanel } from '#ui/account/deletePanel';
import { emailPanel } from '#ui/account/emailPanel';
import type { Menus } from './Menus';
import { graphicsSettings } from './settingsGraphics';
import {
  cameraSettings,
  controlSettings,
  countrySettings,
  hintSettings,
  privacySettings,
  soundSettings,
  trailSettings,
} from './settingsGroups';
import { versionLine } from './settingsVersion';

export type SettingsPage = 'audio' | 'video' | 'gameplay' | 'account';

type Group = (menus: Menus) => HTMLElement | null;

function ofAccount(group: (accounts: AccountScreens) => HTMLElement | null): Group {
  return ({ accounts }) => group(accounts);
}

const pages: Readonly<Record<SettingsPage, { title: string; groups: readonly Group[] }>> = {
  audio: { title: 'Audio', groups: [soundSettings] },
  video: { title: 'Video & Graphics', groups: [graphicsSettings, trailSettings] },
  gameplay: { title: 'Gameplay', groups: [hintSettings, cameraSettings, controlSettings] },
  account: {
    title: 'Account',
    groups: [
      ofAccount(accountHead),
      ofAccount(renamePanel),
      countrySettings,
      ofAccount(emailPanel),
      ofAccount(passwordPanel),
      privacySettings,
      ofAccount(signOutRow),
      ofAccount(deletePanel),
    ],
  },
};

export function showSettings(menus: Menus, back: () => void, overlay: boolean): void {
  const { actions } = menus;
  const again = (): void => showSettings(menus, back, overlay);
  const open = (page: SettingsPage) => (): void => menus.settingsPage(page, again, overlay);
  const { game, server } = actions.versions();
  const controls = actions.touch() ? 'Spin hints, camera and controls' : 'Spin hints and camera';
  const screen = panelScreen(
    'settings',
    'Settings',
    makeElement(
      'nav',
      { class: 'slabs sub-slabs', 'aria-label': 'Settings' },
      subSlab('Audio', 'speakerHigh', open('audio'), 'settings-open-audio', 'Sound and volume'),
      subSlab(
        'Video & Graphics',
        'monitor',
        open('video'),
        'settings-open-video',
        'Quality, resolution and ball trail',
      ),
      subSlab('Gameplay', 'gameController', open('gameplay'), 'settings-open-gameplay', controls),
      !overlay &&
        subSlab('Account', 'userCircle', open('account'), 'settings-open-account', accountLine(menus)),
    ),
    makeElement(
      'div',
      { class: 'set-about' },
      versionLine(game, server),
      makeElement(
        'p',
        { class: 'set-version' },
        makeElement(
          'a',
          { href: '/privacy.html', target: '_blank', rel: 'noopener', testid: 'settings-privacy' },
          'Privacy policy',
        ),
      ),
      makeElement(
        'p',
        { class: 'set-version' },
        makeButton("What's new", () => menus.changelog(again, overlay), 'btn-text', 'settings-changelog'),
      ),
    ),
    buttonRow(backButton('settings-back', back)),
  );
  screen.classList.toggle('overlay', overlay);
  menus.show(screen);
}

function accountLine({ actions: { account } }: Menus): string {
  return account.getMe() ? 'Name, email, flag and privacy' : 'Sign in, flag and privacy';
}

export function showSettingsPage(menus: Menus, page: SettingsPage, back: () => void, overlay: boolean): void {
  const { title, groups } = pages[page];
  const draw = (): void => {
    const screen = panelScreen(
      `settings-${page}`,
      title,
      makeElement('div', { class: 'set-groups' }, ...groups.map((group) => group(menus))),
      buttonRow(backButton('settings-page-back', back)),
    );
    screen.classList.toggle('overlay', overlay);
    menus.redraw(screen, page === 'account' ? { account: draw } : {});
  };
  menus.settingsRedraw = draw;
  if (page === 'account') menus.actions.checkConfirmation();
  draw();
}

export function showChangelog(menus: Menus, back: () => void, overlay: boolean): void {
  const [newest] = whatsNew;
  const screen = panelScreen(
    'changelog',
    "What's new",
    softLine(newest ? `Newest first · last update ${formatLogDate(newest.date)}` : 'Nothing yet'),
    makeElement(
      'div',
      { class: 'log-days' },
      ...whatsNew.map(({ date, items }) =>
        makeElement(
          'section',
          { class: 'log-day' },
          makeElement('h3', {}, formatLogDate(date)),
          makeElement('ul', {}, ...items.map((item) => makeElement('li', {}, item))),
        ),
      ),
    ),
    buttonRow(backButton('changelog-back', back)),
  );
  screen.classList.toggle('overlay', overlay);
  menus.show(screen);
}

const months = 'January February March April May June July August September October November December'.split(
  ' ',
);

/** 2026-03-05 reads 5 March 2026; what is no such date stays as it is. */
export function formatLogDate(text: string): string {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text) ?? [];
  const name = months[Number(month) - 1];
  return name ? `${Number(day)} ${name} ${year}` : text;
}
