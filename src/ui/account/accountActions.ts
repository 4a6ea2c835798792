import type { GoogleAnswer } from '#net/ApiClient';
import type { AccountUser } from '#wire/account';
import type { LeaderboardPlayer } from '#wire/leaderboard';

/** What a player without a password proves the wish to delete with: the name, typed once more. */
type DeletionProof = { password: string } | { confirm: string };

/** All that the account's screens ask of the game. Whatever is a promise raises an ApiError when the server refuses. */
export interface AccountActions {
  getMe(): Readonly<AccountUser> | null;
  getBolts(): number | null; // null until the Store has answered

  login(username: string, password: string): Promise<void>;
  register(
    username: string,
    email: string, // may be empty
    password: string,
    country: string,
    newsOptIn: boolean,
  ): Promise<void>;
  /** Without details a player whom the game doesn't know yet gets a name proposed, and is not signed in. */
  googleSignIn(credential: string, details?: { username: string; country: string }): Promise<GoogleAnswer>;
  googleQuickSignUp(credential: string): Promise<GoogleAnswer>; // under the proposed name
  resetPassword(token: string, password: string): Promise<void>; // signs in as well
  takeDeletionCancelled(): boolean;
  logout(): void; // at once on this device; the server hears of it later

  rename(username: string): Promise<void>;
  changePassword(current: string, password: string): Promise<void>;
  setEmail(email: string, password?: string): Promise<void>;
  resendConfirmation(): Promise<void>;
  forgotPassword(email: string): Promise<void>;
  setNews(optIn: boolean): Promise<void>;
  resetLevel(): Promise<void>;
  /** Signs out on this device too. */
  deleteAccount(proof: DeletionProof): Promise<{ eraseAt: number | null }>;
  leaderboard(): Promise<LeaderboardPlayer[]>;
}
