/**
 * The account's screens over a stand-in for the arena, with the real client and a toy of a server behind them. Only the
 * development server serves this page: /src/ui/gallery/account.html#register opens at that screen. The window's event
 * `news` draws the screen anew, as changed settings of the operators do.
 */

import { defaultSettings, type PlayerSettings } from '#device/playerSettings';
import { backButton, buttonRow, panelScreen } from '#elements/panelScreen';
import { ApiClient } from '#net/ApiClient';
import type { AccountActions } from '#ui/account/accountActions';
import { confirmSignOut } from '#ui/account/signOutSheet';
import { showInbox } from '#ui/inbox';
import type { MenuActions } from '#ui/menuActions';
import { Menus } from '#ui/menus/Menus';
import { watchSoftKeyboard } from '#ui/softKeyboard';
import type { AccountUser } from '#wire/account';
import { type PublicConfig, parsePublicConfig } from '#wire/publicConfig';
import { paintArena } from './paintArena';
import { stillActions, stillOnline } from './stillActions';
import { sampleMessages, samplePlayer, toyServer } from './toyServer';

const layer = document.getElementById('ui') ?? document.body;
const nothing = (): void => {};
const account = new ApiClient(toyServer);
let settings: PlayerSettings = { ...defaultSettings };
let config: PublicConfig | null = null;

const accountActions: AccountActions = {
  getMe: () => account.me,
  getBolts: () => (account.me ? 1250 : null),
  login: (username, password) => account.login(username, password),
  register: (...details) => account.register(...details),
  googleSignIn: (credential, details) => account.googleSignIn(credential, details),
  googleQuickSignUp: (credential) => account.googleQuickSignUp(credential, settings.country),
  resetPassword: (token, password) => account.resetPassword(token, password),
  takeDeletionCancelled: () => account.takeDeletionCancelled(),
  logout: () => void account.logout(),
  rename: (username) => account.rename(username),
  changePassword: (current, password) => account.changePassword(current, password),
  setEmail: (email, password) => account.setEmail(email, password),
  resendConfirmation: () => account.resendConfirmation(),
  forgotPassword: (email) => account.forgotPassword(email),
  setNews: (optIn) => account.setNews(optIn),
  resetLevel: () => account.resetLevel(),
  deleteAccount: (proof) => account.deleteAccount(proof),
  leaderboard: () => account.leaderboard(),
};

const actions: MenuActions = {
  ...stillActions,
  account: accountActions,
  online: { ...stillOnline, online: (intent) => console.info('online', JSON.stringify(intent)) },
  locked: () => account.me === null,
  setCountry: (country) => {
    settings = { ...settings, country };
  },
  serviceConfig: () => config,
};
const menus = new Menus(layer, actions, () => settings);
const { accounts } = menus;
const main = (): void => menus.main();
const accountPage = (): void => menus.settingsPage('account');

const press = (testId: string): void =>
  layer.querySelector<HTMLElement>(`[data-testid="${testId}"]`)?.click();

function openPanel(testId: string): void {
  accountPage();
  press(testId);
}

/** A player who follows a friend's link turns out to be signed in. */
function meetInvited(): void {
  accounts.invite('ABC234');
  accounts.wall();
}

/** With `me` signed in, on a server that can send mail or can't. */
interface Scene {
  readonly me?: Partial<AccountUser>;
  readonly mail?: boolean;
  readonly signUpsOff?: boolean;
  readonly google?: boolean;
  readonly open: () => void;
}

const addressless = { email: null, emailConfirmed: false, emailLocked: true };
const pending = { ...addressless, pendingEmail: 'marguerite@example.org' };
const asked = { ...addressless, needsEmail: true };
const google = { hasPassword: false, identities: [{ provider: 'google' }] };

