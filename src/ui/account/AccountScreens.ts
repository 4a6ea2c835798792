import './account.css';
import type { PlayerSettings } from '#device/playerSettings';
import { needsEmail } from '#net/accountFacts';
import { track } from '#net/usageEvents';
import type { ServiceActions } from '#ui/menuActions';
import type { CountryOrigin } from '#ui/menus/countryPicker';
import type { ScreenNews } from '#ui/menus/MenuShell';
import type { PlayerSummary } from '#wire/account';
import type { AccountActions } from './accountActions';
import { accountChip } from './accountChip';
import { emailBanner, emailLockPanel } from './emailNotices';
import {
  showEmailChange,
  showEmailConfirmed,
  showEmailConfirming,
  showEmailRefused,
  showEmailWall,
} from './emailScreens';
import { drawInvite, type InviteVisit, newInvite } from './invite';
import { OpenPanels } from './OpenPanels';
import { showForgot, showNewPassword, showResetChecking, showResetExpired } from './passwordReset';
import { accountBar, showProfile } from './profile';
import { showRenameWall } from './renameWall';
import { afterSignIn, drawSignIn, type KnownAccount, newSignIn, type SignInVisit } from './signIn';
import { confirmSignOut } from './signOutSheet';

const mailRestMs = 60_000; // between two mails to a player

/** What made a player sign in, for the statistics. */
interface SignInReason {
  readonly from: 'menu' | 'online' | 'looks' | 'settings' | 'quick' | 'reauth' | 'arcade' | 'tour';
  readonly item?: string; // what the player wanted, such as `queue`
  readonly pick?: string; // the locked choice
}

/** What the account's screens need of the menus that they stand in. */
export interface AccountHost {
  readonly parent: HTMLElement; // the layer over the arena
  readonly actions: AccountActions & ServiceActions & JoinAction;
  readonly getSettings: () => PlayerSettings;
  readonly lastOnline: 'queue' | 'friend' | null; // the way into online play that was taken last
  show(screen: HTMLElement, news?: ScreenNews): void;
  redraw(screen: HTMLElement, news?: ScreenNews): void;
  isShown(testId: string): boolean;
  main(): void;
  friend(code: string, openedFrom?: 'profile'): void;
  settingsPage(page: 'account', back: () => void): void;
  redrawSettings(): void;
  signupCountry(origin: CountryOrigin, redraw: () => void, hint?: string): HTMLElement;
}

interface JoinAction {
  online(intent: { kind: 'join'; code: string; guest?: true }): void;
}

/** All screens of the account. Each stands in its own module; this is the list of them. */
export class AccountScreens {
  readonly panels: OpenPanels;
  lastSignIn: SignInVisit | null = null;
  mailRestsUntil = 0; // ms since the epoch; until then no link is sent again
  private lastInvite: InviteVisit | null = null;
  private standing: string | null = null; // account that was signed in when the sign-in screen opened
  private withoutEmail: string | null = null; // account that does without an address until the page is opened anew

  constructor(readonly host: AccountHost) {
    this.panels = new OpenPanels(host);
  }

  /** Whether the server can send mail, and so asks for addresses. */
  get emailAuth(): boolean {
    return this.host.actions.serviceConfig()?.emailAuth === true;
  }

  get signUpsOff(): boolean {
    return this.host.actions.serviceConfig()?.disabled.signUps === true;
  }

  // Signing in

  signIn(done = (): void => this.online(), back = (): void => this.host.main(), known?: KnownAccount): void {
    this.lastSignIn = newSignIn(done, back, known);
    this.standing = this.host.actions.getMe()?.id ?? null;
    this.host.show(drawSignIn(this, this.lastSignIn), this.signInNews);
    this.lastSignIn.form.focus(known && 'auth-password');
  }

  signInFor(reason: SignInReason, done: () => void, back?: () => void): void {
    track('signup_shown', { ...reason });
    this.signIn(done, back);
  }

  /** For who must show once more whose account it is, and stays signed in meanwhile. Who comes as another starts anew. */
  signInAgain(next: () => void): void {
    const { host } = this;
    const player = host.actions.getMe()?.id;
    const goOn = (): void => (host.actions.getMe()?.id === player ? next() : host.main());
    this.signInFor({ from: 'reauth' }, goOn, goOn);
  }

  get isSigningInAgain(): boolean {
    const me = this.host.actions.getMe();
    return me !== null && me.id === this.standing && this.host.isShown('auth-menu');
  }

