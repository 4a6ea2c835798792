/**
 * Links that open the game: a friend's invitation, the confirmation of an address, a forgotten password.
 *
 * In a browser they stand in the page's address; the phone app hands them over at any time. During a match the last
 * one waits.
 */

import { trackRoom } from '#client/online/trackRoom';
import { type AppLink, appLinkRoute, listenAppLinks } from '#device/appLinks';
import type { ApiClient } from '#net/ApiClient';
import { ApiError } from '#net/ApiError';
import { track } from '#net/usageEvents';
import type { ConsentDialog } from '#ui/consent/ConsentDialog';
import type { Menus } from '#ui/menus/Menus';
import { isInviteCode, normalizeInviteCode } from '#wire/rooms';
import type { Court } from './Court';
import { shellEvent } from './shellReports';
import type { Visitor } from './Visitor';

interface StartLinks {
  readonly join: string | null; // code of a friend's room
  readonly confirm: string | null; // secrets, used once
  readonly reset: string | null;
}

interface Parts {
  readonly account: ApiClient;
  readonly consent: ConsentDialog;
  readonly court: Court;
  readonly menus: Menus;
  readonly visitor: Visitor;
}

export class Links {
  private waiting: { link: AppLink; isLaunch: boolean } | null = null;
  private signedIn: Promise<void> = Promise.resolve(); // or known to be nobody

  constructor(private readonly parts: Parts) {}

  /** Shows what the page's address asks for; null when it asks for nothing. */
  openAddress(): StartLinks | null {
    const links = readStartLinks();
    if (links.join) this.invite(links.join);
    return this.showScreen(links) ? links : null;
  }

  /** `signedIn` settles when it is known who plays. */
  follow(links: StartLinks | null, signedIn: Promise<void>): void {
    this.signedIn = signedIn;
    listenAppLinks((link, isLaunch) => this.open(link, isLaunch, false));
    if (links) this.answer(links);
  }

  /** The court is free again. */
  openWaiting(): void {
    const { waiting } = this;
    this.waiting = null;
    if (waiting) setTimeout(() => this.open(waiting.link, waiting.isLaunch, true));
  }

  private open(link: AppLink, isLaunch: boolean, waited: boolean): void {
    const { consent, court } = this.parts;
    if (!court.isFree) {
      this.waiting = { link, isLaunch };
      return;
    }
    shellEvent('deep_link_opened', { route: appLinkRoute(link), via: link.via, cold: isLaunch, waited });
    if (link.privacy) consent.open(true);
    if (link.join) this.invite(link.join);
    if (this.showScreen(link)) this.answer(link);
  }

  private invite(code: string): void {
    this.parts.visitor.invite = code;
    void trackRoom('invite_opened', code);
  }

  private showScreen({ confirm, join, reset }: StartLinks): boolean {
    const { accounts } = this.parts.menus;
    if (confirm) accounts.emailConfirming();
    else if (reset) accounts.resetChecking();
    else if (join) accounts.invite(join);
    return Boolean(confirm || reset || join);
  }

  private answer({ confirm, reset }: StartLinks): void {
    if (confirm) void this.confirmAddress(confirm);
    else if (reset) void this.checkReset(reset);
    else void this.meetInvited();
  }

  private async meetInvited(): Promise<void> {
    const { account, visitor } = this.parts;
    await this.signedIn;
    if (!account.loggedIn) track('signup_shown', { from: 'invite' });
    visitor.refreshScreens();
  }

  private async confirmAddress(token: string): Promise<void> {
    const { account, menus, visitor } = this.parts;
    const refusal = await account.confirmEmail(token).then(
      () => null,
      (error: unknown) => error,
    );
    await this.signedIn;
    if (refusal === null && account.token !== null) await account.init();
    if (!menus.isShown('email-confirming')) return;
    const message = refusal instanceof ApiError && !isStaleLink(refusal) ? refusal.message : null;
    menus.accounts.emailConfirmResult(refusal === null, message, () => {
      if (visitor.invite) menus.accounts.online(visitor.invite);
      else menus.main();
    });
  }

  private async checkReset(token: string): Promise<void> {
    const { account, menus } = this.parts;
    const username = await account
      .checkReset(token)
      .catch((error: unknown) => (isStaleLink(error) ? null : '')); // nobody answered: the link may be good
    if (!menus.isShown('reset-checking')) return;
    if (username === null) menus.accounts.resetExpired();
    else menus.accounts.resetPassword(token, username);
  }
}

const isStaleLink = (refusal: unknown): boolean =>
  refusal instanceof ApiError && refusal.code === 'invalid-token';

function readStartLinks(): StartLinks {
  const code = normalizeInviteCode(new URLSearchParams(location.search).get('join') ?? '');
  return { join: isInviteCode(code) ? code : null, confirm: takeParam('confirm'), reset: takeParam('reset') };
}

/** Secrets leave the address at once, and with it the history and every report. */
function takeParam(key: string): string | null {
  const params = new URLSearchParams(location.search);
  const value = params.get(key);
  if (value === null) return null;
  params.delete(key);
  const query = params.size > 0 ? `?${params}` : '';
  history.replaceState(history.state, '', location.pathname + query + location.hash);
  return value || null;
}
