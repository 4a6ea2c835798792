import type { ApiClient, GoogleAnswer } from '#net/ApiClient';
import type { StoreClient } from '#net/StoreClient';
import type { AccountActions } from '#ui/account/accountActions';
import type { PlayerPrefs } from './PlayerPrefs';
import type { Visitor } from './Visitor';

interface Parts {
  readonly account: ApiClient;
  readonly prefs: PlayerPrefs;
  readonly store: StoreClient;
  readonly visitor: Visitor;
}

/** What the account's screens may do. The game follows whoever signs in or out. */
export function makeAccountActions(game: Parts): AccountActions {
  const { account } = game;
  const metByGoogle = (answer: GoogleAnswer, event: 'login' | 'signup_completed', method: string) => {
    if (answer.kind === 'signed-in') game.visitor.arrived(event, method);
    return answer;
  };
  return {
    getMe: () => account.me,
    getBolts: () => game.store.bolts,

    async login(username, password) {
      await account.login(username, password);
      game.visitor.arrived('login', 'password');
    },
    async register(username, email, password, country, newsOptIn) {
      await account.register(username, email, password, country, newsOptIn);
      game.visitor.arrived('signup_completed', 'password');
    },
    async googleSignIn(credential, details) {
      const answer = await account.googleSignIn(credential, details);
      return metByGoogle(answer, details ? 'signup_completed' : 'login', 'google');
    },
    async googleQuickSignUp(credential) {
      const answer = await account.googleQuickSignUp(credential, game.prefs.settings.country);
      return metByGoogle(answer, 'signup_completed', 'google-invite');
    },
    async resetPassword(token, password) {
      await account.resetPassword(token, password);
      game.visitor.arrived('login', 'reset');
    },
    takeDeletionCancelled: () => account.takeDeletionCancelled(),
    logout() {
      void account.logout();
      game.visitor.left();
    },

    rename: (username) => account.rename(username),
    changePassword: (current, password) => account.changePassword(current, password),
    setEmail: (email, password) => account.setEmail(email, password),
    resendConfirmation: () => account.resendConfirmation(),
    forgotPassword: (email) => account.forgotPassword(email),
    setNews: (optIn) => account.setNews(optIn),
    resetLevel: () => account.resetLevel(),
    async deleteAccount(proof) {
      const answer = await account.deleteAccount(proof);
      game.visitor.left();
      return answer;
    },
    leaderboard: () => account.leaderboard(),
  };
}
