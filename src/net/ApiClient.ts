/**
 * The door to the game's server, and the account that is signed in.
 *
 * Calls may overlap. Each remembers the token that it was sent with, and an answer that lands under another one leaves
 * the account alone. Of several attempts to sign in, the last one counts, and none that came before a sign-out.
 */

import { apiBase } from '#buildSettings';
import { parseRubber, type RubberKind } from '#core/match/matchRules';
import { isRecord } from '#core/maths/canonicalJson';
import { clearAuthToken, hasSignedOut, isForgotten, loadAuthToken, saveAuthToken } from '#device/authToken';
import {
  type CachedLooks,
  clearLooksCache,
  loadLooksCache,
  parseLooksCache,
  saveLooksCache,
} from '#device/looksCache';
import { isNative, platformName } from '#device/platform';
import {
  type AccountUser,
  isAccountUser,
  type OwnedLooks,
  type PlayerSummary,
  parseXpUpdate,
  type XpUpdate,
} from '#wire/account';
import { type FlagsAnswer, parseFlagsAnswer } from '#wire/flagsAnswer';
import { type InboxMessage, parseInbox } from '#wire/inbox';
import { type LeaderboardPlayer, parseLeaderboard } from '#wire/leaderboard';
import { type PublicConfig, parsePublicConfig } from '#wire/publicConfig';
import { textOr, textsOf } from '#wire/readFields';
import { returnPath } from '#wire/signInCookie';
import { parseResultEarn, type ResultEarn } from '#wire/store';
import { parseTourResults, parseTourReward, type TourResults, type TourReward } from '#wire/tourResults';
import { ApiError } from './ApiError';
import { playerSummary } from './accountFacts';
import type { ErrorReport } from './ErrorReporter';
import type { FlagsQuery } from './FlagsClient';

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';
type Reply = Readonly<Record<string, unknown>>;

/** A match against the computer, as the server counts it. */
export interface ResultReport {
  id: string; // the same each time that it is told
  mode: string;
  difficulty: string;
  won: boolean;
  scoreFor: number;
  scoreAgainst: number;
  durationS: number;
  detail?: string;
  tour?: { opponent: string; challenge: boolean }; // stage id, and whether its challenge was met
}

/** What it was worth. */
export interface ResultReply {
  xp: XpUpdate | null;
  bolts: ResultEarn | null;
  tour: TourReward | null;
}

/** A player without an account, as far as Google's word goes. */
export interface GoogleNewcomer {
  kind: 'new';
  suggested: string; // a free name
  waiting: string[]; // names of accounts that were given the same address and never confirmed it
  email: string; // that address; '' where none wait
}

export type GoogleAnswer = { kind: 'signed-in' } | GoogleNewcomer;

export const requestTimeoutMs = 12_000;
const configTimeoutMs = 4000;
const repeatableTimeoutMs = 60_000; // no sooner: a server that is only slow would have to answer everything twice
/** Orders that change nothing more when they are given again: a result has a number, a rubber is chosen or not. */
const repeatable: readonly string[] = ['/api/me/results', '/api/me/loadout'];
const mostKeptAlive = 16_000; // characters: browsers send no more than 64 KB for a page that may close

export class ApiClient {
  readonly base = apiBase;
  token: string | null = loadAuthToken().token;
  me: AccountUser | null = null;
  onMeChange: (() => void) | null = null;
  onEnded: (() => void) | null = null; // the server ended this sign-in: another device has set a new password, say
  private lastPlayer: string | null = loadAuthToken().player; // account id
  private deletionCancelled = false;
  private signIns = 0; // attempts of the player to sign in or out
  private readonly send: typeof fetch;

  constructor(send: typeof fetch = (...request) => fetch(...request)) {
    this.send = send;
  }

  get loggedIn(): boolean {
    return this.me !== null;
  }

  get player(): PlayerSummary | null {
    return this.me && playerSummary(this.me);
  }

  /**
   * Whose matches are played on this page, by account id: the player's who was signed in here, until that player signs
   * out, in whatever tab. The server may end the sign-in earlier, in the middle of a match. Whoever else plays here
   * plays for nobody.
   */
  get playsFor(): string | null {
    const { lastPlayer, token } = this;
    return token === null && lastPlayer !== null && hasSignedOut(lastPlayer) ? null : lastPlayer;
  }

