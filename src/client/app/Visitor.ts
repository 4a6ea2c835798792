/** Who is playing, and all on the page that must follow when that changes: screens, looks, the Store, flags, analytics. */

import { buildSettings } from '#buildSettings';
import { onSignInElsewhere } from '#device/authToken';
import { ratingRank } from '#elements/ratingRanks';
import type { ApiClient } from '#net/ApiClient';
import { isEmailPendingOrLocked } from '#net/accountFacts';
import type { FlagsClient } from '#net/FlagsClient';
import { productEvent, setAnalyticsAccount } from '#net/productAnalytics';
import type { StoreClient } from '#net/StoreClient';
import type { Menus } from '#ui/menus/Menus';
import type { AccountUser } from '#wire/account';
import type { Court } from './Court';
import type { PlayerLooks } from './PlayerLooks';
import type { PlayerPrefs } from './PlayerPrefs';

/** Screens that a link has opened: they wait for nobody to sign in. */
const linkScreens = [
  'email-confirming',
  'email-confirmed',
  'email-confirm-failed',
  'reset-checking',
  'reset-menu',
  'reset-expired',
  'reset-done',
  'forgot-menu',
] as const;

const recheckMs = 5000;
const askAgainMs = 15_000;

/** All that the server may tell players apart by; empty when nobody is signed in. */
function flagsSubject(me: Readonly<AccountUser> | null): string {
  return me ? [me.id, me.role, me.level ?? 1, me.country].join('|') : '';
}

interface Parts {
  readonly touch: boolean;
  readonly account: ApiClient;
  readonly court: Court;
  readonly flags: FlagsClient;
  readonly looks: PlayerLooks;
  readonly menus: Menus;
  readonly prefs: PlayerPrefs;
  readonly store: StoreClient;
}

export class Visitor {
  invite = ''; // code of the friend's room that the player came for
  isExpected = true; // the page has just opened, and nothing was heard of the account yet
  private checkedAt = Number.NEGATIVE_INFINITY; // ms since the epoch

  constructor(private readonly parts: Parts) {}

  /** `onChange` follows the account, whoever signs in or out. */
  async meet(onChange: () => void): Promise<void> {
    const { account, flags } = this.parts;
    const tellFlags = (): void => flags.subjectChanged(flagsSubject(account.me));
    account.onMeChange = () => {
      onChange();
      tellFlags();
    };
    account.onEnded = () => {
      this.left();
      this.refreshScreens();
    };
    onSignInElsewhere(() => {
      if (account.followTabs()) this.askAgain(0);
    });
    flags.onFlags(() => this.redrawMainMenu());
    await account.init();
    this.isExpected = false;
    tellFlags();
    this.met();
    this.askAgain();
  }

  private met(): void {
    this.adoptFlag();
    this.describe();
    this.refreshScreens();
    void this.loadStore();
  }

  /** Who is signed in: the server may have been out of reach when the page opened. */
  private askAgain(waitMs = askAgainMs): void {
    const { account } = this.parts;
    if (account.token === null || account.loggedIn) return;
    setTimeout(async () => {
      await account.init();
      if (account.loggedIn) this.met();
      this.askAgain();
    }, waitMs);
  }

  /** The player has just signed in. */
  arrived(event: 'login' | 'signup_completed', method: string): void {
    productEvent(event, { method });
    this.adoptFlag();
    this.parts.looks.applyMenu();
    this.describe();
    void this.loadStore();
  }

  /** The flag is the account's, on whatever device it was picked. */
  private adoptFlag(): void {
    const { account, prefs } = this.parts;
    if (account.me) prefs.update({ country: account.me.country });
  }

  /** The player has signed out, or is no more. */
  left(): void {
    this.parts.store.clear();
    this.parts.looks.applyMenu();
    this.describe();
  }

  /** To product analytics. */
  describe(): void {
    const { account, touch, prefs } = this.parts;
    const { me } = account;
    const player = me
      ? { account: 'signed-in', rank: ratingRank(me.stats.rating), level: me.level ?? 1 }
      : { account: 'signed-out' };
    setAnalyticsAccount(
      {
        ...player,
        input: touch ? 'touch' : 'mouse',
        orientation: innerWidth >= innerHeight ? 'landscape' : 'portrait',
        graphics: prefs.settings.graphics,
        version: buildSettings.appVersion,
      },
      me?.id ?? null,
    );
  }

  async loadStore(): Promise<void> {
    await this.parts.store.load();
    this.redrawMainMenu();
  }

  redrawMainMenu(): void {
    const { court, menus } = this.parts;
    if (court.isFree && menus.isShown('main-menu')) menus.main();
  }

  /** After the account has changed without the player's doing on this screen. */
  refreshScreens(): void {
    const { court, looks, menus } = this.parts;
    if (!court.isFree) return;
    looks.applyMenu();
    if (menus.accounts.isSigningInAgain || linkScreens.some((screen) => menus.isShown(screen))) return;
    if (!menus.accounts.wall()) menus.tell('account');
  }

  /** An address may have been confirmed elsewhere, in the mail program or on another device, and a ban lifted. */
  async recheckAccount(gapMs = recheckMs): Promise<void> {
    const { account, court } = this.parts;
    const before = account.me;
    if (!court.isFree || document.hidden || !before) return;
    if (!before.ban && !isEmailPendingOrLocked(before)) return;
    const now = Date.now();
    if (now - this.checkedAt < gapMs) return;
    this.checkedAt = now;
    await account.init();
    const after = account.me;
    const isNews =
      !after?.ban !== !before.ban ||
      after?.emailLocked !== before.emailLocked ||
      after?.pendingEmail !== before.pendingEmail ||
      after?.linkSent !== before.linkSent ||
      after?.email !== before.email;
    if (isNews) this.refreshScreens();
  }
}
