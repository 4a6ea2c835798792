import type { AccountActions } from '#ui/account/accountActions';
import type { MenuActions } from '#ui/menuActions';
import type { OnlineActions } from '#ui/online/onlineActions';

const nothing = (): void => {};

const noServer = async (): Promise<never> => {
  throw new Error('The gallery has no server.');
};

export const stillAccount: AccountActions = {
  getMe: () => null,
  getBolts: () => null,
  login: noServer,
  register: noServer,
  googleSignIn: noServer,
  googleQuickSignUp: noServer,
  resetPassword: noServer,
  takeDeletionCancelled: () => false,
  logout: nothing,
  rename: noServer,
  changePassword: noServer,
  setEmail: noServer,
  resendConfirmation: noServer,
  forgotPassword: noServer,
  setNews: noServer,
  resetLevel: noServer,
  deleteAccount: noServer,
  leaderboard: noServer,
};

export const stillOnline: OnlineActions = {
  online: nothing,
  cancelOnline: nothing,
  leaveSearch: nothing,
  retryConnect: nothing,
  rankedMatch: () => false,
  guestsAvailable: () => true,
  getLinkConditions: () => null,
  setLinkConditions: nothing,
};

/** A game in which nothing happens. Each gallery replaces what it wants to see at work. */
export const stillActions: MenuActions = {
  account: stillAccount,
  online: stillOnline,
  store: { open: nothing },
  tour: { open: nothing },
  mainShown: nothing,
  checkConfirmation: nothing,
  quickMatch: nothing,
  newcomer: () => false,
  playNow: nothing,
  practice: nothing,
  spinLab: nothing,
  labProgress: () => ({}),
  howToPlay: nothing,
  howToProgress: () => ({ done: false, step: null }),
  locked: () => false,
  setCountry: nothing,
  toggleMute: nothing,
  privacyChoices: nothing,
  changeSettings: nothing,
  previewSound: nothing,
  versions: () => ({ game: '0.1.0+abc1234', server: '0.1.0' }),
  changeRubber: nothing,
  touch: () => false,
  cameraZoom: () => 1,
  resetCameraZoom: nothing,
  serviceConfig: () => null,
};