  /** Until the account has arrived, those of the last visit. */
  get looks(): CachedLooks | null {
    if (this.me) return parseLooksCache(this.me.looks);
    return this.token === null ? null : loadLooksCache();
  }

  get rubber(): RubberKind | null {
    return parseRubber(this.me?.loadout?.rubber);
  }

  // Signing in and out

  async init(): Promise<void> {
    const sentWith = this.token;
    try {
      if (sentWith !== null) await this.updateAccount('GET', '/api/me');
      else if (isForgotten()) await this.signIn('GET', returnPath);
    } catch (error) {
      const isRefused = error instanceof ApiError && error.status === 401;
      if (isRefused && this.token === sentWith) this.signOutLocal();
    }
  }

  async register(
    username: string,
    email: string,
    password: string,
    country: string,
    newsOptIn = false,
  ): Promise<void> {
    await this.signIn('POST', '/api/auth/register', {
      username,
      ...(email && { email }),
      password,
      country,
      ...(newsOptIn && { newsOptIn }),
    });
  }

  async login(username: string, password: string): Promise<void> {
    await this.signIn('POST', '/api/auth/login', { username, password });
  }

  googleSignIn(credential: string, extra: Reply = {}): Promise<GoogleAnswer> {
    return this.google({ credential, ...extra });
  }

  googleQuickSignUp(credential: string, country: string): Promise<GoogleAnswer> {
    return this.google({ credential, auto: true, country });
  }

  async google(body: Reply): Promise<GoogleAnswer> {
    const attempt = ++this.signIns;
    const reply = await this.call('POST', '/api/auth/google', body);
    if (typeof reply.token !== 'string') {
      const { suggested, waiting, email } = reply;
      return {
        kind: 'new',
        suggested: textOr('', suggested),
        waiting: textsOf(waiting),
        email: textOr('', email),
      };
    }
    this.takeSession(reply, attempt);
    return { kind: 'signed-in' };
  }

  async resetPassword(token: string, password: string): Promise<void> {
    await this.signIn('POST', '/api/auth/reset', { token, password });
  }

  async changePassword(current: string, password: string): Promise<void> {
    await this.signIn('PUT', '/api/me/password', { current, password });
  }

  /** Whether this sign-in called off a deletion of the account; says so once. */
  takeDeletionCancelled(): boolean {
    const cancelled = this.deletionCancelled;
    this.deletionCancelled = false;
    return cancelled;
  }

  async deleteAccount(
    proof: { password: string } | { confirm: string },
  ): Promise<{ eraseAt: number | null }> {
    const sentWith = this.token;
    const { eraseAt } = await this.call('DELETE', '/api/me', proof);
    if (loadAuthToken().token === sentWith) forgetSignIn();
    if (this.token === sentWith) this.leave();
    return { eraseAt: typeof eraseAt === 'number' ? eraseAt : null };
  }

  async logout(): Promise<void> {
    const { token } = this;
    const { player } = loadAuthToken();
    this.signIns++;
    if (player === null || player === this.lastPlayer) forgetSignIn(); // also when signed in again in another tab
    this.leave();
    if (token === null) return;
    try {
      await this.request('POST', '/api/auth/logout', undefined, undefined, token);
    } catch {
      // Signed out here all the same; the server lets the token expire.
    }
  }

  /**
   * Another tab may have a newer sign-in of the same player, whose new password has ended all others: this page goes on
   * with it. Says whether there was one.
   */
  followTabs(): boolean {
    const { token, player } = loadAuthToken();
    if (token === null || token === this.token || player === null || player !== this.lastPlayer) return false;
    this.token = token;
    return true;
  }

  // E-mail address and password

  async confirmEmail(token: string): Promise<string> {
    const { email } = await this.call('POST', '/api/auth/confirm', { token });
    return typeof email === 'string' ? email : '';
  }

  async setEmail(email: string, password?: string): Promise<void> {
    await this.updateAccount('POST', '/api/me/email', { email, ...(password && { password }) });
  }

  async resendConfirmation(): Promise<void> {
    await this.request('POST', '/api/me/email/resend');
    await this.init(); // the account says by now that a link is out
  }