  /** Draws the sign-in screen anew, with what was typed. */
  refreshSignIn(): void {
    if (this.lastSignIn) this.host.redraw(drawSignIn(this, this.lastSignIn), this.signInNews);
    else this.signIn();
  }

  afterSignIn(next: () => void): void {
    afterSignIn(this, next);
  }

  private readonly signInNews: ScreenNews = {
    account: () => this.ifSignedIn(() => this.lastSignIn?.done()),
    service: () => this.refreshSignIn(),
  };

  private readonly inviteNews: ScreenNews = {
    account: () => this.ifSignedIn(() => this.online(this.lastInvite?.code)),
    service: () => this.refreshInvite(),
  };

  /** The player was found signed in while a screen still asked for it. */
  private ifSignedIn(go: () => void): void {
    if (this.host.actions.getMe()) go();
  }

  /** On to online play, with the code of a friend's room or to where the player last was. */
  online(code = ''): void {
    const { host } = this;
    const isSignedIn = host.actions.getMe() !== null;
    if (code && !isSignedIn) {
      track('signup_shown', { from: 'invite' });
      this.invite(code);
    } else if (isSignedIn && (code || host.lastOnline === 'friend')) host.friend(code);
    else host.main();
  }

  invite(code: string): void {
    this.lastInvite = newInvite(code);
    this.host.show(drawInvite(this, this.lastInvite), this.inviteNews);
  }

  refreshInvite(): void {
    if (this.lastInvite) this.host.redraw(drawInvite(this, this.lastInvite), this.inviteNews);
  }

  /** Where something is at stake it is asked for twice. */
  signOut(next: () => void): void {
    const { parent, actions } = this.host;
    confirmSignOut(parent, actions.getMe(), () => {
      actions.logout();
      next();
    });
  }

  // The account

  /**
   * Shows what an account must settle before it goes on, if there is anything. A wall that stands stays as it is. Who
   * came for a friend's room goes on to it.
   */
  wall(): boolean {
    const { host, lastInvite } = this;
    const code = host.isShown('invite-signup') ? lastInvite?.code : undefined;
    return this.settle(() => (code ? host.friend(code) : host.main()));
  }

  /** To `next`, once nothing is to be settled before. */
  goOn(next: () => void): void {
    if (!this.settle(next)) next();
  }

  private settle(next: () => void): boolean {
    const { host } = this;
    const me = host.actions.getMe();
    const goOn = (): void => this.goOn(next);
    if (me && needsEmail(me) && me.id !== this.withoutEmail) {
      if (!host.isShown('email-wall')) this.emailWall(goOn);
    } else if (me?.mustRename) {
      if (!host.isShown('rename-wall')) this.renameWall(goOn);
    } else return false;
    return true;
  }

  /** The player goes on without an address, and is asked again on the next visit. */
  putOffEmail(): void {
    this.withoutEmail = this.host.actions.getMe()?.id ?? null;
  }

  chip(): HTMLElement {
    return accountChip(this);
  }

  bar(player: PlayerSummary, afterSignOut: () => void): HTMLElement {
    return accountBar(this, player, afterSignOut);
  }

  profile(): void {
    showProfile(this);
  }

  renameWall(done: () => void): void {
    showRenameWall(this, done);
  }

  // The address

  emailWall(done: () => void): void {
    showEmailWall(this, done);
  }

  emailBanner(): HTMLElement | null {
    return emailBanner(this);
  }

  emailLockPanel(locked: 'online' | 'store', back: () => void): HTMLElement {
    return emailLockPanel(this, locked, back);
  }

  emailChange(back = (): void => this.host.main()): void {
    showEmailChange(this, back);
  }

  emailConfirming(): void {
    showEmailConfirming(this);
  }

  emailConfirmResult(confirmed: boolean, message: string | null, next: () => void): void {
    if (confirmed) showEmailConfirmed(this, next);
    else showEmailRefused(this, message, next);
  }

  mailSent(): void {
    this.mailRestsUntil = Date.now() + mailRestMs;
  }

  // A forgotten password

  forgot(address = '', back = (): void => this.signIn()): void {
    showForgot(this, address, back);
  }

  resetChecking(): void {
    showResetChecking(this);
  }

  resetPassword(token: string, username: string): void {
    showNewPassword(this, token, username);
  }

  resetExpired(): void {
    showResetExpired(this);
  }
}