const scenes: Readonly<Record<string, Scene>> = {
  'signed-out': { open: main },
  signin: { mail: true, open: () => accounts.signIn(() => accounts.profile()) },
  'signin-google': { mail: true, google: true, open: () => accounts.signIn() },
  register: {
    open: () => {
      accounts.signIn(() => accounts.profile());
      press('auth-toggle');
    },
  },
  'register-mail': {
    mail: true,
    open: () => {
      accounts.signIn();
      press('auth-toggle');
      press('auth-submit');
    },
  },
  'sign-ups-off': { signUpsOff: true, open: () => accounts.signIn() },
  invite: { open: () => accounts.invite('ABC234') },
  'invite-mail': { mail: true, google: true, open: () => accounts.invite('ABC234') },
  main: { me: {}, open: main },
  'main-pending': { me: pending, mail: true, open: main },
  profile: { me: {}, open: () => accounts.profile() },
  account: { me: pending, mail: true, open: accountPage },
  'account-google': {
    me: google,
    mail: true,
    open: accountPage,
  },
  rename: { me: {}, open: () => openPanel('rename-open') },
  email: { me: pending, mail: true, open: () => openPanel('account-email-change') },
  password: { me: {}, open: () => openPanel('account-password-open') },
  delete: { me: {}, open: () => openPanel('account-delete-open') },
  'email-wall': { me: asked, mail: true, open: main },
  'email-wall-google': { me: { ...asked, ...google }, mail: true, google: true, open: main },
  'invited-wall': { me: asked, mail: true, open: meetInvited },
  'invited-walls': { me: { ...asked, mustRename: true }, mail: true, open: meetInvited },
  'email-change': { me: pending, mail: true, open: () => accounts.emailChange() },
  'email-confirming': { open: () => accounts.emailConfirming() },
  'email-confirmed': { open: () => accounts.emailConfirmResult(true, null, main) },
  'email-refused': { open: () => accounts.emailConfirmResult(false, null, main) },
  'email-lock': {
    me: pending,
    mail: true,
    open: () =>
      menus.show(
        panelScreen(
          'locks',
          'Multiplayer',
          accounts.emailLockPanel('online', nothing),
          accounts.emailLockPanel('store', nothing),
          account.player && accounts.bar(account.player, nothing),
          buttonRow(backButton('locks-back', nothing)),
        ),
      ),
  },
  forgot: { mail: true, open: () => accounts.forgot() },
  reset: { mail: true, open: () => accounts.resetPassword('secret', 'Marguerite_2nd') },
  'reset-expired': { mail: true, open: () => accounts.resetExpired() },
  'rename-wall': { me: { mustRename: true }, open: main },
  'sign-out': {
    me: {},
    open: () => {
      accountPage();
      confirmSignOut(layer, account.me, nothing, true);
    },
  },
  inbox: {
    me: {},
    open: () => {
      main();
      void showInbox(layer, {
        load: async () => sampleMessages,
        still: () => true,
        seen: async (id) => console.info('seen', id),
        lookName: (id) => (id === 'paddle-ember' ? 'Ember' : null),
        opened: nothing,
        closed: nothing,
      });
    },
  },
};

function show(): void {
  const canvas = document.querySelector<HTMLCanvasElement>('#game');
  if (canvas) paintArena(canvas);
  const name = location.hash.slice(1) || 'signin';
  const { me, mail = false, signUpsOff = false, google = false, open } = scenes[name] ?? scenes.signin;
  account.me = me ? { ...samplePlayer, ...me } : null;
  config = parsePublicConfig({
    emailAuth: mail,
    disabled: { signUps: signUpsOff },
    googleClientId: google ? 'gallery' : null,
  });
  open();
  document.title = name;
}

/** The server can send mail from now on. */
function hearNews(): void {
  if (config) config.emailAuth = true;
  menus.tell('service');
}

document.body.dataset.sheets = Object.keys(scenes).join(' ');
watchSoftKeyboard();
addEventListener('news', hearNews);
addEventListener('hashchange', () => location.reload());
show();