  async forgotPassword(email: string): Promise<void> {
    await this.request('POST', '/api/auth/forgot', { email });
  }

  /** Gives the name of the account whose password the link changes. */
  async checkReset(token: string): Promise<string> {
    const { username } = await this.call('POST', '/api/auth/reset/check', { token });
    return textOr('', username);
  }

  // The account

  async setNews(optIn: boolean): Promise<void> {
    await this.updateAccount('PUT', '/api/me/news', { optIn });
  }

  async rename(username: string): Promise<void> {
    await this.updateAccount('PUT', '/api/me/username', { username });
  }

  async setCountry(country: string): Promise<void> {
    await this.updateAccount('PUT', '/api/me/country', { country });
  }

  async resetLevel(): Promise<void> {
    await this.updateAccount('POST', '/api/me/reset-level');
  }

  async equipLooks(equipped: OwnedLooks['equipped']): Promise<void> {
    await this.updateAccount('PUT', '/api/me/looks', { equipped });
  }

  async setRubber(rubber: RubberKind): Promise<void> {
    await this.updateAccount('PUT', '/api/me/loadout', { rubber });
  }

  async redeemLook(lookId: string): Promise<void> {
    await this.updateAccount('POST', '/api/me/looks/redeem', { lookId });
  }

  async messages(): Promise<InboxMessage[]> {
    return parseInbox((await this.call('GET', '/api/me/messages')).messages);
  }

  async markMessageSeen(id: number): Promise<void> {
    const sentWith = this.token;
    const { user } = await this.call('POST', `/api/me/messages/${id}/seen`);
    const isSamePlayer = isAccountUser(user) && user.id === this.me?.id;
    if (isSamePlayer && this.token === sentWith) this.setMe(user);
  }

  // Results

  /** The answer belongs to whoever sent the result. Anything but the game's own answer reads as a dead network. */
  async sendResult(result: Readonly<ResultReport>): Promise<ResultReply> {
    const sentWith = this.token;
    const { user, bolts, tour, xp } = await this.call('POST', '/api/me/results', result);
    if (!isAccountUser(user)) throw ApiError.network();
    if (this.token === sentWith && sentWith !== null) this.setMe(user);
    return { xp: parseXpUpdate(xp), bolts: parseResultEarn(bolts), tour: parseTourReward(tour) };
  }

  async tourResults(): Promise<TourResults> {
    const reply = await this.callOrNull('/api/me/tour', requestTimeoutMs);
    if (reply && !isRecord(reply.results)) throw ApiError.network(); // else all stars would be forgotten
    return parseTourResults(reply?.results);
  }

  async leaderboard(): Promise<LeaderboardPlayer[]> {
    return parseLeaderboard((await this.call('GET', '/api/leaderboard')).players);
  }

  // The game itself

  async config(): Promise<PublicConfig> {
    const config = parsePublicConfig(await this.request('GET', '/api/config', undefined, configTimeoutMs));
    if (!config) throw ApiError.fromReply({}, 200);
    return config;
  }

  async flags(query: FlagsQuery): Promise<FlagsAnswer> {
    const params = new URLSearchParams({ ...query, ...(isNative && { native: platformName }) });
    return parseFlagsAnswer(await this.callOrNull(`/api/flags?${params}`, configTimeoutMs));
  }

  /** Never raises: a report about an error must not be the next one. */
  async reportError(report: ErrorReport): Promise<void> {
    try {
      await this.send(`${this.base}/api/errors`, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify(report),
        keepalive: true,
      });
    } catch {
      // This one is lost.
    }
  }

  /** A reply that is no record reads as an empty one. */
  async call(method: Method, path: string, body?: unknown): Promise<Reply> {
    const reply = await this.request(method, path, body);
    return isRecord(reply) ? reply : {};
  }

  adminRequest(method: Method, path: string, body?: unknown): Promise<unknown> {
    return this.request(method, path, body);
  }

  /** For an account record that came with another answer of the server, such as a purchase. */
  acceptMe(user: AccountUser): void {
    this.setMe(user);
  }

  /** Another tab may have signed in since. What is stored is that one's then, and stays. */
  private get isStored(): boolean {
    return loadAuthToken().token === this.token;
  }

  private setMe(user: AccountUser): void {
    this.me = user;
    this.lastPlayer = user.id;
    if (this.isStored) {
      if (user.looks) saveLooksCache(user.looks);
      else clearLooksCache();
    }
    this.onMeChange?.();
  }

  /**
   * The sign-in stays stored, but for its looks, and is tried again on the next visit: a server that ran on the wrong
   * data for a minute has refused it as well.
   */
  private signOutLocal(): void {
    if (this.isStored) clearLooksCache();
    this.lastPlayer = this.me?.id ?? null; // a page that opens with an ended sign-in may have anybody before it
    this.token = null;
    this.me = null;
    this.onMeChange?.();
  }

  /** The player's own doing. */
  private leave(): void {
    this.signOutLocal();
    this.lastPlayer = null;
  }

  private async updateAccount(method: Method, path: string, body?: unknown): Promise<void> {
    const { me, token: sentWith } = this;
    const { user } = await this.call(method, path, body);
    if (!isAccountUser(user)) throw ApiError.fromReply({}, 200);
    if (this.token !== sentWith) return;
    // What was read may be older than what has come meanwhile.
    if (method === 'GET' && this.me !== me) await this.updateAccount(method, path);
    else this.setMe(user);
  }

  private async signIn(method: Method, path: string, body?: unknown): Promise<void> {
    const attempt = ++this.signIns;
    this.takeSession(await this.call(method, path, body), attempt);
  }

  private takeSession({ token, user, deletionCancelled }: Reply, attempt: number): void {
    if (typeof token !== 'string' || !isAccountUser(user)) throw ApiError.fromReply({}, 200);
    if (attempt !== this.signIns) return;
    this.deletionCancelled = deletionCancelled === true;
    this.token = token;
    saveAuthToken(token, user.id);
    this.setMe(user);
  }

  /** Null where an older server has no such thing. */
  private async callOrNull(path: string, timeoutMs: number): Promise<Reply | null> {
    try {
      const reply = await this.request('GET', path, undefined, timeoutMs);
      return isRecord(reply) ? reply : {};
    } catch (error) {
      if (error instanceof ApiError && error.status === 404) return null;
      throw error;
    }
  }

  private async request(
    method: Method,
    path: string,
    body?: unknown,
    timeoutMs = patienceMs(method, path),
    token = this.token,
  ): Promise<unknown> {
    const player = this.lastPlayer;
    const headers: Record<string, string> = {};
    if (token !== null) headers.authorization = `Bearer ${token}`;
    if (body !== undefined) headers['content-type'] = 'application/json';
    const text = body === undefined ? '' : JSON.stringify(body);
    const abort = new AbortController();
    const timer = timeoutMs === null ? undefined : setTimeout(() => abort.abort(), timeoutMs);
    try {
      const response = await this.send(this.base + path, {
        method,
        headers,
        signal: abort.signal,
        // What a player has done is told even while the page closes.
        keepalive: method !== 'GET' && text.length <= mostKeptAlive,
        ...(text && { body: text }),
      }).catch(() => {
        throw ApiError.network();
      });
      if (response.status === 204) return null;
      const reply: unknown = await response.json().catch(() => undefined);
      // Public networks answer everything with their own sign-in page.
      if (abort.signal.aborted || (response.ok && reply === undefined)) throw ApiError.network();
      if (response.ok) return reply;
      const refusal = ApiError.fromReply(isRecord(reply) ? reply : {}, response.status);
      if (refusal.code !== 'signed-out' || token === null) throw refusal;
      if (token === this.token && !this.followTabs()) {
        this.signOutLocal();
        this.onEnded?.();
      }
      const isBack = this.token !== null && player !== null && player === this.lastPlayer;
      if (!isBack) throw refusal;
      return await this.request(method, path, body, timeoutMs); // under the newer sign-in
    } finally {
      clearTimeout(timer);
    }
  }
}

/** Null for ever: any other order may have been carried out when it is given up. */
function patienceMs(method: Method, path: string): number | null {
  if (method === 'GET') return requestTimeoutMs;
  return repeatable.includes(path) ? repeatableTimeoutMs : null;
}

function forgetSignIn(): void {
  clearAuthToken();
  clearLooksCache();
}
